import { dialogPixels } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ODisplayObject } from '../display/ODisplayObject';
import { OText } from '../display/OText';
import { whenMeasured } from '../display/whenMeasured';
import { awaitPictures } from '../runtime/awaitPictures';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import { Tips } from './Tips';

/** The host keeps the splash's pictures apart. */
const CHANNEL = 4;
const HEAD_TURN_MS = 768;
const FLOAT_MS = 64;
const TEXT_SIZE = 16;
/** How far the logo floats from its place, in pixels. */
const FLOAT_WAY = 10;
/** Of the evening that the splash shows, until its picture has come. */
const DUSK = '#212b4f';

/** The parts of the bar. */
interface Bar {
  frame: OBitmap;
  fill: OBitmap;
  head: OBitmap;
  text: OText;
  fillWidth: number;
}

/** Within the splash, below its bar. */
const DUSK_LEVEL = -3;
const GROUND_LEVEL = -2;
const ADVERT_LEVEL = -1;
/** What a finger hits with ease. */
const TAP_HEIGHT = 44;

/** What a start shows until the work is there: an advert or a logo, and how far it has come. */
export class Splash extends OContainer {
  /** Its picture may never come: nobody waits for it. */
  private _advert: OBitmap | undefined;
  private _bar: Bar | undefined;
  /** Go with the bar. */
  private readonly _moving: ODisplayObject[] = [];
  private _barY = 0;
  private _floating: number | null = null;
  private _isOver = false;

  constructor() {
    super(rt.gGameWidth, rt.gGameHeight);
    const dusk = host.SALGraphic(0, [0, 0, rt.gGameWidth, rt.gGameHeight], get16Color(DUSK))!;
    this.addChild(dusk);
    this.setChildIndex(dusk, DUSK_LEVEL);
    const ground = this._add(new OBitmap(paths.splashBG), 0, 0);
    ground.setSize(rt.gGameWidth, rt.gGameHeight);
    ground.setIndex(GROUND_LEVEL);
  }

  private _add<T extends ODisplayObject>(child: T, x: number, y: number): T {
    this.addChild(child);
    child.setPosition(x, y);
    return child;
  }

  /** The platform has closed its players; a picture says so. */
  blockViewShow(url: string): void {
    if (url) this._addInMiddle(url);
  }

  private _addInMiddle(url: string): OBitmap {
    const { gGameWidth, gGameHeight } = rt;
    const picture = new OBitmap(url);
    picture.successCB = () =>
      picture.setPosition((gGameWidth - picture.width) >> 1, (gGameHeight - picture.height) >> 1);
    picture.successCB();
    this.addChild(picture);
    picture.setIndex(ADVERT_LEVEL);
    return picture;
  }

  /** Begins to tell the progress, with an advert when there is one. */
  loadAss(picture: string, link: string): void {
    if (picture) {
      this._advert = this._addInMiddle(picture);
      this._advert.addEvent('click', () => host.SAL_openWebView(link));
    }
    const parts = ['pbg.png', 'pf.png', 'ph.png', 'logo.png'].map(name => paths.splashLoading + name);
    const reported = (progress: number) => {
      if (progress !== 1 || this._isOver) return;
      const pictures = parts.map(address => new OBitmap(address));
      whenMeasured(pictures, () => this._build(pictures));
    };
    awaitPictures(parts, reported, CHANNEL);
  }

  private _build(pictures: OBitmap[]): void {
    for (const picture of pictures) {
      if (this._isOver) picture.dispose();
      // The splash is over before it would come.
      else if (!picture.width) picture.setUrl('');
    }
    if (this._isOver) return;
    const [frame, fill, head, logo] = pictures;
    this._showBar(frame, fill, head);
    if (!this._advert) this._showLogo(logo);
    this._showTip(frame);
  }

