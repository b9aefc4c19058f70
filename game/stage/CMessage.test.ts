/*
 * Tells lines through the message boxes and checks, often frame by frame, which text stands on the
 * stage. A test opens a scene with open(), starts events or jumps into a story given to it, and
 * moves on with the helpers frames() and tap(), reading the result with seen(). Pace, marks in the
 * text, the log, the step of the speaker and late pictures are covered first. The later tests save
 * in the middle of a story, run on, load the save and expect the same picture and log again.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { harbour, playerPictures } from '../../tests/kit/harbour';
import { choose, pause } from '../../works/writer/game/flow';
import { says } from '../../works/writer/game/lines';
import type { LookSettings } from '../../works/writer/game/look';
import type { GamePart } from '../../works/writer/game/script';
import { Layer } from '../../works/writer/game/stage';
import { NumberValue } from '../../works/writer/game/values';
import { measureText } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import type { SaveFrame } from '../saves/FrameInfo';

const LINES = 'The lamp is low,\nthree boats are out,\nand the wind is from the west.';
const keeper = new Layer(4);

let scene: GameScene;

/**
 * Settings in look go over the outline set here. A story is needed just by the tests that jump
 * into it, since loading goes back to a place in a story of the game; the others start their
 * events directly.
 */
async function open(size = [960, 540], look: LookSettings = {}, options = {}, story: GamePart = []) {
  const work = harbour(size[0], size[1], { look: { textEffect: 'black outline', ...look } });
  work.game.story('Evening').tells(story);
  scene = await GameScene.open(work.game, { files: playerPictures, ...options });
}

// The reader's pace lives in an instance that all scenes share, so it would change the timing of
// the tests that follow if it weren't put back.
afterEach(() => {
  GloableData.getInstance().talkSpeedType = 0;
  scene.close();
});

/**
 * Texts of all boxes in one string, with '|' between names, lines and boxes. Spaces aren't part of
 * it, so 'We have' is seen as 'Wehave'.
 */
const seen = () => scene.stage.texts().join('|');
const tap = () => scene.stage.tap(480, 500);
const frames = (count?: number) => scene.stage.frames(count);
const box = (number = 0) => rt.tv.canvas.message[number];

