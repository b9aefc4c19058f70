import { dialogPixels } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { stopSpeedRead } from '../runtime/input';
import { paths } from '../runtime/ResPaths';

const LEVEL = 9999;
/** Frames in which most pictures come: a cover for so long would only flash. */
const UNSEEN = 30;

/** Covers the screen while its pictures load, and says how many have come once that takes long. */
export class SVLoad extends OContainer {
  isLoad = false;
  private _frames = 0;
  private readonly _text = new OText('0%', false, dialogPixels(30));

  constructor() {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    const ground = new OBitmap(paths.autoSaveMaskPath);
    this.addChild(ground);
    ground.setSize(rt.gGameWidth, rt.gGameHeight);
    this._text.setColor(get16Color('#ffffff'));
    this.addChild(this._text);
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    this.addEvent('touchUp', stopSpeedRead);
    this.addEvent('touchCancel', stopSpeedRead);
    this._centerText();
    this.setVisible(false);
  }

  /** From now on nothing below hears touches. */
  show(): void {
    if (!this.isLoad) {
      this._frames = 0;
      this.setAlpha(0);
    }
    this.isLoad = true;
    this.setVisible(true);
  }

  /** 0 to 1; with 1 the cover goes. */
  updateProcess(value: number): void {
    if (value === 1) {
      this.loadFinish();
      return;
    }
    this._text.setText(`加载中...${Math.trunc(value * 100)}%`);
    this._centerText();
  }

  loadFinish(): void {
    this.isLoad = false;
    this.setVisible(false);
  }

  update(): void {
    if (++this._frames === UNSEEN) this.setAlpha(1);
  }

  private _centerText(): void {
    const { textWidth, textHeight } = this._text;
    this._text.setPosition((rt.gGameWidth - textWidth) >> 1, (rt.gGameHeight - textHeight) >> 1);
  }
}
