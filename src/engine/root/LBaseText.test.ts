/*
 * Runs texts with markup through layout and drawing on a test stage and compares what comes out:
 * lines, sizes, looks, taps, timers and notices. A stage and a root are opened before each test
 * and closed after it. `made` sets a text up under that root without drawing it. Layout tests then
 * read the records that still wait to be drawn, while drawing tests call `drawText`, `showStory`
 * or `showBookMark` and look at what reached the stage or the listeners.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { NqCommon } from '../sal/NqCommon';
import { LAdaptText } from './LAdaptText';
import { LCanvas } from './LCanvas';
import { PublicWatch } from './PublicWatch';
import { type CharacterRecord, isCharacter } from './textRecords';

/** A wide character is as wide as this, any other half as wide. */
const SIZE = 40;
const HEIGHT = SIZE * 1.25;

let stage: Stage;
let root: LCanvas;

beforeEach(async () => {
  stage = await openStage();
  root = new LCanvas('stage', 1080, 1920);
});
afterEach(() => {
  root.dispose();
  stage.close();
  // Auto-play and the data store outlive a stage, so they are put back here; otherwise auto-play
  // would keep later texts from going on by themselves.
  NqCommon.bAutoPlayStory = false;
  fakeUpper({ dataStore: undefined });
});

/**
 * The settings go in through their setters before the text does, because some count only at that
 * moment: `isCalculateFontNum` has no effect on a text that is already set.
 */
function made(text: string, maxWidth = 0, settings: Partial<LAdaptText> = {}): LAdaptText {
  const made = new LAdaptText('', undefined, SIZE);
  Object.assign(made, { maxWidth, ...settings });
  made.text = text;
  root.addChild(made);
  return made;
}

/**
 * Drawing hands the records over and leaves `textLine` empty, so this has to be read before the
 * text is drawn.
 */
function characters(text: LAdaptText): CharacterRecord[] {
  if (!text.isAnalysed) text.anasylseText();
  return text.textLine.filter(isCharacter);
}
const linesOf = (text: string, maxWidth: number) =>
  new LAdaptText().getCalcultedText(text, SIZE, 0, maxWidth);
const shown = (text: LAdaptText) =>
  characters(text)
    .map(record => record.text)
    .join('');
/**
 * Records keep x as a fraction of the stage's width, here 1080; rounding removes what the division
 * leaves behind.
 */
const pixelsX = (text: LAdaptText) => characters(text).map(record => Math.round(record.x * 1080));

describe('lines break', () => {
  it.each([
    ['where a line is full', '一二三四五', 120, ['一二三', '四五']],
    ['before a word that fits on a line', 'one fox waits', 120, ['one ', 'fox ', 'waits']],
    ['within a word that is longer than a line', 'foxglove', 60, ['fox', 'glo', 've']],
    ['at line breaks of both kinds', '一\n\n二\\n三', 0, ['一', '', '二', '三']],
    ['before an ideograph with its mark', '一二三，四', 120, ['一二', '三，四']],
    ['before a character with all its closing marks', '一二好。”他', 160, ['一二', '好。”他']],
    ['never after an opening mark', '一二（三）', 170, ['一', '二（三）']],
    ['after a blank that has no room', 'foxes red', 100, ['foxes ', 'red']],
    ['around an emoji, never within', '一👨‍👩‍👧👨‍👩‍👧', 400, ['一👨‍👩‍👧', '👨‍👩‍👧']],
    ['before a character that is wider than the line', '一二', 30, ['', '一', '二']],
  ])('%s', (_where, text, maxWidth, lines) => {
    // With 40 pixels for a wide character and 20 for others, 120 pixels hold three ideographs.
    // "foxes " would need 120 of its 100 pixels, yet its blank stays on the line instead of
    // starting the next.
    expect(linesOf(text, maxWidth)).toEqual(lines);
  });
});

it('lines are joined in groups on demand', () => {
  expect(new LAdaptText().getCalcultedText('一\n二\n三\n四\n五', SIZE, 0, 0, 2)).toEqual([
    '一二',
    '三四',
    '五',
  ]);
});

