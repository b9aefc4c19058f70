/*
 * Feeds the same evaluator three grammars, which differ in what they can read, and compares values
 * or the refusal to read. The number reader and the tokenizer are tested on their own at the end.
 */
import { expect, it } from 'vitest';
import { ARITHMETIC, CONDITION, evaluate, numberOf, PERFORMANCE, tokensOf } from './expression';

/**
 * The value comes wrapped, so that a result of false, 0 or '' can be told from the null of an
 * unreadable text.
 */
const valuesOf = (grammar: typeof CONDITION, texts: string[]) =>
  texts.map(text => {
    const read = evaluate(text, grammar);
    return read ? read.value : 'unreadable';
  });

it('sums follow the usual order, and a lone word stays a truth value', () => {
  expect(
    valuesOf(ARITHMETIC, ['3+4*2', '2*-3', '(3 + 4) % 5', '10-4-3', '-7 % 2', '1.5e1', '+true']),
  ).toEqual([11, -6, 2, 3, -1, 15, 1]);
  expect(valuesOf(ARITHMETIC, ['(true)', 'false', 'true+1', '012', 'Infinity', '1/0'])).toEqual([
    true,
    false,
    2,
    12,
    Number.POSITIVE_INFINITY,
    Number.POSITIVE_INFINITY,
  ]);
});

// `1<2==true` holds only if the comparison is made before the equality. As in JavaScript, `||` and
// `&&` give one of their operands and no truth value: '0||5' is 5.
it('conditions compare numbers, texts and missing values', () => {
  const holding = [
    '5>=4&&1==1',
    '"a"<"b"',
    "'10'==10",
    'null==undefined',
    'NaN!=NaN',
    'true==1',
    '1<2==true',
  ];
  const failing = ['NaN==NaN', 'null==0', '"x">1', 'undefined<=0', "'a'=='A'", '1==2||1==1&&0==1'];
  expect(valuesOf(CONDITION, holding)).toEqual(holding.map(() => true));
  expect(valuesOf(CONDITION, failing)).toEqual(failing.map(() => false));
  expect(valuesOf(CONDITION, ['0||5', "''&&1", "'a'&&7"])).toEqual([5, '', 7]);
});

it('a performance has sums, negation and decimal numbers with leading zeros', () => {
  expect(
    valuesOf(PERFORMANCE, ['012>=6 && 012<=17', '!0', "1==='1'", "1=='1'", '(1+2)*3>8', '5&&7', "'a\\'b'"]),
  ).toEqual([true, true, false, true, true, true, "a'b"]);
});

// 'constructor' is among them because a lookup of names in a plain object would find it by
// inheritance.
it('what is outside a grammar is unreadable, whatever it would do if it ran', () => {
  const texts = [
    '',
    '1+',
    '1 2',
    '12abc',
    'a=1',
    'alert(1)',
    'constructor',
    '1;2',
    '[1]',
    '0x10',
    "'open",
    '()',
  ];
  for (const grammar of [ARITHMETIC, CONDITION, PERFORMANCE]) {
    expect(valuesOf(grammar, texts)).toEqual(texts.map(() => 'unreadable'));
  }
  expect(valuesOf(ARITHMETIC, ["'1'", '1>0', 'null'])).toEqual(Array(3).fill('unreadable'));
  expect(valuesOf(CONDITION, ['(1)', '1+1', '012==12', '1===1', '!0'])).toEqual(Array(5).fill('unreadable'));
  // A hundred thousand open brackets must end in null as well, not in an overflowing stack.
  expect(evaluate('('.repeat(1e5), ARITHMETIC)).toBeNull();
});

// Stricter than `Number`, which would read 'Infinity' and '0x10' as numbers and an empty list as
// 0. Blanks around a number do no harm, and '' and null count as 0.
it('a text is the number that it is as a whole', () => {
  expect([' -2.5 ', '', '1e3', null, true].map(numberOf)).toEqual([-2.5, 0, 1000, 0, 1]);
  expect(['12a', 'Infinity', '0x10', undefined, []].map(numberOf)).toEqual(Array(5).fill(Number.NaN));
});

// `String.raw` leaves the backslashes for the tokenizer to resolve. A comma inside quotes splits
// nothing, and a minus is a piece apart from its number. '#' is fine within a text, but outside
// one it makes the whole line unreadable.
it('the pieces of a line keep its texts whole', () => {
  const line = String.raw`show_text(1, 'It\'s, a\nfox \\', "#FFF", -.5)`;
  expect(tokensOf(line)!.map(({ text }) => text)).toEqual([
    ...['show_text', '(', '1', ',', "It's, a\nfox \\", ',', '#FFF', ',', '-', '.5', ')'],
  ]);
  expect(tokensOf('a # b')).toBeNull();
});
