import type { DFileName } from '../data/DRecords';
import { OBitmap } from '../display/OBitmap';
import { OFlowText } from '../display/OFlowText';
import type { ONButton } from '../display/ONButton';
import type { OSlideContainer } from '../display/OSlideContainer';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { Gallery } from './Gallery';
import { ShareStrip, sharePicture } from './ShareStrip';

const LEVEL = 6600;

/** The work's pictures: those that the reader has met fill the screen when they're tapped. */
export class SCG extends Gallery {
  readonly kind = 'SCG';
  private _description: OFlowText | undefined;
  /** The picture that fills the screen. */
  private _open: OBitmap | undefined;
  private _strip: ShareStrip | undefined;

  constructor(fromTitle: boolean, fps = 0) {
    super(LEVEL, fromTitle, fps);
    rt.gLoadAssets?.prepare(this, 'SCG');
  }

  protected get _look() {
    return rt.tv.data.System.CG;
  }

  protected get _entryStyle(): number {
    return this._look.backButton.index;
  }

  protected get _count(): number {
    return this._look.cglist.length;
  }

  protected override _build(): void {
    super._build();
    const { showMessage, megX, megY } = this._look;
    if (!showMessage) return;
    this._description = new OFlowText('');
    this._description.setFont(rt.tv.data.System.FontName);
    this._description.setPosition(megX, megY);
    this.addChild(this._description);
  }

  protected _addEntry(entry: number, button: ONButton, list: OSlideContainer): void {
    const { cglist, cgx, cgy, nopic } = this._look;
    const describe = () => this._description?.setText(cglist[entry].message);
    if (GloableData.getInstance().isMobile()) button.addClick(this._onTap(describe));
    else button.addEvent('touchEnter', describe);
    const picture = this._isUnlocked(entry) ? thumbnailOf(cglist[entry].cgpath, '_s') : thumbnailOf(nopic);
    if (!picture) return;
    const thumbnail = new OBitmap(picture);
    thumbnail.setPosition(button.x + cgx, button.y + cgy);
    thumbnail.addEvent(
      'click',
      this._onTap(() => this.cmdClick(entry)),
    );
    list.addChild(thumbnail);
  }

  private _isUnlocked(entry: number): boolean {
    return rt.tv.system.other.cg_index.includes(entry);
  }

  override readerChanged(): void {
    this.cgBrowseEvent();
    super.readerChanged();
  }

  // One picture

  cmdClick(entry: number): void {
    const { cgpath, message } = this._look.cglist[entry];
    if (this._open || !this._isUnlocked(entry) || cgpath.IsNil) return;
    const path = `Graphics/Background/${cgpath}`;
    this._open = new OBitmap(path);
    this.addChild(this._open);
    this._open.setBlockTouch(true);
    if (!GloableData.getInstance().isMobile()) {
      this._open.addEvent('click', () => this.cgBrowseEvent());
      return;
    }
    const strip = new ShareStrip(
      () => this.cgBrowseEvent(),
      () => sharePicture(message, path),
    );
    this.addChild(strip);
    this._strip = strip;
    this._open.addEvent('click', () => strip.toggle());
  }

  stepBack(): boolean {
    if (!this._open) return false;
    this.cgBrowseEvent();
    return true;
  }

  /** Back to the list. */
  cgBrowseEvent(): void {
    for (const part of [this._open, this._strip]) if (part) this.removeChild(part);
    this._open = this._strip = undefined;
  }
}

/** Small pictures are named after the large ones. */
function thumbnailOf({ name }: DFileName, ending = ''): string {
  const file = name.toLowerCase().replaceAll('\\', '/').replace(/^.*\//, '');
  return file && `Graphics/System/${file.replace(/(\.[^.]*)?$/, `${ending}$1`)}`;
}