it('the text as a whole is as large as its lines', () => {
  const size = (text: string, settings?: Partial<LAdaptText>) => {
    const { width, height } = made(text, 0, settings);
    return [width, height];
  };
  expect(size('')).toEqual([0, 0]);
  expect(size('#c[1,2,3]#=#w[1]')).toEqual([0, 0]);
  expect(size('\n\n')).toEqual([0, 2 * HEIGHT]);
  expect(size('一\n')).toEqual([SIZE, 2 * HEIGHT]);
  // Spacing follows the width of a character: two wide ones add 3 pixels each, two narrow ones in
  // the next case only 1.5 each.
  expect(size('一二', { fontSpace: 3 })).toEqual([2 * SIZE + 6, HEIGHT]);
  expect(size('ab', { fontSpace: 3 })).toEqual([SIZE + 3, HEIGHT]);
  // The largest character sets the height of its line: 62 * 1.25 = 77.5 pixels.
  expect(size('一#s[62]二')).toEqual([SIZE + 62, 62 * 1.25]);
  expect(new LAdaptText().measureTextWH({ text: '一二三', fontSize: 30, maxWidth: 60 })).toEqual({
    width: 60,
    height: 75,
  });
});

it('each code changes what follows, until the next of its kind', () => {
  const text = made('a#c[1,2,3]b#s[62]c#b[on]#u[on]d#c[]#s[]#b[off]#u[off]e#c[1,2]f');
  const looks = characters(text).map(({ text, color, fontSize, fontWeight, hasUnderline }) =>
    [text, color.join(), fontSize, fontWeight, hasUnderline].join(' '),
  );
  const plain = `255,255,255,255 ${SIZE} normal false`;
  // Colours from a code keep their three numbers; `convertColor` adds the alpha when drawing.
  // `#c[1,2]` has one number too few, so it stays in the text as seven ordinary characters before
  // the "f".
  expect(looks).toEqual([
    `a ${plain}`,
    `b 1,2,3 ${SIZE} normal false`,
    'c 1,2,3 62 normal false',
    'd 1,2,3 62 bold true',
    `e ${plain}`,
    ...'#c[1,2]f'.split('').map(character => `${character} ${plain}`),
  ]);
});

it('characters of all sizes end on the same ground', () => {
  const calls = stage.record();
  made('#s[62]一#s[]二').drawText();
  const tops = calls.of('SAL_setPosition').slice(-2);
  // The smaller character is lowered by the difference in size, 62 - 40 = 22 pixels.
  expect(tops.map(call => Math.round(call.at(-1) as number))).toEqual([0, 22]);
});

it('a code that is switched off vanishes without effect, and a switched-off term with its text', () => {
  const text = made('');
  text.disableEffect(['#c', '#t', '#=', '#v']);
  text.text = '#c[1,2,3]a#t[{"text":"fox","index":1}]#=b#c[x]';
  // The length of 7 shows that the codes switched off leave no records behind. `#c[x]` is no valid
  // colour and therefore remains as text, even with `#c` switched off.
  expect([shown(text), text.textLine.length, characters(text)[0].color[0]]).toEqual(['ab#c[x]', 7, 255]);
  expect(shown(made('#c[1,2,3]a', 0, { breakAll: false } as Partial<LAdaptText>))).toBe('#c[1,2,3]a');
});

it('codes show members of story objects and lists, and nothing beyond them', () => {
  const data = { obj: [{ name: '小狐', age: 0, bag: {} }], list: [[{ name: '灯' }]] };
  fakeUpper({ dataStore: { getSystemData: () => data } });
  // The empty object in `bag` shows as nothing, whereas the paths below stay as they were written:
  // a number 0, a missing entry, an inherited member and paths that name no member.
  expect(shown(made('#o[0.name]#l[0.0.name]#o[0.bag]'))).toBe('小狐灯');
  const nowhere = '#o[0.age]#o[5.name]#o[0.constructor]#o[0]#l[0.0]';
  expect(shown(made(nowhere))).toBe(nowhere);
});

