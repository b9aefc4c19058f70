import { afterEach, describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import type { GameOptions, GameReader } from '../../tests/kit/game/GameReader';
import { closeScreens, openScreens } from '../../tests/kit/game/gameScreens';
import { harbour } from '../../tests/kit/harbour';
import { visibleTexts } from '../../tests/kit/visibleTexts';
import { pause } from '../../works/writer/game/flow';
import type { LookSettings } from '../../works/writer/game/look';
import { button, open as openScreen } from '../../works/writer/game/screens';
import { Layer, music, unlockMusic, unlockPicture } from '../../works/writer/game/stage';
import { BitmapFont } from '../display/BitmapFont';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { WebFontSpeedControl } from '../runtime/hostCallbacks';
import { maintainingTime } from '../runtime/playTime';
import { scenes } from '../runtime/scenes';
import { backToMainMenu, SCUIExternalGoBack } from '../runtime/start';

const WIDTH = 960;
const HEIGHT = 540;

let reader: GameReader;

afterEach(() => {
  closeScreens(reader);
  vi.restoreAllMocks();
});

const kind = () => rt.tv.scene.kind;
const pictureOf = (name: string) => `Graphics/Button/plain-${name}.svg`;
const tap = (name: string) => reader.tapPicture(pictureOf(name));
const sees = (name: string) => reader.seesPicture(pictureOf(name));

async function open(options: GameOptions = {}, change: LookSettings = {}) {
  const { game } = harbour(WIDTH, HEIGHT);
  for (const name of ['sea', 'wind']) game.addFile(`Audio/BGM/${name}.mp3`, name);
  const bay = game.galleryPicture('Bay', 'bay.svg', 'Where the boats come in.');
  game.galleryPicture('Night', 'bay.svg', 'Nothing is seen.');
  game.galleryMusic('Sea', 'sea.mp3');
  const wind = game.galleryMusic('Wind', 'wind.mp3');
  game.changeLook(change);
  const story = game.story('Arrival');
  story.tells(
    music('sea.mp3', { volume: 40, fade: 60 }),
    new Layer(1).show('Background/bay.svg'),
    unlockPicture(bay),
    unlockMusic(wind),
    pause(9999),
  );
  const store = options.store ?? new MemoryStore();
  store.set(`saveGuide${game.guid}0`, '1');
  reader = await openScreens(game, { store, ...options });
  return game;
}

async function play(options?: GameOptions, change?: LookSettings): Promise<void> {
  await open(options, change);
  await reader.until(() => sees('new'));
  await tap('new');
  await reader.until(() => rt.tv.inter.pos >= 2 && kind() !== 'STitle');
  // Phones show a picture as soon as the reader has met it.
  if (kind() === 'TempSCG') await leavePicture();
  await reader.until(() => kind() === 'SGame' && rt.tv.inter.pos === 4);
}

async function leavePicture(): Promise<void> {
  await reader.stage.tap(300, 300);
  await reader.stage.frames(10);
  await reader.tapText('取消');
}

describe('the start', () => {
  it('hears no thumb that still taps the end of the last story', async () => {
    await play();
    backToMainMenu();
    const [{ x, y }] = rt.tv.data.System.Title.buttons;
    for (let taps = 0; taps < 10; taps++) {
      await reader.stage.tap(x + 20, y + 20);
      await reader.stage.wait(150);
    }
    expect(kind()).toBe('STitle');
  });

  it('begins once, however often the reader taps', async () => {
    await open();
    await reader.until(() => sees('new'));
    const begin = vi.spyOn(rt.tv.inter, 'jumpStory').mockImplementation(() => {});
    await tap('new');
    await tap('new');
    expect(begin).toHaveBeenCalledOnce();
  });

  it('is there where the work lacks the picture that its button has at rest', async () => {
    await play();
    const { Buttons, Title } = rt.tv.data.System;
    Object.assign(Buttons[Title.buttons[0].index].image1, { name: 'gone.svg' });
    backToMainMenu();
    await tap('new-pressed');
    await reader.until(() => kind() === 'SGame');
  });

  it('offers to go on with the last story, once', async () => {
    const store = new MemoryStore();
    await play({ store });
    rt.tv.system.vars.setVar(3, 5);
    rt.operationFrame.DeParseFrameInfo(-100);
    const key = `${GloableData.getInstance().savekey}-100`;
    closeScreens(reader);

    await open({ store });
    await reader.until(() => reader.sees('继续观看'));
    await reader.tapText('从头开始');
    await reader.until(() => sees('new'));
    expect(store.get(key)).toBeTruthy();
    closeScreens(reader);

    await open({ store });
    await reader.until(() => reader.sees('继续观看'));
    await reader.tapText('继续观看', true);
    await reader.until(() => kind() === 'SGame');
    expect([rt.tv.inter.storyName, rt.tv.system.vars.getVar(3)]).toEqual(['Arrival', 5]);
    expect(reader.sees('从头开始')).toBe(false);
    closeScreens(reader);

    store.set(key, '{"Header":');
    await open({ store });
    await reader.until(() => sees('new'));
  });

  it('shows the logo for four seconds before the title, and not again', async () => {
    await open({}, { title: { showsLogo: true } });
    await reader.until(() => kind() === 'STitle' && !rt.tv.scene.waits);
    await reader.stage.frames(230);
    expect(sees('new')).toBe(false);
    await reader.stage.frames(15);
    await tap('load');
    await reader.until(() => kind() === 'SSavefile' && sees('close'));
    await tap('close');
    await reader.stage.frames(3);
    expect(sees('new')).toBe(true);
  });
});

describe('the menu', () => {
  it('has the reader back from each of its screens', async () => {
    await play();
    rt.tv.canvas.clickMenu();
    for (const screen of ['save', 'read', 'log', 'system']) {
      await reader.until(() => sees(screen));
      await tap(screen);
      await reader.until(() => kind() !== 'SMenu' && sees('close'));
      await tap('close');
      expect([screen, kind()]).toEqual([screen, 'SMenu']);
    }
    await tap('auto');
    expect([kind(), rt.tv.system.autoRun]).toEqual(['SGame', true]);
  });

  it('can be left while a screen of it loads, and nothing stays behind', async () => {
    await play({ pictureDelay: 500 });
    rt.tv.canvas.clickMenu();
    await reader.until(() => sees('save'));
    await tap('save');
    expect(rt.tv.scene.waits).toBe(true);
    SCUIExternalGoBack();
    SCUIExternalGoBack();
    await reader.until(() => !rt.gLoadAssets!.bloadAssets);
    await reader.stage.frames(5);
    expect([kind(), sees('save'), sees('close')]).toEqual(['SGame', false, false]);
    rt.tv.canvas.clickMenu();
    await reader.stage.frames(3);
    expect(sees('save')).toBe(true);
  });

  it('fades in and out, and leaves what has covered it meanwhile', async () => {
    await play();
    const menu = new scenes.SMenu(30);
    rt.tv.scene = menu;
    await reader.until(() => !menu.waits);
    await reader.stage.frames(15);
    expect(host.SAL_getElementWidth(menu.element)).toBeGreaterThan(0);
    menu.fadeScene(10);
    const panel = new scenes.SAddictionPrevention('', true, 1, menu);
    rt.tv.scene = panel;
    await reader.stage.frames(20);
    expect(rt.tv.scene).toBe(panel);
  });
});

it.each(['menu', 'log', 'pictures', 'music', 'save', 'load', 'settings'] as const)(
  'the %s opened from a screen of the work leads back to it',
  async name => {
    const { game } = harbour(WIDTH, HEIGHT);
    const door = game.buttonStyle('door', 'plain-option.svg');
    const hall = game.screen('Hall').shows(button(door.at(100, 300), openScreen(name)));
    game.story('Arrival').tells(openScreen(hall), pause(9999));
    const store = new MemoryStore();
    store.set(`saveGuide${game.guid}0`, '1');
    reader = await openScreens(game, { store });
    await reader.until(() => sees('new'));
    await tap('new');
    await reader.until(() => kind() === 'SCUI' && sees('option'));
    await tap('option');
    const exit = name === 'menu' ? 'back' : 'close';
    await reader.until(() => kind() !== 'SCUI' && sees(exit));
    await tap(exit);
    await reader.until(() => kind() === 'SCUI' && sees('option'));
  },
);

const withoutSpaces = (text: string) => text.replaceAll(' ', '');

describe('the log', () => {
  it('breaks lines where they are too wide, and opens at its end', async () => {
    await play();
    const font = BitmapFont.getInstance();
    vi.spyOn(font, 'getTextWidth').mockImplementation(text => text.length * 100);
    const { width } = rt.tv.data.System.Replay.viewport;
    const fits = Math.floor(width / 100);
    const long = '0123456789'.repeat(2).slice(0, fits + 1);
    const lines = [...Array.from({ length: 30 }, (_, at) => `a${at}`), long, 'x\\Ny\u00cb[30]\u00ccz'];
    rt.tv.system.replay.replay = lines;
    rt.tv.scene = new scenes.SReplay();
    await reader.until(() => sees('close'));
    expect(reader.stage.texts().slice(-3)).toEqual([long.slice(0, fits), long.slice(fits), 'xyz']);
    expect(reader.sees('a0')).toBe(false);
  });

  it('parts words where the message box breaks a line, as their script does', async () => {
    await play();
    rt.tv.system.replay.replay = [
      'at the top\u00c8has',
      'locked,\u00c8\u00c8“and',
      '\u00c8\u00c8one \u00c8two\u00c8',
      '门顶上\u00c8锁着。\u00c8OK',
      'as\\nwritten',
    ];
    rt.tv.scene = new scenes.SReplay();
    await reader.until(() => sees('close'));
    expect(reader.stage.texts().slice(-5)).toEqual([
      'at the top has',
      'locked, “and',
      'one two',
      '门顶上锁着。OK',
      'aswritten',
    ]);
  });

  it('has every letter of its lines, also without a font of the work', async () => {
    await play();
    const { x, width } = rt.tv.data.System.Replay.viewport;
    const line = 'René, un café? Où est la crème? '.repeat(8);
    rt.tv.system.replay.replay = [line];
    rt.tv.scene = new scenes.SReplay();
    await reader.until(() => sees('close'));
    expect(withoutSpaces(reader.stage.texts().join(''))).toBe(withoutSpaces(line));
    const seen = visibleTexts(reader.stage.host.canvases).flatMap(({ pieces }) => pieces);
    expect(Math.max(...seen.map(({ right }) => right))).toBeLessThanOrEqual(x + width);
  });
});

describe('the settings', () => {
  it('follow the finger that has taken a bar', async () => {
    await play();
    const screen = new scenes.SSystem(false);
    rt.tv.scene = screen;
    await reader.until(() => sees('close'));
    const { BgmX, BgmY, SeY } = rt.tv.data.System.Setting;
    const at = (part: number) => BgmX + part * 360;
    await reader.stage.tap(at(0.3), BgmY - 10);
    expect([rt.oaudio.bgmV, rt.oaudio.seV]).toEqual([30, 80]);
    await reader.stage.press(at(0.3), BgmY + 10);
    await reader.stage.move(at(0.5), SeY + 10);
    expect([rt.oaudio.bgmV, rt.oaudio.bgsV, rt.oaudio.seV]).toEqual([50, 50, 80]);
    await reader.stage.move(at(1.5), SeY + 10);
    await reader.stage.release(at(1.5), SeY + 10);
    expect(rt.oaudio.bgmV).toBe(100);
    await tap('to-title');
    await reader.until(() => sees('new'));
    expect([kind(), sees('close')]).toEqual(['STitle', false]);
  });
});

describe('the settings of a page that keeps text speeds', () => {
  it('let the reader choose one', async () => {
    const keep = vi.fn();
    vi.stubGlobal('keepTextSpeed', keep);
    await play();
    WebFontSpeedControl('low');
    rt.tv.scene = new scenes.SSystem(false);
    await reader.until(() => reader.sees('文字速度'));
    await reader.tapText('快');
    expect([keep.mock.calls, GloableData.getInstance().talkSpeedType]).toEqual([[['fast']], 1]);
    WebFontSpeedControl('center');
    vi.unstubAllGlobals();
  });
});

describe('the galleries', () => {
  it('bring the music back as loud as it was', async () => {
    await play();
    rt.tv.scene = new scenes.SBGM(false);
    await reader.until(() => sees('close'));
    const start = vi.spyOn(rt.oaudio, 'playBGM');
    await reader.tapText('？？？');
    expect(start).not.toHaveBeenCalled();
    await reader.tapText('Wind');
    expect(start).toHaveBeenLastCalledWith('audio/bgm/wind.mp3', 80);
    expect(reader.sees('♪ Wind')).toBe(true);
    await tap('close');
    expect(start).toHaveBeenLastCalledWith(expect.stringMatching(/sea/i), 40);
    expect(kind()).toBe('SGame');
  });

  it('describe what the mouse is on, and show it large until a tap', async () => {
    const text = { x: 40, y: 20 };
    await play({}, { pictures: { text } });
    const gallery = new scenes.SCG(false);
    rt.tv.scene = gallery;
    await reader.until(() => reader.seesPicture('Graphics/System/bay_s.svg'));
    await reader.stage.move(700, 150);
    expect(reader.sees('Nothing is seen.')).toBe(true);
    const { length } = gallery.childList;
    await reader.stage.tap(700, 150);
    expect(gallery.childList).toHaveLength(length);
    await reader.tapPicture('Graphics/System/bay_s.svg');
    expect(gallery.childList).toHaveLength(length + 1);
    await reader.stage.tap(300, 300);
    expect(gallery.childList).toHaveLength(length);
  });

  it('are left one step at a time', async () => {
    await play();
    rt.tv.scene = new scenes.SCG(false);
    await reader.tapPicture('Graphics/System/bay_s.svg');
    SCUIExternalGoBack();
    expect([kind(), sees('close')]).toEqual(['SCG', true]);
    SCUIExternalGoBack();
    expect(kind()).toBe('SGame');
  });

  it('show a picture that the reader has met, and on phones what can be done with it', async () => {
    const shared = vi.fn();
    await play({ device: { user: () => ({ platform: 'android' }) } });
    vi.stubGlobal('SAL_share', shared);
    rt.tv.scene = new scenes.SCG(false);
    await reader.until(() => reader.seesPicture('Graphics/System/bay_s.svg'));
    for (const time of ['once', 'again']) {
      await reader.tapPicture('Graphics/System/bay_s.svg');
      await reader.stage.tap(300, 300);
      await reader.stage.frames(10);
      await reader.tapText('分享');
      expect([time, reader.sees('请登录')]).toEqual([time, true]);
      await reader.tapText('取消');
      expect(reader.sees('取消')).toBe(false);
    }
    expect(shared).not.toHaveBeenCalled();
    vi.unstubAllGlobals();
  });
});

describe('the limit of play time', () => {
  it('lets the reader save, and holds until it is lifted', async () => {
    await play();
    const menu = new scenes.SMenu();
    rt.tv.scene = menu;
    rt.addictionPreventionMsg = 'Time is up.';
    rt.addictionPreventionSurplusTime = 10;
    rt.countServer.cumulativeEffectiveTime = 12;
    maintainingTime();
    await reader.stage.frames(2);
    expect(reader.sees('Time is up.')).toBe(true);
    await reader.tapText('存档');
    await reader.until(() => sees('close'));
    expect(sees('back')).toBe(false);
    await tap('close');
    expect(kind()).toBe('SAddictionPrevention');
    rt.addictionPreventionFlag = false;
    await reader.tapText('存档');
    await reader.stage.frames(2);
    await tap('close');
    expect(kind()).toBe('SGame');
  });

  it('lets the reader go', async () => {
    await play();
    rt.tv.scene = new scenes.SAddictionPrevention('Time is up.', true, 1, rt.tv.scene);
    await reader.stage.frames(2);
    await reader.tapText('退出');
    expect(rt.tv).toBeNull();
  });
});
