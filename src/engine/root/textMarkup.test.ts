import { describe, expect, it } from 'vitest';
import { charactersOf, hiddenPauseOf, isEmptyEffect, readCode, tokensOf } from './textMarkup';

describe('a text is cut into', () => {
  it.each([
    ['Hello, world!', 'Hello,| |world!'],
    ['你好，世界。', '你|好，|世|界。'],
    ["don't 123abc", "don't| |123|abc"],
    ['große Bäume, Ba\u0308ume', 'große| |Bäume,| |Ba\u0308ume'],
    ['l’été, Привет!你é好', 'l’été,| |Привет!|你|é|好'],
    ['a#x[1]b', 'a|#|x[|1|]|b'],
    ['#c[]#c[1,2,3]a#=#>#h', '#c[]|#c[1,2,3]|a|#=|#>|#h'],
    ['#p[]c]#u[on]\n#W[1]', '#p[]c]|#u[on]|\n|#|W[|1|]'],
    ['#t[{"text":"a[1]"}]b]', '#t[{"text":"a[1]"}]|b]'],
    ['😀👨‍👩‍👧，👍🏽🇨🇳❤️1️⃣', '😀|👨‍👩‍👧|，|👍🏽|🇨🇳|❤️|1️⃣'],
  ])('%s', (text, tokens) => {
    expect(tokensOf(text).join('|')).toBe(tokens);
  });
});

it('an emoji is one character, whatever it is made of', () => {
  expect(charactersOf('a好👨‍👩‍👧🇨🇳❤️')).toEqual(['a', '好', '👨‍👩‍👧', '🇨🇳', '❤️']);
});

it.each([
  ['#s[xxl]', { size: 62 }],
  ['#s[ 50 ]', { size: 50 }],
  ['#s[5]', { size: 12 }],
  ['#s[500]', { size: 300 }],
  ['#s[-3]', { size: 12 }],
  ['#s[  ]', { size: 12 }],
  ['#s[]', { size: null }],
  ['#s[xl s]', null],
  ['#s[12px]', null],
  ['#c[300,-5,10]', { color: [255, 0, 10] }],
  ['#c[1.5,2,3]', { color: [1, 5, 2, 3] }],
  ['#c[]', { color: null }],
  ['#c[red]', null],
  ['#b[ on ]', { isOn: true }],
  ['#b[onoff]', null],
  ['#i[ on ]', null],
  ['#i[off]', { isOn: false }],
  ['#p[]c]', { align: 'c' }],
  ['#p[l r]', null],
  ['#w[.5]', { wait: 500 }],
  ['#w[1 2]', null],
  ['#w[1.2.3]', null],
  ['#o[3.name]', { path: ['3', 'name'] }],
  ['#t[{"text":"fox","index":7}]', { term: { text: 'fox', index: 7 } }],
  ['#t[{fox}]', null],
  ['fox', null],
])('the code %s reads as %j', (token, code) => {
  expect(readCode(token)).toEqual(code && { sign: token.slice(0, 2), ...code });
});

it.each([
  ['', false],
  ['#=', true],
  [' #c[1,2,3]#w[2] ', true],
  ['#w[2]#=', false],
  ['#o[1.a]', false],
  ['a#=', false],
])('"%s" consists of codes alone: %s', (text, isEmpty) => {
  expect(isEmptyEffect(text)).toBe(isEmpty);
});

it.each([
  ['#w[1.5]#h', 1500],
  ['#h#w[1.5]', 0],
  ['#w[2]#t[{"text":""}]#h', 0],
  ['wait 3', 0],
])('hidden, "%s" keeps the story waiting for %i ms', (text, pause) => {
  expect(hiddenPauseOf(text)).toBe(pause);
});
