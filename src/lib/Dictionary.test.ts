import { describe, expect, it, vi } from 'vitest';
import { Dictionary } from './Dictionary';

function filled(...keys: (string | number)[]): Dictionary {
  const dictionary = new Dictionary();
  for (const key of keys) dictionary.insert(key, `value of ${key}`);
  return dictionary;
}

it('a number and its text are one key; 0 and the empty text are keys as well', () => {
  const dictionary = filled(0, '');
  expect([dictionary.getValue('0'), dictionary.getValue('')]).toEqual(['value of 0', 'value of ']);
  dictionary.insert('0', 'new');
  dictionary.remove(null);
  expect(dictionary.JSONOBJ()).toEqual({ 0: 'new' });
  dictionary.remove(0);
  expect([dictionary.length, dictionary.JSONOBJ()]).toEqual([0, undefined]);
});

it('replacing keeps the place, and a missing key is only logged', () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const dictionary = filled('a', 'b');
  dictionary.insertBefore('b', 1);
  dictionary.insertBefore('c', 2);
  dictionary.replace('a', 3);
  dictionary.replace('x', 4);
  expect(dictionary.keys).toEqual(['c', 'a', 'b']);
  expect(dictionary.values).toEqual([2, 3, 1]);
  expect(log.mock.calls).toEqual([['not find this key =>x']]);
});

it('a clone shares the entries until one of the two is cleared', () => {
  const dictionary = filled('a');
  const clone = dictionary.deepClone();
  dictionary.insert('b', 1);
  expect(clone.keys).toEqual(['a', 'b']);
  dictionary.clear();
  dictionary.insert('c', 1);
  expect(clone.keys).toEqual(['a', 'b']);
});

it('the keys can follow from the values', () => {
  const dictionary = new Dictionary<{ chapterId: string } | null>();
  dictionary.values = [{ chapterId: '7' }, null, { chapterId: '9' }];
  dictionary.updateKey();
  expect(dictionary.keys).toEqual(['7', '9']);
});

describe('a long dictionary', () => {
  it('finds every key after each kind of change', () => {
    const keys = Array.from({ length: 40 }, (_, i) => i);
    const dictionary = filled(...keys);
    const check = () => {
      dictionary.keys.forEach((key, at) => {
        expect(dictionary.getValue(key)).toBe(dictionary.getValueByIndex(at));
      });
    };
    check();
    dictionary.remove(5);
    expect(dictionary.getValue(5)).toBeUndefined();
    check();
    dictionary.insertBefore('first', 1);
    check();
    dictionary.insert('last', 2);
    check();
    dictionary.deepClone().remove('first');
    check();
    while (dictionary.length > 10) dictionary.remove(dictionary.keys[3]);
    check();
  });
});
