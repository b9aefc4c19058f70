import type { CultivateDisplayObject } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { ImgView } from '../../../../systemPack/middleWidget/picture/ImgView';
import type { Frame, Insets } from '../../../../systemPack/middleWidget/picture/PictureElement';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { SystemViewStatic } from '../../../../systemPack/tool/SystemViewStatic';
import { Timer } from '../../../root/Timer';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqEvent } from '../common/NqEvent';
import type { ShowPageEvt } from '../common/ShowPageEvt';
import type { NqNode } from '../components/Nq';
import { NqSpriteSheetMgr } from '../sprite_sheet/NqSpriteSheetMgr';

const { RESIZE, ADD_CHILD, LOAD_COMPLETE } = NqEvent.UIEVENT;

/** Begins a picture of a sprite sheet: "url:", the sheet, "@", the frame. */
const FRAME = 'url:';

const numbersOf = (value: unknown) =>
  Array.isArray(value) ? (value as number[]) : String(value).split(',').map(Number);

const isTrue = (value: unknown) => value !== 'false' && Boolean(value);

/**
 * The base of the markup UI's nodes: a picture, by address or from a sprite sheet, in design pixels. Nothing here is
 * stepped from frame to frame: changes act at once or at the end of the engine's step. Scenes set the public properties
 * of nodes by name.
 */
export class NqSprite extends ImgView {
  /** The one notice that its first picture is there, or can't be had, has been given. */
  isLoadComplete = false;
  /** As a page: the request that shows it. */
  showPageEvt?: ShowPageEvt | null;
  /** The scene of the markup UI in which it was described. */
  $sceneName = '';
  /** Names of its scripts, between commas. */
  componentScript?: string;
  /** What the use of a template has passed in. */
  componentData?: Record<string, string | undefined>;
  /** Script and method that a tap calls, joined by a dot. */
  onclick?: string;

  private _itemDic?: Map<string, NqNode>;
  private _ninePartArr?: Insets;
  private _paraClip?: readonly number[];
  private _maskColor?: readonly number[];

  // Parts by name

  /** The part can also be read as a member of that name. */
  $addItemById(id: string, item: NqNode): void {
    this._itemDic ??= new Map();
    this._itemDic.set(id, item);
    this.setProperty(id, item);
  }

  getItemDic(): Map<string, NqNode> | undefined {
    return this._itemDic;
  }

  /** None where the template lacks it: what happens to parts passes over those. */
  part<Part extends NqNode = NqSprite>(id: string): Part | undefined {
    return this._itemDic?.get(id) as Part | undefined;
  }

  showParts(shown: Record<string, boolean>): void {
    for (const [id, isShown] of Object.entries(shown)) {
      const part = this.part(id);
      if (part) part.visible = isShown;
    }
  }

  /** A text that stands there already isn't laid out again. */
  writeParts(texts: Record<string, string>): void {
    for (const [id, text] of Object.entries(texts)) {
      const label = this.part<NqNode & { text: string }>(id);
      if (label && label.text !== text) label.text = text;
    }
  }

  override addChild(child: CultivateDisplayObject): void {
    super.addChild(child);
    this.dispatch(ADD_CHILD, child);
  }

  override get touchEable(): boolean {
    return super.touchEable;
  }

  override set touchEable(isTouchable: unknown) {
    super.touchEable = isTrue(isTouchable);
  }

  override get mouseThrough(): unknown {
    return super.mouseThrough;
  }

  override set mouseThrough(isThrough: unknown) {
    super.mouseThrough = isTrue(isThrough);
  }

  // The picture

  override checkURLLegal(address: string): string {
    return address;
  }

  override getLogicPluginPath(address: string): string {
    return address;
  }

  override changeSrc(): void {
    if (this._src.startsWith(FRAME)) {
      const [sheet, frame = ''] = this._src.slice(FRAME.length).split('@');
      this.drawAtlas(sheet, frame);
      return;
    }
    // The element of a frame stays cut and out of place.
    if (this.upSrc.startsWith(FRAME)) this._replaceSprite(this._createPicture(''));
    SALInterface.SAL_resetElement(this._sprite, this._src);
  }

  /** Shows a frame of a sheet that may still have to be loaded. */
  override setAtlas(
    sheet: string,
    frame: string | Frame,
    src: string | number = '',
    jsonUrl: string | number = '',
  ): void {
    const draw = () => {
      if (!this.isDispose) this.drawAtlas(sheet, String(frame));
    };
    if (NqSpriteSheetMgr.sheetLoadOver(sheet)) draw();
    else NqSpriteSheetMgr.registSheet(sheet, String(src), String(jsonUrl), draw);
  }

