/*
 * Plays lines of dialogue on a bust stage and checks what a reader would see: where the speakers
 * stand, which texts show, and how far a line has got. A line passes two marks, showComplete once
 * its text is whole and finish once the story may go on, and the tests wait for these or for a set
 * time. Positions come from the drawn elements, by way of parts, placeOf and edges. The stage is
 * kept in one shared variable, opened anew for each test and closed after it.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { Element } from '../../../../../host/scene/Element';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import type { StageOptions } from '../../../../../tests/kit/Stage';
import {
  type BustStage,
  ENTRY_TIME as ENTRY,
  LEFT,
  openBust,
  plainBustLook,
  RIGHT,
} from '../../../../../tests/kit/views/bustStage';
import type { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { ExButtonViewMgr } from '../ExButton/ExButtonViewMgr';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { bustMoves } from './bustMoves';

/** Milliseconds from one speaker to the next. */
const CHANGE = 250;

let bust: BustStage;

/**
 * Closes the stage that beforeEach has opened and puts the new one in its place, so that afterEach
 * closes the right one.
 */
const reopen = async (...how: Parameters<typeof openBust>) => {
  bust.close();
  bust = await openBust(...how);
};

beforeEach(async () => {
  bust = await openBust();
});
afterEach(() => bust.close());

/**
 * The speaker on the right is the first child and the one on the left the second, so the left one
 * is drawn on top.
 */
const speaker = (side: number) => bust.talk.childList[side === LEFT ? 1 : 0] as LSprite;

/** What a speaker consists of, in the order in which it's drawn. */
const parts = (side: number) => {
  // Everything is picked by its position among the children: a part that is added or moved in the
  // view shifts the names of those after it.
  const group = speaker(side).childList[0] as LSprite;
  const [portrait, plate, bubble, name, text] = group.childList as LSprite[];
  const [frame, head] = portrait.childList as LSprite[];
  return { group, portrait, plate, bubble, name, text, frame, head };
};

/** Where a speaker's group stands now, in widths of the screen; none while nobody sees him. */
const placeOf = (side: number): number | null => {
  const { group } = parts(side);
  const { x } = group.container as unknown as { x: number };
  // Hidden gives null, so that a speaker nobody sees isn't taken for one at 0. Rounding forgives
  // small differences: 5 pixels of 1080 are 0.0046 and count as 0.
  return group.visible ? Number((x / windowInfo.width).toFixed(2)) : null;
};

/** The edges of a part on the screen, in pixels: left, top, right, bottom. */
const edges = ({ sprite }: LSprite): number[] => {
  const { x, y, width, height } = (sprite as Element).view.getBounds();
  return [x, y, x + width, y + height].map(Math.round);
};

