/*
 * Builds the page for a chapter's end once, in its constructor, from the data that `EndView` put
 * together. Children are added from back to front: picture, veil, three lines of text, then the
 * button with its label. Places are given in design pixels, while sizes are multiplied by
 * `BASE_RATIO_SCALE`.
 */
import { LAdaptText } from '../../../root/LAdaptText';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { getEndChapters } from '../../coreReports';
import { rebackTitle } from '../../coreStart';
import { CustomItem } from '../../customUI/CustomItem';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import type { EndingData } from './EndView';

const VEIL = [10, 12, 24, 212];
const WHITE = [255, 255, 255];
const GOLD = [255, 214, 140];
const PALE = [200, 206, 224];
const BUTTON = [255, 255, 255, 40];

/** Design pixels. */
const TEXT_WIDTH = 900;
/**
 * The radius is half the height, so both ends of the button are half circles.
 */
const BUTTON_BOX = { width: 440, height: 124, radius: 62, y: 1240 };

/** Tells what the reader has reached, over a picture of the last screen, and leads back to the start. */
export class EndingPage extends LSprite {
  constructor({ chapterInfo, endInfo, screenShot }: EndingData) {
    super();
    this._addScreen(screenShot);
    const name = chapterInfo?.chapter_name ?? '';
    const { endType, title, tips } = endInfo;
    this._addLine(title, 40, PALE, 640);
    // Without a kind of ending, the chapter's name stands alone and no colon is left over.
    this._addLine(endType ? `${endType}：${name}` : name, 76, GOLD, 730);
    // A state without a tip, or with an empty one, shows the progress instead.
    this._addLine(tips || this._progress(), 38, WHITE, 960);
    this._addButton('从头开始', () => rebackTitle());
  }

  /** The last screen, darkened; what lies below gets no taps. */
  private _addScreen(address: string): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const picture = new LSprite();
    // Listens before `src` is set, so that a picture which loads at once isn't missed.
    picture.addEventListener(LSprite.LOAD_COMPLETE, () => {
      if (!picture.src) return;
      // Each axis gets its own scale, so the picture fills the screen exactly and is stretched if
      // its proportions differ. One of 675 by 1200 on a screen of 1080 by 1920 gets 1.6 for both.
      picture.scaleX = SCREEN_WIDTH / picture.width;
      picture.scaleY = SCREEN_HEIGHT / picture.height;
    });
    this.addChild(picture);
    picture.src = address;
    const veil = new LSprite();
    veil.drawGraphic(VEIL, SCREEN_WIDTH, SCREEN_HEIGHT);
    veil.mouseEnable = true;
    this.addChild(veil);
  }

  /** Of the work's endings, how many were reached on this device. */
  private _progress(): string {
    const endings = ChapterInfoList.instance.getEndChapter() ?? [];
    let reached = 0;
    // The count must be ready when the text is put together, so this needs a callback that runs at
    // once. Going through the work's own endings keeps ids that aren't among them out of the
    // count: endings 1 and 2 with 1 and 9 saved give 1/2.
    getEndChapters(ids => {
      reached = endings.filter(({ chapter_id }) => ids.includes(chapter_id)).length;
    });
    return `已达成结局 ${reached}/${endings.length}`;
  }

  /** A centred text; its place and size are design pixels. */
  private _addLine(text: string, size: number, colour: readonly number[], y: number): void {
    const line = new LAdaptText('', colour, size * WindowStatic.BASE_RATIO_SCALE);
    line.maxWidth = TEXT_WIDTH * WindowStatic.BASE_RATIO_SCALE;
    line.text = `#p[c]${text}`;
    // Centres the text's box, not the text: with a design width of 1080 it starts at 90.
    line.innerX = (WindowStatic.BASE_UI_WIDTH - TEXT_WIDTH) / 2;
    line.innerY = y;
    line.showAllText();
    this.addChild(line);
  }

  private _addButton(text: string, onTap: () => void): void {
    const { width, height, radius, y } = BUTTON_BOX;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const button = new LSprite();
    button.drawGraphic(BUTTON, width * scale, height * scale, 1, 'roundRectangle', radius * scale);
    button.innerX = (WindowStatic.BASE_UI_WIDTH - width) / 2;
    button.innerY = y;
    button.mouseEnable = true;
    button.addEventListener(LSprite.CLICK, () => {
      // The sound comes first, since the action may lead away from this page.
      CustomItem.PlaySysBtnSe();
      onTap();
    });
    this.addChild(button);
    // The label is a sibling added after the button, so it lies above it and is placed from the
    // page's top: 1240 + 34 = 1274.
    this._addLine(text, 44, WHITE, y + 34);
  }
}
