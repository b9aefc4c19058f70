/*
 * Checks how constants are rewritten when data comes in, and what the shared instance answers when
 * a work has no data.
 */
import { afterEach, expect, it } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { CultivateData } from './CultivateData';

afterEach(() => CultivateData.instance.dispose());

const material = (text: string) => `material://${base64Encode(text)}`;

// 'a|b|l|3' splits into four fields, of which the third and fourth follow the key; with three
// fields the last part becomes 0.
it.each([
  [material('key_roleImg_1!{a|b|l|3}'), 'key_roleImg_1||l||3'],
  [material('key_roleImg_1!{a|b|l}'), 'key_roleImg_1||l||0'],
  [material('key_roleImg_1'), 'key_roleImg_1'],
  [material('狐狸_bgImg!{"x":1}!{2}'), '狐狸_bgImg'],
  ['plain text', 'plain text'],
  [5, 5],
])('the constant %j is kept as %j', (value, kept) => {
  // Each library is built anew because `initData` rewrites constants in place; a shared one would
  // already hold the plain key the second time.
  const library = () => [{ data: [{ data: { icon: { data: value as unknown } } }] }];
  const data = { constant_lib: library(), sys_constant_lib: library() };
  CultivateData.instance.initData(data);
  for (const libraries of [data.constant_lib, data.sys_constant_lib]) {
    expect(libraries[0].data[0].data.icon.data).toBe(kept);
  }
  expect(CultivateData.instance.getAllData()).toBe(data);
});

it('a work without such data has empty libraries, and is not asked again', () => {
  const { instance } = CultivateData;
  expect([instance.isInit, instance.getAllData(), instance.getConstant_lib()]).toEqual([
    false,
    undefined,
    undefined,
  ]);
  instance.initData({});
  expect([instance.isInit, instance.getConstant_lib(), instance.getSysConstant_lib()]).toEqual([
    true,
    {},
    [],
  ]);
  // Without scenes no analysis is made, so the constant's path isn't even looked up.
  instance.analysisDataRes();
  expect([instance.getResBySceneId(1), instance.getResFromConst(['root.constant_lib-0'])]).toEqual([
    undefined,
    [],
  ]);
});
