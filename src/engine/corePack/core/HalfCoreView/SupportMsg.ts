import { down } from '../../../root/designPixels';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { HalfCoreStatic } from './HalfCoreStatic';
import type { NameLimits, NameLook, SpeechBackLook, SpeechLook } from './halfLook';
import { SpeechBox } from './SpeechBox';
import type { SpeakerRecord } from './talkRecords';

const { CENTER, RIGHT } = HalfCoreStatic.TALK_STATUS;

/** Where lines put the box: usual place, higher up, text above the menu button. */
const HIGHER = 1;
const AT_MENU = 2;
/** How much higher, as a part of the design area's height. */
const RISE = 0.38;

/** The speech box of the roles beside the main character. One box serves them all; its owner shows and hides it. */
export class SupportMsg extends SpeechBox {
  /** Who spoke last. */
  lastRoleId: string | null | undefined;
  /** The back grows from its smallest size for a new speaker. */
  private _isInitSizeGrid = true;

  get posY(): number {
    const position = this._talkData?.text_pos;
    if (position === HIGHER) return down(-RISE * WindowStatic.BASE_UI_HEIGHT);
    return position === AT_MENU ? this._wayToMenu : 0;
  }

  /** Shows a line, whole at once if need be; the result comes when it's shown whole. */
  talk(record: SpeakerRecord, showAll = false): Promise<void> {
    this.lastRoleId = record.roleId;
    return this._begin(record, showAll);
  }

  setMsgVisible(shown: boolean): void {
    this.visible = shown;
    if (!shown) this._isInitSizeGrid = true;
  }

  /** The last line stays on show, if there is something to be seen of it. */
  showAgain(): void {
    this._showParts(!this._textLableCustom.needHide);
  }

  /** Takes the last line away before the next one begins. */
  hideText(): void {
    this._textLableCustom.visible = false;
  }

  protected get _talkUI(): SpeechLook {
    return this._look.other_role.other_talk;
  }

  protected get _backStyles(): readonly SpeechBackLook[] {
    return this._talkUI.talk_back.back_srcs;
  }

  protected get _nameUI(): NameLook {
    return this._look.other_role.other_name;
  }

  protected get _nameLimits(): NameLimits {
    return this._look.main_role.main_name;
  }

  protected get _growFrames(): number {
    return this._look.animation.supportMsgTextTime;
  }

  /** Each tap leads to the next place where the text waits for one. */
  protected override get _passesTapMarks(): boolean {
    return false;
  }

  protected override _makeParts(): void {
    super._makeParts();
    this.visible = false;
    const { _textBack, _textLableCustom, _maskBack, _nameBack, _nameFiled } = this;
    for (const part of [_textBack, _textLableCustom, _maskBack, _nameBack, _nameFiled]) {
      this._headGroup!.addChild(part);
    }
  }

  /** Codes alone may hold the line. */
  protected override _textOf({ text }: SpeakerRecord): string {
    return text ?? '';
  }

  protected _showParts(hasText: boolean): void {
    this._textLableCustom.visible = true;
    this.visible = hasText;
  }

  protected override _growBack(width: number, height: number): void {
    if (this._isInitSizeGrid) {
      const [left, right, top, bottom] = this._backInsets;
      // Hardly more than a corner.
      this._textBack.sizeGrid(this._backInsets, left + top, right + bottom);
      this._isInitSizeGrid = false;
    }
    super._growBack(width, height);
  }

  protected override _plateX(width: number): number {
    const { x } = this._nameUI;
    const free = WindowStatic.BASE_UI_WIDTH - width;
    const position = this._talkData?.posStatus;
    if (position === CENTER) return free / 2;
    return position === RIGHT ? free - x : x;
  }

  /** Whether the box is still there when a line has gone on by itself: the editor's preview looks at it. */
  protected get _staysBehind(): boolean {
    return NqCommon.isRealPreview;
  }

  protected override _goOn(): void {
    // Hidden by its owner: the reader has gone on meanwhile.
    if (!this.visible && !this._textLableCustom.needHide) return;
    if (!this._staysBehind) this.visible = false;
    super._goOn();
  }

  protected _shakenParts(targets: readonly number[]): LDisplayObject[] {
    return this._shakesText(targets) ? [this] : [];
  }
}
