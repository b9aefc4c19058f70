import { down } from '../../root/designPixels';
import { LAdaptText } from '../../root/LAdaptText';
import { LDisplayObject } from '../../root/LDisplayObject';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';

const WIDTH = 270;
const HEIGHT = 86;
const RADIUS = 6;
const FONT_SIZE = 50;

/** The work's number, in the upper left corner. */
export class WorkNumber extends LDisplayObject {
  constructor(wIndex: string | number) {
    super();
    const { BASE_RATIO_SCALE, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    this.scale = BASE_RATIO_SCALE;
    this.y = down(50);
    const plate = new LSprite();
    plate.drawBorderRadiusRect(RADIUS, WIDTH, HEIGHT, [0, 0, 0, 255]);
    plate.alpha = 0.5;
    const label = new LAdaptText(`ID: ${wIndex}`, [255, 255, 255, 255], FONT_SIZE);
    label.alpha = 0.7;
    label.showAllText();
    label.x = Math.abs(WIDTH - label.textWidth) / 2 / SCREEN_WIDTH;
    label.y = Math.abs(HEIGHT - label.textHeight) / 2 / SCREEN_HEIGHT;
    this.addChild(plate);
    this.addChild(label);
  }
}
