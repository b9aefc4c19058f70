/*
 * Checks how attributes of widgets and callbacks of lists follow the variables of a store. Each
 * test binds labels or registers callbacks, writes with `setValue` and then compares what was
 * shown or heard. While no script is counted as running, a change is told before `setValue`
 * returns, so the result can be compared at once. The last test holds changes back through the one
 * `ValueNotice` that all stores share.
 */
import { expect, it, vi } from 'vitest';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { CultivatePool } from '../tool/CultivatePool';
import { unfollow } from './BindViewExample';
import { DataModule } from './DataModule';
import { ValueNotice } from './ValueNotice';

/** A widget that binds a text with keys, as those of a layout do. */
class Label {
  text = '';
  [attribute: string]: unknown;
  constructor(private readonly _store: DataModule) {}
  setAttr(attribute: string, value: string): void {
    // Goes by loose signs of a key, so "50% #vat" and "}}{{" reach the store too, though neither
    // holds a whole key.
    const isBound = value.includes('#v') || (value.includes('{{') && value.includes('}}'));
    if (isBound) this._store.registBindView(value, this as unknown as UIBaseView, attribute);
    else this.setProperty(attribute, value);
  }
  setProperty(attribute: string, value: unknown): void {
    this[attribute] = value;
  }
}

const widget = (label: Label) => label as unknown as UIBaseView;
const redraw = (label: Label) => widget(label).$followed?.forEach(example => void example?.redraw());

// Each row has the text, what it shows while this.int-1 is unset, and what it shows once that is
// 5. A "#v" part keeps its first value, so "#v{this.int-1}" stays "0".
it.each([
  ['{{this.int-1}}', '0', '5'],
  ['a {{this.int-1}} b {{this.int-1}}', 'a 0 b 0', 'a 5 b 5'],
  // The value itself, and as it was
  ['#v{this.int-1}', '0', '0'],
  ['{{this.list-0-#v{this.int-0}}}', 'c', 'c'],
  ['{{this.list-0}}', '["a","b","c"]', '["a","b","c"]'],
  ['{{this.constant_lib-3}}.', '.', '.'],
  // No whole key in it
  ['50% #vat', '50% #vat', '50% #vat'],
  ['}}{{', '}}{{', '}}{{'],
  // A value that holds keys, and one that holds its own
  ['{{this.str-0}}', '<0>', '<5>'],
  ['{{this.str-1}}', '{{this.str-1}}', '{{this.str-1}}'],
])('shows %j', (text, first, later) => {
  const store = new DataModule();
  // With 2 here, "this.list-0-#v{this.int-0}" leads to this.list-0-2, which is "c".
  store.setValue('this.int-0', 2);
  store.setValue('this.list-0', ['a', 'b', 'c']);
  // The label must also follow keys that it meets inside a value: this.int-1 isn't named in the
  // text "{{this.str-0}}" itself.
  store.setValue('this.str-0', '<{{this.int-1}}>');
  // Names itself, so reading has to stop and leave the key as it's written.
  store.setValue('this.str-1', '{{this.str-1}}');
  const label = new Label(store);
  label.setAttr('text', text);
  expect(label.text).toBe(first);
  store.setValue('this.int-1', 5);
  expect(label.text).toBe(later);
});

it('reads fixed parts anew when the widget is redrawn, and then follows what they lead to', () => {
  const store = new DataModule();
  store.setValue('this.list-0', ['a', 'b']);
  const label = new Label(store);
  label.setAttr('text', '#v{this.int-0}: {{this.list-0-#v{this.int-0}}}');
  // The number was a fixed part when the text was bound, so this write alone changes nothing.
  store.setValue('this.int-0', 1);
  expect(label.text).toBe('0: a');
  redraw(label);
  expect(label.text).toBe('1: b');
  // The redraw made the label follow this.list-0-1 in place of this.list-0-0, so this write
  // reaches it.
  store.setValue('this.list-0-1', 'c');
  expect(label.text).toBe('1: c');
});

it('tells lists of their elements, attributes only of what they show', () => {
  const store = new DataModule();
  const whole = new Label(store);
  const element = new Label(store);
  const list = vi.fn();
  whole.setAttr('text', '{{this.list-0}}');
  element.setAttr('text', '{{this.list-0-1}}');
  store.registListenerObj('this.list-0', list);
  // Lies inside this.list-0: the callback hears it, while the label of the whole list keeps "[]".
  store.setValue('this.list-0-1', 'x');
  expect([whole.text, element.text, list.mock.calls.length]).toEqual(['[]', 'x', 1]);
  // Changes the list as a whole, so now its label is redrawn too. Position 0 was never filled and
  // shows as null.
  store.ListPush('this.list-0', 'y');
  expect([whole.text, list.mock.calls.length]).toEqual(['[null,"x","y"]', 2]);
  // Another list: the callback's count has to stay at 2.
  store.setValue('this.list-1', []);
  store.removeListenerObj('this.list-0', list);
  store.restoreData({});
  expect([whole.text, list.mock.calls.length]).toEqual(['[]', 2]);
});

