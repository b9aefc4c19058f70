import type { HostTouch } from '../../../../../host/HostApi';
import { LAdaptText } from '../../../root/LAdaptText';
import { LClipBox } from '../../../root/LClipBox';
import { LClipList } from '../../../root/LClipList';
import { LSprite } from '../../../root/LSprite';
import { Timer } from '../../../root/Timer';
import { WindowStatic } from '../../../root/WindowStatic';
import type { PageBehind } from '../ExButton/PageBehind';
import { ArticleItem } from './ArticleItem';
import type { ArticleColour } from './articleLook';

/** What stays free beside the list, in screen pixels. */
const SIDE_MARGINS = 80;

// Design pixels
const TITLE_SIZE = 70;
const TEXT_SIZE = 48;
const BAND_HEIGHT = 500;
const TOP_PADDING = 20;
/** Above a name: so it's seen which text belongs to it. */
const COMMENT_GAP = 52;
/** Between a head and the name beside it, in the head's own pixels. */
const HEAD_GAP = 80;

const HEAD_SCALE = 0.4;
/** As a multiple of the size. */
const LINE_HEIGHT = 1.5;
const TITLE_LINES = 2;

/** How a text is written; `isTitle` in large letters, without codes and with breaks anywhere. */
interface TextStyle {
  colour: ArticleColour | string;
  isTitle?: boolean;
  /** What is beyond is cut off. */
  mostLines?: number;
}

/** The part of an article that is scrolled: pictures and texts in the order in which they come. */
export class ArticleBody extends LClipList implements PageBehind {
  private _isChanged = false;

  constructor(height: number) {
    super(WindowStatic.SCREEN_WIDTH - SIDE_MARGINS, height, true, [TOP_PADDING, 0, 0, 0]);
    this.x = SIDE_MARGINS / 2 / WindowStatic.SCREEN_WIDTH;
    this.setHeight(height);
    this.srcollViewY = 0;
  }

  /** In screen pixels; what lies below can be scrolled into view. */
  setHeight(height: number): void {
    // The list takes the padding off, although only the first item keeps it.
    this.resize(this.containerWidth, height + TOP_PADDING);
  }

  /** Scrolls to a place as soon as all is laid out, but not beyond the end; without one it stays where it is. */
  stayAt(place = this.srcollViewY): void {
    Timer.instance.callLater(() => {
      if (!this._isDispose) this.srcollViewY = Math.max(place, Math.min(this.getBottomY(), 0));
    });
  }

  press(touch: HostTouch): void {
    this._tdown(touch);
  }

  drag(touch: HostTouch): void {
    this._tmove(touch);
  }

  handleTouchUp(touch: HostTouch): void {
    this._tup(touch);
  }

  addTitle(title: string, colour: ArticleColour | string): void {
    this._add(new ArticleItem(), this._write(title, { colour, isTitle: true, mostLines: TITLE_LINES }));
  }

  addSender(sender: string, colour: ArticleColour): void {
    this._add(new ArticleItem(), this._write(sender, { colour, mostLines: 1 }));
  }

  /** A text with its codes. A caption of a single line stands in the middle, unless it says where it stands. */
  addText(source: string, text: string, colour: ArticleColour, isCaption = false): void {
    const item = new ArticleItem(source);
    const label = this._write(text, { colour });
    if (isCaption && label.lineNum === 0 && !text.includes('#p[')) {
      label.x = (this.containerWidth - label.width) / 2 / WindowStatic.SCREEN_WIDTH;
    }
    this._add(item, label);
    // A hidden text takes no room.
    if (text.includes('#h')) item.itemHeight = 0;
  }

  addBlankLines(source: string, count: number): void {
    const item = new ArticleItem(source);
    this._append(item);
    this._resize(item, count * lineHeight(TEXT_SIZE));
  }

