import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { ScriptCode } from '../../createScript/ScriptCode';
import { ReplayViewData } from '../../data/ReplayViewData';
import { copyOf } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillName, speakerName, storyText } from '../dispatch/storyText';
import type { ScreenRecord } from '../rebuiltCommands';
import type { SpeakerRecord, TalkViewRecord } from './talkRecords';

const SPEAKERS = ['left', 'right', 'center', 'box'] as const;
/** The order decides whose text counts as the last one. */
const TEXTS = [...SPEAKERS, 'cg', 'aside'] as const;

/** What was said at a node, with the values of the story filled in; empty when nobody has said anything. */
export function talkAt({ renderData }: ScreenRecord, core: BaseCore): TalkViewRecord {
  // A copy, since views write into it.
  const talk: TalkViewRecord = copyOf((renderData as TalkViewRecord | undefined) ?? {});
  for (const place of TEXTS) {
    const shown = talk[place];
    if (shown?.text) shown.text = storyText(shown.text, core);
  }
  for (const place of SPEAKERS) {
    const speaker = talk[place];
    if (speaker?.name) speaker.name = speakerName(speaker.name, core);
  }
  return talk;
}

/** The text that the reader comes back to stands in the backlog, too. */
export function addToBacklog(talk: TalkViewRecord, core: BaseCore): void {
  const place = TEXTS.filter(each => talk[each]?.text).at(-1);
  if (!place) return;
  const { text, roleId: role_id, imageBeanId: image_bean_id, status } = talk[place] as SpeakerRecord;
  const codes: Record<string, number> = { cg: ScriptCode.SHOW_CG, aside: ScriptCode.SHOW_ASIDE };
  const code = codes[place] ?? ScriptCode.SHOW_TEXT;
  const record: CommandRecord = { code, argv: { text, role_id, image_bean_id, status } };
  const line = makeEvent(record, core, '') as ShowText;
  fillName(line);
  ReplayViewData.instance.addReplayItem(text, line);
}
