import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { GloableData } from './GloableData';
import { rt } from './globals';
import { host } from './host';
import { addEvent, pauseGame, playGame, removeEvent, visibleChangeCallback } from './input';
import { OnKeyDown, OnKeyUp, run, SCUIExternalGoBack } from './start';

let stage: Stage;
/** In how many frames the present scene has seen a click. */
let clicks: number;
const canvas = { setChatSlideContainer: vi.fn(), clickMenu: vi.fn(), menuShow: true };

beforeEach(async () => {
  stage = await openStage({ width: 400, height: 300 });
  const audio = { update() {}, pauseBgAudio: vi.fn(), resumeBgAudio: vi.fn() };
  bareGame(stage, { rt: { oaudio: audio, hintMessage: { message: null }, tv: { canvas } as never } });
  rt.countServer.upEffectiveClick = vi.fn();
  clicks = 0;
  const update = () => {
    if (rt.onTouchClick) clicks++;
  };
  rt.tv.scene = { kind: 'SGame', update, dispose: vi.fn() };
  rt.eventContainer = host.SALContainer(400, 300);
  host.SAL_setElementSize(rt.eventContainer, 400, 300);
  host.SAL_setElementIndex(rt.g, rt.eventContainer, 1000);
  host.SAL_globalUpdate(rt.g, run);
  addEvent();
});
afterEach(() => {
  playGame();
  stage.close();
});

it.each([
  [19, 1],
  [21, 0],
])('a press of %i frames is seen as a click in %i frame', async (frames, expected) => {
  await stage.press(10, 20);
  expect([rt.onTouchX, rt.onTouchY]).toEqual([10, 20]);
  await stage.frames(frames);
  await stage.release(10, 20);
  await stage.frames(3);
  expect([clicks, rt.onTouchX]).toEqual([expected, -1]);
});

it('a press that a region has taken is no click', async () => {
  await stage.press(10, 20);
  rt.clickThrough = true;
  await stage.release(10, 20);
  await stage.frames(2);
  expect(clicks).toBe(0);
});

it('a long press hurries the story on once its ring is full, until it ends or the page is hidden', async () => {
  await stage.press(10, 20);
  await stage.frames(40);
  expect(rt.onTouchLong).toBe(false);
  rt.fastTime = 8;
  await stage.frames();
  expect(rt.onTouchLong).toBe(true);
  visibleChangeCallback(true);
  expect([rt.onTouchLong, rt.fastTime]).toEqual([false, 0]);
  expect(rt.oaudio.pauseBgAudio).toHaveBeenCalledOnce();
});

it('a paused player keeps a click for when it goes on', async () => {
  pauseGame();
  await stage.tap(10, 20);
  await stage.frames(5);
  playGame();
  await stage.frames(2);
  expect(clicks).toBe(1);
});

it('touches are no longer heard once the player has been left', async () => {
  removeEvent();
  await stage.tap(10, 20);
  await stage.frames(2);
  expect(clicks).toBe(0);
});

it('Z hurries the story on, Ctrl does on a PC, C opens the menu; other screens hear none of them', () => {
  const { gameInfo } = GloableData.getInstance();
  const hurries = (keyCode: number) => {
    rt.onTouchLong = false;
    OnKeyDown({ keyCode });
    return rt.onTouchLong;
  };
  gameInfo.isPc = false;
  expect([90, 17, 65].map(hurries)).toEqual([true, false, false]);
  gameInfo.isPc = true;
  expect(hurries(17)).toBe(true);
  OnKeyUp({ keyCode: 90 });
  expect(rt.onTouchLong).toBe(false);
  OnKeyUp({ keyCode: 67 });
  rt.tv.scene = { ...rt.tv.scene, kind: 'STitle' };
  OnKeyUp({ keyCode: 67 });
  expect([canvas.clickMenu.mock.calls.length, hurries(90)]).toEqual([1, false]);
});

it('the way back leaves a screen, and full screen when there is none', () => {
  const leave = vi.fn();
  vi.stubGlobal('SAL_exitOrFullScreen', leave);
  SCUIExternalGoBack();
  expect(leave).toHaveBeenCalledWith(false);
  const screen = { kind: 'SSystem', update() {}, dispose: vi.fn() };
  rt.tv.scene = screen;
  SCUIExternalGoBack();
  expect(screen.dispose).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});
