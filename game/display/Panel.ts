import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { paths } from '../runtime/ResPaths';
import { dialogScale } from './dialogPixels';
import { OBitmap } from './OBitmap';
import { OContainer } from './OContainer';
import type { ODisplayObject } from './ODisplayObject';
import { ONButton } from './ONButton';
import { OText, PLAYER_FONT } from './OText';

const INK = '#000000';
const TEXT_SIZE = 20;
const LABEL_SIZE = 18;

/** What keeps its size when a ground is stretched: its round corners, and the band at its head. */
const GROUND_EDGES = [10, 10, 52, 10];
const BUTTON_EDGES = [8, 8, 8, 8];

/** A button that goes on is lit; one that turns back, or has nothing to go on with, is dark. */
const BUTTONS = {
  lit: { picture: 'autoSaveJxPath', ink: '#ffffff' },
  dark: { picture: 'autoSaveKsPath', ink: '#feac2c' },
  cross: { picture: 'SHOP_LOCK_CLOSE', ink: INK },
} as const;

type Box = readonly [x: number, y: number, width: number, height: number];

/**
 * Asks or tells the reader something: a shade over all that is on show, in its middle a panel, and on that texts and
 * buttons. Places count from the middle of the screen, in pixels of a work whose shorter side has 540.
 */
export class Panel extends OContainer {
  constructor(
    width: number,
    height: number,
    picture = paths.autoSaveBgPath,
    private readonly _scale = dialogScale(),
  ) {
    super(rt.gGameWidth, rt.gGameHeight);
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    const shade = new OBitmap(paths.autoSaveMaskPath);
    this.addChild(shade);
    shade.setSize(rt.gGameWidth, rt.gGameHeight);
    this.addGround(picture, [-width / 2, -height / 2, width, height]);
  }

  /** Puts it on the canvas. */
  showAt(level: number): void {
    this.parent = rt.g;
    this.setIndex(level);
  }

  px = (length: number): number => Math.round(length * this._scale);

  /** A picture that is stretched as panels are. */
  addGround(picture: string, [x, y, width, height]: Box): void {
    const ground = new OBitmap(picture);
    ground.setSizeGrid(GROUND_EDGES, width, height);
    ground.setScale(this._scale, this._scale);
    this._add(ground, x, y);
  }

  addPicture(picture: string, [x, y, width, height]: Box): void {
    const shown = new OBitmap(picture);
    shown.setSize(this.px(width), this.px(height));
    this._add(shown, x, y);
  }

  /** A text in the middle of its line. */
  addText(content: string, y: number, size = TEXT_SIZE): OText {
    const text = new OText(content, false, this.px(size));
    text.setColor(get16Color(INK));
    this.addInMiddle(text, y);
    return text;
  }

  /** A text of several lines, each in the middle. */
  addLines(lines: readonly string[], y: number, spacing = 1): void {
    let top = y;
    for (const line of lines) top += (this.addText(line, top).textHeight * spacing) / this._scale;
  }

  addButton(
    kind: keyof typeof BUTTONS,
    label: string,
    [x, y, width, height]: Box,
    onClick: () => void,
  ): ONButton {
    const { picture, ink } = BUTTONS[kind];
    const button = new ONButton(paths[picture], paths[picture], label);
    button.setSizeGrid(BUTTON_EDGES, this.px(width), this.px(height));
    button.setFont(PLAYER_FONT);
    button.setTextSize(this.px(LABEL_SIZE));
    button.setTextColor(get16Color(ink));
    button.settle();
    button.addClick(onClick);
    this._add(button, x, y);
    return button;
  }

  /** What a panel has of its own kind. */
  addInMiddle(part: ODisplayObject, y: number): void {
    this._add(part, 0, y);
    this.center(part);
  }

  private _add(part: ODisplayObject, x: number, y: number): void {
    this.addChild(part);
    part.setPosition(
      Math.floor(rt.gGameWidth / 2 + x * this._scale),
      Math.floor(rt.gGameHeight / 2 + y * this._scale),
    );
  }

  /** Moves a part to the middle of its line, or its own middle to a height. */
  center(part: ODisplayObject, y?: number): void {
    const { width, height } = part;
    const top = y === undefined ? part.y : rt.gGameHeight / 2 + y * this._scale - height / 2;
    part.setPosition(Math.floor((rt.gGameWidth - width) / 2), Math.floor(top));
  }

  override dispose(): void {
    if (this.parent instanceof OContainer) this.parent.removeChild(this);
    else super.dispose();
  }
}
