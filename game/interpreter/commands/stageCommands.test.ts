import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { bareGame } from '../../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import type { GameEvent } from '../../../works/writer/game/event';
import { event } from '../../../works/writer/game/event';
import { ambience, music, noSound, noVoice, preload, sound, voice } from '../../../works/writer/game/stage';
import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import { type Scene, scenes } from '../../runtime/scenes';
import type { Command } from '../Command';
import { IEventList } from '../IEventList';
import { IEventMaker } from '../IEventMaker';
import { IMain } from '../IMain';
import { registerCommands } from '../registerCommands';

let stage: Stage;

beforeEach(async () => {
  stage = await openStage({ files: { 'cat.png': coloredPicture('#c33') }, pictureDelay: 100 });
  const files = {
    'graphics/background/cat.png': 'cat.png',
    'audio/se/bell.mp3': 'bell',
    'audio/voice/a.mp3': 'a',
  };
  bareGame(stage, { files });
  registerCommands();
});
afterEach(() => {
  IEventMaker.clear();
  stage.close();
});

function begin({ code, argv }: GameEvent): Command & { endsFrame: boolean } {
  const command = IEventList.MakerEvent({ Code: code, Indent: 0, Argv: [...argv] }, new IMain())!;
  const endsFrame = command.init() === true;
  return Object.assign(command, { endsFrame });
}

it.each<[string, GameEvent, string[]]>([
  ['music', music('sea.mp3', { volume: 30 }), ['playBGM Audio/BGM/sea.mp3 30']],
  ['music that rises', music('sea.mp3', { fade: 2 }), ['fadeBGM Audio/BGM/sea.mp3 0 80 120']],
  ['no music', event(501, ''), ['bgmFade 1']],
  ['ambience', event(504, 'BGS/rain.mp3', ''), ['playBGS Audio/BGS/rain.mp3 80']],
  ['ambience that rises', ambience('rain.mp3', { fade: 1 }), ['fadeBGS Audio/BGS/rain.mp3 0 80 60']],
  ['no ambience', event(504, ''), ['bgsFade 1']],
  ['a sound', sound('bell.mp3'), ['playSE bell 80']],
  ['a sound that rises', sound('bell.mp3', { fade: 1 }), ['fadeSE bell 0 80 60']],
  ['a sound that the work lacks', sound('none.mp3'), []],
  ['no sound', event(502, ''), ['stopSE']],
  ['a voice', voice('a.mp3', { volume: 5 }), ['playVoice a 5']],
  ['no voice', event(503, ''), ['stopVoice']],
  ['the end of a sound', event(506), ['stopSE']],
  ['a sound that falls', noSound(2), ['seFade 120']],
  ['a voice that falls', noVoice(1), ['voiceFade 60']],
])('%s', (_, given, calls) => {
  const log: string[] = [];
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      log.push([name, ...values].join(' '));
  rt.oaudio = new Proxy({}, { get: (_target, name) => note(String(name)) }) as never;
  expect(begin(given).finish()).toBe(true);
  expect(log).toEqual(calls);
});

describe('pictures that are loaded ahead', () => {
  const cover = { show: vi.fn(), updateProcess: vi.fn() };
  beforeEach(() => {
    rt.sVLoadImg = cover as never;
    cover.updateProcess.mockClear();
  });

  it('hold the story up behind the cover', async () => {
    const command = begin(preload('Graphics/Background/cat.png', 'Graphics/none.png'));
    expect([command.finish(), cover.show.mock.calls.length]).toEqual([false, 1]);
    await stage.wait(200);
    expect([command.finish(), cover.updateProcess.mock.calls]).toEqual([true, [[1]]]);
  });

  it("don't when there are none, or animations among them", async () => {
    expect(begin(preload('Graphics/none.png')).finish()).toBe(true);
    const command = begin(preload('Graphics/Background/cat.png', 'Graphics/Oafs/a.oaf2'));
    expect(command.finish()).toBe(true);
    await stage.wait(200);
    // The cover may hide something else by then.
    expect(cover.updateProcess.mock.calls).toEqual([[1], [1]]);
  });
});

it('a picture for the gallery is shown on phones until the reader closes it', () => {
  const game = { kind: 'SGame' } as Scene;
  const other = { addCG: vi.fn(), saveData: vi.fn() };
  const entry = (name: string) => ({
    message: 'A cat',
    cgpath: { name, IsNil: !name, toString: () => name },
  });
  Object.assign(rt.tv, { scene: game });
  Object.assign(rt.tv.system, { other });
  Object.assign(rt.tv.data.System, { CG: { cglist: ['cat.png', '', 'none.png'].map(entry) } });
  scenes.TempSCG = class {
    constructor(...given: string[]) {
      Object.assign(this, { given });
    }
  } as never;
  const { userData } = GloableData.getInstance();
  userData.platform = 'h5';
  expect(begin(event(308, 0)).finish()).toBe(true);
  userData.platform = 'Android';
  const command = begin(event(308, 0));
  expect([command.finish(), rt.tv.scene]).toMatchObject([false, { given: ['A cat', 'cat.png'] }]);
  rt.tv.scene = game;
  expect(command.finish()).toBe(true);
  const ends = [1, 2, 9].map(at => begin(event(308, at))).map(each => [each.endsFrame, each.finish()]);
  expect(ends).toEqual([
    [false, true],
    [true, true],
    [false, true],
  ]);
  expect(other.addCG.mock.calls.flat()).toEqual([0, 0, 1, 2, 9]);
  userData.platform = '';
});
