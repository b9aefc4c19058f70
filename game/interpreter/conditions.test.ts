import { afterEach, beforeEach, expect, it } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { checkIIF, choiceIf, compareVar, maxValue, minValue } from './conditions';

let stage: Stage;
beforeEach(async () => {
  stage = await openStage();
  bareGame(stage, { rt: { tv: { canvas: { GamePictrue: [] } } as never } });
  rt.tv.system.vars.setVar(5, 4);
  rt.tv.system.varsEx.setVar(2, 1);
  Object.assign(GloableData.getInstance().userData, { platform: 'iOS', totalFlower: 10 });
});
afterEach(() => stage.close());

it('lists have a largest and a smallest number, whatever their kinds', () => {
  expect([maxValue('n|9,n|10'), minValue('v|9.8,x|10,z|')]).toEqual([10, 9]);
  expect([maxValue(''), minValue('')]).toEqual([-1_000_000_000, 10_000_000_000]);
  expect(compareVar(1, 1, 6)).toBe(false);
});

it.each([
  ['5,0,0,4', true, true],
  ['5,3,0,4', false, false],
  ['5,0,1,6', false, false],
  ['EX|2,0,0,1', true, true],
  ['ex|2,0,0,1', false, true],
  ['FL,1,0,10', true, true],
  ['PT,0,0,4', true, true],
  ['PT,0,0,1', false, false],
  ['x,5,0,1', true, true],
  ['TA,0,0,0,0,0,TA|1', false, false],
])('the condition %j holds in an event (%s) and for an option (%s)', (text, inEvent, forOption) => {
  expect(checkIIF({ Argv: text.split(',') })).toBe(inEvent);
  expect(choiceIf(text)).toBe(forOption);
});

it('an option without a condition is offered', () => {
  expect([choiceIf(''), choiceIf(undefined)]).toEqual([true, true]);
});

it('touches count within an area or a picture; events use them up', () => {
  const press = (x: number) =>
    Object.assign(rt, {
      onTouchX: x,
      onTouchY: 5,
      onTouchImageClick: true,
      onTouchClick: true,
      onTouchDown: true,
    });
  rt.tv.canvas.GamePictrue[3] = { getRect: () => ({ x: 0, y: 0, width: 10, height: 10 }) } as never;
  press(10);
  expect(choiceIf('MO,1,3,1')).toBe(false);
  expect([rt.onTouchDown, rt.onTouchClick]).toEqual([false, true]);
  expect(checkIIF({ Argv: ['MO', '0', '0,0,10,10', '0'] })).toBe(false);
  expect(checkIIF({ Argv: ['MO', '1', '3', '1'] })).toBe(true);
  expect([rt.clickThrough, rt.onTouchClick]).toEqual([true, false]);
  press(9);
  expect(choiceIf('MO,0,0,0,10,10,1')).toBe(true);
  expect(checkIIF({ Argv: ['MO', '1', '4', '1'] })).toBe(false);
});
