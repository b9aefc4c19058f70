/*
 * Draws the caller's view on a test stage and checks it by what can be seen: pixel colours,
 * written texts and text positions. open() builds the stage and the view, addRole() fills the
 * shared role and file lists, and call() hands over the chapter's settings. Since portraits and
 * replies come asynchronously, a test waits for isShown, which the view's callback sets, before it
 * looks at pixels. The lists and the shake tool are shared by the tests, so they are emptied after
 * each one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { Answer } from '../../../../../../host/node/FileNetwork';
import { coloredPicture } from '../../../../../../tests/kit/coloredPicture';
import { openStage, type Stage, type StageOptions } from '../../../../../../tests/kit/Stage';
import { callAtlas, callLook } from '../../../../../../tests/kit/views/callLook';
import { HTTPURL } from '../../../../config/HTTPURL';
import { LCanvas } from '../../../../root/LCanvas';
import { FileMap } from '../../../file/FileMap';
import { RoleList } from '../../../file/RoleList';
import { ShakeTool } from '../../Shake/ShakeTool';
import { PhoneCloseBtn } from './PhoneCloseBtn';
import { type CallSettings, PhoneOtherRoleHeadView } from './PhoneOtherRoleHeadView';

const GREEN = [51, 170, 85];
const FRAME = [136, 170, 204];
const BLACK = [0, 0, 0];

let stage: Stage;
let root: LCanvas;
let head: PhoneOtherRoleHeadView;
let isShown: boolean;

/**
 * Replaces the shared stage, root and head, so a test calls it before anything else. Files given
 * here are laid over the atlas that the frame is cut from.
 */
async function open({ files, ...options }: StageOptions = {}): Promise<void> {
  stage = await openStage({ files: { 'ui/phone.png': callAtlas(), ...files }, ...options });
  root = new LCanvas('stage', windowInfo.width, windowInfo.height);
  head = new PhoneOtherRoleHeadView(callLook());
  root.addChild(head);
  isShown = false;
}

// The views go before the stage they are drawn on. The emptied singletons keep a role or a shake
// from reaching the next test.
afterEach(() => {
  root.dispose();
  FileMap.instance.dispose();
  RoleList.instance.dispose();
  ShakeTool.getInstance().init();
  stage.close();
});

const call = (settings: Partial<CallSettings>) => {
  head.refreshData({ s_id: 5, ...settings }, () => {
    isShown = true;
  });
};

/**
 * Pixels lie row by row with four bytes each, the last of which is left out. In a window 1080
 * wide, 540 and 404 give (404 * 1080 + 540) * 4 = 1747440 as the first byte.
 */
const colourAt = (x: number, y: number) => {
  const at = (Math.round(y) * windowInfo.width + Math.round(x)) * 4;
  return [...stage.pixels().subarray(at, at + 3)];
};

/** The work has one role, with this portrait. */
function addRole(role_name: string): void {
  // The ids form a chain that the view follows: role 1 with image "bean" leads to roleImg_1, and
  // the file map leads from there to mei.png. One broken link and no portrait is found.
  const image_style_list = [{ role_image_id: 'roleImg_1', image_bean_id: 'bean', role_image_type: 0 }];
  RoleList.instance.init({ roles: [{ role_id: '1', role_name, role_type: 2, image_style_list }] });
  const entry = { image_info_url: 'mei.png', details: { m_0_0: 'mei.png' } };
  FileMap.instance.init({ pc_desktop_data: { local_map: { roleImg_1: entry } } });
}

const mei = { roles: [{ role_id: '1', image_id: 'bean' }] };

// The frame is 408 wide, from 336 and 200 on: its middle is at 540 and 404.
it.each([
  ['made for the frame', 510, 510, BLACK, BLACK],
  ['small and square', 100, 100, BLACK, BLACK],
  ['wide', 900, 300, BLACK, BLACK],
  ['of a head that looks out', 456, 660, GREEN, GREEN],
  ['of a whole figure', 400, 1600, GREEN, GREEN],
])('a portrait %s fills the round frame', async (_name, width, height, above, corner) => {
  await open({ files: { 'mei.png': coloredPicture('#3a5', width, height) } });
  addRole('梅');
  call(mei);
  await stage.until(() => isShown);
  // The middle, then points 198 above, below and to the left of it: just inside the radius of 204.
  const seen = [colourAt(540, 404), colourAt(540, 206), colourAt(540, 602), colourAt(342, 404)];
  expect(seen).toEqual([GREEN, GREEN, GREEN, GREEN]);
  // The first point is 10 above the frame. The second is inside the frame's square but outside its
  // circle, about 268 from the middle. Only a portrait more than 1.15 times as high as wide may
  // colour them: 456 by 660 has 1.45 and is drawn about 590 high, so it reaches up to about 18. Of
  // 400 by 1600 only the upper 600 count, which are drawn 612 high.
  expect([colourAt(540, 190), colourAt(350, 215)]).toEqual([above, corner]);
  // Shoulders never leave the round.
  expect([colourAt(350, 590), colourAt(730, 590), colourAt(540, 612)]).toEqual([BLACK, BLACK, BLACK]);
});

