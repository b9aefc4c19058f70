/*
 * Draws a share as a fill inside a frame that is cut to size, laid over a track. Until both images
 * have reported LOAD_COMPLETE, resetInfo returns at once and the setters mostly just store what
 * they get. Then complete() leads to _onComplete, which turns isComplete on and has resetInfo size
 * track, frame and fill to the whole box. After that refreshProgress lets the mode for the
 * direction shrink the frame, so the mode depends on the track size and padding set just before.
 */
import { type Attributes, ComponentTypeEnum } from '../../interface/CultivateInterface';
import { SALInterface } from '../../sal/SALInterface';
import { Container } from '../Container';
import type { Numeric } from '../CultivateDisplayObject';
import { ImgView } from '../picture/ImgView';
import { AttributeKind, UIBaseView } from '../UIBaseView';
import {
  type BaseProgressMode,
  BottomProgressMode,
  LeftProgressMode,
  RightProgressMode,
  TopProgressMode,
} from './BaseProgressMode';

const { TEXT, NUMBER } = AttributeKind;

/** What bars take beside all widgets; the sources come last, when their kind is known. */
const ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['width', NUMBER],
  ['height', NUMBER],
  ['sourceType', NUMBER],
  ['corners', TEXT],
  ['direction', NUMBER],
  ['progress_padding', NUMBER],
  ['max', NUMBER],
  ['current', NUMBER],
  ['background', TEXT],
  ['progress', TEXT],
];

/** By `direction`: where the fill begins. */
const MODES = [LeftProgressMode, RightProgressMode, TopProgressMode, BottomProgressMode];
const BOTTOM = 3;

const SourceType = { PICTURE: 0, COLOR: 1 } as const;

/** Shows how much of something there is: a fill, cut to its part, over a track. Both are pictures, or colours. */
export class ProgressBar extends UIBaseView {
  readonly bgImg = new ImgView();
  readonly progressContainer = new Container();
  readonly progressImg = new ImgView();
  isComplete = false;
  corners?: string;
  private _total = 1;
  private _current = 0;
  private _direction = BOTTOM;
  private _sourceType = 0;
  private _progressPadding = 0;
  private _bottomSource?: string;
  private _topSource?: string;
  private _mode: BaseProgressMode | null;
  /**
   * Images that have loaded at least once. As a set it counts a part that loads twice only once.
   */
  private readonly _loaded = new Set<ImgView>();

  constructor() {
    super();
    this.$type = ComponentTypeEnum.PROGRESSBAR;
    this.addChild(this.bgImg);
    this.addChild(this.progressContainer);
    this.progressContainer.addChild(this.progressImg);
    for (const part of [this.bgImg, this.progressContainer, this.progressImg]) part.mouseThrough = true;
    this._mode = this.getMode(this._direction);
    this.addEventListener(UIBaseView.LOAD_COMPLETE, this._onComplete, this);
    this.bgImg.addEventListener(UIBaseView.LOAD_COMPLETE, this._onTrack, this);
    this.progressImg.addEventListener(UIBaseView.LOAD_COMPLETE, () => this._onPart(this.progressImg));
  }

  override setAttributes(attributes: Attributes): void {
    // Its background is a source, and what kind of source is known only later.
    super.setAttributes({ ...attributes, background: undefined });
    const padding = attributes.progress_padding ?? attributes.progressPadding;
    // The order of the list matters here: _show reads the source type when a source is set, so
    // sourceType has to be stored before background and progress.
    for (const [key, kind] of ATTRIBUTES) {
      this.setAttr(key, key === 'progress_padding' ? padding : attributes[key], kind);
    }
    if (this.isComplete) return;
    // A part without a source would keep the bar from being drawn at all.
    if (this._bottomSource === undefined) this.background = '';
    if (this._topSource === undefined) this.progress = '';
  }

  get sourceType(): number {
    return this._sourceType;
  }

  set sourceType(type: Numeric) {
    this._sourceType = Number(type);
  }

  get progressPadding(): number {
    return this._progressPadding;
  }

  set progressPadding(padding: Numeric) {
    this._progressPadding = Number(padding);
  }

  get progress_padding(): number {
    return this._progressPadding;
  }

  set progress_padding(padding: Numeric) {
    this.progressPadding = padding;
  }

  override get background(): string | undefined {
    return this._bottomSource;
  }

  /**
   * The type in force at this moment decides whether the source becomes a picture or a colour; a
   * later sourceType alone doesn't show it again.
   */
  override set background(source: string | undefined) {
    this._bottomSource = source;
    this._show(this.bgImg, source);
  }

  get progress(): string | undefined {
    return this._topSource;
  }

  set progress(source: string | undefined) {
    this._topSource = source;
    this._show(this.progressImg, source);
  }

