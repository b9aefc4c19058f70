import { hearMessages, type WindowMessage } from '../../../preview/embedding';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { across, down } from '../../root/designPixels';
import { LSprite } from '../../root/LSprite';
import { LText } from '../../root/LText';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';
import { CoreObserver } from '../CoreObserver';
import { editorCommand } from '../data/editorCommand';
import { FastForwardKey } from './FastForwardKey';

const SECOND = 1000;
/** How long a press in the corner must last to show or hide the overlay, in milliseconds. */
const LONG_PRESS = 1500;
/** The seconds whose figures stay on show. */
const SNAPSHOTS: readonly number[] = [30, 100, 180, 300, 600];

// Lengths in design pixels
const HEADER_Y = 20;
const LIVE_Y = 80;
const ROW_HEIGHT = 60;
const LEFT = 40;
const RIGHT = 240;
const TEXT_SIZE = 30;
const WIDTH = 400;
const DIGIT_WIDTH = 20;

const KEY_T = 84;
const KEY_Z = 90;

interface EditorKey {
  /** "keydown", "keyup", or "blur" when the editor has lost the focus. */
  keyType?: string;
  keyCode?: number;
  ctrlKey?: boolean;
}

/**
 * Shows how long the work has been open and how many characters have been read, with the figures at fixed moments.
 * It counts while it's hidden, too. The editor's page shows it, or a long press in the upper left corner.
 */
export class DebugLayer extends LSprite {
  private readonly _back = new LSprite();
  private readonly _key = new FastForwardKey();
  private _seconds = 0;
  private _characters = 0;
  /** Where the last row stands. */
  private _rowY = ROW_HEIGHT;
  private _live: LText[] = [];
  private _pressTimer?: number;
  private _secondsTimer?: number;
  private readonly _count = (count: number) => this.addTextNum(count);
  private readonly _stopHearing: () => void;

  constructor() {
    super();
    this.visible = false;
    this._back.alpha = 0.5;
    this._back.scale = WindowStatic.BASE_RATIO_SCALE;
    this._back.src = STATIC_RES.get('engine/img/black.png');
    this.addChild(this._back);
    PublicWatch.instance.observe.watch(PublicWatch.ADD_TEXT_NUMBER, this._count);
    this._stopHearing = hearMessages(message => this._receive(message));
    this.startRunTime();
  }

  showDebugger(isShow: boolean): void {
    this.visible = isShow;
    if (isShow) CoreObserver.instance.toast('手机端长按屏幕左上角1.5秒开启统计信息', 4000);
  }

  /** A press in the corner: "start", or whatever ends it. */
  changeTouchState(state: unknown): void {
    SALInterface.SAL_clearTimeout(this._pressTimer);
    this._pressTimer = undefined;
    if (state !== 'start') return;
    this._pressTimer = SALInterface.SAL_setTimeout(() => {
      this.visible = !this.visible;
    }, LONG_PRESS);
  }

  startRunTime(): void {
    this.refresh('阅读时长', '阅读字数', HEADER_Y);
    this.showCurrentText();
    this._secondsTimer = SALInterface.SAL_setInterval(() => this._tick(), SECOND);
  }

  /** Draws the row that follows the reader. */
  showCurrentText(): void {
    this._live = this.refresh('', '', LIVE_Y);
    this._rowY = LIVE_Y;
    this.refreshCur();
  }

  /** Adds a row, below the last one unless it has a place of its own. */
  refresh(left: string, right: string, y?: number): LText[] {
    if (y === undefined) this._rowY += ROW_HEIGHT;
    const place = y ?? this._rowY;
    const row = [this._write(left, LEFT, place), this._write(right, RIGHT, place)];
    this._fitBack();
    return row;
  }

  refreshCur(): void {
    const [time, characters] = this._live;
    time.text = `${this._seconds}秒(实时)`;
    characters.text = `${this._characters}字(实时)`;
    this._fitBack();
  }

  addTextNum(count: number): void {
    this._characters += count;
  }

  override dispose(): void {
    if (this._isDispose) return;
    SALInterface.SAL_clearInterval(this._secondsTimer);
    SALInterface.SAL_clearTimeout(this._pressTimer);
    PublicWatch.instance.observe.removeWatch(PublicWatch.ADD_TEXT_NUMBER, this._count);
    this._stopHearing();
    super.dispose();
  }

  private _tick(): void {
    this._seconds++;
    if (this.visible) this.refreshCur();
    if (SNAPSHOTS.includes(this._seconds)) this.refresh(`${this._seconds}秒`, `${this._characters}字`);
  }

  private _write(text: string, x: number, y: number): LText {
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const label = new LText();
    label.textSize = TEXT_SIZE * scale;
    label.textColor = '#FFFFFF';
    label.text = text;
    label.x = across(x);
    label.y = down(y);
    this.addChild(label);
    return label;
  }

  private _fitBack(): void {
    const digits = this._characters ? String(this._characters).length : 0;
    this._back.sizeGrid([10, 10, 10, 10], WIDTH + DIGIT_WIDTH * digits, ROW_HEIGHT + this._rowY);
  }

  /** Takes orders from the editor's page alone. */
  private _receive(message: WindowMessage): void {
    const command = editorCommand(message);
    if (command?.funcName === 'showTextCountView') this.showDebugger(command.data === 'open');
    else if (command?.funcName === 'keyBoardEvents' && command.data) this._press(command.data);
  }

  private _press({ keyType, keyCode, ctrlKey }: EditorKey): void {
    if (keyType === 'blur') this._key.release();
    else if (ctrlKey) {
      if (keyCode === KEY_T && keyType === 'keydown') this.showDebugger(!this.visible);
    } else if (keyCode === KEY_Z) {
      if (keyType === 'keydown') this._key.press();
      else if (keyType === 'keyup') this._key.release();
    }
  }
}