it.each([
  ['a name and a tip', { tip_text: '正在呼叫' }, ['梅', '正在呼叫'], 650],
  [
    'a tip of 15 characters',
    { tip_text: '一二三四五六七八九十一二三四五' },
    ['梅', '一二三四五六七八九十一二三四五'],
    650,
  ],
  [
    'a longer tip',
    { tip_text: '一二三四五六七八九十一二三四五六' },
    ['梅', '一二三四五六七八九十一二三四五...'],
    650,
  ],
  ['no tip', { tip_text: null }, ['梅'], 650],
  ['no face', { tip_text: '喂', is_show_phone_face: 0 }, ['梅', '喂'], 450],
])('tells who is calling: %s', async (_name, settings, texts, top) => {
  await open({ files: { 'mei.png': coloredPicture('#3a5', 510, 510) } });
  addRole('梅');
  call({ ...mei, ...settings });
  await stage.until(() => isShown);
  await stage.frames();
  expect(stage.texts()).toEqual(texts);
  // Without a face the texts stand 200 design pixels higher, at 450 instead of 650.
  expect(head.roleName.getScreenY() * windowInfo.height).toBeCloseTo(top);
  // The key's presence decides here, not its value: the one case that has it sets it to 0.
  expect(colourAt(540, 404)).toEqual('is_show_phone_face' in settings ? BLACK : GREEN);
});

it('draws long names smaller, and cuts what no size helps', async () => {
  await open();
  // A character is as wide as its size. 14 of them take 896 of the 920 there are and stay at 64.
  // 20 would take 1280, so the size becomes 64 * 920 / 1280 = 46. 60 would need 15, but the size
  // stops at 64 * 0.6 = 38.4 and characters are dropped instead.
  for (const [length, size, isWhole] of [
    [14, 64, true],
    [20, 46, true],
    [60, 38.4, false],
  ] as const) {
    // Still true from the round before; the wait below would end at once and measure the old name.
    isShown = false;
    const name = '梅'.repeat(length);
    addRole(name);
    call(mei);
    await stage.until(() => isShown);
    const { roleName } = head;
    expect([roleName.textSize, roleName.text === name]).toEqual([expect.closeTo(size, 0), isWhole]);
    expect(roleName.width).toBeLessThanOrEqual(920);
    expect(roleName.getScreenX() * 1080 + roleName.width / 2).toBeCloseTo(540, 0);
  }
});

const NOBODY = '默认形象请求失败，检查phoneOtherRoleHeadVIew';
it.each<[string, Answer, number[], string[]]>([
  ['comes from the platform', { data: { data: [{ image_info_url: 'anybody' }] } }, GREEN, []],
  ['has no portrait', { data: { data: [{ image_info_url: 'nobody' }] } }, FRAME, []],
  ['is not known', { data: { data: [] } }, FRAME, [NOBODY]],
  ["can't be asked for", 500, FRAME, [NOBODY]],
  ['needs a login', { message: { code: 3700 } }, FRAME, [NOBODY]],
  ['is out of reach', -1, FRAME, [NOBODY]],
])('the default caller %s', async (_name, reply, colour, warnings) => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The view adds this ending to the address in the reply. There is no such file for "nobody",
  // which leaves the bare frame but brings no warning, as a role did come.
  const files = { anybody_m_0_0_1080: coloredPicture('#3a5', 510, 510) };
  const answer = ({ url }: { url: string }) => {
    if (url !== HTTPURL.GET_DEFAULT_ROLE) return undefined;
    // Stands for a request that fails without any reply, unlike the status 500.
    if (reply === -1) throw new Error('no connection');
    return reply;
  };
  await open({ files, answer });
  call({ tip_text: '喂', tip_text_color: '#ff0000' });
  await stage.until(() => isShown);
  expect([colourAt(540, 404), stage.texts()]).toEqual([colour, ['喂']]);
  // Other warnings, such as one about a picture that failed to load, don't count.
  expect(warn.mock.calls.flat().filter(text => text === NOBODY)).toEqual(warnings);
  warn.mockRestore();
});

it('what comes late for a call that is over changes nothing', async () => {
  const late: ((reply: Answer) => void)[] = [];
  // Replies are held back until the test gives them, after the view is gone.
  await open({ answer: () => new Promise<Answer>(resolve => late.push(resolve)) });
  call({});
  await Promise.resolve();
  // Disposal clears the view's current call, so the reply no longer matches it and the callback is
  // never reached.
  head.dispose();
  for (const answer of late) answer({ data: { data: [{ image_info_url: 'anybody' }] } });
  await stage.wait(200);
  expect(isShown).toBe(false);
});

it('shakes with the texts alone', async () => {
  await open();
  const button = new PhoneCloseBtn(callLook());
  root.addChild(button);
  const tool = ShakeTool.getInstance();
  const shaken = (targetArr: number[]) => {
    // Without the stop, targets of the dispatch before would still be in the list, and the last
    // case couldn't be empty.
    tool.stop();
    tool.dispatch(ShakeTool.SHAKE_EVENT, [{ sid: 'a', type: -1, targetArr }]);
    return tool.itemArr.flatMap(({ targetArr: parts }) => parts.map(({ node }) => node));
  };
  // 2 and 9 are the two text targets. One of them among others is enough, as in 2 and 7; without
  // either, neither part shakes.
  expect([shaken([2, 7]), shaken([9]), shaken([0, 1, 7, 10])]).toEqual([[head, button], [head, button], []]);
  button.dispose();
  // The head still answers, so disposing one part takes away that part's listener alone.
  expect(shaken([2])).toEqual([head]);
});
