import { afterEach, describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import { type GameOptions, type GameReader, look } from '../../tests/kit/game/GameReader';
import { closeScreens, openScreens } from '../../tests/kit/game/gameScreens';
import { harbour } from '../../tests/kit/harbour';
import { pause } from '../../works/writer/game/flow';
import type { Game } from '../../works/writer/game/Game';
import { Layer } from '../../works/writer/game/stage';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { setWindowLine, WebUserChangeData, WebUserLoginOut } from '../runtime/hostCallbacks';
import { sceneOf, scenes } from '../runtime/scenes';
import { SCUIExternalGoBack } from '../runtime/start';
import type { SSavefile } from './SSavefile';

const WIDTH = 960;
const HEIGHT = 540;
const FULL = '缓存已满，清理下本地的缓存吧！';

let reader: GameReader;

afterEach(() => {
  closeScreens(reader);
  vi.unstubAllGlobals();
});

/** A store that takes no more once it's told so. */
class SmallStore extends MemoryStore {
  isFull = false;
  override set(key: string, text: string): void {
    if (this.isFull) throw new Error('full');
    super.set(key, text);
  }
}

/** Somebody stands in a harbour; nothing else happens. */
function quay(width = WIDTH, height = HEIGHT): Game {
  const { game, x } = harbour(width, height);
  const arrival = game.story('Arrival');
  arrival.tells(new Layer(1).show('Background/bay.svg'), x.set(7), pause(9999));
  return game;
}

/** The title is there, and everybody knows the save screen. */
async function openTitle(options: GameOptions = {}, game = quay()): Promise<void> {
  const store = options.store ?? new MemoryStore();
  for (const uid of [0, 1, 2]) store.set(`saveGuide${game.guid}${uid}`, '1');
  reader = await openScreens(game, { store, ...options });
  await reader.until(() => reader.seesPicture('Graphics/Button/plain-new.svg'));
}

async function play(options?: GameOptions, game?: Game): Promise<void> {
  await openTitle(options, game);
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reader.until(() => rt.tv.scene.kind === 'SGame');
  await reader.stage.frames(5);
}

async function openSaves(isSave: boolean): Promise<SSavefile> {
  rt.tv.scene = new scenes.SSavefile(false, isSave);
  await reader.until(() => !rt.tv.scene.waits);
  return sceneOf(rt.tv.scene, 'SSavefile')!;
}

async function tapSlot(row: number): Promise<void> {
  await look(reader.stage);
  await reader.stage.tap(150, 130 + row * 117);
}
const readers = { who: 0 };
const device = {
  user: () => ({ uid: readers.who, isLogin: readers.who > 0, token: btoa(`${readers.who}:r`) }),
};

/** The page tells of a new reader. */
function logIn(uid: number): void {
  readers.who = uid;
  WebUserChangeData();
}

describe('on the device', () => {
  it('keeps a moment, and brings it back after a new start', async () => {
    const store = new MemoryStore();
    await play({ store });
    const told = vi.fn();
    vi.stubGlobal('showSaveCallback', told);
    await openSaves(true);
    await tapSlot(1);
    expect(reader.sees('Arrival')).toBe(true);
    expect(told.mock.calls.map(([info]) => info)).toEqual([
      { isSave: true, before: true, isCloud: false },
      { isSave: true, before: false, isCloud: false },
    ]);
    closeScreens(reader);

    await openTitle({ store });
    await reader.tapPicture('Graphics/Button/plain-load.svg');
    await reader.until(() => reader.sees('Arrival'));
    await tapSlot(0);
    expect(rt.tv.scene.kind).toBe('SSavefile');
    await tapSlot(1);
    await reader.until(() => rt.tv.scene.kind === 'SGame');
    await reader.stage.frames(2);
    expect([rt.tv.inter.storyName, rt.tv.system.vars.getVar(0)]).toEqual(['Arrival', 7]);
    expect(reader.seesPicture('Graphics/Background/bay.svg')).toBe(true);
    expect(store.get(`${GloableData.getInstance().savekey}-100`)).toContain('"StoryName":"Arrival"');
  });

  it('takes the end of a drag for no tap', async () => {
    await play();
    await openSaves(true);
    const save = vi.spyOn(rt.operationFrame, 'DeParseFrameInfo');
    await look(reader.stage);
    await reader.stage.press(150, 400);
    for (const y of [380, 330, 280]) await reader.stage.move(150, y);
    await reader.stage.release(150, 280);
    expect(save).not.toHaveBeenCalled();
    await reader.stage.tap(150, 280);
    expect(save).toHaveBeenCalledOnce();
  });

  it('takes a second tap on the menu for none on a slot', async () => {
    await play();
    await openSaves(true);
    rt.tv.scene.dispose();
    rt.tv.scene = new scenes.SMenu();
    await reader.until(() => reader.seesPicture('Graphics/Button/plain-save.svg'));
    const save = vi.spyOn(rt.operationFrame, 'DeParseFrameInfo');
    for (let time = 0; time < 3; time++) await reader.stage.tap(530, 100);
    expect([rt.tv.scene.kind, save.mock.calls]).toEqual(['SSavefile', []]);
    await look(reader.stage);
    await reader.stage.tap(530, 100);
    expect(save).toHaveBeenCalledOnce();
  });

  it('tells of a full store, and the slot keeps what it had', async () => {
    const store = new SmallStore();
    await play({ store });
    await openSaves(true);
    await tapSlot(0);
    const kept = store.get(`${GloableData.getInstance().savekey}1`);
    store.isFull = true;
    await tapSlot(0);
    expect(reader.sees(FULL)).toBe(true);
    expect(store.get(`${GloableData.getInstance().savekey}1`)).toBe(kept);
    expect(reader.sees('Arrival')).toBe(true);
  });

  it.each(['{', '5', '{}', '{"Header":{}}'])('takes "%s" for a free slot', async text => {
    const store = new MemoryStore();
    await play({ store });
    store.set(`${GloableData.getInstance().savekey}1`, text);
    const screen = await openSaves(false);
    await tapSlot(0);
    expect(rt.tv.scene).toBe(screen);
    expect(reader.stage.texts().filter(each => each.startsWith('----')).length).toBeGreaterThan(3);
  });

  it('explains itself once, and takes the explanation along when it closes', async () => {
    await play();
    const key = `saveGuide${rt.guid}0`;
    host.SAL_removeStorage(key);
    const canvas = reader.stage.host.canvases[0];
    const before = canvas.children.length;
    await openSaves(true);
    await reader.until(() => canvas.children.length === before + 2);
    SCUIExternalGoBack();
    expect(canvas.children.length).toBe(before);
    await openSaves(true);
    expect(canvas.children.length).toBe(before + 1);
  });

  it('lies under no explanation that nobody can see', async () => {
    await play({}, quay(1000, 600));
    host.SAL_removeStorage(`saveGuide${rt.guid}0`);
    const { length } = reader.stage.host.canvases[0].children;
    await openSaves(true);
    await reader.stage.frames(5);
    expect(reader.stage.host.canvases[0].children.length).toBe(length + 1);
    await tapSlot(0);
    expect(reader.sees('Arrival')).toBe(true);
  });

  it('waits for the story of a save, until the reader takes another one or leaves', async () => {
    await play();
    await openSaves(true);
    for (const slot of [0, 1]) await tapSlot(slot);
    rt.tv.scene.dispose();
    const late: (() => void)[] = [];
    vi.spyOn(rt.tv.data, 'getStoryList').mockImplementation((_, done) => void late.push(done));
    const restore = vi.spyOn(rt.tv.inter, 'loadCloudData');
    await openSaves(false);
    await tapSlot(0);
    SCUIExternalGoBack();
    expect(rt.tv.scene.kind).toBe('SGame');
    const screen = await openSaves(false);
    for (const slot of [0, 1]) await tapSlot(slot);
    late[0]();
    late[1]();
    expect([restore.mock.calls, rt.tv.scene]).toEqual([[], screen]);
    late[2]();
    await reader.until(() => rt.tv.scene !== screen);
    expect([restore.mock.calls.length, rt.tv.scene.kind]).toEqual([1, 'SGame']);
  });
});

describe('in pages', () => {
  /** Ten slots in two columns, on pages of as many rows as fit. */
  const open = async (height: number, options: GameOptions = {}) => {
    const game = quay();
    const { saves } = game.look;
    const style = game.buttonStyle('turn', 'plain-close.svg');
    const pages = { previous: style.at(300, 480), next: style.at(600, 480), number: { x: 450, y: 490 } };
    const area = { x: 0, y: 0, width: 900, height };
    game.changeLook({ saves: { ...saves, pages, area, columns: 2, step: { x: 400, y: 100 }, slots: 10 } });
    await openTitle(options, game);
    await reader.tapPicture('Graphics/Button/plain-load.svg');
  };
  const turn = () => reader.stage.tap(630, 510);
  const free = () =>
    reader.stage
      .texts()
      .join(' ')
      .match(/----\/--/g)?.length ?? 0;

  it.each<[height: number, pages: [number: string, slots: number][]]>([
    [
      250,
      [
        ['1 / 3', 4],
        ['2 / 3', 4],
        ['3 / 3', 2],
        ['3 / 3', 2],
      ],
    ],
    [500, [['1 / 1', 10]]],
    [90, [['0 / 0', 0]]],
  ])('of %i pixels', async (height, pages) => {
    await open(height);
    await reader.until(() => reader.sees(' / '));
    for (const [number, slots] of pages) {
      expect([reader.sees(number), free()]).toEqual([true, slots]);
      await turn();
    }
  });

  it('of which none has free slots before the cloud has told what it has', async () => {
    readers.who = 1;
    let isLost = true;
    await open(250, { device, trouble: url => (isLost && url.includes('cloud_load') ? 0 : undefined) });
    await reader.until(() => reader.sees('网络异常!'));
    await turn();
    expect(free()).toBe(0);
    isLost = false;
    setWindowLine(true);
    await reader.until(() => reader.sees('1 / 3'));
    expect(free()).toBe(4);
  });
});

describe('in the cloud', () => {
  const slots = () => reader.stage.texts().filter(text => /Arrival|----/.test(text));

  it('keeps a moment with its picture, for this reader alone', async () => {
    readers.who = 1;
    await play({ device });
    const screen = await openSaves(true);
    expect(GloableData.getInstance().isCloud).toBe(true);
    await tapSlot(0);
    await reader.until(() => reader.sees('保存成功'));
    expect(screen.cloudData[1].Thumbnail.cloudImageUrl).toContain('/archive/');
    rt.tv.scene.dispose();
    await openSaves(false);
    await reader.until(() => slots().includes('Arrival'));

    logIn(2);
    await reader.stage.frames(3);
    expect(slots()).not.toContain('Arrival');
    await tapSlot(0);
    expect(rt.tv.scene.kind).toBe('SSavefile');
    logIn(1);
    await reader.until(() => slots().includes('Arrival'));
    await tapSlot(0);
    await reader.until(() => rt.tv.scene.kind === 'SGame');
  });

  it('shows nothing of a reader who has logged out', async () => {
    readers.who = 1;
    await play({ device });
    await openSaves(true);
    await tapSlot(0);
    await reader.until(() => slots().includes('Arrival'));
    readers.who = 0;
    WebUserLoginOut();
    await reader.stage.frames(3);
    expect([slots().includes('Arrival'), GloableData.getInstance().isCloud]).toEqual([false, false]);
  });

  it('comes also when nobody has answered at first', async () => {
    readers.who = 1;
    let asked = 0;
    await play({
      device,
      answerDelay: url => (url.includes('cloud_load') && !url.includes('_ex') && ++asked === 1 ? 1e9 : 0),
    });
    await openSaves(true);
    await reader.until(() => slots().length, 20_000);
    expect(asked).toBe(2);
  });

  it("doesn't show what arrives for the last reader, nor for a page that was left", async () => {
    readers.who = 1;
    await play({ device });
    const answers: ((answer: { status: number; data: string }) => void)[] = [];
    vi.spyOn(rt.cloudProxy, 'downSaveData').mockImplementation(answer => void answers.push(answer));
    const data = JSON.stringify({ 1: { Header: { StoryName: 'Arrival', SaveTime: 1 }, Logic: {} } });
    const screen = await openSaves(false);
    logIn(2);
    answers[0]({ status: 1, data });
    expect(screen.cloudData).toEqual({});
    screen.clickLocal();
    answers[1]({ status: 1, data });
    expect([screen.cloudData, GloableData.getInstance().isCloud]).toEqual([{}, false]);
  });

  it('keeps a save for the reader who has made it, also when another one has come', async () => {
    readers.who = 1;
    await play({ device });
    await openSaves(true);
    let uploaded = () => {};
    vi.spyOn(rt.operationFrame, 'getossKey').mockImplementation((_picture, _slot, done) => {
      uploaded = () => done(rt.operationFrame, 'http://x/y');
    });
    await tapSlot(0);
    logIn(2);
    uploaded();
    await reader.stage.frames(3);
    expect(slots()).not.toContain('Arrival');
    logIn(1);
    await reader.until(() => slots().includes('Arrival'));
  });

  it('draws the slots anew when somebody has left without a word', async () => {
    readers.who = 1;
    await play({ device });
    await openSaves(true);
    sceneOf(rt.tv.scene, 'SSavefile')!.clickLocal();
    const save = vi.spyOn(rt.operationFrame, 'DeParseFrameInfo');
    GloableData.getInstance().savekey = 'another';
    await tapSlot(0);
    expect(save).not.toHaveBeenCalled();
    await tapSlot(0);
    expect(save).toHaveBeenCalledOnce();
  });

  it('brings what could not be fetched once the network is back, unless the reader has chosen what he sees', async () => {
    readers.who = 1;
    let isLost = false;
    await play({ device, trouble: url => (isLost && url.includes('cloud_load') ? 0 : undefined) });
    await openSaves(true);
    await tapSlot(0);
    await reader.until(() => reader.sees('保存成功'));
    rt.tv.scene.dispose();
    isLost = true;
    const screen = await openSaves(false);
    await reader.until(() => reader.sees('网络异常!'));
    await reader.until(() => !reader.sees('网络异常!'));
    await reader.stage.wait(3000);
    expect([slots(), reader.sees('网络异常!')]).toEqual([[], false]);
    isLost = false;
    setWindowLine(true);
    await reader.stage.frames(10);
    expect(slots()).toContain('Arrival');
    // He gives it up, and looks at what lies on the device.
    screen.cloudData = {};
    screen.clickLocal();
    isLost = true;
    screen.clickCloud();
    await tapSlot(1);
    isLost = false;
    setWindowLine(true);
    await reader.stage.frames(10);
    expect(slots()).not.toContain('Arrival');
  });

  it('shows no free slots when the cloud refuses to tell what it has, and saves over nothing', async () => {
    const EXPIRED = '登录已过期';
    readers.who = 1;
    let isRefused = false;
    const refusal = JSON.stringify({ status: 0, msg: EXPIRED });
    await play({ device, trouble: url => (isRefused && url.includes('cloud_load') ? refusal : undefined) });
    await openSaves(true);
    await tapSlot(0);
    await reader.until(() => slots().includes('Arrival'));
    rt.tv.scene.dispose();
    isRefused = true;
    await openSaves(true);
    const save = vi.spyOn(rt.operationFrame, 'DeParseFrameInfo');
    await reader.until(() => reader.sees(EXPIRED));
    await tapSlot(0);
    expect([slots(), save.mock.calls]).toEqual([[], []]);
    isRefused = false;
    await reader.until(() => slots().includes('Arrival'));
    // Nor does the next reader see what the last one has.
    isRefused = true;
    logIn(2);
    await reader.stage.frames(5);
    expect(slots()).toEqual([]);
  });

  const REFUSED = '{"status":0}';

  it.each([
    ['cloud_load', '网络异常!', 0],
    ['getArchiveTempAuth', '保存失败，请重试!', 0],
    ['getArchiveTempAuth', '保存失败，请重试!', REFUSED],
    ['cloud_save', '网络异常!', 0],
    ['cloud_save', '保存失败，请重试!', REFUSED],
  ])('says so when %s has no good answer, and the way back is open', async (service, notice, answer) => {
    readers.who = 1;
    await play({ device, trouble: url => (url.includes(service) ? answer : undefined) });
    const screen = await openSaves(true);
    await tapSlot(0);
    await reader.stage.frames(10);
    if (service !== 'cloud_load') expect(slots()).not.toContain('Arrival');
    expect([service, reader.sees(notice)]).toEqual([service, true]);
    expect(screen.cloudData).toEqual({});
    SCUIExternalGoBack();
    expect(rt.tv.scene.kind).toBe('SGame');
  });
});
