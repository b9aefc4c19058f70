import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { chapter, line } from '../../../tests/kit/chapters';
import type { Stage } from '../../../tests/kit/Stage';
import { addChapters, closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { PlainCore } from '../../../tests/kit/views/PlainCore';
import { NqCommon } from '../sal/NqCommon';
import { CoreMgr } from './CoreMgr';
import { CoreMgrFun } from './CoreMgrFun';

const { useCore, getCurrentCore, getCoreById, getCoreClass, disposeAllCore } = CoreMgrFun;

let stage: Stage;

const night = chapter('night', [line('It was dark')]);
const morning = chapter('morning', [line('It is light')]);

async function open(files = {}): Promise<void> {
  stage = await openBareStage({ files });
  addChapters(night, morning);
}

beforeEach(() => open());
afterEach(() => closeBareStage(stage));

/** How much the curtain hides, in tenths. */
function curtain(): number {
  const { visible, mask } = CoreMgr.instance.stageFall!;
  const { view } = mask.node as unknown as { view: { alpha: number } };
  return visible ? Math.round(view.alpha * 10) : 0;
}

/** The chapter on the stage and the curtain, every 200 ms. */
async function watch(steps: number): Promise<string[]> {
  const seen: string[] = [];
  for (let step = 0; step < steps; step++) {
    await stage.wait(200);
    seen.push(`${getCurrentCore()?.chapterId} ${curtain()}`);
  }
  return seen;
}

describe('the curtain', () => {
  it('lifts over the first chapter, and hides the change to the next one', async () => {
    useCore(PlainCore, night);
    expect(await watch(5)).toEqual(['night 8', 'night 5', 'night 3', 'night 0', 'night 0']);
    useCore(PlainCore, morning, false, true, { fadeInTime: 400, fadeOutTime: 800 });
    expect(await watch(7)).toEqual([
      'night 2',
      'night 5',
      'night 7',
      'morning 10',
      'morning 5',
      'morning 0',
      'morning 0',
    ]);
  });

  it('needs no time in fast-forward, in the live preview, and when the fades are off', async () => {
    const hasten = [
      () => {
        NqCommon.isQuickSkip = true;
      },
      () => {
        NqCommon.isQuickSkip = false;
        NqCommon.isUseFadeScenceAni = false;
      },
      () => {
        NqCommon.isUseFadeScenceAni = true;
        NqCommon.isRealView = true;
      },
    ];
    await useCore(PlainCore, night);
    for (const [at, on] of hasten.entries()) {
      on();
      const next = at % 2 ? night : morning;
      await useCore(PlainCore, next);
      expect([getCurrentCore()!.chapterId, curtain()]).toEqual([next.chapter_id, 0]);
    }
  });

  it("lets the chapter change when its picture can't be loaded", async () => {
    closeBareStage(stage);
    await open({ 'black.png': 404 });
    await useCore(PlainCore, night);
    const changed = useCore(PlainCore, morning);
    await stage.wait(900);
    await changed;
    expect([getCurrentCore()!.chapterId, CoreMgr.instance.stageFall!.mask.scaleX]).toEqual(['morning', 1]);
  });

  it.each([true, false])(
    'keeps nobody from the story when its picture comes late, in a hurry: %s',
    async hurries => {
      closeBareStage(stage);
      let isLost = true;
      const answer = ({ url }: { url: string }) => {
        if (isLost && url.includes('black.png')) throw new Error('no connection');
        return undefined;
      };
      stage = await openBareStage({ answer });
      addChapters(night, morning);
      await useCore(PlainCore, night);
      const changed = useCore(PlainCore, morning);
      await stage.wait(100);
      NqCommon.isQuickSkip = hurries;
      await stage.wait(3000);
      await changed;
      isLost = false;
      const { stageFall } = CoreMgr.instance;
      let wasHiding = false;
      for (let time = 0; time < 20_000; time += 200) {
        await stage.wait(200);
        wasHiding ||= stageFall!.isHiding;
      }
      expect([getCurrentCore()!.chapterId, curtain(), wasHiding]).toEqual(['morning', 0, false]);
    },
  );

  it('lets a change go on when another fade takes over', async () => {
    await useCore(PlainCore, night);
    useCore(PlainCore, morning);
    await stage.wait(400);
    CoreMgrFun.fadeInSence();
    await stage.frames();
    expect([getCurrentCore()!.chapterId, curtain()]).toEqual(['morning', 10]);
    await stage.wait(900);
    expect(curtain()).toBe(0);
  });
});

describe('cores', () => {
  it('are found by mode; a chapter without one leaves the old chapter on the stage', async () => {
    expect([getCoreClass(2), getCoreClass('2'), getCoreClass(7)]).toEqual([PlainCore, PlainCore, undefined]);
    await useCore(PlainCore, night);
    await expect(useCore(getCoreClass(7), morning)).rejects.toThrow('morning');
    class Broken extends PlainCore {
      override decodeData(): void {
        throw new Error('no script');
      }
    }
    const change = useCore(Broken, morning);
    const failed = expect(change).rejects.toThrow('no script');
    await stage.wait(1700);
    await failed;
    expect([getCurrentCore()!.chapterId, getCurrentCore()!.isDispose, curtain()]).toEqual([
      'night',
      false,
      0,
    ]);
  });

  it('leave 100 ms after the next one has come, at once when another follows, and at once on demand', async () => {
    NqCommon.isUseFadeScenceAni = false;
    const change = async (isDelayed: boolean) => {
      await useCore(PlainCore, night, false, true, undefined, isDelayed);
      return getCurrentCore()!;
    };
    const first = await change(true);
    const second = await change(true);
    await stage.wait(50);
    expect([first.isDispose, CoreMgrFun.getCoreById(first.coreId)]).toEqual([false, first]);
    const third = await change(true);
    expect([first.isDispose, second.isDispose, getCoreById(first.coreId)]).toEqual([true, false, undefined]);
    await stage.wait(100);
    expect(second.isDispose).toBe(true);
    await change(false);
    expect(third.isDispose).toBe(true);
  });

  it('are all disposed together', async () => {
    NqCommon.isUseFadeScenceAni = false;
    await useCore(PlainCore, night);
    await useCore(PlainCore, morning, false, true, undefined, true);
    const cores = [...CoreMgr.instance.coreDir.values];
    disposeAllCore();
    expect([cores.map(core => core.isDispose), CoreMgr.instance.coreDir.length]).toEqual([[true, true], 0]);
    await stage.wait(200);
  });

  it('start at the node that was asked for', async () => {
    const day = chapter('day', [line('one'), line('two')]);
    CoreMgrFun.startRun('day-2');
    await useCore(PlainCore, day);
    await stage.frames();
    expect((getCurrentCore() as PlainCore).view.lines).toEqual(['two']);
  });
});