describe('a line', () => {
  // The last value is where the text begins across. With a framed face it's 120 instead of 27, to
  // leave room for the frame at 12.
  it.each([
    [[960, 540], 'half-body', 27],
    [[960, 540], 'framed', 120],
    [[540, 960], 'on top', 27],
  ] as const)('stands in its box, %j with faces %s', async (size, face, x) => {
    await open([...size], {
      box: { face, text: { x, y: 16 }, faceFrame: { x: 12, y: 16, picture: 'frame.svg' } },
    });
    await scene.play(
      new Layer(1).show('Background/bay.svg'),
      keeper.show('Chara/keeper.svg', { x: 350, y: 80 }),
    );
    scene.start(
      says('Keeper', LINES, { face: 'keeper.svg' }),
      says('Mate', LINES, { face: 'keeper.svg', faceSide: 'right' }),
    );
    // 2000 ms are 120 frames, enough for the 68 characters of the line at one a frame. A single
    // tap then ends it, as nothing is left to write.
    await scene.stage.wait(2000);
    scene.stage.picture(`game-line-${face}.png`);
    expect(seen()).toBe(`Keeper|${LINES.replaceAll(' ', '').replaceAll('\n', '|')}`);
    await tap();
    await scene.stage.wait(2000);
    scene.stage.picture(`game-line-${face}-right.png`);
    expect(seen()).toContain('Mate');
  });

  // The numbers are frames, counted from 1, with the text seen then. A mark takes a frame of its
  // own: in 'a\\w[2]b' the a comes at 1, the mark at 2, two frames of waiting follow, and b comes
  // at 5. An emoji is two code units but must come whole, in one frame.
  it.each<[what: string, text: string, typed: Record<number, string>]>([
    ['a character a frame', 'abcd', { 1: 'a', 3: 'abc', 4: 'abcd' }],
    ['a mark a frame', 'a\\c[255,0,0]b', { 2: 'a', 3: 'ab' }],
    ['waits', 'a\\w[2]b\\.c', { 2: 'a', 4: 'a', 5: 'ab', 9: 'ab', 10: 'abc' }],
    ['values', 'a\\v[1]b', { 2: 'a', 4: 'a12', 5: 'a12b' }],
    ['strings with codes of their own', '\\t[1]!', { 9: 'x12y!' }],
    ['hidden characters', '\\k[2]abc', { 2: '□', 4: '□□c' }],
    ['letters that look like marks', 'ÉTÉ', { 1: 'É', 3: 'ÉTÉ' }],
    ['the end', 'ab\\>cd', { 3: 'ab', 9: 'ab' }],
    ['an emoji', '\u{1f6a2}b', { 1: '\u{1f6a2}', 2: '\u{1f6a2}b' }],
  ])('is written with %s', async (_, text, typed) => {
    await open();
    // Marks count from 1 and setVar from 0, so \v[1] reads what is set at 0 here. The string at 0
    // holds such a mark itself, which must be resolved as well: 'x12y'.
    rt.tv.system.vars.setVar(0, 12);
    rt.tv.system.string.setVar(0, 'x\\v[1]y');
    // The pause of 12 frames outlasts the ten that are looked at, so nothing else is told within
    // them.
    scene.start(says('', text), pause(0.2));
    const written = new Map<number, string>();
    for (let frame = 1; frame <= 10; frame++) {
      await frames();
      written.set(frame, seen());
    }
    // Frames that the table doesn't name may hold anything.
    expect(Object.fromEntries(written)).toMatchObject(typed);
  });

  // At -1 eight frames bring just two characters; at 1 the whole line is there in the first frame,
  // although the line asks for a normal pace.
  it.each([
    [-1, 'a', 'ab'],
    [1, 'abcd', 'abcd'],
  ])('has the pace that the reader wants, %i', async (speed, first, later) => {
    await open();
    GloableData.getInstance().talkSpeedType = speed;
    scene.start(says('', 'abcd', { pace: 'normal' }));
    await frames();
    expect(seen()).toBe(first);
    await frames(7);
    expect(seen()).toBe(later);
  });

  it('is shown whole by a tap, and ended by the next one; only a tap releases what waits for it', async () => {
    await open();
    rt.tv.system.autoRun = true;
    // The mark \= holds the line until a tap. Running by itself doesn't release it, which the
    // three seconds below prove.
    scene.start(says('', 'One\\=two'), 'Three', pause(1));
    await scene.stage.wait(3000);
    expect(seen()).toBe('One');
    await tap();
    await frames(5);
    expect(seen()).toBe('Onetwo');
    // Switched off so that from here on just the taps move the story.
    rt.tv.system.autoRun = false;
    await tap();
    await frames();
    expect(seen()).toBe('T');
    // The first tap completes the text and leaves the box open; the second ends the line and
    // closes the box, as just a pause comes next.
    await tap();
    expect([seen(), box().isTalking(), box().isShowing()]).toEqual(['Three', false, true]);
    await tap();
    expect(box().isShowing()).toBe(false);
  });

  it('goes on by itself when it has been read, and stays three frames for a reader in a hurry', async () => {
    await open();
    rt.tv.system.autoRun = true;
    scene.start(says('', 'a'.repeat(18)), 'b');
    // Written in 18 frames, read in 120.
    await frames(18 + 120);
    expect(seen()).toBe('a'.repeat(18));
    // One frame more than writing and reading take, and the next line has begun.
    await frames(1);
    expect(seen()).toBe('b');
    rt.tv.system.autoRun = false;
    rt.tv.system.quickRun = true;
    // In a hurry a line is whole from its first frame, and even \= doesn't hold it. Three lines of
    // three frames make the nine below.
    scene.start('One', says('', 'Two\\=more'), 'Three');
    const shown: string[] = [];
    for (let frame = 0; frame < 9; frame++) {
      await frames();
      shown.push(seen());
    }
    expect(shown).toEqual(['One', 'One', 'One', 'Twomore', 'Twomore', 'Twomore', 'Three', 'Three', 'Three']);
  });

  it('is in the log once, with its speaker', async () => {
    await open();
    rt.tv.system.quickRun = true;
    // The second of two equal lines without a speaker adds nothing to the log. Marks for colours
    // and waits are left out of the text, and a blank entry closes a line.
    await scene.play('One', 'One', says('Keeper', '\\c[1,2,3]T\\w[3]wo'));
    expect(rt.tv.system.replay.replay).toEqual(['One', ' ', 'Keeper', 'Two', ' ']);
  });

  // The fractions are parts of the room that the text leaves free, so 'end' touches the far edge.
  // Plain numbers are taken as they are: 200 across, less the 27 of the box, puts the text at 173.
  it.each([
    ['start', 'end', [0, 1]],
    ['middle', 'middle', [0.5, 0.5]],
    ['end', 'start', [1, 0]],
    [200, 300, [0, 0]],
  ] as const)(
    'that moves begins at %s across and %s down, less the place of texts in boxes',
    async (...place) => {
      const [across, down, part] = place;
      const text = { x: 27, y: 16 };
      await open([960, 540], { box: { text } });
      // Both ends are the same place, so the text stands still and one frame is enough to measure
      // it.
      const from = [across, down] as const;
      scene.start(says('', 'Ahoy', { rolls: { seconds: 9, from, to: from } }));
      await frames();
      const [width, height] = measureText('Ahoy');
      // Words give 0 here, since their place comes from the fraction alone.
      const own = (at: string | number) => (typeof at === 'number' ? at : 0);
      const { x, y } = scene.stage.find('Ahoy')!;
      // find() gives the middle of a text, so half its size is taken off to get its corner.
      expect([x - width / 2, y - height / 2].map(Math.round)).toEqual(
        [own(across) + part[0] * (960 - width) - text.x, own(down) + part[1] * (540 - height) - text.y].map(
          Math.round,
        ),
      );
    },
  );

  // The way goes from the lower edge to the upper one in a second, so half of it has to be well
  // over 150 pixels.
  it('moves over the screen as a whole, and leaves no trace on the next one', async () => {
    await open();
    const roll = { seconds: 1, from: ['start', 'end'], to: ['start', 'start'] } as const;
    scene.start(says('', LINES, { withoutBox: true, rolls: roll }), says('', 'Next'));
    await frames();
    const start = scene.stage.find('lamp')!;
    await scene.stage.wait(500);
    scene.stage.picture('game-line-rolls.png');
    const middle = scene.stage.find('lamp')!;
    expect(start.y - middle.y).toBeGreaterThan(150);
    await tap();
    await frames(10);
    const { x, y } = scene.stage.find('Next')!;
    // The next line must stand still; a movement left over from the rolling one would carry it
    // away in this second.
    await scene.stage.wait(1000);
    expect(scene.stage.find('Next')).toMatchObject({ x, y });
  });
});