  private _showBar(frame: OBitmap, fill: OBitmap, head: OBitmap): void {
    const { gGameWidth: width, gGameHeight: height } = rt;
    const isWide = width > height;
    const low = isWide ? (width <= 960 ? 451 : height / 2 + 260) : height <= 960 ? 798 : 840;
    this._barY = low - (this._advert ? 0 : isWide ? 116 : 266);
    this._add(frame, (width - frame.width) >> 1, this._barY);
    const fillX = frame.x + ((frame.width - fill.width) >> 1);
    const fillY = this._barY + ((frame.height - fill.height) >> 1);
    const fillWidth = fill.width;
    const { height: fillHeight } = fill;
    this._add(fill, fillX, fillY).clip(0, 0, 0, fillHeight);
    fill.height = fillHeight;
    this._add(head, fillX, fillY + (fillHeight >> 1)).setAnchor(0.5, 0.5);
    head.rotateImage(360, HEAD_TURN_MS, 0, 0, true);
    const text = new OText('0%', false, dialogPixels(TEXT_SIZE));
    text.setColor(get16Color('#D0D0D0'));
    this._add(text, 0, 0);
    this._bar = { frame, fill, head, text, fillWidth };
    this._moving.push(frame, fill, head);
    this._placeText(this._bar);
  }

  private _placeText({ frame, text }: Bar): void {
    text.setPosition(frame.x + frame.width + 10, this._barY + ((frame.height - text.textHeight) >> 1));
  }

  private _showLogo(logo: OBitmap): void {
    const rest = this._barY - 100;
    let down = 1;
    this._add(logo, (rt.gGameWidth - logo.width) >> 1, rest);
    this._moving.push(logo);
    this._floating = host.SAL_setInterval(() => {
      if (Math.abs(logo.y - rest) > FLOAT_WAY) down = logo.y > rest ? -1 : 1;
      logo.setPosition(logo.x, logo.y + down);
    }, FLOAT_MS);
  }

  private _showTip(frame: OBitmap): void {
    const tip = new OText(Tips[Math.floor(Math.random() * Tips.length)], false, dialogPixels(TEXT_SIZE));
    tip.setColor(get16Color('#FFFFFF'));
    const y = frame.y + (this._advert ? 50 : 60);
    this._add(tip, (rt.gGameWidth - Math.trunc(tip.textWidth)) / 2, y);
    this._moving.push(tip);
  }

  /** 0 to 1; asked every frame. At 1 the splash ends, or waits for a tap that takes leave of an advert. */
  setProgress(value: number): void {
    const bar = this._bar;
    if (!bar) return;
    const part = Math.min(1, value);
    bar.text.setText(`${Math.trunc(part * 100)}%`);
    this._placeText(bar);
    bar.fill.clip(0, 0, Math.trunc(part * bar.fillWidth), bar.fill.height);
    bar.head.setPosition(bar.fill.x + bar.fillWidth * part, bar.head.y);
    if (part === 1) this._complete(bar.text);
  }

  private _complete(text: OText): void {
    this._endMoving();
    const isPhone = GloableData.getInstance().isMobile() && !rt.isM;
    if (isPhone || !this._advert?.width) {
      this.endSplash();
      return;
    }
    text.setText('点击任意位置进入');
    text.setPosition((rt.gGameWidth - text.textWidth) >> 1, this._barY);
    // The background may have failed to load: the splash itself takes the tap.
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    // An advert may be as large as the screen: the words lead in all the same.
    const words = this._add(new OContainer(), 0, text.y - ((TAP_HEIGHT - text.textHeight) >> 1));
    words.setSize(rt.gGameWidth, TAP_HEIGHT);
    for (const door of [this, words]) door.addEvent('click', () => this.endSplash());
  }

  private _endMoving(): void {
    host.SAL_clearInterval(this._floating);
    for (const part of this._moving.splice(0)) this.removeChild(part);
    this._bar = undefined;
  }

  endSplash(): void {
    if (this._isOver) return;
    rt.gLoadAssets?.endScene();
    this.dispose();
  }

  override dispose(): void {
    this._isOver = true;
    host.SAL_clearInterval(this._floating);
    super.dispose();
    rt.splash = null;
  }
}