describe('who speaks', () => {
  it('comes in from his side, and is heard once he is there', async () => {
    const line = bust.say('anna', LEFT, 'Who is there?');
    await bust.stage.wait(ENTRY);
    // The group stays hidden for the whole of this first wait; only afterwards does it slide in,
    // from below 0 up to 0.
    expect([placeOf(LEFT), placeOf(RIGHT)]).toEqual([null, null]);
    // Nobody has seen anything yet.
    line.onTap!();
    await bust.stage.wait(150);
    expect(placeOf(LEFT)).toBeLessThan(0);
    await bust.stage.wait(ENTRY);
    // The tap from before he was visible must have had no effect, or the text would be whole by
    // now.
    expect([placeOf(LEFT), line.showComplete, line.finish]).toEqual([0, false, false]);
    expect(bust.stage.texts()).toContain('anna');
    // Two taps are needed from here: the first shows the rest of the text at once, the second
    // finishes the line. The first speaker of all doesn't move the background, so pans stays
    // empty.
    line.onTap!();
    await bust.stage.frames(2);
    expect([line.showComplete, line.finish, bust.stage.sees('Who is there?')]).toEqual([true, false, true]);
    line.onTap!();
    expect([line.finish, bust.pans]).toEqual([true, []]);
  });

  it('goes on where he stands', async () => {
    await bust.tell('anna', LEFT, 'One.');
    bust.say('anna', LEFT, 'Two.');
    await bust.stage.wait(ENTRY - 50);
    // The old text stays up until the new one takes its place, and the group doesn't leave 0 in
    // between.
    expect([placeOf(LEFT), bust.stage.texts()]).toEqual([0, ['anna', 'One.']]);
    await bust.stage.wait(400);
    expect([placeOf(LEFT), bust.stage.texts()]).toEqual([0, ['anna', 'Two.']]);
  });

  // The background moves only when the side changes, not when the role does. Side 2 counts as the
  // right one here: the last check takes whatever isn't LEFT for it.
  it.each([
    { what: 'another role on the other side', role: 'ben', side: RIGHT, pans: [RIGHT] },
    { what: 'another role on the same side', role: 'ben', side: LEFT, pans: [] },
    { what: 'the same role on the other side', role: 'anna', side: 2, pans: [RIGHT] },
  ])('makes room for $what', async ({ role, side, pans }) => {
    await bust.tell('anna', LEFT, 'One.');
    const line = bust.say(role, side, 'Two.');
    await bust.stage.wait(100);
    expect(placeOf(LEFT)).toBeLessThan(0);
    await bust.stage.wait(CHANGE - 100);
    // Between two speakers there is a moment when neither is visible, and by then the background
    // has already been told to move.
    expect([placeOf(LEFT), placeOf(RIGHT), bust.pans]).toEqual([null, null, pans]);
    await bust.stage.until(() => line.showComplete);
    await bust.stage.wait(ENTRY);
    expect([placeOf(LEFT), placeOf(RIGHT)]).toEqual(side === LEFT ? [0, null] : [null, 0]);
    expect(bust.stage.texts()).toEqual([role, 'Two.']);
  });

  it('comes back after something else had the screen', async () => {
    await bust.tell('anna', LEFT, 'One.');
    const times: number[] = [];
    const start = bust.stage.machine.clock.now();
    bust.talk.leave(() => times.push(bust.stage.machine.clock.now() - start));
    await bust.stage.wait(300);
    expect(Math.round(times[0])).toBeGreaterThanOrEqual(CHANGE);
    expect([placeOf(LEFT), bust.stage.texts()]).toEqual([null, []]);
    // With nobody on the screen there is nothing to wait for, so the callback has to run before
    // leave returns: the count is checked without any wait.
    bust.talk.leave(() => times.push(0));
    expect(times).toHaveLength(2);
    await bust.tell('anna', LEFT, 'Two.');
    expect(bust.pans).toEqual([]);
  });

  it('stands still in chapters without moving speakers', async () => {
    bustMoves.roles = false;
    bust.say('anna', LEFT, 'One.');
    await bust.stage.wait(150);
    // A speaker who moves is still on his way 150 ms after ENTRY; this one is in place 150 ms
    // after the line was given.
    expect(placeOf(LEFT)).toBe(0);
  });
});

describe('a reader in a hurry', () => {
  // The pauses lie on both sides of CHANGE, so a new line arrives before, during and after the
  // exit of the speaker before it. Whatever was under way for the earlier lines must not show up
  // after the last.
  it.each([0, 100, 200, 300, 400, 500, 700])(
    'sees only the last of three speakers, %i ms apart',
    async pause => {
      for (const [role, side] of [
        ['anna', LEFT],
        ['ben', RIGHT],
        ['anna', LEFT],
      ] as const) {
        bust.say(role, side, `${role} at ${side}.`);
        await bust.stage.wait(pause);
      }
      const last = bust.say('ben', RIGHT, 'Last.');
      await bust.stage.until(() => last.showComplete);
      await bust.stage.wait(500);
      expect([placeOf(LEFT), placeOf(RIGHT), bust.stage.texts()]).toEqual([null, 0, ['ben', 'Last.']]);
    },
  );

  it.each([0, 100, 300, 400, 500, 700])(
    'goes on to a narration %i ms after a line, and nobody comes up late',
    async pause => {
      await bust.tell('anna', LEFT, 'One.');
      const late = bust.say('ben', RIGHT, 'Too late.');
      await bust.stage.wait(pause);
      bust.talk.leave();
      await bust.stage.wait(1000);
      expect([placeOf(LEFT), placeOf(RIGHT), bust.stage.texts()]).toEqual([null, null, []]);
      // With pauses below 700 ms the line must not have become complete. At 700 ms it may have
      // been told in time, and either answer passes.
      expect(late.showComplete).toBe(pause === 700 && late.showComplete);
    },
  );

  it('leaves the chapter while somebody is coming', async () => {
    await bust.tell('anna', LEFT, 'One.');
    bust.say('ben', RIGHT, 'Two.');
    bust.talk.dispose();
    // Long enough for an entrance that was under way to end, had dispose not stopped it.
    await bust.stage.wait(1000);
    expect(bust.stage.texts()).toEqual([]);
  });

  it('gets whole lines in fast-forward', async () => {
    NqCommon.isQuickSkip = true;
    await bust.tell('anna', LEFT, 'A long line that would take a while.');
    const start = bust.stage.machine.clock.now();
    // Contains marks that hold up a text at the usual pace. Here the line has to be whole within
    // 350 ms, change of speaker included and without a tap.
    const line = bust.say('ben', RIGHT, 'Another long#= line that would#w[9] take a while.');
    await bust.stage.until(() => line.showComplete);
    expect(bust.stage.machine.clock.now() - start).toBeLessThan(CHANGE + 100);
    expect([placeOf(LEFT), placeOf(RIGHT)]).toEqual([null, 0]);
  });
});