describe('the speaker', () => {
  const state = () => {
    const { x, y, scale_x } = rt.tv.canvas.GamePictrue[4]!;
    return [Math.round(x), Math.round(y), scale_x];
  };

  it('steps forward for the line, and back', async () => {
    await open();
    await scene.play(keeper.show('Chara/keeper.svg', { x: 300, y: 200 }));
    scene.start(says('Keeper', 'Ahoy', { stepsForward: 4 }), 'Next');
    await frames(5);
    // The figure grows by 15 percent around its middle. A width of 180 gains 27, so the left edge
    // goes back by 13.5, from 300 to 286.5, which rounds to 287.
    expect(state()).toEqual([287, 178, 1.15]);
    await tap();
    await tap();
    expect(state()).toEqual([300, 200, 1]);
  });

  it('stays where another story has put him meanwhile', async () => {
    await open();
    await scene.play(keeper.show('Chara/keeper.svg', { x: 300, y: 200 }));
    scene.start(says('Keeper', 'Ahoy', { stepsForward: 4 }));
    await frames(5);
    // Starts in the middle of the line, while the keeper still stands forward. Ending that line
    // must not bring back the place he had before it, 300 and 200.
    scene.start(keeper.show('Chara/keeper.svg', { x: 10, y: 20 }), 'Next');
    await frames(5);
    expect(state()).toEqual([10, 20, 1]);
  });
});

