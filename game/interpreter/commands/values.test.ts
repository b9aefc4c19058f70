import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../../tests/kit/game/bareGame';
import { play } from '../../../tests/kit/game/gameStory';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { event, type GameEvent } from '../../../works/writer/game/event';
import {
  deviceTime,
  flowersBought,
  largest,
  NumberValue,
  random,
  serverTime,
  smallest,
  TextValue,
} from '../../../works/writer/game/values';
import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';

const [a, b, kept] = [new NumberValue(0), new NumberValue(1), new NumberValue(0, 'kept')];

let stage: Stage;
beforeEach(async () => {
  stage = await openStage();
  bareGame(stage, { rt: { serverTime: { week: 0, hour: 9 } as never } });
  rt.tv.system.varsEx.saveExData = vi.fn();
  GloableData.getInstance().userData.totalFlower = 12;
  rt.tv.system.vars.setVar(1, 3);
});
afterEach(() => stage.close());

const run = (...events: GameEvent[]) => {
  play(...events).update();
  return rt.tv.system.vars.getVar(0);
};

it.each<[string, GameEvent[], number]>([
  ['set to a number', [a.set(7)], 7],
  ['changed by another', [a.set(7), a.times(b), a.take(1)], 20],
  ['divided towards 0', [a.set(-7), a.divideBy(2)], -3],
  ['left as a remainder', [a.set(-7), a.remainder(3)], -1],
  ['set by a value that names one', [a.set(5), b.set(1), a.set(b.namedAmount)], 5],
  ['named by a value', [b.set(1), b.named.set(8)], 8],
  ['named by one that names none', [a.set(4), b.set(0), b.named.set(8)], 4],
  ['set by one that outlives the playthrough', [kept.set(6), a.set(kept)], 6],
  ['set to the weekday', [a.set(serverTime('weekday'))], 7],
  ['set to flowers', [a.set(flowersBought)], 12],
  ['set to the largest', [a.set(largest(-5, b, 2))], 3],
  ['set to the smallest', [a.set(smallest(5, -2, b))], -2],
  ['changed by two operands', [a.set(1), a.add(largest(1, b).times(smallest(5, 9)))], 16],
  ['changed by points that nobody has', [a.set(4), event(207, 0, 1, 9, '1|1')], 4],
])('a value is %s', (_, events, expected) => expect(run(...events)).toBe(expected));

it('a random value is one of those named', () => {
  const drawn = new Set(Array.from({ length: 200 }, () => run(a.set(random(1, 3)))));
  expect([...drawn].sort()).toEqual([1, 2, 3]);
});

it('the device has a clock, too', () => {
  expect(run(a.set(deviceTime('unix')))).toBe(Math.floor(host.SAL_wallTime() / 1000));
});

it('what outlives the playthrough is kept at once, and divides with fractions', () => {
  run(kept.set(10), kept.times(random(0, 1)));
  expect(rt.tv.system.varsEx.saveExData).toHaveBeenCalledTimes(2);
});

it('a string holds what it named when it was written', () => {
  const text = new TextValue(4);
  run(a.set(3), text.set(`${a} lamps`), a.set(9));
  expect(rt.tv.system.string.getVar(4)).toBe('3 lamps');
});

describe("the server's time", () => {
  beforeEach(() => {
    rt.serverTime = null;
    Object.assign(rt, { serverAjax: {} });
    rt.hintMessage = { setHint: vi.fn() } as never;
  });

  it('is waited for once', () => {
    let answer: (status: number, answer: unknown) => void = () => {};
    rt.serverAjax.getServerTime = callback => {
      answer = callback as never;
    };
    const story = play(a.set(serverTime('hour')), a.add(1));
    story.update();
    story.update();
    expect(story.pos).toBe(0);
    answer(200, { status: 1, data: { hour: '21' } });
    story.update();
    expect(rt.tv.system.vars.getVar(0)).toBe(22);
  });

  it('may come by another way: the change is still made in its turn, and only once', () => {
    let answer: (status: number, answer: unknown) => void = () => {};
    rt.serverAjax.getServerTime = callback => {
      answer = callback as never;
    };
    const story = play(a.add(1), b.set(a));
    story.update();
    rt.serverTime = -1;
    story.update();
    answer(200, { status: 1, data: { hour: '21' } });
    expect([0, 1].map(id => rt.tv.system.vars.getVar(id))).toEqual([1, 1]);
  });

  it('that never comes holds up a change for a moment, and costs none', async () => {
    rt.serverAjax.getServerTime = () => {};
    const story = play(a.set(5));
    story.update();
    await stage.wait(6000);
    story.update();
    expect(rt.tv.system.vars.getVar(0)).toBe(5);
  });

  it('that cannot be had costs one change', () => {
    rt.serverAjax.getServerTime = callback => callback(-1, null);
    expect(run(a.set(5), a.add(1))).toBe(1);
    expect(rt.hintMessage.setHint).toHaveBeenCalledExactlyOnceWith('获取服务器时间失败!');
  });
});
