import { LAdaptText } from '../../../../root/LAdaptText';
import type { TextColor } from '../../../../root/LBaseText';
import { LSprite } from '../../../../root/LSprite';
import { isCharacter } from '../../../../root/textRecords';
import { WindowStatic } from '../../../../root/WindowStatic';
import { findLast } from '../../../../utils/lists';
import { ReplayViewData } from '../../../data/ReplayViewData';
import { NqSceneDataManager } from '../../components/nq_scene/NqSceneDataManager';
import { RowType, type StoryRow, storyRow } from './storyRow';

const MENU = 'nq_menu';
const LINES = 6;
const LINE_HEIGHT = 1.4;
const ELLIPSIS = '...';
/** Design pixels, on a screen of this width or, where that is wider than the design, this height. */
const FONT_SIZE = 40;
const TEXT_WIDTH = 883 * 0.92;
const SCREEN = { width: 1100, height: 2200 };

const COLOURS: Record<number, string> = {
  [RowType.TALK]: 'talk',
  [RowType.CHOICE]: 'diff',
  [RowType.CAPTION]: 'cg',
};

interface Entry {
  row: StoryRow;
  text: LAdaptText;
}

/** The newest lines of the backlog, in six lines of text. It doesn't follow the story. */
export class StoryBackExtendView extends LSprite {
  private _scaleOfText = 1;

  init(): void {
    const { IS_WIDTH, SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this._scaleOfText = IS_WIDTH ? SCREEN_HEIGHT / SCREEN.height : SCREEN_WIDTH / SCREEN.width;
    const pitch = LINE_HEIGHT * FONT_SIZE * this._scaleOfText;
    const entries = this._newest();
    let line = 0;
    const draw = (text: LAdaptText) => {
      const lines = linesOf(text);
      text.y = (line * pitch) / SCREEN_HEIGHT;
      text.showStory();
      this.addChild(text);
      line += lines;
    };
    for (const [at, { row, text }] of entries.entries()) {
      if (row.name) {
        const name = this._layOut(row.name, colourOf(row, 'name'));
        this._cut(name, 1);
        draw(name);
      }
      if (at === entries.length - 1 && line < LINES) this._cut(text, LINES - line);
      draw(text);
    }
    // The parent measures in design pixels.
    const surplus = Math.max(line - LINES, 0) * pitch;
    this.y = -surplus / BASE_RATIO_SCALE / SCREEN_HEIGHT;
  }

  /** As many of the last lines as fill the view, oldest first. */
  private _newest(): Entry[] {
    const entries: Entry[] = [];
    const items = ReplayViewData.instance.getAllData();
    for (let at = items.length - 1, lines = 0; at >= 0 && lines <= LINES; at--) {
      const row = storyRow(items[at]);
      if (!row) continue;
      const text = this._layOut(row.text, colourOf(row, 'text'));
      entries.unshift({ row, text });
      lines += linesOf(text) + (row.type === RowType.TALK ? 1 : 0);
    }
    return entries;
  }

  private _layOut(words: string, colour?: TextColor): LAdaptText {
    const text = new LAdaptText(words, colour, FONT_SIZE * this._scaleOfText);
    text.maxWidth = TEXT_WIDTH * this._scaleOfText;
    text.lineHeight = LINE_HEIGHT;
    text.isStory = true;
    text.anasylseText();
    return text;
  }

  /** Ends a text with "..." where there is no room for more lines. */
  private _cut(text: LAdaptText, lines: number): void {
    if (linesOf(text) <= lines) return;
    const kept = text.textLine.filter(isCharacter).filter(({ lineNum }) => lineNum < lines);
    const ellipsis = new LAdaptText(ELLIPSIS, undefined, text.fontSize);
    if (kept.length > 1 && kept.at(-1)!.width < ellipsis.width) kept.pop();
    ellipsis.dispose();
    const last = kept.pop();
    text.textLine = last ? [...kept, { ...last, text: ELLIPSIS }] : [];
  }
}

function linesOf({ textLine }: LAdaptText): number {
  const last = findLast(textLine, isCharacter);
  return last ? last.lineNum + 1 : 0;
}

function colourOf({ type }: StoryRow, part: 'name' | 'text'): string | undefined {
  const colours = NqSceneDataManager.getScene(MENU)?.STATIC_DATA.storyBackExtend;
  return colours?.[COLOURS[type]]?.[part]?.attributes?.fontColor;
}
