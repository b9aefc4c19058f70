import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { CoreMgr } from '../CoreMgr';
import { ClickEffectFactory } from '../core/anim/effect/ClickEffectFactory';
import { cms47 } from '../file/cms47';
import { GeneralConfig } from '../file/GeneralConfig';

let stage: Stage;
/** What the hub of requests and states was told. */
let told: string[];
const NAMES = ['startDrawCircle', 'topLayerDown', 'topLayerMove', 'topLayerUp', 'topLayerCancel'];
const watchers = NAMES.map(name => [name, () => told.push(name)] as const);

beforeEach(async () => {
  stage = await openBareStage({ windowInfo: { document: {} } });
  told = [];
  for (const [name, watcher] of watchers) NqCommon.observer.watch(name, watcher);
});

afterEach(() => {
  for (const [name, watcher] of watchers) NqCommon.observer.removeWatch(name, watcher);
  NqCommon.disableQuick = false;
  closeBareStage(stage);
});

const hasRing = () => told.includes('startDrawCircle');
const figures = () => CoreMgr.instance.debugViewLayer!;

describe('a press that is held', () => {
  it.each([
    { at: [500, 900], hold: 1100, ring: true },
    { at: [500, 900], hold: 600, ring: false },
    // At the edges the system's own gestures begin.
    { at: [500, 60], hold: 1100, ring: false },
    { at: [500, 1880], hold: 1100, ring: false },
  ])('for $hold ms at $at begins fast-forward: $ring', async ({ at: [x, y], hold, ring }) => {
    await stage.press(x, y);
    await stage.wait(hold);
    await stage.release(x, y);
    await stage.wait(1100);
    expect(hasRing()).toBe(ring);
  });

  it('begins nothing when the touch is taken away, or while fast-forward is disabled', async () => {
    await stage.press(500, 900);
    stage.machine.surfaces[0].point('cancel', { x: 500, y: 900 });
    await stage.wait(1100);
    NqCommon.disableQuick = true;
    await stage.press(500, 900);
    await stage.wait(1100);
    expect(hasRing()).toBe(false);
  });

  it.each([
    ['that the host hands on', () => stage.press(300, 1200)],
    ['that only the page sees', () => windowInfo.document.ontouchstart({ touches: [1, 2] })],
  ])('begins nothing once there is a second finger %s', async (_, touch) => {
    await stage.press(500, 900);
    await stage.wait(600);
    await touch();
    await stage.wait(1100);
    expect(hasRing()).toBe(false);
    await stage.release(500, 900);
    await stage.press(500, 900);
    await stage.wait(1100);
    expect(hasRing()).toBe(true);
  });

  it('in the corner shows the figures, when it lasts', async () => {
    const hold = async (time: number) => {
      await stage.press(50, 50);
      await stage.wait(time);
      await stage.release(50, 50);
      return figures().visible;
    };
    expect([await hold(1000), await hold(1600), await hold(1600)]).toEqual([false, true, false]);
    expect(hasRing()).toBe(false);
  });

  it('can be a key, which repeats itself', async () => {
    const { onkeydown, onkeyup } = windowInfo.document;
    const start = vi.spyOn(NqCommon, 'setQuickSkipStart');
    for (const code of ['KeyA', 'KeyZ', 'KeyZ']) onkeydown({ code });
    await stage.wait(1100);
    expect([start.mock.calls.length, hasRing()]).toEqual([1, true]);
    NqCommon.isQuickSkip = true;
    onkeyup({ code: 'KeyA' });
    expect(NqCommon.isQuickSkip).toBe(true);
    onkeyup({ code: 'KeyZ' });
    expect(NqCommon.isQuickSkip).toBe(false);
    start.mockRestore();
  });
});

describe('the top layer', () => {
  it('tells where the finger is, and lets the story have the touch', async () => {
    const clicked = vi.fn();
    PublicWatch.instance.observe.watch('top_click', clicked);
    const button = new LSprite();
    button.resizeWidthHeight(1080, 1920);
    button.mouseEnable = true;
    const tapped = vi.fn();
    button.addEventListener(LSprite.CLICK, tapped);
    CoreMgr.instance.gameView!.addChild(button);
    await stage.press(500, 900);
    await stage.move(510, 900);
    await stage.release(510, 900);
    PublicWatch.instance.observe.removeWatch('top_click', clicked);
    expect(told).toEqual(['topLayerDown', 'topLayerMove', 'topLayerUp']);
    expect([clicked.mock.calls.length, tapped.mock.calls.length]).toEqual([1, 1]);
  });

  it("shows the work's effect at each touch, but not while a chapter's end is pictured", async () => {
    GeneralConfig.instance.initData(cms47);
    const top = CoreMgr.instance.topLayer!;
    const effects = () => top.childList.map(({ x, y }) => [x, y]);
    const styles = vi.spyOn(ClickEffectFactory.prototype, 'createEffect');
    top.registClickEffect(0);
    await stage.press(540, 960);
    expect(effects()).toEqual([]);
    top.registClickEffect(2);
    top.registClickEffect(3);
    await stage.press(540, 960);
    await stage.press(270, 480);
    expect(effects()).toEqual([
      [0.5, 0.5],
      [0.25, 0.25],
    ]);
    expect(styles.mock.calls).toEqual([[3], [3]]);
    styles.mockRestore();
    const { observe } = PublicWatch.instance;
    observe.notice(PublicWatch.CHAPTER_FINISH_ING);
    told = [];
    await stage.press(540, 960);
    expect([effects(), told.includes('topLayerDown')]).toEqual([[], false]);
    observe.notice(PublicWatch.CHAPTER_FINISH_END);
    await stage.press(540, 960);
    expect(effects()).toHaveLength(1);
  });
});
