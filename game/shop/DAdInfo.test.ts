import { afterEach, describe, expect, it, vi } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { harbour, playerPictures } from '../../tests/kit/harbour';
import { advert, choose, pause } from '../../works/writer/game/flow';
import { button, open } from '../../works/writer/game/screens';
import { Layer } from '../../works/writer/game/stage';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { scenes } from '../runtime/scenes';
import { SCUIExternalGoBack } from '../runtime/start';
import { DAdInfo } from './DAdInfo';

const QUESTION = '看一段广告，就能得到三桶灯油，要看吗？';

const bar =
  '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="30"><rect width="320" height="30" rx="15" fill-opacity=".7"/></svg>';

const note = (key: string, question = '', every?: number) => advert({ key, question, every, thanks: '灯油' });

let work: ReturnType<typeof harbour>;
let scene: GameScene;
/** What the host was asked for, and its answers. */
let adverts: { watched: () => void; failed: () => void; mark: string }[];

async function start(width = 960, height = 540): Promise<void> {
  work = harbour(width, height);
  const { game, x: oil } = work;
  game.story('Evening').tells(pause(9));
  const close = game.look.saves.close.style;
  game
    .screen('Office')
    .shows(button(close.at(0, 0), note('office'), oil.add(5)), button(close.at(200, 0), oil.add(1)));
  const files = { ...playerPictures, 'res/adList/adCountDown.png': bar };
  scene = await GameScene.open(game, { files, realTextWidths: true });
  adverts = [];
  vi.stubGlobal('SAL_showADVideo', (watched: () => void, failed: () => void, mark: string) =>
    adverts.push({ watched, failed, mark }),
  );
  await scene.play(new Layer(1).show('Background/bay.svg'));
}

const oil = () => rt.tv.system.vars.getVar(work.x.index);

afterEach(() => {
  vi.unstubAllGlobals();
  scene.close();
});

