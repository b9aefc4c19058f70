/*
 * Opens the share card through the ending manager over a plain page and checks what a reader sees,
 * taps and sends to the app. Before each test a fresh stage, network and page are set up. The
 * network looks into `answers` and `slow` at every request, so a test can change either right up
 * to the moment it opens the card. Time is the stage's own: delays, the card's timers and
 * `stage.wait` share one clock, so the numbers of milliseconds in a test have to fit each other.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Answer } from '../../../../../host/node/FileNetwork';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { CoreMgr } from '../../CoreMgr';
import { CoreObserver } from '../../CoreObserver';
import { EndingFun } from '../../core/TheEnd/EndingFun';
import { EndingMgr } from '../../core/TheEnd/EndingMgr';
import { EndingStatic } from '../../core/TheEnd/EndingStatic';
import type { EndingData } from '../../core/TheEnd/EndView';
import { endingPages } from '../../core/TheEnd/endingPages';
import { ProjectMgr } from '../../data/ProjectMgr';
import { ChapterInfoDetail } from '../../file/ChapterInfoDetail';
import { FileMap } from '../../file/FileMap';
import { RoleList } from '../../file/RoleList';
import { UIData } from '../../file/UIData';
import type { QRCodeUI } from './QRCodeUI';

const { EndingMainView, ShareView } = EndingStatic.ViewType;
const PORTRAIT = 'mine/mine_page';
/**
 * Reads the description and the atlas that the platform folder holds, so the gaps and sizes
 * expected below depend on those files too.
 */
const served = (name: string) => readFileSync(new URL(`../../../../../platform/ui/${name}`, import.meta.url));

let stage: Stage;
let pages: EndingMgr;
/** What the network has, by a part of the address; a number of milliseconds holds the answer back. */
let answers: Record<string, Answer>;
let slow: Record<string, number>;

/**
 * The first key that occurs in the address wins, in the order of insertion. 'ending.json'
 * therefore matches 'ui/ending.json' as well, and an address without a matching key gives
 * undefined.
 */
const find = <T>(record: Record<string, T>, url: string): T | undefined =>
  Object.entries(record).find(([part]) => url.includes(part))?.[1];

/**
 * The synopsis has 16 characters, one more than the card keeps, so it has to appear as 15
 * characters and an ellipsis.
 */
const endingOf = (end_role_id = '', id = 8): EndingData => ({
  chapterInfo: new ChapterInfoDetail({
    chapter_id: 'home',
    chapter_name: '归途',
    chapter_expression: { s_id: 2 },
    end_setting: { end_proiles: '一二三四五六七八九十一二三四五六', end_role_id },
  }),
  endInfo: { id, title: '', status: '', tips: '', endType: '好结局' },
  screenShot: 'last.png',
});

beforeEach(async () => {
  slow = {};
  answers = {
    'ui/ending.json': String(served('ending.json')),
    'ui/ending.png': served('ending.png'),
    'last.png': coloredPicture('#0f0', 675, 1200),
    'face.png': coloredPicture('#f00', 160, 160),
    'head.png': coloredPicture('#00f', 300, 300),
    'work-code.svg': coloredPicture('#fff', 300, 300),
    [PORTRAIT]: { isOk: true, message: { code: 1 }, data: { avatar: 'http://pictures/face.png' } },
  };
  stage = await openBareStage({ answer: ({ url }) => find(answers, url), realTextWidths: true });
  const { network, clock } = stage.machine;
  // Bound before `send` is replaced below: a call through `network.send` inside the new function
  // would end in itself.
  const send = network.send.bind(network);
  network.send = async request => {
    const delay = find(slow, request.url);
    if (delay) await new Promise<void>(come => clock.setTimeout(come, delay));
    return send(request);
  };
  // The description is kept in a static field. Left over from an earlier test, it would make the
  // answers for 'ui/ending.json' meaningless.
  UIData.endingUiData = null;
  ProjectMgr.projectName = '邮局';
  // A bare sprite stands in for the main page, which here only has to lie beneath the card and be
  // visible again after it.
  endingPages.set(EndingMainView, LSprite);
  pages = new EndingMgr();
  CoreMgr.instance.MLCanvas!.addChild(pages);
  pages.openView({ type: EndingMainView, data: endingOf() });
});

