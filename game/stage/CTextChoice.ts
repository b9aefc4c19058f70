import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ODisplayObject } from '../display/ODisplayObject';
import { ONButton } from '../display/ONButton';
import { OScrollBar } from '../display/OScrollBar';
import { OText } from '../display/OText';
import { isLate } from '../runtime/awaitPictures';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { withoutColours } from '../runtime/textMarks';
import { choicePictures } from './choicePictures';

/** An option as a command offers it. */
export interface TextOption {
  text: string;
  /** Its number among all options of the command, those that aren't offered included. */
  index: number;
  /** An advert comes before it. */
  needIcon?: boolean;
  /** Its own look: button style, x, y; then 1 for a text on the button, or 0 and the text's place beside it. */
  args?: string;
}

/** A page may take over what follows a pick: the choice stays open until it says `close`. */
declare global {
  var showTextChoiceCallback:
    | ((choice: { textArr: readonly string[]; chosenIndex: number }, close: () => void) => void)
    | undefined;
}

/** Stands for the middle of the screen. */
export const CENTRED = -2001;

/** On the canvas: over the message boxes, under flashes. */
const LEVEL = 3900;
/** Pixels between two options. */
const SPACE = 10;
const ADVERT_ICON = 'graphics/ad/play.png';

interface ShownOption {
  button: ONButton;
  /** Where the button stands if the author says so. */
  at: { x: number; y: number } | undefined;
  icon: OBitmap | undefined;
  caption: { text: OText; x: number; y: number } | undefined;
}

/** The choice among texts: it shows the options and keeps the reader's pick. */
export class CTextChoice {
  /** The number of the option that was picked; -1 for none yet, and for a choice that was closed. */
  index = -1;
  readonly sp = new OContainer(rt.gGameWidth, rt.gGameHeight);
  private _options: ShownOption[] = [];
  private _texts: string[] = [];
  private _isWaiting = false;
  private _at = { x: CENTRED, y: CENTRED };
  private _timeBar: OScrollBar | undefined;

  constructor() {
    this.sp.setVisible(false);
    this.sp.setBlockTouch(true);
    this.sp.parent = rt.g;
    this.sp.setIndex(LEVEL);
  }

  setupChoice(options: readonly TextOption[]): void {
    this.setupChoiceEX(options, CENTRED, CENTRED);
  }

  /** Stacks the options from a place, or in the middle. */
  setupChoiceEX(options: readonly TextOption[], x: number, y: number): void {
    this.setupChoiceEX2(options, x, y, '', 0, 0);
  }

  /** The same on a picture of "Graphics/UI/". */
  setupChoiceEX2(
    options: readonly TextOption[],
    x: number,
    y: number,
    background: string,
    backgroundX: number,
    backgroundY: number,
  ): void {
    this.closeChoice();
    this.index = -1;
    if (!options.length) return;
    this._open();
    higher.stopSpeedRead();
    if (background) {
      const picture = this._add(new OBitmap(`Graphics/UI/${background}`));
      picture.setPosition(backgroundX, backgroundY);
    }
    this._at = { x, y };
    this._texts = options.map(({ text }) => rt.utils.madeString(text));
    this._options = options.map((option, at) => this._show(option, this._texts[at]));
    this._layOut();
    this._isWaiting = true;
  }

  /** It may still be fading out with the scene before. */
  private _open(): void {
    host.SAL_stopElementAction(this.sp.element);
    this.sp.setAlpha(1);
    this.sp.setVisible(true);
  }

  private _add<T extends ODisplayObject>(part: T): T {
    this.sp.addChild(part);
    return part;
  }

  // Its options

