/*
 * Checks the scripts that the three presets write, as text and without playing them. Lines are
 * picked by their place, so adding or removing a line in a preset shifts the places expected here.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../../../../../tests/kit/Stage';
import type { BaseCore } from '../../BaseCore';
import { readLine } from '../../cmdEvent/exScript';
import { performanceCalls } from '../../cmdEvent/performanceCalls';
import { presetFile } from '../../cmdEvent/presetFiles';
import type { PresetValues } from '../../cmdEvent/presetRegistry';
import { SimpleCrow } from './SimpleCrow';
import { SimpleNightToDay } from './SimpleNightToDay';
import { SimplePrelude } from './SimplePrelude';

let stage: Stage;

beforeEach(async () => {
  // Taller than the 1920 of the design by 420, which leaves a margin of 210 above it.
  stage = await openStage({ width: 1080, height: 2340 });
});

afterEach(() => stage.close());

/**
 * One size is a string and the other a number, since both forms must work; the apostrophe tests
 * the escaping.
 */
const titles = { top_text: '夜晚', top_text_size: '48', bottom_text: "Tom's", bottom_text_size: 48 };

/** The line at a place, counted from 1. */
const lineOf = (lines: string[], place: number) => lines[place - 1];

it.each<
  [string, { createEvent(core: BaseCore, values: PresetValues): { scripts: readonly string[] }[] }, number]
>([
  ['crow', new SimpleCrow(), 7],
  ['night and day', new SimpleNightToDay(), 48],
  ['prelude', new SimplePrelude(), 74],
])('%s is one performance, all of whose lines can be played', (_name, preset, count) => {
  // An empty core and empty values are enough, because creating the events must not depend on
  // either.
  const events = preset.createEvent({} as BaseCore, {});
  expect(events.map(({ scripts }) => scripts.length)).toEqual([count]);
  // A line that can't be read stands for itself here, so it shows up in the next check as an
  // unknown call.
  const calls = events[0].scripts.map(text => readLine(text)?.call ?? text);
  expect(calls.filter(call => !performanceCalls.has(call))).toEqual([]);
  expect(calls.at(-1)).toBe('event_finish');
});

it('writes the flight of the crow', () => {
  const [up, down] = [presetFile('crowWingsUp'), presetFile('crowWingsDown')];
  const lines = new SimpleCrow().createScript();
  expect([lines[0], lines[4]]).toEqual([
    `show_sprite(1,'${up}',0,0,0)`,
    `registFrameAnim(1,['${up}','${down}'],400)`,
  ]);
});

// A missing type counts as daybreak, because only a value that converts to 0 means nightfall.
it.each([
  { type: 0, day: 1, night: 0 },
  { type: '0', day: 1, night: 0 },
  { type: 1, day: 0, night: 1 },
  { type: undefined, day: 0, night: 1 },
])('puts the new sky below the old one: type $type', ({ type, day, night }) => {
  const lines = new SimpleNightToDay().createScript('夜晚', type);
  expect([lineOf(lines, 3), lineOf(lines, 6), lineOf(lines, 10)]).toEqual([
    `set_ex_sprite_var(0,'=',${day})`,
    `show_sprite(2,'${presetFile('sun')}',0.5,0.5,${day},false)`,
    `show_sprite(6,'${presetFile('moon')}',0.5,0.5,${night},false)`,
  ]);
});

// Six characters are the most that keep the large size.
it.each([
  ['一二三四五六', 68],
  ['一二三四五六七', 50],
])('makes the caption %s %i pixels high', (caption, size) => {
  const lines = new SimpleNightToDay().createScript(caption, 0);
  expect(lineOf(lines, 29)).toBe(`show_text(9,'${caption}',${size},'#ffffff',1080,1,true,2)`);
  expect(lineOf(lines, 13)).toBe('use_full_screen_scale(0,null,null,true)');
});

it('writes titles on a screen that is taller than the design', () => {
  // The bar's lines, from place 38 on, are written for type 2 as well, so one script serves to
  // check both layouts.
  const lines = new SimplePrelude().createScript({ ...titles, type: '2' });
  // With size 48, 660 - 48 gives 612 and -48 - 13 gives -61; the margin of 210 plus 250 gives 460.
  // The short titles bring the bar in by half, hence 540.
  const expected = {
    1: "set_ex_sprite_var(1,'=',2)",
    6: "show_text(4,'Tom\\'s',48,'#ffffff',1080,1,true,3)",
    17: 'move(4,0,-48)',
    23: 'scale_add_to(2,1,0,600)',
    27: 'move_to(3,null,612,800)',
    31: 'scale_add_to(2,-1,0,300)',
    45: 'scale(6,1,1)',
    46: 'move(6,540,250)',
    48: 'move_group_to(5,-540,210,300)',
    57: 'move_group(7,0,460)',
    61: 'move(8,50,-61)',
    71: 'move_group_to(5,-1080,210,300)',
  };
  for (const [place, line] of Object.entries(expected)) expect(lineOf(lines, Number(place))).toBe(line);
});

it('brings the bar in as far as the longer title needs', () => {
  // 15 characters of 48 pixels and their spacing, and 230 pixels beside them.
  const long = new SimplePrelude().createScript({ ...titles, top_text: '长'.repeat(15) });
  // The second argument of the line's `move` is x, about 116 here. The precision of -1 allows a
  // difference of less than 5, as glyph widths may vary.
  expect(Number(readLine(lineOf(long, 46))!.values[1])).toBeCloseTo(1080 - (15 * 49 - 1 + 230), -1);
  const longest = new SimplePrelude().createScript({ ...titles, top_text: '长'.repeat(30) });
  // Thirty characters need more than the screen has, so the bar comes in fully and the line gets
  // its largest scale, 2.
  expect([lineOf(longest, 45), lineOf(longest, 48)]).toEqual(['scale(6,2,1)', 'move_group_to(5,0,210,300)']);
});
