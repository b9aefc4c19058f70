import { STATIC_RES } from '../resources/STATIC_RES';
import { SALInterface } from '../sal/SALInterface';
import { across, down } from './designPixels';
import { LAdaptText } from './LAdaptText';
import { LEventListener } from './LEventListener';
import { LSprite } from './LSprite';
import { charactersOf } from './textMarkup';
import { WindowStatic } from './WindowStatic';

const WHITE = [255, 255, 255];
const LINE_HEIGHT = 1.25;
/** Design pixels. */
const TITLE_WIDTH = 330;
const CONTENT_WIDTH = 540;
const CONTENT_LINES = 2;

/** Where a card stands: with its bottom edge ("top") or its top edge ("bottom") at `y`, a fraction of the screen. */
export interface CardPosition {
  y: number;
  position: string;
}

/** A card that slides in from the left to introduce a term, stays for a while and fades away. */
export class TermIntroduction extends LEventListener {
  /** Times in milliseconds; the card's place as fractions of the screen, all else in design pixels. */
  readonly data = {
    waitTime: 3000,
    fadeOutTime: 1000,
    slideInTime: 300,
    /** From one card of a queue to the next. */
    waitNextTime: 500,
    moveUpTime: 300,
    x: across(-105),
    y: down(623),
    termTitleX: 149,
    termTitleY: 45,
    termTitleSize: 46,
    termContentX: 149,
    termContentY: 126,
    termContentSize: 32,
  };
  readonly baseScale = WindowStatic.BASE_RATIO_SCALE;
  /** The background; the card can be placed once it has loaded. */
  readonly bg = new LSprite();

  private readonly _title = new LAdaptText('', WHITE);
  private readonly _content = new LAdaptText('', WHITE);
  private _timeout: number | null = null;
  private _isMoveUp = false;

  constructor() {
    super();
    this.visible = false;
    this.bg.scale = this.baseScale;
    for (const part of [this.bg, this._title, this._content]) this.addChild(part);
    this.bg.src = STATIC_RES.get('engine/termUI/termBackground.png');
  }

  /** Takes the term's name and its explanation, cut to what the card has room for. */
  setTextProperties(title: string, content: string): void {
    const { data, baseScale, _title, _content } = this;
    _title.text = title;
    _title.fontSize = data.termTitleSize * baseScale;
    _title.lineHeight = LINE_HEIGHT;
    _title.convertEffectText(TITLE_WIDTH * baseScale);
    this._place(_title, data.termTitleX, data.termTitleY);

    const size = data.termContentSize * baseScale;
    const lines = _content.getCalcultedText(content, size, 0, CONTENT_WIDTH * baseScale);
    const isLong = lines.length > CONTENT_LINES;
    _content.text = isLong ? shorten(lines.slice(0, CONTENT_LINES).join('\n')) : content;
    this._place(_content, data.termContentX, data.termContentY);
  }

  /** Puts the card beyond the left edge of the screen. */
  initPos(): void {
    this.x = -this.width / WindowStatic.SCREEN_WIDTH;
    this.y = this.data.y;
  }

  refreshPositionY({ y, position }: CardPosition): void {
    if (position === 'top') this.data.y = y - this._ownHeight;
    else if (position === 'bottom') this.data.y = y;
    else this.data.y = this.y;
    this.initPos();
  }

  slideIn(): void {
    const { x, y, slideInTime } = this.data;
    this.visible = true;
    this.showAllText();
    this.autoDispose();
    this.alpha = 0;
    this.moveTo(x, y, slideInTime);
    this.fadeTo(1, slideInTime, () => {
      this._alpha = 1;
    });
  }

  /** Makes room for the next card. */
  moveUp(): void {
    this._isMoveUp = true;
    this._rise(this.data.moveUpTime);
  }

  /** Has the card leave after its time. */
  autoDispose(): void {
    const { waitTime, fadeOutTime } = this.data;
    this.clearTime();
    this._timeout = SALInterface.SAL_setTimeout(() => {
      this._timeout = null;
      if (!this._isMoveUp) this._rise(fadeOutTime);
      this.fadeTo(0, fadeOutTime, () => {
        this._alpha = 0;
      });
    }, waitTime);
  }

  showAllText(): void {
    this._title.showAllText();
    this._content.showAllText();
  }

  clearTime(): void {
    SALInterface.SAL_clearTimeout(this._timeout);
    this._timeout = null;
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.clearTime();
    this.visible = false;
    super.dispose();
  }

  /** As a fraction of the screen. */
  private get _ownHeight(): number {
    return this.height / WindowStatic.SCREEN_HEIGHT;
  }

  private _rise(time: number): void {
    this.moveTo(this.data.x, this.data.y - this._ownHeight, time);
  }

  private _place(text: LAdaptText, x: number, y: number): void {
    text.x = across(x);
    text.y = down(y);
  }
}

/** Three dots take the room of two characters. */
function shorten(text: string): string {
  return `${charactersOf(text).slice(0, -2).join('')}...`;
}
