import { ImgView } from '../src/systemPack/middleWidget/picture/ImgView';
import { SystemTween } from '../src/systemPack/tool/SystemTween';
import { coloredPicture } from '../tests/kit/coloredPicture';
import { openWidgetStage } from '../tests/kit/scenes/widgetStage';
import { type Figure, median } from './Figure';
import { timeFrame } from './timeFrame';

const WIDGETS = 200;
const COLUMNS = 10;
const MOVING = 20;
const FRAMES = 400;
/** Frames until the pictures are there and the code is warm. */
const WARM_UP = 100;

/** A screen full of pictures, each with a tap of its own, of which some move. */
async function timeScene(moving: number): Promise<number> {
  const opened = await openWidgetStage({
    files: { 'tile.png': coloredPicture('#c63', 90, 80) },
    drawsOnDemand: false,
  });
  for (let at = 0; at < WIDGETS; at++) {
    const x = (at % COLUMNS) * 100;
    const y = Math.floor(at / COLUMNS) * 90;
    const widget = opened.place(new ImgView(), {
      x,
      y,
      w: '90',
      h: '80',
      src: 'tile.png',
      clickEvents: 'tap',
    });
    if (at < moving) SystemTween.get(widget, true).to({ x: x + 80, alpha: 0.5 }, 1000);
  }
  const ratios: number[] = [];
  for (let frame = 0; frame < WARM_UP + FRAMES; frame++) {
    const [whole, picture] = await timeFrame(opened);
    if (frame >= WARM_UP) ratios.push(whole / picture);
  }
  opened.stage.close();
  return median(ratios);
}

/** What a scene's widgets cost in each frame. */
export async function measureWidgets(): Promise<Figure[]> {
  const name = `a frame of ${WIDGETS} widgets`;
  const against = 'against its picture by PixiJS alone';
  return [
    { name: `${name}, ${against}`, value: await timeScene(0), bound: 1.3 },
    { name: `${name} with ${MOVING} moving, ${against}`, value: await timeScene(MOVING), bound: 1.5 },
  ];
}
