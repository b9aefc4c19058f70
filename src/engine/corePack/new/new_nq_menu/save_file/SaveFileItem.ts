import { environment } from '../../../../config/environment';
import { replaceEffectText } from '../../../../utils/textCodes';
import type { BacklogItem } from '../../../data/ReplayViewData';
import { EndTimeUtil } from '../../../ending/Mgr/EndTimeUtil';
import type { StoredRecord } from '../../../SaveLoad/SaveRecord';
import type { NqStoryLabel } from '../../new_nq_ui/NqStoryLabel';
import { RowItem } from '../RowItem';

/** Design pixels, for a label that has no size of its own. */
const FONT_SIZE = 40;

const withSpeaker = (name: string, text: string) => (name.trim() && text ? `【${name}】\n${text}` : text);

/** A save may be damaged in one place, and is worth listing all the same. */
const textOrNone = (value: unknown): string => (typeof value === 'string' ? value : '');

/** A save in a list: its picture, its chapter, the lines that led up to it and its time. */
export class SaveFileItem extends RowItem<StoredRecord> {
  override onAddToStage(): void {
    super.onAddToStage();
    this.showParts({ cover: false });
  }

  /** What it shows already isn't drawn again. */
  override renderData({ viewData, playBackArr }: StoredRecord): void {
    const { title, name, word, time, src } = viewData ?? {};
    const picture = this.part('screenShotSp');
    const address = textOrNone(src) || environment.looks.savePicture;
    if (picture && picture.src !== address) picture.src = address;
    this.writeParts({
      chapterNameLabel: textOrNone(title).replace(/[\r\n]/g, ''),
      saveDateLabel: this.getCurTime(time),
    });
    if (this.$itemIndex > 0) this.hideFirstLabel();
    const label = this.part<NqStoryLabel>('saveValueLabel');
    if (!label) return;
    const saved = withSpeaker(textOrNone(name), replaceEffectText(textOrNone(word)));
    const text = Array.isArray(playBackArr) ? this.getWord(playBackArr, saved) : saved;
    if (label.text === text) return;
    label.text = text;
    label.showBookMark();
  }

  /** Only the automatic save has its mark. */
  hideFirstLabel(): void {
    this.hideAutoMark();
    this.showParts({ cover: true });
  }

  /** As much of the backlog as there is room for before its last line, which is the saved one. */
  getWord(lines: readonly BacklogItem[], word: string): string {
    const saved = word.includes('#h') ? '' : word;
    const { fontSize, maxWidth, maxHeight, lineHeight } = this.part<NqStoryLabel>('saveValueLabel')!;
    const size = fontSize || FONT_SIZE;
    const length = Math.floor(maxWidth / size);
    let free =
      Math.floor(maxHeight / (size * lineHeight)) - this.getStrLine(replaceEffectText(saved), length);
    const before: string[] = [];
    for (let at = lines.length - 2; at >= 0 && free > 0; at--) {
      const { text, roleName } = lines[at] ?? {};
      const told = withSpeaker(textOrNone(roleName), replaceEffectText(textOrNone(text)));
      const rows = this.splitLine(told, length)?.slice(-free) ?? [];
      before.unshift(...rows);
      free -= rows.length;
    }
    return before.join('') + saved;
  }

  /** The rows that a text fills, each with a line break at its end; null for none. */
  splitLine(text: string, length: number): string[] | null {
    if (!text) return null;
    const rows: string[] = [];
    let row = '';
    for (const character of text) {
      if (character !== '\n') row += character;
      if (character !== '\n' && row.length < length) continue;
      rows.push(`${row}\n`);
      row = '';
    }
    if (row) rows.push(`${row}\n`);
    return rows;
  }

  /** How many rows a text needs. A full one counts with the empty one behind it. */
  getStrLine(text: string, length: number): number {
    if (!text) return 0;
    return text.split('\n').reduce((rows, row) => rows + Math.floor(row.length / length) + 1, 0);
  }

  /** Takes milliseconds since 1970, as a text. */
  getCurTime(time?: string): string {
    return Number(time) ? EndTimeUtil.format(Number(time), 'yyyy-M-d  hh:mm') : '';
  }

  protected hideAutoMark(): void {
    this.showParts({ autoIconSp: false, autoSaveLabel: false });
  }
}
