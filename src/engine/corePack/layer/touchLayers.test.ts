import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { closeBareStage, openBareStage } from '../../../../tests/bareStage';
import type { Stage } from '../../../../tests/kit/Stage';
import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import { CoreMgr } from '../CoreMgr';
import type { ClickEffects } from '../stageServices';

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
  upper.clickEffectFactory = undefined;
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
    NqCommon.isQuickSkip = true;
    await stage.release(500, 900);
    expect(NqCommon.isQuickSkip).toBe(true);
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
  /** Effects that only count. */
  class Effects implements ClickEffects {
    static readonly all: Effects[] = [];
    isInit = false;
    readonly types: number[] = [];
    readonly shown: LSprite[] = [];
    ended = 0;
    constructor() {
      Effects.all.push(this);
    }
    init(type: number): void {
      this.isInit = true;
      this.types.push(type);
    }
    createEffect(type: number) {
      this.types.push(type);
      return Object.assign(new LSprite(), { play() {} });
    }
    addEffect(effect: LSprite): void {
      this.shown.push(effect);
    }
    endAllEffect(): void {
      this.ended++;
    }
    destory(): void {}
  }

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
    upper.clickEffectFactory = Effects;
    const top = CoreMgr.instance.topLayer!;
    top.registClickEffect(0);
    await stage.tap(540, 960);
    expect(Effects.all).toEqual([]);
    top.registClickEffect(2);
    top.registClickEffect(3);
    await stage.tap(540, 960);
    const [effects, ...others] = Effects.all;
    expect([others, effects.types]).toEqual([[], [2, 3]]);
    expect(effects.shown.map(({ x, y, parent }) => [x, y, parent])).toEqual([[0.5, 0.5, top]]);
    const { observe } = PublicWatch.instance;
    observe.notice(PublicWatch.CHAPTER_FINISH_ING);
    told = [];
    await stage.tap(540, 960);
    expect([effects.shown.length, effects.ended, told]).toEqual([1, 1, []]);
    observe.notice(PublicWatch.CHAPTER_FINISH_END);
    await stage.tap(540, 960);
    expect(effects.shown.length).toBe(2);
  });
});
