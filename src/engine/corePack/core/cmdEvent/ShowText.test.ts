/*
 * Builds dialogue lines for the different modes and checks the speaker's place, pictures and name,
 * and how the line behaves when it is empty or reset. The fake file map writes id, size, mood and
 * resolution into each address, so that an expected address shows exactly what the line asked for.
 * The fake role list does the same for styles and names.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { CoreType } from '../../../config/CoreType';
import { upper } from '../../../upper';
import type { BaseCore } from '../BaseCore';
import { ShowText } from './ShowText';

/**
 * Read by the fake getSrc at each call, so a test can change it after a line is built; beforeEach
 * sets it back.
 */
let resolution = 1080;

beforeEach(() => {
  resolution = 1080;
  fakeUpper({
    fileMap: {
      getSrc: (id, mood = 0, size) => `${id}_${size}_0_${mood}_${resolution}`,
      // Only pop has settings; other bubbles must do with animation type 0.
      getV3Item: id => (id === 'pop' ? { configJson: { emotionAnimationType: '1' } } : null),
    },
    roleList: {
      getImageIdByImageBeanId: (role, bean) => `${role}-${bean}`,
      // With a style the name carries codes for colour and for a value, to show which of them are
      // taken out.
      getImageNameByImageBeanId: (role, bean) => (bean ? '#c[255,0,0]Red #V[3] fox#b[on]' : role),
    },
  });
});
afterEach(() => {
  fakeUpper({ fileMap: undefined, roleList: undefined });
});

/**
 * The defaults come before argv, so a test can also take one away by passing undefined. What is in
 * more goes beside argv, into the record itself.
 */
const lineIn = (coreType: number, argv: object, more = {}) =>
  new ShowText({ code: 100, argv: { text: 'Hi', role_id: 'fox', image_id: 'pic', ...argv }, ...more }, {
    coreType,
  } as BaseCore);

// The columns are mode, scripted status, resulting status and picture. On a phone the status is
// translated: 0 becomes 3, the main character's box, and others become 1, without a picture. In
// half-body the box takes size m and the other places l. An article has no size, hence undefined
// in the address.
it.each([
  ['half-body, at a side', CoreType.HALFCORE, 0, 0, 'pic_l_0_3_1080'],
  ['half-body, in the box', CoreType.HALFCORE, 3, 3, 'pic_m_0_3_1080'],
  ['bust', CoreType.BUSTCORE, 1, 1, 'pic_m_0_3_1080'],
  ['chat', CoreType.CHATCORE, 1, 1, 'pic_f_0_3_1080'],
  ['picture book', CoreType.BOOKCORE, 0, 0, 'pic_f_0_3_1080'],
  ['article', CoreType.ARTICLE_CORE, null, 0, 'pic_undefined_0_3_1080'],
  ['phone, the main character', CoreType.PHONE_CORE, null, 3, 'pic_m_0_3_1080'],
  ['phone, anybody else', CoreType.PHONE_CORE, 2, 1, null],
])('%s: shows the speaker in his place and size', (_, mode, scripted, status, picture) => {
  const line = lineIn(mode, { status: scripted, mood_id: 3 });
  expect([line.status, line.rolePic, line.checkIsMain()]).toEqual([status, picture, false]);
  // Without a picture nothing is pushed, and assets stays undefined instead of becoming an empty
  // list.
  expect(line.assets).toEqual(picture ? [{ type: 'img', value: picture }] : undefined);
});

it('takes picture and name from the style, the name without its codes but with its values', () => {
  const line = lineIn(CoreType.CHATCORE, { image_bean_id: 7 });
  // The codes #c and #b only style the name and go; #V[3] stands for a value that is filled in
  // later, so it stays.
  expect([line.imageId, line.roleImageName]).toEqual(['fox-7', 'Red #V[3] fox']);
  expect(lineIn(CoreType.CHATCORE, {}).roleImageName).toBe('fox');
  expect(lineIn(CoreType.CHATCORE, { role_id: undefined }).roleImageName).toBe('');
});

