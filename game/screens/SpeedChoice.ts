import { dialogPixels as px } from '../display/dialogPixels';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import { type TextSpeed, textSpeeds } from '../runtime/textSpeeds';

/** A page that keeps the reader's text speed is told of his choice. Others have a control of their own for it. */
declare global {
  var keepTextSpeed: ((speed: TextSpeed) => void) | undefined;
}

const TITLE = '文字速度';
const LABELS: Record<TextSpeed, string> = { low: '慢', center: '中', fast: '快' };
const WIDTH = 84;
const HEIGHT = 62;
const GAP = 8;
const TEXT_SIZE = 18;
/** From the edge of the screen. */
const EDGE = 16;
const EDGES = [8, 8, 8, 8];

/** Lets the reader choose how fast texts are written, beside what the work has on its settings, or below it. */
export class SpeedChoice extends OContainer {
  private readonly _buttons: [speed: TextSpeed, button: ONButton][] = [];

  constructor() {
    super();
    const isWide = GloableData.getInstance().isScreenHorizontal();
    const speeds = Object.keys(LABELS) as TextSpeed[];
    const [columns, rows] = isWide ? [1, speeds.length] : [speeds.length, 1];
    const title = new OText(TITLE, false, px(TEXT_SIZE));
    title.setFont(rt.tv.data.System.FontName);
    title.setPosition((lengthOf(columns, WIDTH) - title.textWidth) / 2, 0);
    this.addChild(title);
    const top = title.textHeight + px(GAP);
    for (const [at, speed] of speeds.entries()) {
      const button = new ONButton();
      button.setPosition((at % columns) * px(WIDTH + GAP), top + (at % rows) * px(HEIGHT + GAP));
      button.addClick(() => this._choose(speed));
      this.addChild(button);
      this._buttons.push([speed, button]);
    }
    this._show();
    const [x, y] = [rt.gGameWidth - lengthOf(columns, WIDTH), rt.gGameHeight - top - lengthOf(rows, HEIGHT)];
    if (isWide) this.setPosition(x - px(EDGE), y / 2);
    else this.setPosition(x / 2, y - px(EDGE));
  }

  private _choose(speed: TextSpeed): void {
    GloableData.getInstance().talkSpeedType = textSpeeds[speed];
    this._show();
    try {
      globalThis.keepTextSpeed?.(speed);
    } catch (error) {
      host.SAL_log(`the page can't keep the text speed: ${error}`);
    }
  }

  private _show(): void {
    const { talkSpeedType } = GloableData.getInstance();
    for (const [speed, button] of this._buttons) {
      const isChosen = textSpeeds[speed] === talkSpeedType;
      const picture = isChosen ? paths.autoSaveJxPath : paths.autoSaveKsPath;
      button.setInfo(picture, picture, LABELS[speed]);
      button.setSizeGrid(EDGES, px(WIDTH), px(HEIGHT));
      button.setTextSize(px(TEXT_SIZE));
      button.setTextColor(get16Color(isChosen ? '#ffffff' : '#feac2c'));
    }
  }
}

/** Of so many buttons in a line. */
const lengthOf = (count: number, length: number) => px(count * (length + GAP) - GAP);