describe('a text', () => {
  it('stops where it waits for a tap', async () => {
    const line = bust.say('anna', LEFT, 'One,#= two,#w[5] three.');
    // The first text on the stage is the name, the second the line itself.
    const shows = (text: string) => bust.stage.until(() => bust.stage.texts()[1] === text);
    await shows('One,');
    await bust.stage.wait(500);
    line.onTap!();
    await shows('One, two,');
    await bust.stage.wait(100);
    line.onTap!();
    await shows('One, two, three.');
    await bust.stage.frames(3);
    // The last tap only let the text go on to its end; finishing the line would take one more.
    expect([line.showComplete, line.finish]).toEqual([true, false]);
  });

  it('goes on by itself where it says so', async () => {
    const line = bust.say('anna', LEFT, 'One.#>');
    await bust.stage.until(() => line.showComplete);
    await bust.stage.wait(250);
    // Nobody taps: the line ends by itself between 250 and 350 ms after its text is whole.
    expect(line.finish).toBe(false);
    await bust.stage.wait(100);
    expect(line.finish).toBe(true);
  });

  // Marks alone don't count as text, and neither does "#h One", although it has a word in it.
  // Portrait and name still appear.
  it.each(['', ' ', '#h One', '#w[1]'])('without anything to read, "%s", has no bubble', async text => {
    await bust.tell('anna', LEFT, text);
    const { bubble, head } = parts(LEFT);
    expect([bubble.visible, head.visible, bust.stage.texts()]).toEqual([false, true, ['anna']]);
  });

  it('has a bubble that follows it, within limits', async () => {
    const width = () => {
      const [left, , right] = edges(parts(LEFT).bubble);
      return right - left;
    };
    await bust.tell('anna', LEFT, 'I.');
    // The short line gets exactly 300 pixels, while the longer one has to land between 400 and
    // 960, so its width must come from the text.
    expect(width()).toBe(300);
    await bust.tell('anna', LEFT, 'A line of middling length.');
    const middling = width();
    expect(middling).toBeGreaterThan(400);
    expect(middling).toBeLessThan(960);
  });
});

// For a mood without a picture the role's anna_0_0 steps in, which the height of 660 proves.
// Without that, the head is empty and has a height of 0, but name and text still come.
it.each([
  {
    what: 'the mood',
    rolePic: 'http://a/anna_9_9',
    files: { anna_0_0: coloredPicture('#b56', 456, 660) },
    height: 660,
  },
  { what: 'the role', rolePic: 'http://a/nobody_1_1', height: 0 },
  { what: 'the address', rolePic: null, height: 0 },
])('a line is told without the picture of $what', async ({ rolePic, files, height }) => {
  await reopen({ files } as StageOptions);
  await bust.tell('anna', LEFT, 'One.', { rolePic });
  expect([bust.stage.texts(), parts(LEFT).head.height]).toEqual([['anna', 'One.'], height]);
  // An ordinary line afterwards shows that the failure doesn't stick to the speaker.
  await bust.tell('ben', LEFT, 'Two.');
  expect(parts(LEFT).head.height).toBe(1440);
});

