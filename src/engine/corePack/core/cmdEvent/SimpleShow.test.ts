/*
 * Builds SimpleShow presets and checks the script lines that come out, without a real stage.
 * linesOf writes a preset and parses its scripts back; play runs those lines in a small
 * interpreter that works out conditions, loops and variables, and keeps what would reach the
 * stage. flight joins the two for the plane window, and textsOf picks shown texts by their key.
 * The registries and the screen flag are shared between tests, so hooks reset them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { NqCommon } from '../../../sal/NqCommon';
import { BaseEvent } from './BaseEvent';
import { commandRegistry } from './commandRegistry';
import { calculate, fillVariables, isTrue, readLine, type ScriptLine, type ScriptValue } from './exScript';
import { presetFile } from './presetFiles';
import { presetRegistry } from './presetRegistry';
import { SimpleShow } from './SimpleShow';

beforeEach(() => {
  // _play makes its event under this code. A plain BaseEvent is enough, because linesOf reads
  // nothing but argv.scripts from it.
  commandRegistry.set(ScriptCode.EX_SPRITE, BaseEvent);
});
afterEach(() => {
  commandRegistry.delete(ScriptCode.EX_SPRITE);
  presetRegistry.clear();
  NqCommon.isSpecialShowShowUI = false;
});

/** The lines of a preset, as a performance reads them. */
function linesOf(index: number, values = {}): ScriptLine[] {
  const preset = new SimpleShow({ code: 203, argv: { animation_detail: { index, values } } });
  // initData fills exSpriteEvents before it returns, so its promise needn't be awaited.
  preset.initData();
  const scripts: string[] = preset.exSpriteEvents.flatMap(({ argv }) => argv.scripts);
  const lines = scripts.map(readLine);
  expect(lines).not.toContain(null);
  return lines as ScriptLine[];
}

const SKIPPED = new Set(['loop', 'if', 'end_if', 'jump_loop', 'break_loop', 'set_ex_sprite_var']);

/** What lines do to the stage: conditions, loops and variables are worked out. */
function play(lines: ScriptLine[]): ScriptLine[] {
  const variables = new Map<string, ScriptValue>();
  const fill = (value: ScriptValue) => (typeof value === 'string' ? fillVariables(value, variables) : value);
  // Gives the partner line with the same key. The loop's at++ then steps past it, so jump_loop
  // goes on with the line after loop.
  const find = (call: string, key: ScriptValue) =>
    lines.findIndex(line => line.call === call && line.values[0] === key);
  const done: ScriptLine[] = [];
  // left caps the run at 100,000 lines: a loop whose break never comes ends the walk instead of
  // hanging the test.
  for (let at = 0, left = 100_000; at < lines.length && left > 0; at++, left--) {
    const { call, values } = lines[at];
    const [key, second, third] = values;
    if (call === 'set_ex_sprite_var') {
      const name = String(key);
      variables.set(name, calculate(variables.get(name) || 0, second as string, fill(third)));
    } else if (call === 'if' && !isTrue(fill(second) as string)) at = find('end_if', key);
    else if (call === 'jump_loop') at = find('loop', key);
    else if (call === 'break_loop') at = find('jump_loop', key);
    // Values are filled with the variables as they stand at this line; later changes don't reach
    // lines already kept.
    if (!SKIPPED.has(call)) done.push({ call, values: values.map(fill) });
  }
  return done;
}

const flight = (from: string, to: string, more = {}) => {
  const [start_time_hour, start_time_min] = from.split(':');
  const [end_time_hour, end_time_min] = to.split(':');
  return play(linesOf(1, { start_time_hour, start_time_min, end_time_hour, end_time_min, ...more }));
};

const CLOCK = 13;
const PLACE = 14;
const textsOf = (done: ScriptLine[], id: number) =>
  done.filter(({ call, values }) => call === 'show_text' && values[0] === id).map(({ values }) => values[1]);

