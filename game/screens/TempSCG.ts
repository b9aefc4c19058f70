import { OBitmap } from '../display/OBitmap';
import { rt } from '../runtime/globals';
import { type Scene, scenes } from '../runtime/scenes';
import { ShareStrip, sharePicture } from './ShareStrip';
import { SystemScreen } from './SystemScreen';

const LEVEL = 6600;

/** Shows a picture that the reader has just met, until it's shared or closed. */
export class TempSCG extends SystemScreen {
  readonly kind = 'TempSCG';

  constructor(
    private readonly _message: string,
    private readonly _picture: string,
  ) {
    super(LEVEL);
    this.init();
  }

  init(): void {
    const path = `Graphics/Background/${this._picture}`;
    const picture = new OBitmap(path, () => picture.setSize(rt.gGameWidth, rt.gGameHeight));
    this.addChild(picture);
    picture.setSize(rt.gGameWidth, rt.gGameHeight);
    picture.setBlockTouch(true);
    const close = () => this.dispose();
    const strip = new ShareStrip(close, () => sharePicture(this._message, path, close));
    this.addChild(strip);
    picture.addEvent('click', () => strip.toggle());
    this._fadeIn();
  }

  protected override _behind(): Scene {
    return new scenes.SGame();
  }
}