  private _show({ index, needIcon, args }: TextOption, text: string): ShownOption {
    const { Buttons, MessageBox, FontSize, effectStyle, effectColor } = rt.tv.data.System;
    const [style, x, y, isOnButton, textX, textY] = args?.split(',').map(int) ?? [];
    const onButton = !args || isOnButton === 1 ? captionOf(text) : '';
    const pictures = choicePictures(Buttons[args ? style : MessageBox.ChoiceButtonIndex]);
    const [normal, pressed] = pictures ?? [];
    const button = this._add(new ONButton(normal, pressed, onButton, true, () => this._layOut()));
    button.setTextSize(FontSize);
    button.setTextStyle(effectStyle, effectColor);
    if (!pictures) button.wearPlain();
    else if (isLate(button.upBtn)) button.standIn();
    button.setTransparencyFiltering(true);
    button.settle();
    button.addClick(() => this._pick(index));
    const icon = needIcon ? this._add(new OBitmap(ADVERT_ICON, () => this._layOut())) : undefined;
    const isBeside = args !== undefined && isOnButton === 0;
    const caption = isBeside
      ? { text: this._add(this._text(text)), x: textX || 0, y: textY || 0 }
      : undefined;
    return { button, icon, caption, at: args ? { x, y } : undefined };
  }

  private _text(text: string): OText {
    const { FontSize, effectStyle, effectColor } = rt.tv.data.System;
    const caption = new OText(captionOf(text), true, FontSize);
    caption.setTextStyle(effectStyle, effectColor);
    return caption;
  }

  /** Buttons whose pictures come late have their size only then. A stack that would leave the screen stands higher. */
  private _layOut(): void {
    const { message, msgIndex } = rt.tv.canvas;
    const box = message[msgIndex];
    const room = rt.gGameHeight - (box.isShow() ? box.getHeight() : 0);
    const heights = this._options.map(({ button }) => button.height);
    const total = heights.reduce((sum, height) => sum + height + SPACE, -SPACE);
    const top = this._at.y === CENTRED ? (room - total) / 2 : this._at.y;
    let y = Math.max(0, Math.min(top, rt.gGameHeight - total));
    for (const option of this._options) {
      const { button, at } = option;
      const x = at?.x ?? (this._at.x === CENTRED ? (rt.gGameWidth - button.width) / 2 : this._at.x);
      const place = { x, y: at?.y ?? y };
      // Another option may have been there a moment ago.
      if (button.x !== place.x || button.y !== place.y) button.settle();
      button.setPosition(place.x, place.y);
      placeBeside(option);
      y += button.height + SPACE;
    }
  }

  // The pick

  private _pick(index: number): void {
    this.index = index;
    const picked = this._options;
    const close = () => {
      // The page may answer when another choice is open.
      if (this._options === picked) this.closeChoice();
    };
    try {
      if (!globalThis.showTextChoiceCallback) close();
      else globalThis.showTextChoiceCallback({ textArr: this._texts, chosenIndex: index }, close);
    } catch (error) {
      host.SAL_log(`showTextChoiceCallback: ${error}`);
      close();
    }
  }

  isFinish(): boolean {
    return !this._isWaiting;
  }

  // The time

  /** Pictures of "Graphics/Other/". */
  setupTimeBar(back: string, fill: string, now: number, all: number, x: number, y: number): void {
    const [ground, filling] = [back, fill].map(name => `Graphics/Other/${name}`);
    this._timeBar?.dispose();
    this._timeBar = this._add(new OScrollBar(ground, filling, now, all));
    this._timeBar.setPosition(x, y);
  }

  updateTimeBar(all: number, now: number): void {
    this._timeBar?.setValue(now, all);
    this._timeBar?.update();
  }

  // Its end

  closeChoice(): void {
    this.sp.clearChildren();
    this.sp.setVisible(false);
    this._options = [];
    this._timeBar = undefined;
    this._isWaiting = false;
  }

  dispose(): void {
    this.closeChoice();
    this.sp.dispose();
  }
}

function placeBeside({ button: { x, y, height }, icon, caption }: ShownOption): void {
  icon?.setPosition(x, y + (height - icon.height) / 2);
  caption?.text.setPosition(x + caption.x, y + caption.y);
}

/** Buttons break lines, but have one colour. */
function captionOf(text: string): string {
  return rt.utils.setStringNoColor(withoutColours(text));
}