it('three boxes stand side by side; one that goes with its line leaves the first in use', async () => {
  await open();
  scene.start(
    says('Keeper', 'One', { staysIn: 'second', box: { at: { x: 20, y: 40 } } }),
    says('Mate', 'Two', { staysIn: 'third', leavesBox: true, box: { at: { x: 20, y: 200 } } }),
    'Three',
    'Four',
  );
  const texts: string[] = [];
  for (let line = 0; line < 3; line++) {
    await frames(10);
    texts.push(seen());
    if (line === 1) scene.stage.picture('game-line-boxes.png');
    await tap();
  }
  // The third box goes with its line. The second keeps 'One' although later lines are told
  // elsewhere, and 'Three' is back in the first box.
  expect(texts).toEqual(['Keeper|One', 'Keeper|One|Mate|Two', 'Keeper|One|Three']);
});

describe('pictures that come late', () => {
  it('move the text where it belongs', async () => {
    await open([960, 540], {}, { pictureDelay: 300 });
    scene.start(says('', 'Ahoy', { face: 'keeper.svg', place: 'bottom' }));
    // Eight frames are about 130 ms, so the face isn't there yet and the text stands as if there
    // were none. When it comes, the text has to make room for it.
    await frames(8);
    const early = scene.stage.find('Ahoy')!;
    await scene.stage.wait(400);
    expect(scene.stage.find('Ahoy')!.x - early.x).toBe(180);
  });

  it('never show the face of another line', async () => {
    await open([960, 540], {}, { pictureDelay: 300 });
    // Lets the pictures of the box itself arrive first. Otherwise they could change the stage
    // later and spoil the comparison.
    await scene.stage.wait(500);
    scene.start(says('Keeper', 'One', { face: 'keeper.svg' }), 'Two');
    await frames(2);
    // Two taps finish the line before its face has come after 300 ms. The face arrives during the
    // wait below and must not appear beside 'Two'.
    await tap();
    await tap();
    await frames(5);
    const before = scene.stage.pixels();
    await scene.stage.wait(500);
    expect(scene.stage.pixels().equals(before)).toBe(true);
  });
});

it('a load in the middle of a line tells it again, and goes on behind it', async () => {
  const two = says('Keeper', 'Two', { stepsForward: 4, leavesBox: true });
  const figure = keeper.show('Chara/keeper.svg', { x: 300, y: 200 });
  await open([960, 540], {}, {}, [figure, 'One', two, 'Three']);
  rt.tv.inter.jumpStory(1);
  await scene.stage.until(() => seen() === 'One');
  await tap();
  await frames();
  // One character is written and the keeper has begun his step: the save has to hold the place he
  // started from, not the one he has reached.
  expect(seen()).toBe('Keeper|T');
  const saved: SaveFrame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
  // The story runs on to 'Three' before the load, so place and log are already ahead of the save
  // and have to be taken back.
  await frames(5);
  await tap();
  await scene.stage.until(() => seen() === 'Three');
  const done = vi.fn();
  rt.operationFrame.ParseFrameInfo(saved, done);
  await scene.stage.until(() => seen() === 'Keeper|Two');
  expect(done).toHaveBeenCalledOnce();
  await tap();
  await scene.stage.until(() => seen() === 'Three');
  const { x, y, scale_x } = rt.tv.canvas.GamePictrue[4]!;
  expect([x, y, scale_x]).toEqual([300, 200, 1]);
  // 'Two' was told twice but is in the log once, because the load brings back the log as it was at
  // the save.
  expect(rt.tv.system.replay.replay).toEqual(['One', ' ', 'Keeper', 'Two', ' ', 'Three', ' ']);
});

