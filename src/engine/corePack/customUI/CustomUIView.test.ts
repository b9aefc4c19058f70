/*
 * Drives the HUD from outside: by taps on a bare stage, by notices through PublicWatch and by
 * settings in NqCommon. The outer beforeEach supplies the menu button's picture and place; tests
 * that need the button call initMenu themselves and wait some frames before they tap. The last
 * group adds a scene button and fakes the system that opens its scene. Much of the state is static
 * and would reach the next test, so afterEach puts it back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { registerMarkup } from '../../../../tests/kit/views/markup';
import { environment } from '../../config/environment';
import { LText } from '../../root/LText';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import type { SceneClosed } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import { CoreMgr } from '../CoreMgr';
import { CustomUIStatic } from '../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../customMenuUI/func/CustomFunc';
import { ProjectMgr } from '../data/ProjectMgr';
import { UIData } from '../file/UIData';
import type { CustomUIView } from './CustomUIView';
import { SceneButton } from './SceneButton';
import { TopLeftLayerTip } from './TopLeftLayerTip';

const SIZE = 100;
/**
 * x and y are the upper left corner, so the + 50 in the tests hits the middle of the picture,
 * which is 100 wide and high.
 */
const BUTTON = { x: 900, y: 1700, choose_src: { x: 0, y: 0, w: SIZE, h: SIZE } };

let stage: Stage;
let hud: CustomUIView;

beforeEach(async () => {
  const picture = coloredPicture('#fff', SIZE, SIZE);
  stage = await openBareStage({
    files: { [environment.looks.menuButton]: picture, 'http://a/shop.png': picture },
  });
  // A menu with one empty view is enough for it to open and close.
  registerMarkup('nq_menu', { components: '<templete componentName="menu_view"/>' });
  UIData.commonUiData = { logo_button: { button: BUTTON } };
  hud = CoreMgr.instance.customUIView as CustomUIView;
});

afterEach(() => {
  UIData.commonUiData = null;
  NqCommon.isShowSceneButton = false;
  NqCommon.setAutoPlayStory(false);
  ProjectMgr.wIndex = '';
  closeBareStage(stage);
});

const notice = (name: string, ...args: unknown[]) => PublicWatch.instance.observe.notice(name, ...args);

it('its button opens the menu, and the story stands still until that closes', async () => {
  const { observe } = CustomFunc.instance;
  hud.initMenu();
  await stage.frames(3);
  // The check that lets the story's view update; an open menu makes it false.
  const isRunning = () => CoreMgr.instance.checkGameViewUpdate();
  expect(isRunning()).toBe(true);
  await stage.tap(BUTTON.x + 50, BUTTON.y + 50);
  expect([isRunning(), hud.isShowMenu]).toEqual([false, true]);
  observe.notice(CustomUIStatic.CLOSE_ALL);
  expect(isRunning()).toBe(true);
  notice('show_menu_btn', false);
  await stage.tap(BUTTON.x + 50, BUTTON.y + 50);
  expect(hud.isShowMenu).toBe(false);
});

it('its button lets pass what was pressed elsewhere, and comes though its picture was lost once', async () => {
  const { network } = stage.machine;
  // Keeps the method that the spy replaces, so that requests can pass again once isLost is false.
  const send = network.send.bind(network);
  let isLost = true;
  vi.spyOn(network, 'send').mockImplementation(async request => {
    if (isLost) throw new Error('no connection');
    return send(request);
  });
  hud.initMenu();
  await stage.frames(3);
  const [x, y] = [BUTTON.x + 50, BUTTON.y + 50];
  await stage.tap(x, y);
  expect(hud.isShowMenu).toBe(false);
  isLost = false;
  // Long enough for the lost picture to be asked for again.
  await stage.wait(3100);
  // Pressed 500 above the button and let go on it: the button must not take that for a tap.
  await stage.press(x, y - 500);
  await stage.move(x, y);
  await stage.release(x, y);
  expect(hud.isShowMenu).toBe(false);
  await stage.tap(x, y);
  expect(hud.isShowMenu).toBe(true);
});