  /** The speaker of the text that follows, with a head when there is a picture of it. */
  addName(source: string, name: string, colour: ArticleColour | string, head?: string | null): void {
    const item = new ArticleItem(source);
    const label = this._write(name, { colour });
    item.itemSpace = COMMENT_GAP;
    item.addChild(label);
    this._append(item);
    const standAlone = () => {
      label.y = label.height / 2 / WindowStatic.SCREEN_HEIGHT;
      this._resize(item, label.height);
    };
    if (!head) {
      standAlone();
      return;
    }
    const picture = new LSprite();
    const scale = HEAD_SCALE * WindowStatic.BASE_RATIO_SCALE;
    picture.scale = scale;
    picture.visible = false;
    label.visible = false;
    item.addChild(picture);
    this._whenLoaded(picture, isThere => {
      label.visible = true;
      if (!isThere) {
        standAlone();
        return;
      }
      const height = picture.height * scale;
      picture.visible = true;
      label.x = ((picture.width + HEAD_GAP) * scale) / WindowStatic.SCREEN_WIDTH;
      label.y = (height - label.height) / 2 / WindowStatic.SCREEN_HEIGHT;
      this._resize(item, height);
    });
    picture.src = head;
  }

  /** A band that the picture fills, whatever its size. It keeps its room until the picture has come, or failed. */
  addPicture(source: string, address: string, loaded?: () => void): void {
    const { SCREEN_HEIGHT, SCREEN_WIDTH, BASE_RATIO_SCALE, BASE_RATIO_X } = WindowStatic;
    const width = this.containerWidth;
    const height = BAND_HEIGHT * BASE_RATIO_SCALE;
    const item = new ArticleItem(source);
    const band = new LClipBox(width, height);
    const picture = new LSprite();
    picture.visible = false;
    item.addChild(band);
    band.addChild(picture);
    this._append(item);
    this._resize(item, height);
    this._whenLoaded(picture, isThere => {
      if (isThere) {
        const scale = Math.max(width / picture.width, height / picture.height);
        const below = height - picture.height * scale;
        // On a wide screen more of the upper part shows.
        const top = below / 2 + (BASE_RATIO_X / 2) * SCREEN_HEIGHT;
        picture.scale = scale;
        picture.x = (width - picture.width * scale) / 2 / SCREEN_WIDTH;
        picture.y = Math.min(top, 0) / SCREEN_HEIGHT;
        picture.visible = true;
      }
      loaded?.();
    });
    picture.src = address;
  }

  /** Where the first item of a node begins, as a fraction of the screen's height; 0 when there is none. */
  topOf(source: string): number {
    return this.items?.find(item => (item as ArticleItem).source === source)?.y ?? 0;
  }

  /** Takes all items away. */
  clear(): void {
    this.removeIndexToLast(0);
  }

  private _write(text: string, { colour, isTitle = false, mostLines }: TextStyle): LAdaptText {
    const size = isTitle ? TITLE_SIZE : TEXT_SIZE;
    const label = new LAdaptText(text, colour, size * WindowStatic.BASE_RATIO_SCALE, !isTitle);
    label.lineHeight = LINE_HEIGHT;
    label.maxWidth = this.containerWidth;
    if (!mostLines) label.mergeCommonText();
    else if (label.height > (mostLines + 0.5) * lineHeight(size)) {
      // A little more than the lines take, so that no rounding loses one.
      label.convertEffectText(this.containerWidth, (mostLines + 0.5) * lineHeight(size));
      label.height = mostLines * lineHeight(size);
    }
    label.showAllText();
    return label;
  }

  private _add(item: ArticleItem, label: LAdaptText): void {
    item.addChild(label);
    item.itemWidth = label.width;
    item.itemHeight = label.height;
    this._append(item);
  }

  private _append(item: ArticleItem): void {
    this.addItem(item);
    this._layLater();
  }

  private _resize(item: ArticleItem, height: number): void {
    item.itemWidth = this.containerWidth;
    item.itemHeight = height;
    this._layLater();
  }

  /** Calls back once: a picture that can't be had has no size. */
  private _whenLoaded(picture: LSprite, done: (isThere: boolean) => void): void {
    picture.addEventListener(LSprite.LOAD_COMPLETE, () => done(picture.width > 0 && picture.height > 0));
    picture.addEventListener(LSprite.LOAD_ERROR, () => done(false));
  }

  /** A whole chapter may come within one frame: it's laid out once, at the frame's end. */
  private _layLater(): void {
    if (this._isChanged) return;
    this._isChanged = true;
    Timer.instance.callLater(() => {
      if (this._isDispose) return;
      this._isChanged = false;
      this.drawItems();
    });
  }
}

/** Screen pixels that a line of letters of a size (in design pixels) takes. */
const lineHeight = (size: number) => size * LINE_HEIGHT * WindowStatic.BASE_RATIO_SCALE;
