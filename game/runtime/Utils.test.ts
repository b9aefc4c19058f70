import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { rt } from './globals';
import { textMarks as mark } from './textMarks';

let stage: Stage;
beforeEach(async () => {
  stage = await openStage();
  bareGame(stage);
  rt.tv.system.vars.setVar(2, 15);
  rt.tv.system.varsEx.setVar(0, 7);
  rt.tv.system.string.setVar(0, 'Ada');
  rt.tv.system.string.setVar(1, '\\t[2]');
  rt.tv.system.string.setVar(2, 'v[3]!');
});
afterEach(() => stage.close());

describe('the codes of a text', () => {
  it.each([
    ['a\\nb', `a${mark.lineBreak}b`],
    ['a/nb|Nc', `a${mark.lineBreak}b${mark.lineBreak}c`],
    ['\\|n', `\\${mark.lineBreak}`],
    ['\\W[30]go /s[3]', `${mark.wait}[30]go ${mark.speed}[3]`],
    ['/c[255,0,0]red', `${mark.colour}[255,0,0]red`],
    ['\\c[255, 0, 0]', '\\c[255, 0, 0]'],
    ['\\|\\.\\>\\=', mark.shortWait + mark.shorterWait + mark.end + mark.tap],
    ['\\v[--1]\\x[2]\\t[3]\\k[4]', `${mark.value}[--1]${mark.exValue}[2]${mark.string}[3]${mark.hide}[4]`],
    [undefined, ''],
  ])('%j become marks', (text, marked) => expect(rt.utils.TextAnalysis(text)).toBe(marked));

  it.each([
    ['\\v[3] and \\x[1]', '15 and 7'],
    ['\\v[0]\\v[-2]\\v[--1]\\t[0]', '000'],
    ['Hello \\t[1]', 'Hello Ada'],
    ['\\k[2]abcd', '□□cd'],
    ['\\k[5]ab', '□□□□□'],
    ['\\k[-1]ab', 'ab'],
    ['\\w[30]word', 'word'],
    ['ÉCOLE, ÑANDÚ, ÓRBITA [fermée]', 'ÉCOLE, ÑANDÚ, ÓRBITA [fermée]'],
    ['\\c[255, 0, 0]', '/c[255, 0, 0]'],
    ['graphics\\a\\b', 'graphics/a\\b'],
    // A string that names itself.
    ['\\t[2]', ''],
    // A code that comes together with what is put in.
    ['\\\\t[3]', '15!'],
  ])('%j is shown as %j', (text, shown) => expect(rt.utils.madeString(text)).toBe(shown));

  it('leave plain text for host elements', () => {
    expect(rt.utils.getShowText('\\c[255,0,0]stop [softly]\\>')).toBe('stop ');
    expect(rt.utils.getShowText('[]')).toBe('[]');
  });

  it('are taken out of captions and of the log by different rules', () => {
    const text = '\\c[255，0，0]a\\w[3 0]b\\nc|nd/ne\\v[-1]f';
    expect(rt.utils.TextAnalysisNull(text)).toBe('abc|nd/ne\\v[-1]f');
    expect(rt.utils.TextAnalyRemove(text)).toBe('\\c[255，0，0]a\\w[3 0]bcd/nef');
  });
});