it('what a style says of the bubble holds until another one says otherwise', async () => {
  const top = () => edges(parts(LEFT).bubble)[1];
  await bust.tell('anna', LEFT, 'One.');
  const usual = top();
  await bust.tell('anna', LEFT, 'Two.', { argv: { talk_back_index: 1 } });
  const higher = top();
  await bust.tell('anna', LEFT, 'Three.', { argv: { talk_back_index: 9 } });
  // Index 1 raises the bubble by 100 pixels. Index 9 changes nothing, so the bubble stays at 1320
  // instead of going back to 1420.
  expect([usual, higher, top()]).toEqual([1420, 1320, 1320]);
});

describe.each([
  [1080, 1920],
  [1080, 2340],
  [1536, 2048],
])('on a screen of %i by %i', (width, height) => {
  beforeEach(() => reopen({ width, height }));

  it('both speakers stand as far from their edge of the design area', async () => {
    const { BASE_RATIO_SCALE: scale, BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    const inDesign = (part: LSprite) => {
      const [left, top, right, bottom] = edges(part);
      const margins = [BASE_RATIO_X * width, BASE_RATIO_Y * height];
      // Takes off the margin around the design area and undoes its scale, so one set of numbers
      // fits all three screens. Even places are horizontal edges, odd ones vertical.
      return [left, top, right, bottom].map((edge, at) => Math.round((edge - margins[at % 2]) / scale));
    };
    // Left and right trade places, so that the smaller edge stays first: [80, 680, 485, 1400]
    // becomes [595, 680, 1000, 1400].
    const mirrored = ([left, top, right, bottom]: number[]) => [1080 - right, top, 1080 - left, bottom];
    await bust.tell('anna', LEFT, 'One.');
    const left = parts(LEFT);
    const onLeft = [left.head, left.frame, left.plate].map(inDesign);
    const bubble = inDesign(left.bubble);
    expect([left.head.mirrorType, left.frame.mirrorType]).toEqual([1, 0]);
    await bust.tell('anna', RIGHT, 'One.');
    const right = parts(RIGHT);
    expect([right.head, right.frame, right.plate].map(part => mirrored(inDesign(part)))).toEqual(onLeft);
    // The bubble isn't mirrored: it has the same place for both sides.
    expect(inDesign(right.bubble)).toEqual(bubble);
    expect([right.head.mirrorType, right.frame.mirrorType]).toEqual([0, 1]);
    // The foot of a portrait of 810 by 1440, at half its size.
    expect(onLeft[0]).toEqual([80, 680, 485, 1400]);
  });

  it('the speaker makes way for the options, and gets smaller rather than leave the screen', async () => {
    await bust.tell('anna', LEFT, 'One.');
    const { observe } = PublicWatch.instance;
    const { bubble, head } = parts(LEFT);
    const before = [edges(bubble), edges(head)];
    // Each height is a place on the screen and not a distance from the last one, so the second
    // notice must not add to the first. The edges are read at once, without waiting for a frame.
    for (const y of [0.7, 0.4]) {
      observe.notice(ExButtonViewMgr.EX_BUTTON_MOVE_ANIMATION, [{ x: 0, y }], bust.core);
      expect(edges(bubble)[3] / height).toBeCloseTo(y, 2);
      expect(edges(head)[1]).toBeGreaterThanOrEqual(Math.floor(WindowStatic.BASE_RATIO_Y * height));
    }
    // The room above the foot limits the scale: with 500 pixels left, a head 720 high would be
    // drawn at 500 / 720, about 0.69.
    expect(parts(LEFT).portrait.scaleX).toBeLessThan(1);
    observe.notice(ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, 0, bust.core);
    await bust.stage.wait(ENTRY + 50);
    expect([edges(bubble), edges(head)]).toEqual(before);
  });
});

it('lines place the speaker: head at the top of the screen, or the usual place again', async () => {
  await bust.tell('anna', LEFT, 'One.', { text_pos: 1 });
  // The head is 720 high and its foot is at 1400, so the whole speaker goes up by 680. The next
  // line names no place and brings him back.
  expect(edges(parts(LEFT).head)[1]).toBe(0);
  await bust.tell('anna', LEFT, 'Two.');
  expect(edges(parts(LEFT).head)[3]).toBe(1400);
});

it('a portrait that is too high for the screen is drawn smaller', async () => {
  const look = plainBustLook();
  look.role.main_role_box.head_zoom = 1.5;
  await reopen({}, look);
  await bust.tell('anna', LEFT, 'One.');
  // The foot stays at 80 and 1400, and the height is cut to the 1400 pixels above it. The width
  // follows: 810 * 1400 / 1440 is 787.5, which puts the right edge at 868.
  expect(edges(parts(LEFT).head)).toEqual([80, 0, 868, 1400]);
});

it('short names have a plate of the least width, insets included', async () => {
  const look = plainBustLook();
  look.role.main_name.min_width = 420;
  look.role.main_name.talk_text_area = [0, 0, 60, 20];
  await reopen({}, look);
  await bust.tell('anna', LEFT, 'One.');
  const [left, , right] = edges(parts(LEFT).plate);
  // The insets of 60 and 20 are part of the 420; added on top they would make the plate wider.
  expect(right - left).toBe(420);
});

it('a name of several lines has its plate grow away from the text', async () => {
  await bust.tell('anna', LEFT, 'One.');
  const [left, top, , bottom] = edges(parts(LEFT).plate);
  await bust.tell('anna', LEFT, 'Two.', { roleImageName: 'Of\nfour\nwhole\nlines' });
  const { plate, name } = parts(LEFT);
  // The lower left corner stays put, so the additional lines can only push the upper edge higher.
  expect([edges(plate)[0], edges(plate)[3]]).toEqual([left, bottom]);
  expect(edges(plate)[1]).toBeLessThan(top - 100);
  expect(name.getScreenY() * windowInfo.height).toBeGreaterThan(edges(plate)[1]);
});

it.each([
  [LEFT, -1],
  [RIGHT, 1],
])('a speaker at side %i has his emotion bubble', async (side, facing) => {
  const bubble = { bubbleSrc: 'http://a/star.png', bubbleExpIndex: 0, emoijAnimType: 0 };
  await reopen({
    files: { 'star.png': coloredPicture('#fd4', 90, 90), 'frame-1.png': coloredPicture('#fff', 340, 300) },
  });
  await bust.tell('anna', side, 'One.', bubble);
  await bust.stage.wait(500);
  const { kuangSp } = EmotionFactory.instance;
  expect([kuangSp?.visible, kuangSp?.scaleX]).toEqual([true, facing]);
  await bust.tell('anna', side, 'Two.');
  // Asks the factory again, since the constant above still holds the old bubble. A line without an
  // emotion has to remove it.
  expect(EmotionFactory.instance.kuangSp).toBeNull();
});

it('in the wide layout speakers stand at the edges of the screen, over a band', async () => {
  const files = Object.fromEntries(
    ['black.png', 'name-box.png'].map(name => [name, coloredPicture('#000', 10, 10)]),
  );
  bust.close();
  // Set before openBust, so that the stage is built with the wide layout already chosen; reopen
  // would leave no room for this between closing and opening.
  NqCommon.isSpecialShowShowUI = true;
  bust = await openBust({ width: 1920, height: 1080, files });
  await bust.tell('anna', LEFT, 'One.');
  const left = parts(LEFT);
  expect([edges(left.head)[0], edges(left.head)[3]]).toEqual([0, 1080]);
  const [start, , end, foot] = edges(left.bubble);
  // The band runs across the whole screen, whatever the length of the text, and ends 54 pixels
  // above the lower edge.
  expect([start, end, foot]).toEqual([0, 1920, 1026]);
  expect((left.plate.container as Element).opacity).toBe(0.6);
  await bust.tell('ben', RIGHT, 'Two.');
  expect(edges(parts(RIGHT).head)[2]).toBe(1920);
  expect([placeOf(LEFT), placeOf(RIGHT)]).toEqual([null, 0]);
});
