import { type FileEntry, fileListFato, fileListFatoObj } from '../runtime/files';
import { rt } from '../runtime/globals';
import { type HostColor, host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import { dialogPixels } from './dialogPixels';
import { isWorkPath } from './OBitmap';
import { styleText } from './OText';
import { PicturedObject } from './PicturedObject';

// biome-ignore lint/suspicious/noExplicitAny: called with the parameter that was registered
type ClickCallback = (parameter: any) => void;

/** Milliseconds in which a press may still be meant for what was there before. */
const SETTLING = 333;
/** Whoever still taps it then has seen it. */
const SEEN = 2000;
/** Pixels of a button whose picture is missing, and of the room beside its caption. */
const PLAIN = { width: 145, height: 46, margin: 20 };

/** A button of two pictures and a caption, with the sounds that the work gives its buttons. */
export class ONButton extends PicturedObject {
  text = '';
  upBtn = '';
  downBtn = '';
  size = 0;
  textWidth = 0;
  textHeight = 0;
  upBtnPathObj: FileEntry | undefined;
  /** The present press, or the last one, was meant for it. */
  private _isMeant = true;
  /** When it came under the finger, where that matters, and when it was pressed last. */
  private _cameAt: number | undefined;
  private _pressedAt = 0;
  private _isSettled = false;
  private readonly _clicks = new Map<ClickCallback, (parameter: unknown) => void>();

  constructor(upBtn = '', downBtn = '', text = '', useBitmapFont = false, callback?: () => void) {
    super();
    const onLoaded = () => {
      this._measure(this.upBtnPathObj);
      callback?.();
    };
    const onFailed = () => {
      host.SAL_log('load ONButton fail');
      this.standIn();
    };
    this.element = host.SALButton('', '', '', this._heard(onLoaded), this._heard(onFailed), useBitmapFont);
    const look = rt.tv?.data?.System;
    if (look) {
      if (!useBitmapFont) this.setFont(look.FontName);
      this.setTextColor(look.FontUiColor);
    }
    this.addEvent('touchEnter', playMoveSound);
    this.setInfo(upBtn, downBtn, text);
  }

  setInfo(upBtn: string, downBtn: string, text: string): void {
    this.upBtnPathObj = isWorkPath(upBtn) ? fileListFatoObj(upBtn) || undefined : undefined;
    this.upBtn = isWorkPath(upBtn) ? (this.upBtnPathObj?.url() ?? '') : upBtn;
    this.downBtn = isWorkPath(downBtn) ? fileListFato(downBtn) : downBtn;
    this.text = text;
    this._show([this.upBtn, this.downBtn, text]);
    this._measure(this.upBtnPathObj);
  }

  /** Until its picture comes it wears the player's own: without one nobody could tap it. */
  standIn(): void {
    if (this._isLost) return;
    this._lose(this.upBtn);
    this._fill([paths.autoSaveJxPath, paths.autoSaveJxPath, this.text]);
    if (!this._hasOwnSize) host.SAL_setElementSize(this.element, ...this._plainSize());
  }

  /** Takes the player's own picture for good, with room for its caption. */
  wearPlain(): void {
    this.setInfo(paths.autoSaveJxPath, paths.autoSaveJxPath, this.text);
    this.setSize(...this._plainSize());
  }

  private _plainSize(): [width: number, height: number] {
    const [captionWidth] = host.SAL_getTextSize(this.element);
    const [width, height, margin] = [PLAIN.width, PLAIN.height, PLAIN.margin].map(dialogPixels);
    return [Math.max(width, captionWidth + 2 * margin), height];
  }

  /** It has just come under the finger: it takes no taps at first, nor for a while from a thumb that goes on tapping. */
  settle(): void {
    if (this._cameAt === undefined) this.addEvent('touchDown', () => this._press());
    this._cameAt = host.SAL_wallTime();
    this._pressedAt = this._cameAt;
    this._isSettled = false;
  }

  private _press(): void {
    const now = host.SAL_wallTime();
    this._isSettled ||= Math.abs(now - this._pressedAt) > SETTLING || now - this._cameAt! > SEEN;
    this._pressedAt = now;
    this._isMeant = this._isSettled;
  }

  addClick(callback: ClickCallback, parameter?: unknown, caller?: unknown): void {
    const click = () => {
      if (!this._isMeant) return;
      playClickSound();
      callback.call(caller, parameter);
    };
    this._clicks.set(callback, click);
    host.SAL_addClick(this.element, click);
  }

  removeClick(callback: ClickCallback): void {
    const click = this._clicks.get(callback);
    if (click) host.SAL_removeClick(this.element, click);
    this._clicks.delete(callback);
  }

  setTextColor(color: HostColor): void {
    host.SAL_setTextColor(this.element, color);
  }

  setFont(font: string): void {
    host.SAL_setTextFont(this.element, font);
  }

  setTextSize(size: number): void {
    this.size = size;
    host.SAL_setTextFontSize(this.element, size);
    [this.textWidth, this.textHeight] = host.SAL_getTextSize(this.element);
  }

  setTextStyle(style: number, color?: HostColor): void {
    styleText(this, style, color);
  }
}

/** The sounds are read when they're due: the work's data may come after the button. */
function playClickSound(): void {
  const sound = rt.tv?.data?.System.SEClick;
  if (sound) rt.oaudio.playSE(fileListFato(`audio/se/${sound.FileName}`), sound.Volume);
}

function playMoveSound(): void {
  const sound = rt.tv?.data?.System.SEMove;
  if (sound) rt.oaudio.playButtonSE(fileListFato(`audio/se/${sound.FileName}`), sound.Volume);
}
