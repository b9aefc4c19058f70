import { dialogPixels as px } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const LEVEL = 10_000;
const TEXT_SIZE = 20;
const LABEL_SIZE = 18;
/** More lines have no room. */
const LINES = 2;

/** The head of the box keeps its height. */
const BOX_EDGES = [10, 10, 52, 10];

interface Layout {
  box: [width: number, height: number];
  button: [width: number, height: number];
  buttonEdges: number[];
  /** From the middle of the screen. */
  textY: number;
  cancel: [x: number, y: number];
  confirm: [x: number, y: number];
}

/** Side by side on wide screens, else one above the other. */
const WIDE: Layout = {
  box: [360, 204],
  button: [140, 38],
  buttonEdges: [10, 10, 10, 10],
  textY: -14,
  cancel: [-150, 44],
  confirm: [10, 44],
};
const UPRIGHT: Layout = {
  box: [290, 284],
  button: [216, 38],
  buttonEdges: [8, 8, 8, 8],
  textY: -54,
  cancel: [-109, 66],
  confirm: [-109, 4],
};

/** Asks the reader something that has two answers. Whoever asks takes the dialog away. */
export class SInGameConfirm extends OContainer {
  private readonly _layout = rt.gGameWidth < rt.gGameHeight ? UPRIGHT : WIDE;

  constructor(
    content: string,
    confirm: string,
    cancel: string,
    confirmCallback: () => void,
    cancelCallback: () => void,
  ) {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    this._addGround();
    this._addText(content);
    const { cancel: left, confirm: right } = this._layout;
    this._addButton(paths.autoSaveKsPath, cancel, left, cancelCallback, host.SALColor(254, 172, 44, 255));
    this._addButton(paths.autoSaveJxPath, confirm, right, confirmCallback, host.SALColor(255, 255, 255, 255));
  }

  private _addGround(): void {
    const { gGameWidth: width, gGameHeight: height } = rt;
    const mask = new OBitmap(paths.autoSaveMaskPath);
    this.addChild(mask);
    mask.setSize(width, height);
    mask.setBlockTouch(true);
    const [boxWidth, boxHeight] = this._layout.box.map(px);
    const box = new OBitmap(paths.autoSaveBgPath);
    this.addChild(box);
    box.setSizeGrid(BOX_EDGES, boxWidth, boxHeight);
    box.setPosition((width - boxWidth) / 2, (height - boxHeight) / 2);
  }

  private _addText(content: string): void {
    let y = rt.gGameHeight / 2 + px(this._layout.textY);
    for (const line of content.split('\n').slice(0, LINES)) {
      const text = new OText(line, false, px(TEXT_SIZE));
      text.setColor(host.SALColor(0, 0, 0, 255));
      text.setPosition((rt.gGameWidth - text.textWidth) / 2, y);
      this.addChild(text);
      y += text.textHeight;
    }
  }

  private _addButton(
    picture: string,
    label: string,
    [x, y]: [x: number, y: number],
    onClick: () => void,
    color: ReturnType<typeof host.SALColor>,
  ): void {
    const button = new ONButton(picture, picture, label);
    this.addChild(button);
    const [width, height] = this._layout.button;
    button.setSizeGrid(this._layout.buttonEdges, px(width), px(height));
    button.setPosition(rt.gGameWidth / 2 + px(x), rt.gGameHeight / 2 + px(y));
    button.setTextSize(px(LABEL_SIZE));
    button.setTextColor(color);
    button.addClick(onClick);
  }

  update(): void {}
}