describe('a line with an alignment', () => {
  it('stands in the middle or at the right', () => {
    // Three characters take 120 of 600 pixels, so the line begins at (600 - 120) / 2 = 240.
    expect(pixelsX(made('#p[c]一二三', 600))).toEqual([240, 280, 320]);
    expect(pixelsX(made('#p[r]一', 600))).toEqual([560]);
    expect(pixelsX(made('#p[r]#i[on]一', 600))).toEqual([552]);
    expect(made('#p[c]一', 600).width).toBe(600);
  });

  it('stays left if it is the only one and the text wants that', () => {
    const single = made('#p[c]一', 600, { oneLineDisableAlign: true });
    expect([pixelsX(single), single.width]).toEqual([[0], SIZE]);
    const double = made('#p[c]一\n二', 600, { oneLineDisableAlign: true });
    expect([pixelsX(double), double.width]).toEqual([[280, 280], 600]);
  });
});

describe('cut to a line', () => {
  it.each([
    ['一二三', 200, '一二三'],
    ['一二三四五', 150, '一...'],
    ['#c[100,100,100]一二三', 150, '一二三'],
  ])('%s of %i pixels is %s', (text, width, cut) => {
    const title = made(text);
    title.convertEffectText(width);
    expect(shown(title)).toBe(cut);
  });

  it('a text counts what fits into a box', () => {
    const box = { text: '一二三四五', fontSize: SIZE, lineHeight: 1.25, maxWidth: 80, maxHeight: 2 * HEIGHT };
    expect(new LAdaptText().measureWordNum(box)).toBe(4);
  });
});

describe('a term', () => {
  const TERM = '#t[{"text":"霜#c[9,9,9]冠","url":"","index":0}]';

  it('is coloured, underlined and marked, and opens the glossary', async () => {
    const open = vi.fn();
    PublicWatch.instance.observe.watch('showTermModal', open);
    const text = made(`一${TERM}二`);
    text.drawText();
    await stage.frames();
    await stage.tapText('冠');
    expect(open.mock.calls).toEqual([[0]]);
    // Two characters and the mark make three elements that can be tapped. The term's number is 0
    // on purpose: it must not be taken for a missing one.
    expect([text.hasTerm, text.entryNumArray, text.termList.length]).toEqual([true, [0], 3]);
    PublicWatch.instance.observe.removeWatch('showTermModal', open);
  });

  it('leaves room for its mark and changes nothing after it', () => {
    const [, first, last, after] = characters(made(`一${TERM}二`));
    expect([first.color, last.color, after.color[0]]).toEqual([[75, 133, 255], [9, 9, 9], 255]);
    // The last character is 15 pixels wider than its 40, which is the room for the mark.
    expect([first.width, last.width, last.isLastEntry, after.hasUnderline]).toEqual([40, 55, true, false]);
  });

  it('has one mark, also when the text is laid out and drawn again', () => {
    const text = made(TERM);
    text.drawText();
    text.maxWidth = 500;
    text.showStory();
    // Without `_eraseDrawn` emptying the lists, the second drawing would bring them to six.
    expect(text.termList).toHaveLength(3);
  });

  it.each(['{"text":""}', '{"text":"#c[1,2,3]"}'])('without a text of its own, %s vanishes', record => {
    const text = made(`一#t[${record}]`);
    expect([shown(text), text.entryNumArray]).toEqual(['一', []]);
  });
});

it('a text is hidden by its code or by being blank, not by having been shown', () => {
  expect(['#h一', ' \n ', '#=', '一'].map(text => made(text).needHide)).toEqual([true, true, true, false]);
  const text = made('一');
  text.drawText();
  expect(text.needHide).toBe(false);
});