// The last case shows the limits at work: 77:99 becomes 23:59, and x:-5 becomes 00:00, since both
// a word and a negative number end up as 0.
it.each([
  ['arrives at once', '10:00', '10:00', ['10:00', '10:00'], 2],
  // 8 steps to 11:00, 15 for each of 23 hours, and 4 to the end.
  ['takes a whole day', '10:30', '10:15', ['10:30', '10:15'], 358],
  ['passes midnight', '22:00', '02:00', ['22:00', '02:00'], 26],
  ['ends at midnight', '22:00', '00:00', ['22:00', '00:00'], 32],
  ['is set to what no clock shows', '77:99', 'x:-5', ['23:59', '00:00'], 3],
])('a flight that %s lets the hours pass by', (_, from, to, ends, steps) => {
  const clock = textsOf(flight(from, to), CLOCK) as string[];
  expect([clock[0], clock.at(-1), clock.length]).toEqual([...ends, steps]);
  // Both ends could be right while a step between them shows 24:00 or 10:60; this catches such a
  // text.
  expect(clock.filter(text => !/^([01]\d|2[0-3]):[0-5]\d$/.test(text))).toEqual([]);
});

it('the light changes once, when its hour has come', () => {
  const dusk = (done: ScriptLine[]) =>
    done.filter(({ call, values }) => call === 'show_sprite' && values[1] === presetFile('skyDusk')).length;
  expect([flight('17:50', '19:00'), flight('10:00', '12:00')].map(dusk)).toEqual([1, 0]);
});

it('names of places can hold quotes and backslashes', () => {
  // These texts are quoted by scriptLine and parsed back by readLine, so quotes, backslashes and
  // the line break must survive both.
  const places = { start_pos: `L'Aquila \\ "north"`, end_pos: "O'Hare\nGate 2" };
  expect(textsOf(flight('10:00', '11:00', places), PLACE)).toEqual([places.start_pos, '', places.end_pos]);
});

it('on a wide screen the window stands lower, and the sky begins further out', () => {
  const placesOf = (done: ScriptLine[]) => {
    const frame = done.find(({ call, values }) => call === 'show_sprite' && values[0] === 10);
    const sky = done.find(({ call, values }) => call === 'move' && values[0] === 5);
    return [frame?.values[3], sky?.values[1]];
  };
  // Must run before the flag is set, because the script is written during this call.
  const normal = placesOf(flight('05:00', '05:30'));
  NqCommon.isSpecialShowShowUI = true;
  expect([normal, placesOf(flight('05:00', '05:30'))]).toEqual([
    [0.5, -2700],
    [0.6, -3500],
  ]);
});

it('a role walks as often as the author says', () => {
  // move_count is read up to the comma and gives 3; the missing move_style gives 0.
  const values = { move_pos: '2', move_local: 1, move_count: "3,'x'", move_style: undefined };
  expect(linesOf(2, values)[1]).toEqual({ call: 'half_core_move', values: [2, 1, 3, 0] });
});

it('a photo is shown until a tap', () => {
  const calls = linesOf(0).map(({ call }) => call);
  expect(calls.join()).toMatch(
    /change_fg,lightning_view,play_se,wait,click_continue,change_fg,event_finish$/,
  );
});

it('presets with a class of their own are made by it, and unknown ones are none', () => {
  const made = { argv: { scripts: ['event_finish()'] } };
  const createEvent = vi.fn(() => [made] as never);
  // SimpleShow doesn't handle 3 itself, so it looks the number up in the registry.
  presetRegistry.set(
    3,
    class {
      createEvent = createEvent;
    },
  );
  expect(linesOf(3, { a: 1 })).toEqual([{ call: 'event_finish', values: [] }]);
  expect(createEvent.mock.calls).toEqual([[undefined, { a: 1 }]]);
  expect(linesOf(9)).toEqual([]);
});

it('has the pictures of its preset fetched', () => {
  const counts = [0, 1, 2, 3, 4, 5, 6].map(index => {
    const { assets } = new SimpleShow({ code: 203, argv: { animation_detail: { index } } });
    // The Set counts distinct addresses, so two pictures sharing one file would lower the number.
    // Presets 2 and 6 have no pictures and count 0.
    return new Set(assets?.map(({ value }) => value)).size;
  });
  expect(counts).toEqual([1, 9, 0, 2, 9, 3, 0]);
});
