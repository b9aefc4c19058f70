import { type Confirm, CoreObserver } from '../engine/corePack/CoreObserver';
import { SecondTap } from '../engine/corePack/customUI/SecondTap';
import type { LDisplayObject } from '../engine/root/LDisplayObject';
import { LSprite } from '../engine/root/LSprite';
import { LText } from '../engine/root/LText';
import { WindowStatic } from '../engine/root/WindowStatic';
import { SALInterface } from '../engine/sal/SALInterface';

/** Sizes and places in design pixels. */
const WIDTH = 860;
const LEFT = (WindowStatic.BASE_UI_WIDTH - WIDTH) / 2;
const MIDDLE = WindowStatic.BASE_UI_WIDTH / 2;
const PADDING = 48;
const RADIUS = 28;
const TITLE_SIZE = 48;
const TEXT_SIZE = 40;
const LINE_HEIGHT = 60;
/** 46 points on a phone. */
const BUTTON_HEIGHT = 120;
/** The upper edge of a question that lets the story go on: it covers no text there. */
const TOP = 140;
/** The lower edge of toasts at the bottom. */
const BOTTOM = 1700;

/** A question that fits into one line. It hangs from the top of the screen: chats and books have text just below. */
const BAR_GAP = 16;
const BAR_EDGE = 4;
const BAR_HEIGHT = BUTTON_HEIGHT + 2 * BAR_EDGE;

const ABOVE_QUESTIONS = 1;

const SHADE = '#0d1226b3';
const PAPER = '#fffaf0';
const NIGHT = '#2c3a60';
const INK = '#3a2f45';
const WHITE = '#ffffff';

/** From here on letters are as wide as they are high. */
const FIRST_WIDE_LETTER = 0x2e80;
/** They never begin a line. */
const CLOSING_MARKS = '，。！？、；：）”’」』》…';
const LINE_LENGTH = (WIDTH - 2 * PADDING) / TEXT_SIZE;

interface Button {
  title: string;
  press?: () => void;
}

/** Shows the story's toasts and questions over the stage. */
export class PageNotices {
  private _toast?: LSprite;
  /** Questions that were asked, and those that were answered. */
  private _turns = 0;

  /** Layers of the stage lie below whatever is added to its root later. */
  constructor(private readonly _stage: { addChild(child: LDisplayObject): void }) {
    const secondTap = new SecondTap(() => String(this._turns));
    _stage.addChild(secondTap);
    secondTap.zIndex = ABOVE_QUESTIONS;
  }

  /** Centred toasts come one by one; one at the bottom takes the place of the last. */
  toast(message: string, time: number, position: string): void {
    const isCentred = position === 'center';
    const lines = wrap(message.replaceAll('&nbsp;', ' '));
    const height = lines.length * LINE_HEIGHT + PADDING;
    const toast = new LSprite();
    const top = isCentred ? (WindowStatic.BASE_UI_HEIGHT - height) / 2 : BOTTOM - height;
    toast.addChild(box(NIGHT, LEFT, top, WIDTH, height));
    writeLines(toast, lines, top + PADDING / 2, WHITE);
    this._stage.addChild(toast);
    if (!isCentred) {
      this._toast?.dispose();
      this._toast = toast;
    }
    SALInterface.SAL_setTimeout(() => {
      toast.dispose();
      if (isCentred) CoreObserver.instance.clearTop();
    }, time);
  }

  /** A question that can be closed stands at the top and lets the story go on; any other waits for an answer. */
  confirm(confirm: Confirm): void {
    confirm.show = true;
    this._turns++;
    const view = new LSprite();
    const close = () => {
      confirm.show = false;
      view.dispose();
    };
    const answer = (press?: () => void) => () => {
      close();
      this._turns++;
      press?.();
    };
    const { leftBtnTitle, rightBtnTitle, leftCallBack, rightCallBack } = confirm;
    const buttons: Button[] = [{ title: leftBtnTitle, press: answer(leftCallBack) }];
    if (rightBtnTitle || rightCallBack) {
      buttons.push({ title: rightBtnTitle || '×', press: answer(rightCallBack) });
    }
    const canBeClosed = Boolean(rightCallBack) && !rightBtnTitle;
    if (!canBeClosed || !drawOffer(view, confirm.msg, buttons)) {
      drawQuestion(view, confirm, buttons, !canBeClosed);
    }
    // Whoever asked may take the question back.
    view.addEventListener(LSprite.ENTER_FREAM, () => {
      if (!confirm.show) view.dispose();
    });
    this._stage.addChild(view);
  }
}