it('says that the story goes on by itself, unless an ending is near', async () => {
  hud.initMenu();
  const label = hud.childList.find(child => child instanceof LText)!;
  const tip = TopLeftLayerTip.instance;
  const state = () => [label.visible, tip.visible];
  NqCommon.setAutoPlayStory(true);
  expect(state()).toEqual([true, false]);
  notice('changeJumpEndChapterTip', true);
  expect(state()).toEqual([false, true]);
  await stage.wait(5000);
  // Starts the tip's time anew: it is still there 7900 ms later, 12900 after the first notice, and
  // gone 8100 ms after this one.
  notice('changeJumpEndChapterTip', true);
  await stage.wait(7900);
  expect(state()).toEqual([false, true]);
  await stage.wait(200);
  expect(state()).toEqual([true, false]);
  // The end of a chapter holds the tip back until the next one begins.
  tip.setRebackView(true);
  notice('changeJumpEndChapterTip', true);
  expect(state()).toEqual([false, false]);
  // Lets the held tip out, and the label gives way to it though auto-play is still on.
  hud.initMenu();
  expect(state()).toEqual([false, true]);
  NqCommon.setAutoPlayStory(false);
  notice('changeJumpEndChapterTip', false);
  expect(state()).toEqual([false, false]);
});

it('shows the number of a work once, and none that only services know it by', () => {
  const { length } = hud.childList;
  ProjectMgr.projectId = '12';
  hud.createWorkNumber();
  // Without a wIndex the projectId is taken over, but no child is added for it.
  expect([ProjectMgr.wIndex, hud.childList.length]).toEqual(['12', length]);
  ProjectMgr.wIndex = '77';
  notice('showWorkNum');
  notice('showWorkNum');
  expect(hud.childList).toHaveLength(length + 1);
});

describe("a work's own button", () => {
  const settings = { icon_src: 'http://a/shop.png', icon_type: 1, isSys: 1, sceneCode: '5' };
  let closed: SceneClosed;
  const show = vi.fn();

  const open = async (more = {}) => {
    show.mockImplementation((...args) => {
      // The fifth argument is what the scene calls when it closes; the test calls it in the
      // scene's place.
      closed = args[4];
    });
    fakeUpper({
      systemPack: {
        show_scene: show,
        isActive: () => false,
        hasHoverButton: () => false,
        dispose() {},
        update() {},
      },
      loadWorkFile: { loadCultivateData: (done: () => void) => done() },
    });
    hud.initSceneButton({ ...settings, ...more });
    hud.initMenu();
    await stage.frames(3);
    // Undefined when the HUD made no button, despite the mark; the table of platforms counts on
    // that.
    return hud.childList.find(child => child instanceof SceneButton)!;
  };

  afterEach(() => {
    // The mock is shared by these tests, and one of them counts its calls.
    show.mockReset();
    delete upper.systemPack;
    fakeUpper({ loadWorkFile: undefined });
  });

  it('stands beside the menu button while the story wants it', async () => {
    const button = await open();
    expect(button.visible).toBe(false);
    NqCommon.isShowSceneButton = true;
    // x is a fraction of the screen's 1080, and 900 - 155 puts the button at 745.
    expect([button.visible, Math.round(button.x * 1080)]).toEqual([true, BUTTON.x - 155]);
  });

  // The button is missing in the first row alone; each other row changes one of its three numbers
  // and has the button back.
  it.each([
    [1, 0, 1, false],
    [1, 1, 1, true],
    [1, 0, 0, true],
    [2, 0, 1, true],
  ])('on page %i of platform %i with isSys %i: %s', async (CURRENT_PLAT, PLAT, isSys, isThere) => {
    fakeUpper({ scriptDataMgr: { CURRENT_PLAT, PLAT, PLAT_SUPERVIEW: 1 } });
    expect(Boolean(await open({ isSys }))).toBe(isThere);
    fakeUpper({ scriptDataMgr: undefined });
  });

  it('opens its scene once, and takes what that hands back', async () => {
    NqCommon.isShowSceneButton = true;
    const button = await open({ paramsInKeys: ['word'], paramsInCustom: [1] });
    NqCommon.setAutoPlayStory(true);
    // The first click opens the scene; the other two come while it is open and must not open it
    // again.
    for (let tap = 0; tap < 3; tap++) button.dispatch('click');
    expect(show).toHaveBeenCalledTimes(1);
    expect(show.mock.calls[0].slice(0, 3)).toEqual([
      1,
      '5',
      [{ key: 'word', value: 'word', paramsInItem: { syncUpdate: 0 } }],
    ]);
    expect([NqCommon.stopQuick, NqCommon.bAutoPlayStory, button.visible]).toEqual([true, false, false]);
    // Auto-play was on before the clicks, so closing the scene turns it on again and brings the
    // button back.
    closed(null, null, true);
    expect([NqCommon.stopQuick, NqCommon.bAutoPlayStory, button.visible]).toEqual([false, true, true]);
  });
});
