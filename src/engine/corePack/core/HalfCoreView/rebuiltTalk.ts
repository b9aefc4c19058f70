import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { ReplayViewData } from '../../data/ReplayViewData';
import { copyOf } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillText, speakerName, storyText } from '../dispatch/storyText';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import { valuesAgain } from '../rebuild/toldValues';
import type { SpeakerRecord, TalkViewRecord } from './talkRecords';

/** The order decides whose text counts as the last one. */
const TEXTS = ['left', 'right', 'center', 'box', 'cg', 'aside'] as const;

/** What was said at a node, with the values that it showed; empty when nobody has said anything. */
export function talkAt({ renderData }: ScreenRecord, core: BaseCore): TalkViewRecord {
  // A copy, since views write into it.
  const talk: TalkViewRecord = copyOf((renderData as TalkViewRecord | undefined) ?? {});
  for (const place of TEXTS) {
    const shown = talk[place] as SpeakerRecord | null | undefined;
    if (!shown) continue;
    const values = valuesAgain(core, shown.sid);
    if (shown.text) shown.text = storyText(shown.text, values);
    if (shown.name) shown.name = speakerName(shown.name, values);
  }
  return talk;
}

/** The text that the reader comes back to stands in the backlog, too. */
export function addToBacklog(talk: TalkViewRecord, core: BaseCore): void {
  const place = TEXTS.filter(each => talk[each]?.text).at(-1);
  if (!place) return;
  const { text, roleId: role_id, imageBeanId: image_bean_id, status, sid } = talk[place] as SpeakerRecord;
  const codes: Record<string, number> = { cg: ScriptCode.SHOW_CG, aside: ScriptCode.SHOW_ASIDE };
  const code = codes[place] ?? ScriptCode.SHOW_TEXT;
  const record: CommandRecord = { code, argv: { text, role_id, image_bean_id, status } };
  const line = makeEvent(record, core, sid ?? '') as ShowText;
  fillText(line);
  ReplayViewData.instance.addReplayItem(text, line);
}
