/*
 * Feeds lines and overlay commands to a fresh HalfCoreTalkingData and reads back its record,
 * without any view. The helpers say and show build commands and pass them to talk; figures turns
 * the four places into short strings. The order of the commands matters, since each one works on
 * what the former ones left. Later tests bypass talk to fill places directly, restore a saved
 * record or replay old lines.
 */
import { beforeEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { BaseCore } from '../BaseCore';
import { commandRegistry } from '../cmdEvent/commandRegistry';
import { HalfCoreTalkingData } from './HalfCoreTalkingData';
import type { SpeakerRecord, TalkCommand, TalkLine } from './talkRecords';

let talk: HalfCoreTalkingData;

beforeEach(() => {
  talk = new HalfCoreTalkingData();
});

const LEFT = 0;
const CENTER = 1;
const RIGHT = 2;
const BOX = 3;

/**
 * The line has no checkIsMain, so its status alone picks the place, and 3 leads straight to the
 * box. The text serves as the sid too.
 */
const say = (roleId: string | undefined, status: number | undefined, text = 'Hello', more = {}) => {
  const line: TalkLine = { code: ScriptCode.SHOW_TEXT, sid: text, argv: {}, roleId, status, text, ...more };
  talk.talk(line);
};
const show = (code: number, text: string, argv = {}) => {
  const command: TalkCommand = { code, sid: 'node', text, argv };
  talk.talk(command);
};

/** Who stands where: "anna 0" for a speaker at the left, in brackets while the text is hidden, with a star when current. */
function figures(): Record<string, string> {
  const tell = ({ roleId, posStatus, talkStatus, hideMsg, isCurrent }: SpeakerRecord) => {
    const words = `${roleId} ${posStatus} ${talkStatus}${isCurrent ? '*' : ''}`;
    return hideMsg ? `(${words})` : words;
  };
  const places = Object.entries(talk.getExtendsData() as Record<string, SpeakerRecord | null>);
  // Empty places are dropped, so an exact comparison also proves that nobody else is on the stage.
  return Object.fromEntries(places.flatMap(([place, figure]) => (figure ? [[place, tell(figure)]] : [])));
}

// Comparing entries, not objects, fixes the order of the slots as well.
it('has an empty record of seven slots at first', () => {
  const slots = ['left', 'right', 'center', 'box', 'cg', 'aside', 'diff'];
  expect(Object.entries(talk.getTalkData())).toEqual(slots.map(slot => [slot, null]));
});

// A figure moved out of the centre becomes a listener and loses its star, while one that already
// stood opposite keeps it. The same role, or a second line without a role, empties its former
// place first. A line in the centre sends both sides away; one in the box only hides their texts
// and takes their star. Position 7 matches no place, so anna stays as she was.
it.each([
  {
    lines: [
      ['anna', CENTER],
      ['ben', LEFT],
    ],
    after: { left: 'ben 0 talk*', right: 'anna 2 listen' },
  },
  {
    lines: [
      ['anna', CENTER],
      ['ben', RIGHT],
    ],
    after: { right: 'ben 2 talk*', left: 'anna 0 listen' },
  },
  {
    lines: [
      ['anna', RIGHT],
      ['ben', LEFT],
    ],
    after: { left: 'ben 0 talk*', right: 'anna 2 listen*' },
  },
  {
    lines: [
      ['anna', LEFT],
      ['anna', RIGHT],
    ],
    after: { right: 'anna 2 talk*' },
  },
  {
    lines: [
      [undefined, LEFT],
      [undefined, RIGHT],
    ],
    after: { right: 'undefined 2 talk*' },
  },
  {
    lines: [
      ['anna', LEFT],
      ['ben', RIGHT],
      ['cleo', CENTER],
    ],
    after: { center: 'cleo 1 talk*' },
  },
  {
    lines: [
      ['anna', LEFT],
      ['me', BOX],
    ],
    after: { left: '(anna 0 talk)', box: 'me 3 talk*' },
  },
  {
    lines: [
      ['me', BOX],
      ['anna', LEFT],
    ],
    after: { left: 'anna 0 talk*' },
  },
  {
    lines: [
      ['anna', LEFT],
      ['ben', 7],
    ],
    after: { left: 'anna 0 talk*' },
  },
] as { lines: [string | undefined, number][]; after: object }[])('places $lines', ({ lines, after }) => {
  for (const [role, position] of lines) say(role, position);
  expect(figures()).toEqual(after);
});

it('remembers where the line had put a figure that stepped aside', () => {
  say('anna', CENTER, 'Hm', { bubbleSrc: 'anger.png' });
  say('ben', LEFT);
  // The whole centre record is copied to the right with only posStatus changed to 2, so status
  // still holds the 1 of the line. The bubble doesn't come along.
  expect(talk.getTalkData().right).toMatchObject({ status: 1, posStatus: 2, text: 'Hm', bubbleSrc: null });
});

it('ends overlay and choice with a line, even one that says nothing', () => {
  say('anna', LEFT);
  show(ScriptCode.SHOW_CG, '');
  show(ScriptCode.SHOW_ASIDE, '');
  show(ScriptCode.SHOW_TEXT_DIFF, '');
  // Room is made before isNullShow is looked at, so the overlays and the choice go, but ben is
  // never placed and anna isn't replaced.
  say('ben', LEFT, '', { isNullShow: true });
  expect(talk.getTalkData()).toMatchObject({ left: { roleId: 'anna' }, cg: null, aside: null, diff: null });
});

it.each([
  { code: ScriptCode.SHOW_ASIDE, slot: 'aside', other: ScriptCode.SHOW_CG, otherSlot: 'cg' },
  { code: ScriptCode.SHOW_CG, slot: 'cg', other: ScriptCode.SHOW_ASIDE, otherSlot: 'aside' },
] as const)(
  'hides the dialogue under a text of $slot, not under a blank one',
  ({ code, slot, other, otherSlot }) => {
    say('anna', LEFT);
    say('me', BOX);
    show(other, 'before');
    say('me', BOX);
    show(other, '');
    // A single space counts as no text, so the box and the other overlay stay.
    show(code, ' ');
    // The empty object matches a record with whatever fields, but not null: the other overlay has
    // to be there still.
    expect(talk.getTalkData()).toMatchObject({
      [slot]: { hideMsg: true },
      [otherSlot]: {},
      box: { hideMsg: false },
    });
    // A real text takes the other overlay and the box away; anna keeps her place and loses only
    // her text.
    show(code, 'Night fell.');
    expect(talk.getTalkData()).toMatchObject({ [slot]: { isCurrent: true }, [otherSlot]: null, box: null });
    expect(figures()).toEqual({ left: '(anna 0 talk)' });
  },
);

it('treats the figures as by the narration before, where one says nothing of them', () => {
  show(ScriptCode.SHOW_ASIDE, 'One', { pc_desktop_data: { show_black: true } });
  // This command carries no pc_desktop_data, so show_black has to come from the record of the
  // first narration.
  show(ScriptCode.SHOW_ASIDE, 'Two');
  expect(talk.getTalkData().aside).toMatchObject({ text: 'Two', show_black: true, isUseBlackDefault: true });
});

it('leaves the last line under a choice, no longer as the current one', () => {
  say('anna', LEFT);
  show(ScriptCode.SHOW_TEXT_DIFF, '');
  expect(figures()).toEqual({ left: 'anna 0 talk' });
  // The choice is set as current before the figures and overlays lose that mark, and isn't among
  // the slots that lose it.
  expect(talk.getTalkData().diff).toEqual({ sid: 'node', isCurrent: true });
  talk.clear_diff();
  expect(talk.getTalkData().diff).toBeNull();
});

it.each([
  [0, ['center', 'right', 'box']],
  [1, ['left', 'right', 'box']],
  [2, ['left', 'center', 'box']],
  [3, []],
  [4, ['left', 'center', 'right']],
  [5, ['left', 'center', 'right', 'box']],
])('lets figures go by exit code %i', (exit, staying) => {
  // The places are filled directly, because talk can't fill the centre and the sides together: a
  // line at a side clears the centre, and one in the centre clears both sides.
  for (const slot of ['left', 'center', 'right', 'box'] as const)
    talk[slot].setTalkData({ code: 100, argv: {} });
  talk.clear(exit);
  expect(Object.keys(figures()).sort()).toEqual([...staying].sort());
});

it('takes a record over what it shows: missing figures stay, a missing overlay goes', () => {
  say('anna', LEFT);
  // The copy is cut off from the slots, so that ben's line below can't change it.
  const saved = JSON.parse(JSON.stringify(talk.getTalkData()));
  say('ben', RIGHT);
  show(ScriptCode.SHOW_ASIDE, '');
  // The saved record has null at the right and for the narration: ben stays nevertheless, the
  // narration goes. The illustration brings only a text, and the other fields get their defaults.
  talk.restore({ ...saved, cg: { text: 'A fox' } });
  expect(talk.getTalkData()).toMatchObject({
    left: saved.left,
    right: { roleId: 'ben' },
    cg: { isUseBlackDefault: true, isChapterAni: true, show_black: false, show_ani: false },
    aside: null,
  });
  // Writing to the record after the restore must not reach the slot, which needs a copy of its
  // own.
  saved.left.text = 'changed';
  expect(talk.getTalkData().left!.text).toBe('Hello');
});

it('reads the lines that the oldest saves kept', () => {
  // Just enough of a text command to be placed: it takes role and side from argv, as the old
  // record keeps them.
  class Line {
    code = ScriptCode.SHOW_TEXT;
    roleId: string;
    status: number;
    constructor({ argv }: { argv: { role: string; at: number } }) {
      this.roleId = argv.role;
      this.status = argv.at;
    }
  }
  commandRegistry.set(ScriptCode.SHOW_TEXT, Line as never);
  const figure = (role: string, at: number) => ({ _textEvent: { code: 100, argv: { role, at } } });
  talk.createVersion2DataByOld([figure('anna', LEFT), figure('ben', RIGHT)], {} as BaseCore);
  // The registry is shared, so the entry is removed before the expectations can fail.
  commandRegistry.delete(ScriptCode.SHOW_TEXT);
  // The lines are replayed in order: ben's line at the right makes anna listen at the left, and
  // both remain.
  expect(Object.keys(figures())).toEqual(['left', 'right']);
  expect(talk.createVersion2DataByOld(null, {} as BaseCore)).toBeNull();
});
