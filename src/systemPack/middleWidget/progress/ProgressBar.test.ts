/*
 * Renders real bars on a test stage and checks them by the pixels the fill covers, not by their
 * properties. Each case places a ProgressBar through bar(), which waits some frames for loading
 * and layout, and then reads the stage through filled(). The stage is opened anew before each case
 * and closed after it.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import type { Attributes } from '../../interface/CultivateInterface';
import { ProgressBar } from './ProgressBar';

const SIDE = 500;
const FILL = '#00cc00';

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({
    width: SIDE,
    height: SIDE,
    files: { 'track.png': coloredPicture('#c00', 200, 40), 'fill.png': coloredPicture('#0c0', 200, 40) },
  });
});
afterEach(() => opened.stage.close());

const colors = { sourceType: 1, background: '#cc0000', progress: FILL };

/** Where the fill is seen, as [left, top, right, bottom] in screen pixels; nothing without one. */
function filled(): number[] | undefined {
  const pixels = opened.stage.pixels();
  // Four bytes make a pixel and the second is green: the fill has 204 there, the track 0.
  const isFill = (x: number, y: number) => pixels[(y * SIDE + x) * 4 + 1] > 150;
  const box = [SIDE, SIDE, 0, 0];
  for (let y = 0; y < SIDE; y++) {
    for (let x = 0; x < SIDE; x++) {
      if (!isFill(x, y)) continue;
      box[0] = Math.min(box[0], x);
      box[1] = Math.min(box[1], y);
      box[2] = Math.max(box[2], x + 1);
      box[3] = Math.max(box[3], y + 1);
    }
  }
  return box[2] > 0 ? box : undefined;
}

async function bar(attributes: Attributes): Promise<ProgressBar> {
  const widget = opened.place(new ProgressBar(), attributes);
  await opened.stage.frames(3);
  return widget;
}

describe('a bar', () => {
  // The track is 400 long with a padding of 4, so 392 remain and a quarter is 98: from 4 to 102,
  // or from 298 to 396 at the other end. A zoom of 50 halves each edge.
  it.each([
    ['from the left', 0, {}, [4, 4, 102, 36]],
    ['from the right', 1, {}, [298, 4, 396, 36]],
    ['from the left, zoomed', 0, { zoom: '50' }, [2, 2, 51, 18]],
    ['from the right, zoomed', 1, { zoom: '50' }, [149, 2, 198, 18]],
    ['from the top', 2, { width: 40, height: 400 }, [4, 4, 36, 102]],
    ['from the bottom', 3, { width: 40, height: 400 }, [4, 298, 36, 396]],
  ])('fills %s', async (_side, direction, size, box) => {
    const measures = { width: 400, height: 40, progress_padding: 4 };
    await bar({ ...colors, ...measures, direction, max: 100, current: 25, ...size });
    expect(filled()).toEqual(box);
  });

  it('follows its value and its direction, and is as large as its track where nobody says', async () => {
    const pictures = { width: '', height: '', background: 'track.png', progress: 'fill.png' };
    const widget = await bar({ ...pictures, direction: '1', max: '100', current: '50' });
    // Direction 1 starts at the right, so half of the 200 wide track is 100 to 200.
    expect(filled()).toEqual([100, 0, 200, 40]);
    const look = async (changes: object) => {
      Object.assign(widget, changes);
      await opened.stage.frames();
      return filled();
    };
    expect(await look({ direction: 0 })).toEqual([0, 0, 100, 40]);
    expect(await look({ current: 0 })).toBeUndefined();
    // 150 of 100 is held at the full width.
    expect(await look({ current: 150 })).toEqual([0, 0, 200, 40]);
    // A new max is only stored; the next current brings it into view, as 75 of 300, or 50 pixels.
    expect(await look({ max: 300 })).toEqual([0, 0, 200, 40]);
    expect(await look({ current: 75 })).toEqual([0, 0, 50, 40]);
  });

  it('stands without one of its sources, too', async () => {
    const widget = await bar({
      sourceType: 1,
      width: 100,
      height: 10,
      progress: FILL,
      direction: 0,
      current: 1,
    });
    // Without a max the total is 1, so a current of 1 fills all 100 pixels.
    expect([widget.isComplete, filled()?.[2]]).toEqual([true, 100]);
  });
});