describe('an advert that a note asks for', () => {
  it.each([
    [1280, 720],
    [540, 960],
  ])('is offered first, %i by %i, and played once', async (width, height) => {
    await start(width, height);
    scene.start(note('lamp', QUESTION, 1), work.x.add(3));
    rt.tv.adInfo.showCountDown(125, 60);
    await scene.stage.wait(100);
    scene.stage.picture(`game-advert-${width}.png`);
    expect(scene.stage.sees('广告冷却中，2分5秒后可再次观看')).toBe(true);
    // Nothing below hears a tap.
    await scene.stage.tap(width - 40, 40);
    expect([rt.tv.scene.kind, adverts.length]).toEqual(['SGame', 0]);
    await scene.stage.tapText('看广告');
    await scene.stage.tapText('看广告');
    expect(adverts.map(({ mark }) => mark)).toEqual(['']);
    adverts[0].watched();
    adverts[0].failed();
    await scene.stage.wait(100);
    expect([scene.stage.sees(QUESTION), scene.stage.sees('灯油成功'), oil()]).toEqual([false, true, 3]);
    expect(rt.tv.adInfo.getCountDownTime('lamp')).toBe(0);
  });

  it('leads back to the choice when it fails or is declined, and can be tried again at once', async () => {
    await start();
    const watch = [note('lamp', QUESTION), work.x.add(100)];
    scene.start(work.x.add(1), choose({ Watch: watch, Leave: [] }), work.x.add(1000));
    const { stage } = scene;
    const ask = async () => {
      await stage.until(() => stage.sees('Watch'));
      await stage.wait(400);
      await stage.tapText('Watch');
      await stage.until(() => stage.sees(QUESTION));
    };
    await ask();
    await stage.tapText('取消');
    await stage.wait(100);
    expect(stage.sees('灯油失败')).toBe(true);
    await ask();
    await stage.tapText('看广告');
    adverts[0].failed();
    await ask();
    expect([oil(), rt.tv.adInfo.checkManualAuthority('oncelamp')]).toEqual([1, false]);
    await stage.tapText('看广告');
    adverts[1].watched();
    await stage.frames(2);
    expect([oil(), rt.tv.adInfo.checkManualAuthority('oncelamp')]).toEqual([1101, true]);
  });

  it('keeps nobody waiting when there is no choice to go back to', async () => {
    await start();
    scene.start(note('lamp', '', 1), work.x.add(10), open(work.game.screens[0]));
    await scene.stage.frames();
    adverts[0].failed();
    await scene.stage.wait(500);
    expect([oil(), rt.tv.adInfo.getCountDownTime('lamp')]).toEqual([10, -1]);
    // In a screen the rest of what the button does is the reward.
    await scene.stage.tap(20, 20);
    await scene.stage.frames();
    adverts[1].failed();
    await scene.stage.frames(2);
    await scene.stage.tap(220, 20);
    await scene.stage.frames(2);
    expect([rt.tv.scene.kind, oil()]).toEqual(['SCUI', 11]);
  });

  it('is still waited for when a screen was opened and closed meanwhile', async () => {
    await start();
    scene.start(note('lamp', '', 1), work.x.add(10));
    await scene.stage.frames();
    rt.tv.scene = new scenes.SCUI(0);
    await scene.stage.frames(5);
    SCUIExternalGoBack();
    adverts[0].watched();
    await scene.stage.frames(2);
    expect(oil()).toBe(10);
  });

  it('comes to nothing once the reader is elsewhere', async () => {
    await start();
    scene.start(note('lamp', QUESTION, 1), work.x.add(10));
    await scene.stage.frames();
    await scene.stage.tapText('看广告');
    const { canvas, adInfo } = rt.tv;
    canvas.clear();
    expect(scene.stage.sees(QUESTION)).toBe(false);
    adverts[0].watched();
    await scene.stage.frames(2);
    expect([oil(), adInfo.getCountDownTime('lamp')]).toEqual([0, -1]);
    scene.start(note('lamp', '', 1), work.x.add(10));
    await scene.stage.frames();
    const { tv } = rt;
    rt.tv = null as never;
    for (const answer of Object.values(adverts[1])) if (typeof answer === 'function') answer();
    rt.tv = Object.assign(Object.create(tv), { adInfo: new DAdInfo() });
    adverts[1].watched();
    expect([adInfo, rt.tv.adInfo].map(each => each.getCountDownTime('lamp'))).toEqual([-1, -1]);
    rt.tv = tv;
  });
});

describe('what has been watched', () => {
  it('is kept on the device, by the second', async () => {
    await start();
    const { adInfo } = rt.tv;
    adInfo.setManualAuthority('once-lamp');
    adInfo.setTimeLimit('constructor');
    await scene.stage.wait(30_000);
    const next = new DAdInfo();
    host.SALlocalStorage.getItem('adInfo', text => next.loadADInfo(text!));
    for (const broken of ['', 'no record', '[]', 'null', '{"limit":{}}']) next.loadADInfo(broken);
    expect([next.checkManualAuthority('once-lamp'), next.checkManualAuthority('constructor')]).toEqual([
      true,
      false,
    ]);
    expect([next.getCountDownTime('constructor'), next.getCountDownTime('toString')]).toEqual([30, -1]);
  });

  it('is offered again after a while, which is counted down', async () => {
    await start();
    const { adCD } = rt.tv.canvas;
    const texts = [125, 60, 59].map(seconds => {
      adCD.show(seconds, 60);
      return scene.stage.texts()[0];
    });
    expect(texts).toEqual(['2分5秒', '1分0秒', '59秒'].map(time => `广告冷却中，${time}后可再次观看`));
    adCD.show(2, 60);
    await scene.stage.wait(1100);
    expect(scene.stage.texts()).toEqual(['广告冷却中，1秒后可再次观看']);
    await scene.stage.wait(1000);
    expect([scene.stage.texts(), rt.tv.adInfo.isCDShowing()]).toEqual([[], false]);
  });
});