afterEach(() => {
  vi.restoreAllMocks();
  // Some tests have already disposed of the manager by now, so this can be its second call.
  pages.dispose();
  closeBareStage(stage);
});

/**
 * Called without data, the card is expected to tell of the ending whose page is already open.
 */
const open = (data?: EndingData) => EndingFun.instance.openType({ type: ShareView, data });
/**
 * The page opened in `beforeEach` has index 0 and the card lies on it; until its look has come
 * there is nothing at index 1.
 */
const card = () => pages.viewList[1] as QRCodeUI;
const isPageShown = () => pages.viewList.length === 1 && pages.viewList[0].visible;
/**
 * Four bytes make a pixel and 1080 pixels a row: (540, 700) starts at byte (700 * 1080 + 540) * 4
 * = 3026160. Each channel is rounded to 0 or 1, so slight shades don't matter, and alpha is left
 * out.
 */
const colourAt = (x: number, y: number) =>
  [
    ...stage
      .pixels()
      .subarray((y * 1080 + x) * 4)
      .subarray(0, 3),
  ].map(part => Math.round(part / 255));

it('tells friends what was reached, and leads back', async () => {
  open({ ...endingOf(), endFinishInfo: { endingProgress: '2/5' } } as EndingData);
  await stage.until(() => stage.sees('2/5'));
  // The card doesn't wait for the portrait, so its text can be there before the portrait is.
  await stage.wait(200);
  for (const text of ['《邮局》', '归途', '一二三四五六七八九十一二三四五…', '好结局']) {
    expect(stage.texts()).toContain(text);
  }
  // Green is the colour of 'last.png', so this pixel shows that the last screen is really drawn.
  expect([colourAt(540, 700), card().userHeaderImg.visible]).toEqual([[0, 1, 0], true]);
  await stage.tapText('返回');
  expect(isPageShown()).toBe(true);
});

it('shows the head of the role whose ending it is, beside the name', async () => {
  vi.spyOn(RoleList.prototype, 'getImageId').mockReturnValue({ roleImageId: 'head' });
  vi.spyOn(FileMap.prototype, 'getSrc').mockReturnValue('http://pictures/head.png');
  open(endingOf('fox', 12));
  await stage.until(() => stage.sees('归途'));
  const { roleHeaderImg, finishEndingLabel, chapterName } = card();
  // `x` is a fraction of the screen's width while `spWidth` is in pixels, hence the factor for one
  // and not for the other.
  const right = (part: LSprite) => part.x * 1080 + part.spWidth;
  expect(roleHeaderImg.x * 1080 - right(finishEndingLabel)).toBeCloseTo(45);
  expect(chapterName.x * 1080 - right(roleHeaderImg)).toBeCloseTo(10);
  // The margin left of the first part equals the one right of the last, so the row is centred as a
  // whole.
  expect(finishEndingLabel.x * 1080).toBeCloseTo(1080 - right(chapterName));
});

describe('whatever is missing, the reader gets the card and the way back', () => {
  it.each<[string, Record<string, Answer>]>([
    ['the pictures', { 'last.png': 404, 'face.png': 404, 'work-code.svg': 404 }],
    ['the portrait', { [PORTRAIT]: { isOk: false, message: { code: 1 } } }],
    ['the login', { [PORTRAIT]: { isOk: false, message: { code: 3700 } } }],
    ['the community', { [PORTRAIT]: 500 }],
  ])('%s', async (_name, missing) => {
    Object.assign(answers, missing);
    open();
    // The limit is shorter than the 1500 milliseconds of the card's patience: a picture that fails
    // must count as settled at once and not use that time up.
    await stage.until(() => stage.sees('归途'), 1000);
    await stage.wait(200);
    expect(card().userHeaderImg.visible).toBe(false);
    await stage.tapText('返回');
    expect(isPageShown()).toBe(true);
  });

  it('what is slow comes later', async () => {
    // The work's code is awaited, so here the card appears only when its patience of 1500
    // milliseconds ends. The portrait is never awaited.
    slow = { 'work-code.svg': 4000, 'face.png': 5000 };
    open();
    await stage.until(() => stage.sees('归途'), 2000);
    const [code, label] = [card().QRCodeImg, card().endingProgressLabel];
    const alone = label.x;
    expect([code.width, card().userHeaderImg.visible]).toEqual([0, false]);
    await stage.wait(6000);
    expect([code.width, card().userHeaderImg.visible]).toEqual([210, true]);
    // The portrait enters the row on the left and the row is centred again, which moves the label
    // right by half of the portrait's width and gap.
    expect(label.x).toBeGreaterThan(alone);
  });
});

