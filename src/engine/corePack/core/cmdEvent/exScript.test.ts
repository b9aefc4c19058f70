/*
 * Checks the small language of performance lines: reading one call with literals, filling in
 * variables, testing conditions and working out sums.
 */
import { expect, it } from 'vitest';
import { calculate, fillVariables, isTrue, readLine, type ScriptValue } from './exScript';

// Numbers are read as decimals even with a leading zero, so 012 is 12.
it.each<[string, ScriptValue[]]>([
  ['move()', []],
  ['  move( 1 , -2.5,+.5 ,012, 1e3 ) ', [1, -2.5, 0.5, 12, 1000]],
  [`move('it\\'s\\nlate', "a 'b'", '\\\\')`, ["it's\nlate", "a 'b'", '\\']],
  ['move(true,false,null,undefined)', [true, false, null, undefined]],
  ["move(1,['a','b'],[])", [1, ['a', 'b'], []]],
])('reads the line %s', (text, values) => {
  expect(readLine(text)).toEqual({ call: 'move', values });
});

// Arguments must be literals, so sums, names and a second sign before a number are refused.
it.each([
  '',
  'move',
  'move(1',
  'move(1) move(2)',
  'move(1,)',
  'move(,1)',
  'move(1+1)',
  'move(name)',
  "move('open)",
  'move(- -1)',
  'a.b(1)',
])('finds no call in "%s"', text => {
  expect(readLine(text)).toBeNull();
});

// Variable 9 isn't set and reads 0; blanks at the end are cut off.
it.each([
  ['#ex_sprite_var[0]:#ex_sprite_var[9]  ', '7:0'],
  ['0#ex_sprite_var[0]', '07'],
  // One variable can hold the code of another.
  ['#ex_sprite_var[1]!', '7!'],
])('fills the variables of "%s"', (text, filled) => {
  const variables = new Map<string, ScriptValue>([
    ['0', 7],
    ['1', '#ex_sprite_var[0]'],
  ]);
  expect(fillVariables(text, variables)).toBe(filled);
});

it('comes to an end with a variable that holds its own code', () => {
  const growing = new Map([['0', 'a#ex_sprite_var[0]']]);
  // Each pass puts one more "a" before the code, until the limit of passes leaves the code
  // standing.
  expect(fillVariables('#ex_sprite_var[0]', growing)).toMatch(/^a+#ex_sprite_var\[0\]$/);
});

it.each([
  ['012>=6 && 012<=17', true],
  ['1==2 || !0', true],
  ['', false],
  ['alert(1)', false],
])('the condition "%s" is %s', (condition, holds) => {
  expect(isTrue(condition)).toBe(holds);
});

// `=` keeps the text "07" as it is, while a sum works texts out first: "1+2" becomes 3, and 4
// times 3 is 12.
it.each<[ScriptValue, string, ScriptValue, ScriptValue]>([
  [0, '=', '07', '07'],
  [0, '-', 1, -1],
  ['4', '*', '1+2', 12],
  [7, '%', 4, 3],
  [1, '+', 'late', Number.NaN],
])('%j %s %j is %j', (current, operator, operand, result) => {
  expect(calculate(current, operator, operand)).toBe(result);
});