describe('a text that goes on by itself', () => {
  function listen(text: LAdaptText) {
    const goesOn = vi.fn();
    text.addEventListener(LAdaptText.SKIP_BLOCK, goesOn);
    return goesOn;
  }

  it('does so 300 ms after its end', async () => {
    const text = made('一#>');
    const goesOn = listen(text);
    text.drawText();
    await stage.wait(250);
    expect(goesOn).not.toHaveBeenCalled();
    await stage.wait(100);
    expect(goesOn).toHaveBeenCalledOnce();
  });

  it('waits for nothing in auto-play, nor once it is replaced', async () => {
    const text = made('一#>');
    const goesOn = listen(text);
    text.drawText();
    text.text = '二';
    // `dispatchSkipEvent` looks at auto-play when a text ends, so this must be set before the
    // other text is drawn.
    NqCommon.bAutoPlayStory = true;
    const other = made('三#>');
    const otherGoesOn = listen(other);
    other.drawText();
    await stage.wait(400);
    expect([goesOn.mock.calls, otherGoesOn.mock.calls]).toEqual([[], []]);
  });

  it('passes its mark on to no other text', async () => {
    // The pause stops the text before its end, so its mark to go on is still set when the next
    // text replaces it.
    const text = made('一#>#w[1]二');
    const goesOn = listen(text);
    text.drawText();
    text.text = '三';
    text.drawText();
    await stage.wait(400);
    expect(goesOn).not.toHaveBeenCalled();
  });
});

it('the backlog shows in bold what stood out', () => {
  const text = made('a#c[1,2,3]b#c[]#s[62]c#s[]#i[on]d#i[off]#b[on]#t[{"text":"e","index":1}]');
  const drawn: string[] = [];
  const draw = text.draw.bind(text);
  // `showStory` makes a record plain before it calls `draw`, so the looks noted here are the final
  // ones.
  text.draw = record => {
    const { text: character, fontWeight, color, fontSize } = record as CharacterRecord;
    drawn.push(`${character} ${fontWeight} ${color[0]} ${fontSize}`);
    draw(record);
  };
  text.showStory();
  expect(drawn).toEqual([
    'a normal 255 40',
    'b bold 255 40',
    'c bold 255 40',
    'd bold 255 40',
    'e normal 75 40',
  ]);
  expect(stage.sees('abcd')).toBe(true);
});

// Three lines of 50 pixels need 150. In 100 pixels two lines fit: of their four characters the
// last is dropped and the third becomes "...". In 49 none fits, and the first character gives way.
it.each([
  [2 * HEIGHT, ['一二', '...']],
  [HEIGHT - 1, ['...']],
  [9 * HEIGHT, ['一二', '三四', '五六']],
])('the preview of a save fills %i pixels', (showHeight, lines) => {
  const text = made('#p[c]一二三四五六', 80, { showHeight });
  text.showBookMark();
  expect(stage.texts()).toEqual(lines);
});

it('tells the statistics how many characters each new text has', () => {
  const count = vi.fn();
  PublicWatch.instance.observe.watch(PublicWatch.ADD_TEXT_NUMBER, count);
  made('#=一\\n二', 0, { isCalculateFontNum: true } as Partial<LAdaptText>);
  // Codes count as well, and a written line break counts once: "#", "=", "一", the break and "二"
  // make 5.
  expect(count.mock.calls).toEqual([[5]]);
  PublicWatch.instance.observe.removeWatch(PublicWatch.ADD_TEXT_NUMBER, count);
});

it('every code at once, to look at', async () => {
  const lines = [
    '“今晚的#c[255,120,120]雪#c[]真大。”她说：“#s[xl]你#s[]听见了吗？——有人在敲门……”',
    '#b[on]粗体#b[off]，#u[on]下划线#u[off]，#i[on]斜体#i[off]，#t[{"text":"霜之王冠","index":3}]，😀❤️',
    'Snow fell all night, and nobody (except the old fox) heard the "quiet" knocking.',
  ];
  const text = made(`#p[c]${lines.join('\n')}`, 900);
  text.drawText();
  await stage.frames();
  stage.picture('story-text.png');
  expect(stage.sees('有人在敲门……”')).toBe(true);
});