  get direction(): number {
    return this._direction;
  }

  /**
   * Modes for right and bottom pin the parts to an edge, and other modes don't undo that. So the
   * pins and positions are cleared before the new mode is made and the layout runs again.
   */
  set direction(direction: Numeric) {
    this._direction = Number(direction);
    // What the former one has pinned to an edge.
    for (const part of [this.progressContainer, this.progressImg]) {
      part.right = undefined;
      part.bottom = undefined;
      part.x = 0;
      part.y = 0;
    }
    this._mode = this.getMode(this._direction);
    this.resetInfo();
  }

  get total(): number {
    return this._total;
  }

  /**
   * Stored only. The bar shows it with the next current or the next layout.
   */
  set total(total: Numeric) {
    this._total = Number(total);
  }

  get max(): number {
    return this._total;
  }

  set max(total: Numeric) {
    this.total = total;
  }

  get current(): number {
    return this._current;
  }

  set current(current: Numeric) {
    this._current = Number(current);
    if (this.isComplete) this.refreshProgress(this._current, this._total);
  }

  override resizeWidthHeight(): void {
    SALInterface.SAL_setElementSize(this._node, this._width, this._height);
    this.resetInfo();
  }

  /**
   * A direction outside 0 to 3 gives null; the frame then keeps the full size that resetInfo gives
   * it.
   */
  getMode(direction: number): BaseProgressMode | null {
    const Mode = MODES[direction];
    return Mode ? new Mode(this.bgImg, this.progressImg, this.progressContainer) : null;
  }

  /** Lays track and fill out in the bar's size. */
  resetInfo(): void {
    if (!this.isComplete) return;
    const isPicture = this._sourceType === SourceType.PICTURE;
    // Padding counts for colours only, and NaN becomes 0.
    const padding = isPicture ? 0 : this._progressPadding || 0;
    // Each direction change makes a new mode with a padding of 0, so it has to be handed over on
    // each layout.
    if (this._mode) this._mode.padding = padding;
    const { bgImg, progressImg, progressContainer: frame, innerWidth, innerHeight } = this;
    bgImg.width = innerWidth;
    bgImg.height = innerHeight;
    const width = Math.max(innerWidth - 2 * padding, 0);
    const height = Math.max(innerHeight - 2 * padding, 0);
    // Fill and frame both get the full inner size, and the mode then cuts the frame alone. A bar
    // of 400 by 40 with padding 4 gives 392 by 32 to both; at a quarter the frame is 98 wide while
    // the fill stays 392.
    for (const part of [progressImg, frame]) {
      part.width = width;
      part.height = height;
    }
    frame.x = padding;
    frame.y = padding;
    if (this._sourceType === SourceType.COLOR) {
      // Directions 0 and 1 run sideways, so the thickness is the height. Half of it rounds the
      // ends: 20 for a track 40 high, 16 for its fill with padding 4.
      const isLying = this._direction < 2;
      progressImg.setBgRadius((isLying ? height : width) / 2);
      bgImg.setBgRadius((isLying ? innerHeight : innerWidth) / 2);
    }
    this.refreshProgress(this._current, this._total);
  }

  refreshProgress(current: number, total: number): void {
    const fraction = current / total;
    // Written as a negation so that NaN, from 0 of 0 or from text, leaves the fill visible; the
    // next line then leaves the frame's size alone. 150 of 100 is cut to 1, and zero or less hides
    // the fill.
    this.progressImg.visible = !(fraction <= 0);
    if (!Number.isNaN(fraction)) this._mode?.exeCute(Math.min(Math.max(fraction, 0), 1));
  }

  private _show(part: ImgView, source: string | undefined): void {
    if (this._sourceType === SourceType.PICTURE) part.src = source;
    else if (this._sourceType === SourceType.COLOR) {
      part.backgroundColor = source;
      part.src = '';
      // A source of no known kind is never shown, and never comes.
    } else if (!this.isComplete) part.src = '';
  }

  private _onPart(part: ImgView): void {
    this._loaded.add(part);
    // Whichever part comes second completes the bar; later loads don't complete it again.
    if (!this.isComplete && this._loaded.size === 2) this.complete();
  }

  /** Sizes that the author left open are the track's. */
  private _onTrack(): void {
    // An empty string means that the size was left open. It's taken from the track before the part
    // is counted, so that the first layout already has it.
    const given = this.getDataSource();
    if (given?.height === '') this.height = this.bgImg.height;
    if (given?.width === '') this.width = this.bgImg.width;
    this._onPart(this.bgImg);
  }

  private _onComplete(): void {
    // Has to come before the flag is set, since the flag limits it to the first completion.
    if (!this.isComplete) this.progressContainer.changeNode();
    this.isComplete = true;
    this.resetInfo();
  }
}
