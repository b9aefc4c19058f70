/*
 * Sends touches to a button on a staged canvas and checks which skin is on show when its events
 * fire. The listeners write event and skin into one shared log, so an expectation covers the order
 * of events and skin changes together. The stage must be open before canvas and button are built,
 * and closes after the canvas is disposed.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { LButton } from './LButton';
import { LCanvas } from './LCanvas';
import { WindowStatic } from './WindowStatic';

let stage: Stage;
let root: LCanvas;
let button: LButton;
let heard: string[];

beforeEach(async () => {
  const files = {
    'up.png': coloredPicture('#4a8f5c', 300, 120),
    'down.png': coloredPicture('#c0392b', 300, 120),
  };
  stage = await openStage({ files });
  WindowStatic.reset();
  root = new LCanvas('stage', 1080, 1920);
  button = new LButton();
  heard = [];
  for (const type of [LButton.LOAD_COMPLETE, LButton.DOWN, LButton.CLICK]) {
    // skin() runs when the event fires, not when the listener is added. A push button logs "down
    // up" because mouseDown dispatches before it changes the skin.
    button.addEventListener(type, () => heard.push(`${type} ${skin()}`));
  }
  root.addChild(button);
});
afterEach(() => {
  root.dispose();
  stage.close();
});

const skin = () =>
  [button.upSprite?.visible && 'up', button.downSprite?.visible && 'down'].filter(Boolean).join();

async function load(): Promise<void> {
  button.setUpSrc('up.png');
  button.setDownSrc('down.png', [0, 0, 300, 120]);
  await stage.frames(3);
}

describe('LButton', () => {
  it('tells once when both skins are there', async () => {
    button.setUpSrc('up.png');
    await stage.frames(3);
    expect(heard).toEqual([]);
    button.setDownSrc('down.png');
    await stage.frames(3);
    expect(heard).toEqual(['loadcomplete up']);
  });

  const push = { press: 'down', release: 'up', secondPress: 'down', secondRelease: 'up' };
  // For a switch, a press leaves the skin alone and a release flips it: up, down, down, up. With
  // clickChangeBg off, neither changes it.
  it.each([
    ['a push button', {}, push],
    [
      'a switch',
      { isSwitch: true },
      { press: 'up', release: 'down', secondPress: 'down', secondRelease: 'up' },
    ],
    ['a button that keeps its skin', { clickChangeBg: false }, { ...push, press: 'up', secondPress: 'up' }],
  ])('shows the skins of %s', async (_what, settings, skins) => {
    await load();
    heard.length = 0;
    Object.assign(button, settings);
    await stage.press(50, 50);
    expect([skin(), button.isChoose]).toEqual([skins.press, skins.press === 'down']);
    await stage.release(50, 50);
    expect(skin()).toBe(skins.release);
    await stage.press(50, 50);
    expect(skin()).toBe(skins.secondPress);
    await stage.release(50, 50);
    expect(skin()).toBe(skins.secondRelease);
    expect(heard).toEqual([
      'down up',
      `click ${skins.release}`,
      `down ${skins.release}`,
      `click ${skins.secondRelease}`,
    ]);
  });

  it('forgets a press when the finger leaves, and a release without a press', async () => {
    await load();
    heard.length = 0;
    await stage.release(50, 50);
    await stage.press(50, 50);
    // Outside the 300 by 120 picture, so the press is cancelled. Coming back doesn't restore it,
    // the release gives no click, and the second skin stays on show.
    await stage.move(800, 800);
    await stage.move(50, 50);
    await stage.release(50, 50);
    expect([heard, skin()]).toEqual([['down up'], 'down']);
  });

  it('is chosen and clicked by its owner too', () => {
    button.selected = true;
    expect([skin(), heard]).toEqual(['down', []]);
    button.click();
    expect([skin(), heard]).toEqual(['down', ['click down']]);
    button.isSwitch = true;
    button.click();
    expect(skin()).toBe('up');
  });

  it('runs its hooks, and can go while it is pressed', async () => {
    await load();
    const hooks: string[] = [];
    button.setRunCallBack(() => hooks.push('run'));
    button.setDesposeBeforeCallBack(() => hooks.push(`dispose ${skin()}`));
    // The dispose hook still sees "up", as DOWN goes out before the skin changes. mouseDown then
    // goes on to cheakDown, which finds the sprites null and does nothing.
    button.addEventListener(LButton.DOWN, () => button.dispose());
    await stage.press(50, 50);
    await stage.release(50, 50);
    expect(hooks).toEqual(['run', 'dispose up']);
  });
});