describe('without its look there is no card', () => {
  // In the last case the description arrives but has no buttons, so `childrenCreated` throws and
  // the card has to take itself away.
  it.each<[string, Answer]>([
    ['ui/ending.json', 404],
    ['ui/ending.png', 404],
    ['ui/ending.json', { QRCode: { main: { common_type: 3 } } }],
  ])('%s', async (file, answer) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const whole = answers[file];
    answers[file] = answer;
    open();
    await stage.wait(500);
    expect([isPageShown(), log.mock.calls.length]).toEqual([true, 1]);
    answers[file] = whole;
    // The description of the last case did load and would be used again; only without it does the
    // second attempt fetch the restored one.
    UIData.endingUiData = null;
    open();
    await stage.until(() => stage.sees('归途'));
  });

  it('and the reader hears of it', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const toast = vi.spyOn(CoreObserver.instance, 'toast').mockImplementation(() => {});
    answers['ui/ending.json'] = 404;
    open();
    await stage.wait(200);
    expect(toast).toHaveBeenCalledWith('分享失败', expect.any(Number));
  });
});

it('is there once, however often an app asks', async () => {
  // Holds the look back so that the first two calls both fall into the time of loading; the third
  // comes when the card is already there.
  slow = { 'ending.json': 500 };
  open();
  open();
  await stage.until(() => stage.sees('归途'));
  open();
  await stage.wait(1000);
  expect(pages.viewList).toHaveLength(2);
});

// Each time falls between two answers: 100 is before the look at 300, 600 is before the last
// screen, which is asked for after the look and takes 1000 more, and 2500 is before the portrait's
// 3000.
it.each([
  ['its look', 100],
  ['its pictures', 600],
  ['the portrait', 2500],
])('comes to nothing when the reader leaves before %s is there', async (_name, time) => {
  slow = { 'ending.json': 300, 'last.png': 1000, [PORTRAIT]: 3000 };
  const failed = vi.spyOn(console, 'error');
  open();
  await stage.wait(time);
  pages.dispose();
  // Long enough for all the delayed answers to arrive at a card that has gone.
  await stage.wait(5000);
  expect([stage.texts(), failed.mock.calls]).toEqual([[], []]);
});

describe('shares a picture of itself', () => {
  it('once for each tap, also when a portrait comes meanwhile', async () => {
    const share = vi.spyOn(NqCommon, 'openEndingShare').mockImplementation(() => {});
    // The portrait comes after the first tap and makes the card take a new picture. The tap's
    // callback has been used up by then, so that picture isn't shared.
    slow = { 'face.png': 700 };
    open();
    await stage.until(() => stage.sees('归途'));
    await stage.tapText('分享');
    await stage.wait(2000);
    expect(share).toHaveBeenCalledOnce();
    await stage.tapText('分享');
    await stage.wait(100);
    expect(share).toHaveBeenCalledTimes(2);
    const [[early], [late]] = share.mock.calls;
    expect(early).toMatch(/^data:image\/jpeg/);
    // The second picture has the portrait in it, which the first was taken without.
    expect(late).not.toBe(early);
  });

  it.each([
    [0, '分享成功'],
    [1, '分享失败'],
    [2, '取消分享'],
  ])('and tells how it went: %i', async (status, text) => {
    open();
    await stage.until(() => stage.sees('归途'));
    NqCommon.endingShareCallBack(status);
    // The message rises for 300 milliseconds and stays for 1200, so it is there at 600 and gone at
    // 2600.
    await stage.wait(600);
    expect(stage.sees(text)).toBe(true);
    await stage.wait(2000);
    expect(stage.sees(text)).toBe(false);
  });
});
