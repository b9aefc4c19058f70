import { ImageEvent, type ImageOperand, layerOf, readPicture } from './ImageEvent';

/** Takes pictures off their image layers. */
export class DeleteImage extends ImageEvent {
  imageArr: { src?: string; layer?: number }[] = [];

  /** "all": every picture goes. */
  get type(): string {
    return this.argv.type;
  }

  override init(): void {
    const pictures: ImageOperand[] = this.argv.imageArr ?? [];
    this.imageArr = pictures.map(picture => {
      const entry: DeleteImage['imageArr'][number] = { layer: layerOf(picture) };
      readPicture(picture, src => {
        entry.src = src;
      });
      return entry;
    });
  }
}
