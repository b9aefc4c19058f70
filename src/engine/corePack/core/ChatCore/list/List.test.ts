/*
 * Checks where the chat's list places its messages and how far it scrolls when they come in, grow
 * or make way for options. The messages are real renderers whose drawing is switched off: a test
 * adds them, then lets each one come with a height of its choice. Scrolls run on timers, so most
 * positions are read after a wait. Heights are pixels in a room of 1000, and every message takes
 * up one GAP more than its height.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../../codec/ScriptCode';
import chatLook from '../../../../../../platform/ui/chat.json';
import type { Stage } from '../../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../../tests/kit/views/bareStage';
import { CoreType } from '../../../../config/CoreType';
import { UIData } from '../../../file/UIData';
import type { BaseCore } from '../../BaseCore';
import { ShowTextMiddle } from '../../cmdEvent/ShowTextMiddle';
import { NewCenterTextRender } from '../renders/NewCenterTextRender';
import { List } from './List';

const ROOM = 1000;
const GAP = chatLook.list_line_space;

let stage: Stage;
let list: List;

/** A message whose pictures come when the test says so. */
class Slow extends NewCenterTextRender {
  override updateView(): void {}

  /**
   * Height and readiness must be set before updatePos, which places the messages that are ready.
   */
  come(height: number): this {
    this.itemHeight = height;
    this.isReady = true;
    list.updatePos();
    return this;
  }
}

const core = { chapter_expression: null, chapterId: 'c' } as unknown as BaseCore;

function message(atOnce = false): Slow {
  const line = new ShowTextMiddle({ code: ScriptCode.SHOW_TEXT_MIDDLE, argv: { text: '' } }, core);
  return new Slow(line, core, { atOnce });
}

function add(height?: number): Slow {
  const entry = message();
  list.addContent(entry);
  return height === undefined ? entry : entry.come(height);
}

/**
 * A renderer's y is a fraction of the screen's height, here 1920 pixels.
 */
const places = () => list.itemRenderers.map(({ y }) => Math.round(y * 1920));

beforeEach(async () => {
  stage = await openBareStage();
  UIData.init(`${CoreType.CHATCORE}_${UIData.play_id}_${UIData.style_id}`, chatLook);
  list = new List(core, 1080, ROOM);
});
afterEach(() => {
  list.dispose();
  closeBareStage(stage);
});

it('keeps the order of the story when pictures come out of order', () => {
  const question = add();
  const answer = add(100);
  const thanks = add();
  // The answer is ready, but it's held back as long as the question before it isn't.
  expect(places()).toEqual([]);
  question.come(50);
  expect(list.itemRenderers).toEqual([question, answer]);
  thanks.come(10);
  expect(places()).toEqual([0, 50 + GAP, 150 + 2 * GAP]);
});

it('scrolls to a message that lies below the lower edge, and tells it when it has arrived', async () => {
  const first = add(900);
  expect([list.scrollY, first.isScrollFinish]).toEqual([0, true]);
  const next = add(400);
  await stage.frames(2);
  expect(next.isScrollFinish).toBe(false);
  expect(list.scrollY).toBeLessThan(0);
  // A scroll has at most 20 steps of 20 ms and one more call that lands it, 420 ms in all, so 500
  // ms see it through.
  await stage.wait(500);
  expect([list.scrollY, next.isScrollFinish]).toEqual([ROOM - 1300 - 2 * GAP, true]);
});

it('ends above options, and comes down again with the next message', async () => {
  add(600);
  list.upScrollView(700);
  await stage.wait(500);
  // One gap belongs to the message, the other stays free above the options.
  expect(list.scrollY).toBe(ROOM - 700 - 600 - 2 * GAP);
  add(100);
  await stage.wait(500);
  expect(list.scrollY).toBe(0);
});

// At 0 the reader has let go of them before they came.
it.each([-300, 0])('takes earlier messages in above what the reader sees at %d, once all are there', from => {
  add(900);
  add(900);
  list.scrollY = from;
  list.loadHistoryData = true;
  // Each goes to the very top, so the later one of the two has to be added first.
  const [late, early] = [message(true), message(true)];
  list.addContentToHead(late);
  list.addContentToHead(early);
  early.come(200);
  late.come(200);
  expect(list.itemRenderers).toHaveLength(2);
  // While the flag is set, even messages that are ready stay out; clearing it takes both in at
  // once. The view moves by 2 * (200 + GAP), so that the reader still sees the same lines.
  list.loadHistoryData = false;
  expect(list.itemRenderers.slice(0, 2)).toEqual([early, late]);
  expect([early.finish, list.scrollY]).toEqual([true, from - 400 - 2 * GAP]);
});

it.each([
  ['the end', ROOM - 2700 - 3 * GAP, -300],
  ['what lies below it', -1000, -300],
  ['the message itself', -200, 0],
])('makes room for a message that grows, and still shows %s', async (_seen, from, moved) => {
  const [grown] = [add(900), add(900), add(900)];
  // The scrolls of the three messages must be over, or their steps would overwrite the position
  // set next.
  await stage.wait(500);
  list.scrollY = from;
  grown.itemHeight += 300;
  list.makeRoom(grown, 300);
  await stage.wait(500);
  expect(places()).toEqual([0, 1200 + GAP, 2100 + 2 * GAP]);
  // At -1000 the grown message, which ended at 900, lies above the view, so the view goes along by
  // 300. At -200 it's in view itself and grows downwards, so nothing moves.
  expect(list.scrollY).toBe(from + moved);
});

it('forgets what was on its way when it is emptied', async () => {
  add(900);
  const late = add();
  add(800);
  late.come(700);
  // The scroll that late.come() has set off is still running here, and its steps mustn't move the
  // emptied list.
  list.clear();
  await stage.wait(500);
  expect([list.scrollY, list.contentHeight, list.isEmpty]).toEqual([0, 0, true]);
  add(100);
  expect(places()).toEqual([0]);
});

it.each([0, 300])(
  'is full of earlier messages above a single one, with options %d pixels high',
  async covered => {
    add(100);
    list.upScrollView(covered);
    list.scrollY = 200;
    const entry = message(true);
    list.addContentToHead(entry);
    entry.come(2000);
    await stage.wait(500);
    // The content is 2100 + 2 * GAP high, so the pull of 200 gives way to -1100 - 2 * GAP, or 300
    // less above options.
    expect(list.scrollY).toBe(ROOM - list.contentHeight - covered);
  },
);
