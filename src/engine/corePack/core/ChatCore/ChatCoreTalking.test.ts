/*
 * Checks the record of what a chat shows by playing short runs of commands into a fresh
 * ChatCoreTalking and comparing the nodes that are left. A second test takes a record through
 * setData and getData and back.
 */
import { expect, it } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { ChatCoreTalking } from './ChatCoreTalking';

const { SHOW_TEXT, SHOW_TEXT_MIDDLE, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF } = ScriptCode;

type Shown = [code: number, sid: string, text?: string];

/** The messages, illustration, narration and choice that are left, by their nodes. */
function left(commands: Shown[]): string {
  const talking = new ChatCoreTalking();
  for (const [code, sid, text = ''] of commands) talking.show({ code, sid, text, argv: {} });
  const { talkList, cg, aside, diff } = talking.getData();
  // Message ids are joined without a gap, then come illustration, narration and choice, with '-'
  // for none. 'aba - - -' is three messages and nothing over them; without messages the string
  // begins with a space, as in ' c n -'.
  return [talkList.map(({ sid }) => sid).join(''), ...[cg, aside, diff].map(node => node?.sid ?? '-')].join(
    ' ',
  );
}

const PICTURE: Shown = [SHOW_CG, 'c'];
const CHOICE: Shown = [SHOW_TEXT_DIFF, 'q'];
const LINE: Shown = [SHOW_TEXT, 'a'];

it.each<[string, Shown[], string]>([
  ['messages pile up, those of a loop too', [LINE, [SHOW_TEXT_MIDDLE, 'b'], LINE], 'aba - - -'],
  ['a blank narration leaves the illustration', [PICTURE, [SHOW_ASIDE, 'n', ' ']], ' c n -'],
  ['one with a text takes its place', [PICTURE, [SHOW_ASIDE, 'n', 'x']], ' - n -'],
  ['a choice stands beside it', [PICTURE, CHOICE], ' c - q'],
  ['a message takes both away', [PICTURE, CHOICE, LINE], 'a - - -'],
])('%s', (_what, commands, expected) => {
  expect(left(commands)).toBe(expected);
});

it('comes back as it was saved, and leaves the save alone', () => {
  const saved = { curSid: 'q', talkList: [{ sid: 'a' }], cg: { sid: 'c' }, aside: null, diff: { sid: 'q' } };
  const talking = new ChatCoreTalking();
  talking.setData(saved);
  expect(talking.getData()).toEqual(saved);
  talking.show({ code: SHOW_TEXT, sid: 'b', text: 'x', argv: {} });
  // The new message went into the object's own list; a length of 2 would mean that setData had
  // kept the caller's array.
  expect(saved.talkList).toHaveLength(1);
});