/** One line with its buttons beside it, which leaves the scene free; false when they don't fit. */
function drawOffer(view: LSprite, text: string, buttons: Button[]): boolean {
  const widths = buttons.map(({ title }) => Math.max(lengthOf(title) * TEXT_SIZE + PADDING, BUTTON_HEIGHT));
  const textWidth = lengthOf(text) * TEXT_SIZE;
  const taken = widths.reduce((sum, width) => sum + width + BAR_GAP, PADDING + textWidth + BAR_GAP);
  if (taken > WIDTH) return false;
  const { BASE_RATIO_Y, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
  const top = -(BASE_RATIO_Y * SCREEN_HEIGHT) / BASE_RATIO_SCALE;
  const ground = box(PAPER, LEFT, top - RADIUS, WIDTH, BAR_HEIGHT + RADIUS);
  ground.mouseEnable = true;
  view.addChild(ground);
  const textTop = top + (BAR_HEIGHT - TEXT_SIZE) / 2;
  writeLine(view, text, TEXT_SIZE, INK, LEFT + PADDING + textWidth / 2, textTop);
  let right = LEFT + WIDTH;
  for (const [at, width] of [...widths.entries()].reverse()) {
    right -= width + BAR_GAP;
    drawButton(view, buttons[at], right, top + BAR_EDGE, width);
  }
  return true;
}

function drawQuestion(view: LSprite, { title, msg }: Confirm, buttons: Button[], isWaiting: boolean): void {
  const lines = wrap(msg);
  const textHeight = TITLE_SIZE + PADDING / 2 + lines.length * LINE_HEIGHT;
  const height = PADDING + textHeight + PADDING + BUTTON_HEIGHT + PADDING;
  const top = isWaiting ? (WindowStatic.BASE_UI_HEIGHT - height) / 2 : TOP;
  if (isWaiting) {
    const shade = new LSprite();
    shade.drawGraphic(SHADE, WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    shade.mouseEnable = true;
    view.addChild(shade);
  }
  const ground = box(PAPER, LEFT, top, WIDTH, height);
  ground.mouseEnable = true;
  view.addChild(ground);
  writeLine(view, title, TITLE_SIZE, INK, MIDDLE, top + PADDING);
  writeLines(view, lines, top + PADDING + TITLE_SIZE + PADDING / 2, INK);

  const buttonTop = top + height - PADDING - BUTTON_HEIGHT;
  const buttonWidth = (WIDTH - PADDING * (buttons.length + 1)) / buttons.length;
  buttons.forEach((button, at) => {
    const left = LEFT + PADDING + at * (buttonWidth + PADDING);
    drawButton(view, button, left, buttonTop, buttonWidth);
  });
}

function drawButton(view: LSprite, { title, press }: Button, left: number, top: number, width: number): void {
  const button = box(NIGHT, left, top, width, BUTTON_HEIGHT);
  button.mouseEnable = true;
  button.addEventListener(LSprite.CLICK, press!);
  view.addChild(button);
  writeLine(view, title, TEXT_SIZE, WHITE, left + width / 2, top + (BUTTON_HEIGHT - TEXT_SIZE) / 2);
}

function box(colour: string, left: number, top: number, width: number, height: number): LSprite {
  const scale = WindowStatic.BASE_RATIO_SCALE;
  const ground = new LSprite();
  ground.drawGraphic(colour, width * scale, height * scale, 1, 'roundRectangle', RADIUS * scale);
  ground.innerX = left;
  ground.innerY = top;
  return ground;
}

/** Centres a line on its place. */
function writeLine(view: LSprite, text: string, size: number, colour: string, x: number, y: number): void {
  const scale = WindowStatic.BASE_RATIO_SCALE;
  const line = new LText();
  line.textSize = size * scale;
  line.textColor = colour;
  line.text = text;
  line.innerX = x - line.width / scale / 2;
  line.innerY = y;
  view.addChild(line);
}

function writeLines(view: LSprite, lines: string[], top: number, colour: string): void {
  lines.forEach((line, at) => {
    writeLine(view, line, TEXT_SIZE, colour, MIDDLE, top + at * LINE_HEIGHT);
  });
}

const widthOf = (letter: string) => (letter.codePointAt(0)! < FIRST_WIDE_LETTER ? 0.5 : 1);

/** In wide letters. */
const lengthOf = (text: string) => [...text].reduce((sum, letter) => sum + widthOf(letter), 0);

function wrap(text: string): string[] {
  return text.split('\n').flatMap(paragraph => {
    const lines = [''];
    let length = 0;
    for (const letter of paragraph) {
      const width = widthOf(letter);
      if (length + width > LINE_LENGTH && !CLOSING_MARKS.includes(letter)) {
        lines.push('');
        length = 0;
      }
      lines[lines.length - 1] += letter;
      length += width;
    }
    return lines;
  });
}
