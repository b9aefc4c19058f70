import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import type { BaseCore } from '../BaseCore';
import { MsgAnimation } from './MsgAnimation';

/** A text of 192 pixels, a tenth of the screen, that ends at 0.9. */
class PlainBox extends MsgAnimation {
  constructor(core: BaseCore) {
    super(core);
    this._headGroup = new LSprite();
    this._textBack = new LSprite();
    this._textBack.drawRect(500, 192, '#ffffff');
    this._textBack.y = 0.8;
    this._headGroup.addChild(this._textBack);
    this.addChild(this._headGroup);
  }

  set shift(y: number) {
    this._headGroup!.y = y;
  }
}

const core = { coreType: 2 } as BaseCore;
const move = (y: number, owner = core) =>
  PublicWatch.instance.observe.notice(
    'exbuttonmoveanimation',
    [
      { x: 0, y },
      { x: 0, y: 0.1 },
    ],
    owner,
  );
const leave = (time: number, owner = core) =>
  PublicWatch.instance.observe.notice('exbuttonfadesenceanimation', time, owner);

let stage: Stage;
let root: LCanvas;
let box: PlainBox;

beforeEach(async () => {
  stage = await openStage();
  root = new LCanvas('stage', 1080, 1920);
  box = new PlainBox(core);
  root.addChild(box);
});
afterEach(() => {
  box.dispose();
  root.dispose();
  stage.close();
});

it.each([
  { why: 'buttons above the end of the text lift the box', button: 0.7, shift: 0, y: -0.2 },
  { why: 'buttons below it do not', button: 0.95, shift: 0, y: 0 },
  { why: 'a box that stands higher is lifted less', button: 0.7, shift: -0.1, y: -0.1 },
  { why: 'a box that stands lower is lifted more', button: 0.7, shift: 0.1, y: -0.3 },
])('$why', ({ button, shift, y }) => {
  box.shift = shift;
  move(button);
  expect(box.y).toBeCloseTo(y);
});

it('a lifted box glides back when the buttons leave, or is back at once', async () => {
  move(0.7);
  leave(200);
  await stage.wait(100);
  expect(box.y).toBeLessThan(-0.05);
  expect(box.y).toBeGreaterThan(-0.15);
  await stage.wait(150);
  expect(box.y).toBe(0);
  move(0.7);
  leave(0);
  expect(box.y).toBe(0);
});

it('buttons of another core, and hidden or disposed boxes, change nothing', () => {
  move(0.7, { coreType: 2 } as BaseCore);
  expect(box.y).toBe(0);
  move(0.7);
  box.visible = false;
  leave(0);
  expect(box.y).toBeCloseTo(-0.2);
  box.dispose();
  expect(() => move(0.5)).not.toThrow();
});