it('a list hears of the place that a number names, and of the number', () => {
  const store = new DataModule();
  const key = 'this.obj-0.rows-#v{this.int-0}';
  // Reads the list during the call, so the results show what a listener would find at that moment.
  const heard = vi.fn(() => store.getValue(key));
  store.setValue('this.obj-0', { rows: [['a'], ['b']] });
  store.setValue('this.int-0', 1);
  store.registListenerObj(key, heard);
  // Each step has a place, its new value and the list that is then read, or undefined where the
  // callback mustn't be called. In this key 1 stands for rows-0 and 2 for rows-1, unlike
  // "this.list-0-#v{this.int-0}" above, which counts from 0.
  const steps = [
    ['this.obj-0.rows-0-1', 'x', ['a', 'x']],
    ['this.obj-0.rows-1-1', 'y', undefined],
    ['this.int-0', 2, ['b', 'y']],
    ['this.obj-0.rows-0-2', 'z', undefined],
    ['this.obj-0.rows-1-2', 'z', ['b', 'y', 'z']],
  ] as const;
  for (const [place, value, shown] of steps) {
    heard.mockClear();
    store.setValue(place, value);
    expect(heard.mock.results.map(({ value: rows }) => rows)).toEqual(shown ? [shown] : []);
  }
  store.removeListenerObj(key, heard);
  heard.mockClear();
  // The callback followed both the number and the place in the object, so both are written to see
  // that it left each.
  store.setValue('this.int-0', 1);
  store.setValue('this.obj-0', {});
  expect(heard).not.toHaveBeenCalled();
});

it('an attribute follows its latest text, until it is unbound', () => {
  const store = new DataModule();
  const label = new Label(store);
  label.setAttr('text', '{{this.int-0}}');
  // Binding the same attribute again drops what it followed before, so the later write to
  // this.int-0 reaches only `x`.
  label.setAttr('text', '{{this.int-1}}');
  label.setAttr('x', '{{this.int-0}}');
  store.setValue('this.int-0', 4);
  expect([label.text, label.x]).toEqual(['0', '4']);
  unfollow(widget(label), 'text');
  store.setValue('this.int-1', 1);
  store.setValue('this.int-0', 5);
  expect([label.text, label.x]).toEqual(['0', '5']);
  // Without an attribute all of the widget's bindings go; `x` keeps the last text that it was
  // given.
  unfollow(widget(label));
  store.setValue('this.int-0', 6);
  expect(label.x).toBe('5');
});

it('who goes while a change is told hears no more of it', () => {
  const store = new DataModule();
  const labels = [new Label(store), new Label(store), new Label(store)];
  const late = vi.fn();
  // Has to be told before `late` and the labels, or it would take them away too late for this
  // test.
  store.registListenerObj('this.int-0', () => {
    // `late` is already among the viewers being told. Removing it clears the listener of its
    // entry, so its turn passes without a call.
    store.removeListenerObj('this.int-0', late);
    unfollow(widget(labels[1]));
  });
  store.registListenerObj('this.int-0', late);
  for (const label of labels) label.setAttr('text', '{{this.int-0}}');
  store.setValue('this.int-0', 1);
  expect(labels.map(({ text }) => text)).toEqual(['1', '0', '1']);
  expect(late).not.toHaveBeenCalled();
});

it('a store that is used again is empty and follows nothing of before', () => {
  const store = CultivatePool.instance.get(DataModule);
  const label = new Label(store);
  label.setAttr('text', '{{this.int-0}}');
  store.setValue('this.int-0', 1);
  store.isCallerType = 1;
  // Puts the store into the pool, and the next `get` for the class takes the one that was added
  // last and resets it.
  store.dispose();
  expect(CultivatePool.instance.get(DataModule)).toBe(store);
  expect(store.getSaveData()).toEqual({ isCallerType: 0 });
  // Resetting disposed the old label's binding, so the label keeps "1" though the store lives on.
  store.setValue('this.int-0', 2);
  expect(label.text).toBe('1');
  const other = new Label(store);
  other.setAttr('text', '{{this.int-0}}');
  store.setValue('this.int-0', 3);
  expect(other.text).toBe('3');
});

it('is heard once: own values when the script pauses, what all scenes share once a frame', () => {
  const notice = ValueNotice.instance;
  const [one, other] = [new DataModule(), new DataModule()];
  const labels = [one, other].map(store => new Label(store));
  for (const label of labels) label.setAttr('text', '{{this.int-1}} of {{root.int-1}}');
  // The spies come after the first binding, so the counts hold redraws only.
  const told = labels.map(label => vi.spyOn(label, 'setAttr'));
  const counts = () => told.map(({ mock }) => mock.calls.length);
  notice.scriptRuns();
  // While a script is counted as running, viewers only gather in a set: five writes make one
  // redraw, with the last value.
  for (let value = 1; value <= 5; value++) one.setValue('this.int-1', value);
  expect(counts()).toEqual([0, 0]);
  notice.scriptPauses();
  expect([counts(), labels[0].text]).toEqual([[1, 0], '5 of ']);
  // The system root has an int table of its own, so this key mustn't reach labels that show
  // root.int-1.
  for (let times = 0; times < 5; times++) notice.sharedChanged('sys_root.int-1');
  notice.tellAll();
  expect(counts()).toEqual([1, 0]);
  // Shared changes wait for `tellAll` even though no script is running.
  for (let times = 0; times < 5; times++) notice.sharedChanged('root.int-1');
  expect(counts()).toEqual([1, 0]);
  notice.tellAll();
  // The first call emptied what was waiting, so the second redraws nothing.
  notice.tellAll();
  expect(counts()).toEqual([2, 1]);
});
