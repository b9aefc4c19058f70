import { ScriptCode } from '../../../../../../codec/ScriptCode';
import { replaceEffectText } from '../../../../utils/textCodes';
import { type BacklogItem, speakerOf } from '../../../data/ReplayViewData';

export const RowType = { TALK: 0, CHOICE: 1, CAPTION: 2, END: 3 } as const;

/** A line of the backlog as readers see it. */
export interface StoryRow {
  type: number;
  text: string;
  /** The speaker; empty when the story doesn't tell. */
  name: string;
  /** The address of the voice that says it. */
  voice?: string;
}

const TYPES: Record<number, number | undefined> = {
  [ScriptCode.SHOW_TEXT]: RowType.TALK,
  [ScriptCode.SHOW_TEXT_DIFF]: RowType.CHOICE,
  [ScriptCode.SHOW_TEXT_MIDDLE]: RowType.CAPTION,
  [ScriptCode.SHOW_ASIDE]: RowType.CAPTION,
  [ScriptCode.SHOW_CG]: RowType.CAPTION,
};
const CHOSEN = '   >';

/** None for what was hidden from the reader, and for what isn't text. */
export function storyRow(item: BacklogItem): StoryRow | null {
  const type = TYPES[Number(item.evt?.code)];
  const words = replaceEffectText(item.text);
  if (type === undefined || !words.trim()) return null;
  const text = type === RowType.CHOICE ? words + CHOSEN : words;
  return { type, text, name: type === RowType.TALK ? speakerOf(item) : '', voice: item.voice };
}