it('an emotion bubble comes in as its settings say', () => {
  const lines = ['pop', 'plain', undefined].map(id => lineIn(CoreType.BUSTCORE, { bubble_exp_res_id: id }));
  expect(lines.map(line => [line.hasEmoij, line.emoijAnimType])).toEqual([
    [true, 1],
    [true, 0],
    [false, 0],
  ]);
});

it('looks its pictures up anew at another resolution, and stays where it is', () => {
  const pictures = { pic_express_id: 'smile', bubble_exp_res_id: 'pop' };
  const line = lineIn(CoreType.PHONE_CORE, pictures);
  resolution = 540;
  // The old addresses are cleared before the new ones are pushed, in the order bubble, role,
  // expression. Otherwise those ending in 1080 would stay in the list.
  line.resetEvent();
  expect(line.assets?.map(({ value }) => value)).toEqual([
    'pop_m_0_0_540',
    'pic_m_0_0_540',
    'smile_m_0_0_540',
  ]);
  expect(line.status).toBe(3);
});

// Without a width the last two parts are replaced, so _0_5 becomes _0_0. With one, the two parts
// before it are: _0_3_540 becomes _0_0_540. An address without such parts stays as it is.
it.each([
  ['fox_l_0_5', 'fox_l_0_0'],
  ['fox_m_0_3_540', 'fox_m_0_0_540'],
  ['fox_m_0_0_1080', 'fox_m_0_0_1080'],
  ['fox.png', 'fox.png'],
])('%s falls back on %s', (address, fallback) => {
  expect(ShowText.getDefaultHeadUrl(address)).toBe(fallback);
});

it('a picture that fails gives way to the one without a mood', () => {
  const line = lineIn(CoreType.BUSTCORE, { mood_id: 6 });
  // Reading defaultHeadSrc also writes rolePic, so the next check holds only after this one.
  expect(line.defaultHeadSrc).toBe('pic_m_0_0_1080');
  expect(line.rolePic).toBe('pic_m_0_0_1080');
});

it('moods share their head backgrounds', () => {
  // Moods 4, 6 and 10 share the groups 1, 3 and 3; those without an entry, such as 5 or 12, get 0.
  const groups = Array.from({ length: 13 }, (_, mood_id) => lineIn(CoreType.CHATCORE, { mood_id }).moodId);
  expect(groups).toEqual([0, 1, 2, 3, 1, 0, 3, 0, 0, 0, 3, 0, 0]);
});

it('a line that only carries side commands says nothing, and can be saved', () => {
  const getSrc = vi.spyOn(upper.fileMap!, 'getSrc');
  // This one has a text and a speaker, but its cmd_type_ver alone makes it empty; the bare one is
  // empty because it has no argv.
  const carrier = lineIn(CoreType.HALFCORE, {}, { cmd_type_ver: 'addtionEvent' });
  const bare = new ShowText({ code: 100 } as never);
  expect([carrier, bare].map(line => [line.isNullShow, line.text, line.roleImageName])).toEqual([
    [true, '', ''],
    [true, '', ''],
  ]);
  expect(getSrc).not.toHaveBeenCalled();
  expect(bare.save()).toEqual({ code: 100, argv: {} });
  expect(lineIn(CoreType.HALFCORE, {}).isNullShow).toBe(false);
});

it('other roles behave as their chapter says, unless the author has set it', () => {
  const flags = ({ isUseBlackDefault, show_black, isChapterAni, show_ani, isBlack }: ShowText) => [
    isUseBlackDefault,
    show_black,
    isChapterAni,
    show_ani,
    isBlack,
  ];
  expect(flags(lineIn(CoreType.HALFCORE, {}))).toEqual([true, false, true, false, 0]);
  // A null counts as not set and gives the default true, while the explicit false is kept.
  const set = { isUseBlackDefault: false, show_black: true, isChapterAni: null, use_sketch: 1 };
  expect(flags(lineIn(CoreType.HALFCORE, { pc_desktop_data: set }))).toEqual([false, true, true, false, 1]);
});
