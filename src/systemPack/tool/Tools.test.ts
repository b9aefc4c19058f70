/*
 * Pins down how `Tools` reads layouts, finds keys in texts and handles script values. Layout cases
 * go through the whole path from Base64 to nodes, and `tree` flattens the result so that nesting
 * can be compared as one string. The tables hold malformed input as well, since its exact outcome
 * counts as behaviour to keep.
 */
import { expect, it } from 'vitest';
import { base64Encode } from '../../../codec/base64';
import { type LayoutNode, Tools } from './Tools';

/**
 * Mirrors the decoding in reverse: percent-encoding first, then Base64.
 */
const read = (xml: string) => Tools.xmlBase64ToJSON(base64Encode(encodeURIComponent(xml)));

/** A layout's tree as one text, such as "Container(ImgView TextView)". */
const tree = ({ name, children }: LayoutNode): string =>
  children ? `${name}(${children.map(tree).join(' ')})` : name;

it.each([
  ['what is written in a picture follows it', '<A><ImgView><B/></ImgView><C></C></A>', 'A(ImgView B C)'],
  ['only the open element’s own end tag ends it', '<A><B><C></b></A></C></B><D/></A>', 'A(B(C) D)'],
  ['an open element takes the rest', '<A><B><C/><D/>', 'A(B(C D))'],
  ['the root has children, even none', '<A/>', 'A()'],
  ['character data is a node, line breaks are none', '<A>\n<B/>x y\r\n<C/></A>', 'A(B #text C)'],
  ['a comment is character data', '<!-- <X/> --><A><!-- <Y/> --><B/></A>', 'A(#text B)'],
  ['a declaration stands before the root', '<?xml version="1.0"?><A><B/></A>', 'A(B)'],
  ['a tag needs quotes', '<A><B x=1/><C/></A>', 'A(#text C)'],
])('%s', (_rule, xml, expected) => {
  expect(tree(read(xml))).toBe(expected);
});

it('decodes the values of attributes', () => {
  const values = [
    `a="x = y" b="x = y"`,
    `line="1&#10;2\n" quote='&quot;"&quot;' tag="&lt;b> &gt;"`,
    `twice="&amp;lt; &amp;quot;" a="last"`,
  ];
  // The first `a` is overwritten by the last. In `twice`, the ampersand is decoded after the other
  // entities, so `&amp;lt;` stops at `&lt;` and isn't decoded again.
  const { attribute } = read(`<A ${values.join(' ')}/>`);
  expect(Object.entries(attribute)).toEqual([
    ['a', 'last'],
    ['b', 'x = y'],
    ['line', '1\n2'],
    ['quote', '"""'],
    ['tag', '<b> >'],
    ['twice', '&lt; &quot;'],
  ]);
  // One slip is forgiven, wherever it stands.
  expect(read('<A a = "1" b="2 = 3"/>').attribute).toEqual({ a: '1', b: '2 = 3' });
  // Here the first spaced equals sign stands inside the value, so it's the one that loses its
  // spaces.
  expect(read('<A a="1 = 2"/>').attribute).toEqual({ a: '1=2' });
});

// A lone `%` is malformed for `decodeURIComponent`, so that case fails before any markup is read.
it.each(['', base64Encode('%'), base64Encode('no element')])('refuses the layout %j', layout => {
  expect(() => Tools.xmlBase64ToJSON(layout)).toThrow();
});

it('looks sections up by how their names begin, and elements by their exact names', () => {
  const document = Tools.stringToXml('<a><nqRoot><b><B/></b></nqRoot><NQ/></a>');
  // Case doesn't matter for this lookup in the document, but it does for the one in an element
  // below: `b` isn't counted as `B`.
  expect(document.getElementsByTagName('Nq').map(({ nodeName }) => nodeName)).toEqual(['nqRoot', 'NQ']);
  expect(document.getElementsByTagName('Nq')[0].getElementsByTagName('B')).toHaveLength(1);
});

// Columns: text, result of `SplitBineStr`, result of `SpecialSplitBineStr`. In `} #v{x}` the end
// mark at 0 comes before the start mark at 2, which gives an empty piece before `x`. Only the
// first key can come out whole: what follows it is split the simple way, hence `#v{y` in both
// columns of the fourth row.
it.each([
  ['a #v{x} b #v{y}', ['x', 'y'], ['x', 'y']],
  ['#v{#v{x}}', ['#v{x'], ['#v{x}']],
  ['} #v{x}', ['', 'x'], ['x']],
  ['#v{x} #v{#v{y}}', ['x', '#v{y'], ['x', '#v{y']],
  ['x}', [], []],
  ['#v{x', [], []],
])('finds the keys in %j', (text, pieces, whole) => {
  expect(Tools.SplitBineStr(text, '#v{', '}')).toEqual(pieces);
  expect(Tools.SpecialSplitBineStr(text, '#v{', '}')).toEqual(whole);
});

it('writes values for the log', () => {
  expect([Tools.formatMessage(5), Tools.formatMessage(true), Tools.formatMessage(['a', 2])]).toEqual([
    '5',
    '{\n}',
    '[\n  a,\n  2,\n]',
  ]);
  // `lost` and `none` get no line. A nested record is written out only under the key `data`; one
  // that has a `data` member, such as `hp`, shrinks to that value and its annotation.
  const value = {
    hp: { data: 3, annotation: 'health' },
    name: 'fox',
    lost: {},
    none: null,
    data: { on: true },
  };
  expect(Tools.formatMessage(value)).toBe(
    ['{', '  hp : 3 // health', '  name : fox', '  data : {', '    on : true', '  }', '}'].join('\n'),
  );
});

it('copies and stores values', () => {
  const value = { list: [{ a: 1 }, null], text: 'x' };
  const copy = Tools.depCopy(value);
  expect(copy).toEqual(value);
  expect(copy.list[0]).not.toBe(value.list[0]);

  const record = {};
  const members = { zero: 0, no: false, empty: '', list: [], record: {}, none: null, absent: undefined };
  for (const [key, member] of Object.entries(members)) Tools.saveDataToObj(record, key, member);
  expect(record).toEqual({ zero: 0, no: false, empty: '' });

  // Nothing after the dot counts as 0 and a part that isn't numeric as NaN, while 3 and `root`
  // have no second part and are skipped.
  expect(Tools.getIndexByKey(['root.list-12', 'root.', 3, 'root', 'a.b'])).toEqual([12, 0, Number.NaN]);
  expect(Tools.passwords()).toMatch(/^[\w$%&@+!-]{16}$/);
});