it.each([
  [960, 540],
  [540, 960],
])('a load shows the same picture again at every line and choice, %i by %i', async (width, height) => {
  // The line is told with 2 barrels, and the value is 9 when the choice comes. The line still
  // stands in its box then, so a load at the choice has to show 2 and not the present value.
  const oil = new NumberValue(0);
  await open([width, height], {}, {}, [
    oil.set(2),
    new Layer(1).show('Background/bay.svg'),
    keeper.show('Chara/keeper.svg', { x: 300, y: 200 }),
    says('Keeper', `We have\n${oil} barrels.`, { face: 'keeper.svg', stepsForward: 4 }),
    oil.set(9),
    choose({ Fill: says('Mate', '\\c[255,90,90]Aye', { staysIn: 'second', place: 'top' }), Wait: 'Dark.' }),
    choose({ Go: says('', 'Gone', { withoutBox: true }) }, { at: { x: 50, y: 90 } }),
    'Last',
  ]);
  rt.tv.inter.jumpStory(1);
  const { stage } = scene;
  const told: string[] = [];
  // What ends each stop: an empty string is a tap near the lower edge, a word is the option to
  // pick.
  for (const option of ['', 'Fill', '', 'Go', '', '']) {
    await frames(3);
    // Saved while texts are still being written. The run then goes on for 40 frames to its
    // finished picture, which the loaded one must reach by itself.
    const saved: SaveFrame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
    await frames(40);
    // A copy, since the log itself changes with the load.
    const log = [...rt.tv.system.replay.replay];
    const { pos } = rt.tv.inter;
    const picture = stage.pixels();
    told.push(seen());
    rt.operationFrame.ParseFrameInfo(saved, () => {});
    await frames(60);
    stage.picture(`game-line-loaded-${pos}.png`);
    expect([rt.tv.inter.pos, rt.tv.system.replay.replay]).toEqual([pos, log]);
    expect(stage.pixels().equals(picture)).toBe(true);
    if (option) await stage.tapText(option);
    else await stage.tap(width / 2, height - 5);
  }
  expect(told[1]).toContain('2barrels');
  await frames();
  expect([told.at(-1), rt.tv.inter.isFinish()]).toEqual(['Mate|Aye|Last', true]);
});

it('what a line leaves behind in its box counts for the next ones after a load, too', async () => {
  // The line sets a colour and doesn't set it back. Whatever that means for the lines behind it
  // must be the same after a load.
  const red = says('Keeper', '\\c[255,0,0]Red', { leavesBox: true });
  await open([960, 540], {}, {}, [red, says('Mate', 'Aye'), says('Mate', 'Aye'), pause(0.2), 'Last']);
  rt.tv.inter.jumpStory(1);
  const { stage } = scene;
  for (let line = 0; line < 4; line++) {
    await frames(3);
    const saved: SaveFrame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
    await frames(30);
    // In latin1 a byte is exactly one character, so the picture can be compared as a string
    // together with the log. Comparing to true keeps a failure from printing all of it.
    const before = [stage.pixels().toString('latin1'), ...rt.tv.system.replay.replay];
    rt.operationFrame.ParseFrameInfo(saved, () => {});
    await frames(30);
    expect([stage.pixels().toString('latin1'), ...rt.tv.system.replay.replay].join() === before.join()).toBe(
      true,
    );
    await stage.tap(480, 535);
    // After the third line comes a pause of 12 frames, which has to pass before 'Last' can be
    // saved.
    await frames(line === 2 ? 15 : 0);
  }
  // With a speaker, two equal lines both stand in the log, and the loads in between have added no
  // more.
  expect(rt.tv.system.replay.replay.filter(line => line === 'Aye')).toEqual(['Aye', 'Aye']);
});

it('a long press fills its ring, and hurries the story on until it ends', async () => {
  const ring = '<circle cx="100" cy="95" r="60" fill="none" stroke="#0f0" stroke-width="20"/>';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="199" height="190">${ring}</svg>`;
  // These files take the place of the player pictures, so the ring is the one picture given here.
  await open([960, 540], {}, { files: { 'res/speedfast/fast8.png': svg } });
  // No story of the game is run here, so the test makes the picture for the ring itself. Its depth
  // puts it above the flash and the weather.
  rt.fastImg = host.SALSprite('');
  host.SAL_setElementIndex(rt.g, rt.fastImg, 9600);
  scene.start(...Array.from({ length: 30 }, (_, at) => `Line${at}`));
  await scene.stage.press(480, 300);
  // After these frames the press has just become a long one, but the first line is still there.
  await frames(29);
  expect([seen(), rt.onTouchLong]).toEqual(['Line0', true]);
  // Lines stay three frames in a hurry, so nine frames lead from Line0 to Line3.
  await frames(9);
  scene.stage.picture('game-line-ring.png');
  expect(seen()).toBe('Line3');
  // Around the finger, a little above it.
  expect([...scene.stage.pixels().subarray((280 * 960 + 420) * 4, (280 * 960 + 420) * 4 + 3)]).toEqual([
    0, 255, 0,
  ]);
  await scene.stage.release(480, 300);
  // Twenty frames would be more than six lines if the hurry went on; the story stops at the next
  // line instead.
  await frames(20);
  expect([seen(), rt.onTouchLong]).toEqual(['Line4', false]);
});
