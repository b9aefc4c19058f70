/*
 * Checks the root of the display tree against a fake host that records the calls it gets. The
 * tests fetch the functions that the stage has registered there and call them by hand, so a frame
 * or a loading report comes just when a test asks for it. Taking the recorded calls also empties
 * the record, which is why some tests take once before the step they examine.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { blindHost, type FakeHost } from '../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { NqCommon } from '../sal/NqCommon';
import { LCanvas } from './LCanvas';
import { LEventListener } from './LEventListener';
import { PublicWatch } from './PublicWatch';
import { Timer } from './Timer';
import { Tween } from './Tween';

let host: FakeHost;
let stage: LCanvas;

beforeEach(() => {
  host = blindHost();
  // The flag is static and outlives a test; left on, it would keep the preload test from ever
  // reaching the host.
  NqCommon.isRealView = false;
  stage = new LCanvas('canvas', 1080, 1920);
});
afterEach(() => {
  stage.dispose();
  vi.unstubAllGlobals();
});

it('takes the canvas itself for its children', () => {
  const resMgr = { canvas: null };
  fakeUpper({ resMgr });
  stage.dispose();
  host.take();
  stage = new LCanvas('canvas', 1080, 1920);
  fakeUpper({ resMgr: undefined });
  const layer = new LEventListener();
  stage.addChild(layer);
  layer.zIndex = 2;
  stage.removeChild(layer, false);
  // The single SALContainer belongs to the layer. The stage makes none for itself, so the layer
  // hangs directly on the canvas.
  expect(host.take()).toEqual([
    ['SAL_getCanvas', 'canvas', true, 1080, 1920],
    ['SAL_globalUpdate', 'canvas', expect.any(Function)],
    ['SALContainer'],
    ['SAL_addElement', 'canvas', 'container 1'],
    ['SAL_setElementIndex', 'canvas', 'container 1', 2],
    ['SAL_removeElement', 'canvas', 'container 1'],
  ]);
  expect(resMgr.canvas).toBe('canvas');
});

it('gives a frame to the nodes first, then to tweens, waits and late calls', () => {
  const frame = host.callback('SAL_globalUpdate');
  const seen: string[] = [];
  const layer = new LEventListener();
  stage.addChild(layer);
  layer.addEventListener(LEventListener.ENTER_FREAM, () => seen.push('layer'));
  stage.addEventListener(LEventListener.ENTER_FREAM, () => seen.push('stage'));
  frame();
  // Drops what the first frame logged, so that the list holds the second frame alone.
  seen.length = 0;
  Tween.get({ x: 0 })?.call(() => seen.push('tween'));
  // 10 ms is less than the clock's step of 1000 / 60, about 16.7 ms, so the wait is over within
  // the next frame.
  Timer.instance.wait(() => seen.push('wait'), 10);
  Timer.instance.callLater(() => seen.push('later'));
  frame();
  expect(seen).toEqual(['layer', 'stage', 'tween', 'wait', 'later']);
});

it('steps tweens once a frame, from 0 on, also on a second stage', () => {
  for (let round = 0; round < 2; round++) {
    const frame = host.callback('SAL_globalUpdate');
    const target = { x: 0 };
    Tween.get(target)?.to({ x: 600 }, 600);
    frame();
    expect(target.x).toBe(0);
    // Six steps of 1000 / 60 ms make 100 ms, a sixth of the way to 600. If the first stage were
    // still stepping the shared tweens in the second round, they would advance twice a frame and x
    // would be 200.
    for (let i = 0; i < 6; i++) frame();
    expect(target.x).toBeCloseTo(100, 6);
    Tween.removeTween(target);
    stage.dispose();
    stage = new LCanvas('canvas', 1080, 1920);
  }
});

it('ends without its layers', () => {
  const layer = new LEventListener();
  stage.addChild(layer);
  host.take();
  stage.dispose();
  // The disposed stage no longer watches for this notice, so no preload follows in the record.
  PublicWatch.instance.observe.notice('loadAssets', ['a.png']);
  expect(host.take()).toEqual([
    ['SAL_globalUpdate', 'canvas', null],
    ['SAL_destroyElement', 'canvas'],
  ]);
  expect(layer._isDispose).toBe(false);
});

it('preloads pictures and reports how far it is', () => {
  const [done, progress] = [vi.fn(), vi.fn()];
  PublicWatch.instance.observe.notice('loadAssets', ['a.png', 'b.png'], done, progress);
  const report = host.callback('SAL_preload');
  expect(host.take('SAL_preload')).toEqual([
    ['SAL_preload', 'canvas', ['a.png', 'b.png'], expect.any(Function), 1],
  ]);
  report(0.5);
  expect([progress.mock.calls, done.mock.calls]).toEqual([[[0.5]], []]);
  // A part of 1 goes to the done callback instead of the progress callback, so progress never
  // hears of the end.
  report(1);
  expect([progress.mock.calls, done.mock.calls]).toEqual([[[0.5]], [[]]]);
});

it('loads nothing in live preview, and lets whoever waits go on', () => {
  NqCommon.isRealView = true;
  const done = vi.fn();
  host.take();
  PublicWatch.instance.observe.notice('loadAssets', ['a.png'], done);
  expect(done).toHaveBeenCalledOnce();
  expect(host.take()).toEqual([]);
});

it('relays the going and coming of the app', () => {
  const watcher = vi.fn();
  const bus = new PublicWatch();
  const report = host.callback('SAL_setVisibleChangeListener');
  bus.watchVisibleChangeListener(watcher);
  report(true);
  report(false);
  bus.removeVisibleChangeListener(watcher);
  report(true);
  expect(watcher.mock.calls).toEqual([[true], [false]]);
});
