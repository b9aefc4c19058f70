/*
 * Checks how DragTool moves a content under the finger and after it lifts. The cases send touches
 * to a tool that holds a plain object, and read that object's domY. A release only prepares a
 * glide or spring, which moves nothing until run() calls update(). The expected numbers hold for a
 * scale of 1, where the greatest pull is 200 pixels.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openStage, type Stage } from '../../../../../../tests/kit/Stage';
import { WindowStatic } from '../../../../root/WindowStatic';
import { host } from '../../../../sal/host';
import { DragTool } from './DragTool';

const ROOM = 1000;

let stage: Stage;

beforeEach(async () => {
  stage = await openStage();
  // DragTool reads the scale when it's made, so this has to come before content().
  WindowStatic.reset();
});
afterEach(() => stage.close());

/** Messages of a height in a room of 1000 pixels. */
function content(domHeight: number, domY = 0) {
  const dom = { domY, domHeight, scrollViewHeight: ROOM, notifyLoadData: vi.fn() };
  const tool = new DragTool(dom);
  /** A finger that goes through these heights, one a frame, and rests at the end if it's to. */
  const drag = async (ways: number[], rests = true) => {
    let y = 500;
    tool.newHandleTouchDown({ y });
    for (const way of ways) {
      await stage.frames();
      y += way;
      tool.newHandleDrag({ y });
    }
    if (rests) await stage.wait(50);
    tool.newHandleTouchUp();
  };
  const run = (frames: number) => {
    for (let i = 0; i < frames; i++) tool.update();
  };
  return { dom, tool, drag, run };
}

describe('messages under the finger', () => {
  // The second case asks for -2050, but the end lies at 1000 - 3000 = -2000. In the last one 150 +
  // 150 is cut to the greatest pull.
  it.each([
    ['follow it', 3000, -500, [-100, 30], -570],
    ['end where the last one stands at the lower edge', 3000, -1950, [-100], -2000],
    // A tap that slips by a pixel doesn't throw the first messages of a chat to the bottom.
    ['stay where they are when all of them fit', 400, 0, [-1, -200], 0],
    ['can be pulled down at their top so far', 3000, 0, [150, 150], 200],
  ])('%s', async (_what, height, from, ways, to) => {
    const { dom, drag } = content(height, from);
    await drag(ways);
    expect(dom.domY).toBe(to);
  });

  it('stay at their top when there is nothing to pull down', async () => {
    const { dom, tool, drag } = content(3000, -50);
    tool.isStartTopSpringback = false;
    await drag([80, 80]);
    expect(dom.domY).toBe(0);
  });

  it('end above options', async () => {
    const { dom, tool, drag } = content(3000, -1900);
    // The end lies at 1000 - 3000 - 300 = -2300, so the way to -2800 is cut short.
    tool.diffBottomHeight = 300;
    await drag([-900]);
    expect(dom.domY).toBe(-2300);
  });
});

describe('messages that were let go', () => {
  it('spring back to their top, and from the greatest pull ask for earlier ones first', async () => {
    const { dom, tool, drag, run } = content(3000);
    // Earlier messages are asked for from 200 - 20 = 180 pixels on, so 179 only springs back, and
    // a way up takes a single frame.
    await drag([179]);
    run(1);
    expect([dom.domY, dom.notifyLoadData.mock.calls.length]).toEqual([0, 0]);
    await drag([180]);
    run(20);
    expect([dom.domY, dom.notifyLoadData.mock.calls.length]).toEqual([180, 1]);
    // The status still says that the content waits, so this springs back and doesn't ask again.
    tool.playAnim();
    run(1);
    expect([dom.domY, dom.notifyLoadData.mock.calls.length]).toEqual([0, 1]);
  });

  it('go on as fast as the finger moved, until they end or the next touch stops them', async () => {
    const { dom, tool, drag, run } = content(3000, -1000);
    await drag([-20, -20], false);
    run(2);
    expect(tool.isGliding).toBe(true);
    expect(dom.domY).toBeLessThan(-1070);
    // A touch drops the glide, and lifting without a move starts no new one.
    tool.newHandleTouchDown({ y: 0 });
    const held = dom.domY;
    run(5);
    expect(dom.domY).toBe(held);
    tool.newHandleTouchUp();
    await drag([-300, -300], false);
    run(100);
    expect([dom.domY, tool.isGliding]).toEqual([-2000, false]);
  });

  it.each([30, 60, 120])(
    'go on after a flick, on a screen of %d frames a second, and not after a rest',
    rate => {
      const { dom, tool, run } = content(20_000, -4000);
      let now = 0;
      host.SAL_wallTime = () => now;
      /** How far they go after a thumb that has passed so many pixels in each millisecond. */
      const flick = (speed: number, rest: number) => {
        dom.domY = -4000;
        tool.newHandleTouchDown({ y: 900 });
        for (let time = 0; time < 150; time += 1000 / rate) {
          now += 1000 / rate;
          tool.newHandleDrag({ y: 900 - speed * time });
        }
        now += rest;
        tool.newHandleTouchUp();
        const released = dom.domY;
        run(100);
        return Math.round(released - dom.domY);
      };
      // One pixel a millisecond makes 20 a frame; losing one each frame gives 20 + 19 + ... + 1 =
      // 210. A rest of 60 ms exceeds the 50 allowed, so the speed counts as 0.
      expect([flick(1, 0), flick(1, 4), flick(1, 60)]).toEqual([210, 210, 0]);
      // 400 pixels a frame are cut to 90, and 90 + 89 + ... + 1 = 4095.
      expect(flick(20, 0)).toBe((90 * 91) / 2);
    },
  );
});