  /** Shows a frame of a sheet that is there, in its own size unless one is set. */
  drawAtlas(sheet: string, frameName: string): void {
    const found = NqSpriteSheetMgr.getSprite(sheet, frameName);
    if (!found?.source) {
      console.warn(`不存在的图集 or 图集未加载 ${sheet} ${frameName}`);
      if (!found) this._drawWhenLoaded(sheet, frameName);
      this.noticeLoadComplete();
      return;
    }
    const { imgUrl, source } = found;
    const before = [this.width, this.height];
    const sprite = SALInterface.SALSprite(
      '',
      () => {
        if (this._sprite !== sprite) return;
        if (this.width !== before[0] || this.height !== before[1]) this.dispatch(RESIZE);
        this.noticeLoadComplete();
      },
      () => {
        if (this._sprite !== sprite) return;
        console.warn(`nqsprite sheet error ${imgUrl}`);
        this.noticeLoadComplete();
      },
    );
    this._replaceSprite(sprite);
    this.width = this._drawWidth || source.sourceW;
    this.height = this._drawHeight || source.sourceH;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = SystemViewStatic;
    SALInterface.SAL_setPosition(sprite, source.offX / SCREEN_WIDTH, source.offY / SCREEN_HEIGHT);
    // Before the picture is there: whoever measures the node meanwhile would find the whole sheet.
    SALInterface.SAL_setElementClip(sprite, source.w, source.h, source.x, source.y);
    SALInterface.SAL_resetElement(sprite, imgUrl);
  }

  private _drawWhenLoaded(sheet: string, frameName: string): void {
    const { _src } = this;
    NqSpriteSheetMgr.whenLoaded(sheet, () => {
      if (this.isDispose || this._src !== _src) return;
      this.drawAtlas(sheet, frameName);
      this.onSizeGrid();
    });
  }

  /** The notice comes once, for the first picture alone; layouts also hear of one that got lost and comes later. */
  override noticeLoadComplete(): void {
    this.callLater(() => {
      if (this.isDispose) return;
      const isFirst = !this.isLoadComplete;
      this.isLoadComplete = true;
      this.dispatch(RESIZE);
      if (isFirst) this.dispatch(LOAD_COMPLETE, true);
    });
  }

  // Size and shape

  /** Room that a child has been given counts, also where it shows nothing. */
  override refreshDisplayObjectWH(): void {
    super.refreshDisplayObjectWH();
    for (const child of this.childList) {
      this._autoW = Math.max(this._autoW, child.x + child.width);
      this._autoH = Math.max(this._autoH, child.y + child.height);
    }
  }

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    this.onSizeGrid();
    this.dispatch(RESIZE);
  }

  override setWH(width: number, height: number): void {
    super.setWH(width, height);
    this.onSizeGrid();
  }

  /** Parts of the picture that keep their size, as "left,right,top,bottom"; the rest is stretched to the node's size. */
  set ninePartNum(insets: unknown) {
    const numbers = numbersOf(insets);
    if (numbers.length !== 4) return;
    this._ninePartArr = numbers as unknown as Insets;
    this.onSizeGrid();
  }

  onSizeGrid(): void {
    const { width, height } = this;
    if (this._ninePartArr && width && height) this.sizeGrid(this._ninePartArr, width, height);
  }

  get paraClip(): readonly number[] | undefined {
    return this._paraClip;
  }

  /** Cuts the picture to a slanted box: "x,y,width,height,angle". */
  set paraClip(box: unknown) {
    this._paraClip = numbersOf(box);
    this.setParaClip();
  }

  get maskColor(): readonly number[] | undefined {
    return this._maskColor;
  }

  /** What is seen of the picture through the slanted box is its shape in this colour: "r,g,b,a". */
  set maskColor(color: unknown) {
    this._maskColor = color ? numbersOf(color) : undefined;
    this.setParaClip();
  }

  setParaClip(): void {
    if (!this._paraClip) return;
    const [x, y, width, height, angle] = this._paraClip;
    const { BASE_RATIO_SCALE, BASE_RATIO_X } = WindowStatic;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = SystemViewStatic;
    const box = {
      type: 'para' as const,
      x: (x * BASE_RATIO_SCALE) / SCREEN_WIDTH,
      y: (y * BASE_RATIO_SCALE) / SCREEN_HEIGHT,
      width: width * (1 + BASE_RATIO_X),
      height,
      angle,
      brush: { fillStyle: '#fff' },
      pen: undefined,
    };
    SALInterface.SAL_setMask(this._sprite, box, { maskColor: this._maskColor });
  }

  // Steps

  /** A constraint has changed: the layout above places the node anew. */
  override needDraw(): void {
    this.dispatch('layout_change');
  }

  callLater(callback: () => void): void {
    Timer.instance.callLater(callback, this);
  }

  override update(): void {
    console.error('看这里 不要调用这个方法');
  }

  override dispose(): void {
    if (this.isDispose) return;
    super.dispose();
    for (const id of this._itemDic?.keys() ?? []) this.setProperty(id, undefined);
    this.showPageEvt?.reset();
    this.showPageEvt = null;
  }
}
