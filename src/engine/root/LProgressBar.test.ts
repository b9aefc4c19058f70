import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { LCanvas } from './LCanvas';
import { LProgressBar } from './LProgressBar';
import { WindowStatic } from './WindowStatic';

const LEFT = 100;

let stage: Stage;
let root: LCanvas;
let slider: LProgressBar;
let heard: string[];

/** A screen of half the design's size, so that picture pixels and screen pixels differ. */
beforeEach(async () => {
  const files = {
    'back.png': coloredPicture('#555', 400, 20),
    'fill.png': coloredPicture('#d9a441', 400, 20),
    'knob.png': coloredPicture('#3b6ea5', 60, 60),
  };
  stage = await openStage({ width: 540, height: 960, files });
  WindowStatic.reset();
  root = new LCanvas('stage', 540, 960);
  slider = new LProgressBar();
  slider.x = LEFT / 540;
  slider.y = 0.5;
  root.addChild(slider);
  heard = [];
  for (const type of [LProgressBar.RES_LOAD_COMPLETE, LProgressBar.DRAW_BAR, LProgressBar.PROGRESS_ALL]) {
    slider.addEventListener(type, () => heard.push(type));
  }
});
afterEach(() => {
  root.dispose();
  stage.close();
});

async function load(knob?: string): Promise<void> {
  slider.setSkin('back.png', null, 'fill.png', [0, 0, 400, 20], knob);
  await stage.frames(4);
}

const fill = () => (slider.progressSkin!.visible ? slider.progressSkin!.width : 0);
/** Where the knob's centre is, in picture pixels from the bar's start. */
const knob = () => Math.round(slider.progressBar!.x * 540 * 2);

describe('LProgressBar', () => {
  it('stretches the fill to its value and keeps the knob near the bar', async () => {
    await load('knob.png');
    expect(heard).toEqual([LProgressBar.RES_LOAD_COMPLETE]);
    expect([slider.maxWith, slider.maxHeight]).toEqual([400, 30]);
    // Centred on the knob: (60 - 20) / 2 picture pixels.
    expect(Math.round(slider.progressBg!.y * 960)).toBe(10);
    const seen = [-3, 0, 5, 50, 97, 150].map(value => {
      slider.value = value;
      return [slider.value, Math.round(fill()), knob()];
    });
    expect(seen).toEqual([
      [-3, 0, 22],
      [0, 0, 22],
      [5, 20, 22],
      [50, 200, 200],
      [97, 388, 378],
      [100, 400, 378],
    ]);
    slider.value = 100;
    expect(heard.slice(1)).toEqual([LProgressBar.PROGRESS_ALL, LProgressBar.PROGRESS_ALL]);
    slider.value = 40;
    await stage.frames(1);
    stage.picture('slider.png');
  });

  it('shows a value that was set before its pictures came', async () => {
    slider.value = 25;
    await load('knob.png');
    expect([fill(), slider.progressSkin!.height, knob()]).toEqual([100, 20, 100]);
  });

  it('follows the finger up to the end of the bar', async () => {
    await load('knob.png');
    await load('knob.png');
    heard.length = 0;
    await stage.move(LEFT + 20, 490);
    expect(heard).toEqual([]);
    await stage.press(LEFT + 50, 490);
    expect(slider.value).toBeCloseTo(25);
    await stage.move(LEFT + 150, 490);
    expect(slider.value).toBeCloseTo(75);
    slider.barMove(slider, { x: LEFT + 200, y: 490 });
    expect(slider.value).toBeCloseTo(75);
    expect(heard).toEqual([LProgressBar.DRAW_BAR, LProgressBar.DRAW_BAR, LProgressBar.DRAW_BAR]);
    await stage.release(LEFT + 150, 490);
    await stage.move(LEFT + 20, 490);
    expect(slider.value).toBeCloseTo(75);
  });

  it('only displays when it has no knob', async () => {
    await load();
    slider.value = 50;
    await stage.press(LEFT + 20, 480);
    expect([slider.isBar, slider.value, heard]).toEqual([false, 50, [LProgressBar.RES_LOAD_COMPLETE]]);
  });
});
