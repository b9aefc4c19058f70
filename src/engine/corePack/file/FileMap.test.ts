import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { HTTPURL } from '../../config/HTTPURL';
import { upper } from '../../upper';
import { material } from '../../utils/misc';
import { ProjectMgr } from '../data/ProjectMgr';
import { FileMap } from './FileMap';
import type { FileEntry } from './fileItems';

const cdn = (path: string) => HTTPURL.CDN_URL + path;
const local = (path: string) => `${ProjectMgr.localWorkPath}${path}`;

beforeEach(() => {
  material.resolution = 720;
});

afterEach(() => {
  FileMap.instance.dispose();
  material.resolution = 1080;
  vi.restoreAllMocks();
});

function load(file_list: Record<string, FileEntry>, local_map: Record<string, FileEntry> = {}): FileMap {
  FileMap.instance.init({ file_list, pc_desktop_data: { local_map } });
  return FileMap.instance;
}

const image = (image_info_url: string): FileEntry => ({ image_info_url });
const details = { l_0_0: 'calm_1080', l_0_3: 'angry_1080' };

/** Key, entry, address of published material, address of the desktop editor's; then mood and size. */
it.each<[string, FileEntry, string, string, (number | string)?, string?]>([
  ['bgImg_1', image('wood!x'), cdn('wood_720'), cdn('wood')],
  ['bgAnimation_1', image('w_1080_1080'), cdn('w_720_1080'), cdn('w_720_1080')],
  ['fgImg_1', image('/Graphics/fog'), local('/Graphics/fog'), local('/Graphics/fog')],
  ['bgMusic_cg', image('sea'), cdn('sea_720'), cdn('sea')],
  ['imgLook_1', image('eye'), cdn('eye_720'), cdn('eye')],
  ['logic_bgImg', image('icon'), cdn('icon'), cdn('icon')],
  ['bubbleExp_1', image('puff_1080'), cdn('puff_1080_720'), cdn('puff_1080')],
  ['bgMusic_1', { audio_url: 'song!1' }, cdn('song!1'), cdn('song!1')],
  ['bgVoice_1', { audio_url: 'old', attachment: { audio_url: 'new' } }, cdn('new'), cdn('new')],
  ['bgMusic_/Audio/1', { audio_url: '/Audio/1' }, local('/Audio/1'), local('/Audio/1')],
  ['roleImg_1', image('fox'), cdn('fox_f_0_0_720'), cdn('fox_f_0_0')],
  ['roleImg_1', image('fox'), cdn('fox_l_0_2_720'), cdn('fox_l_0_2'), 2, 'l'],
  ['roleImg_1', image('fox'), cdn('fox_m_0_0_720'), cdn('fox_m_0_0'), -3, 'm'],
  ['roleImg_1', { details }, cdn('angry_720'), cdn('angry_720'), 3, 'l'],
  ['roleImg_1', { details }, cdn('calm_720'), cdn('calm_720'), 5, 'l'],
  ['roleImg_1', { details }, '', '', 5, 's'],
  ['unknown_1', image('x'), '', ''],
])('%s of %j', (key, entry, published, own, mood, size) => {
  expect(load({ [key]: entry }).getSrc(key, mood, size)).toBe(published);
  expect(load({ [key]: image('other') }, { [key]: entry }).getSrc(key, mood, size)).toBe(own);
});

it.each([
  ['train', cdn('train')],
  ['night/train', cdn('night/train')],
  ['Audio/bell', local('/Audio/bell')],
  ['gone', 'http://former/gone'],
])('finds a sound again that lay on another server: %s', (name, address) => {
  const files = load({
    bgMusic_1: { audio_url: 'rain' },
    bgMusic_2: { audio_url: 'train' },
    bgMusic_3: { audio_url: 'night/train' },
    bgVoice_1: { audio_url: '/Audio/bell' },
  });
  expect(files.findSound(`http://former/${name}`)).toBe(address);
});

it('roles of the desktop editor are pictures with or without a background', () => {
  const map = load({}, { roleImg_1: { image_info_url: '/Graphics/fox', image_style_id: '/fox' } });
  expect(map.getSrc('roleImg_1')).toBe(local('/fox/done/original/_1_f_0_0.jpg'));
  expect(map.getSrc('roleImg_1', 2, 'l')).toBe(local('/fox/done/original/_1_l_0_2.png'));
});

it('takes keys as they are written, and knows when there is none', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const map = load({ BGIMG_1: image('wood') });
  expect(upper.fileMap).toBe(map);
  expect(['BGIMG_1', 'bgImg_1', '', undefined, '-1'].map(key => map.getSrc(key))).toEqual([
    cdn('wood_720'),
    '',
    null,
    null,
    '',
  ]);
  expect(error).toHaveBeenCalledWith('[OFileListV3] getD(key,item) key不能为-1');
  material.resolution = 540;
  expect(map.getSrc('BGIMG_1')).toBe(cdn('wood_540'));
});

it('one broken entry costs no other', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const bubble = (configJson: FileEntry['configJson']) => ({ ...image('puff'), configJson });
  const map = load({
    bubbleExp_1: bubble('{"emotionAnimationType":'),
    bubbleExp_2: bubble('{"emotionAnimationType":3}'),
    bubbleExp_3: bubble({ emotionAnimationType: 4 }),
    bgImg_1: null as unknown as FileEntry,
  });
  const types = [1, 2, 3].map(at => map.getV3Item(`bubbleExp_${at}`)?.configJson?.emotionAnimationType);
  expect([types, map.getSrc('bubbleExp_1'), map.getSrc('bgImg_1')]).toEqual([
    [undefined, 3, 4],
    cdn('puff_720'),
    '',
  ]);
  expect(error).toHaveBeenCalledWith('filemap.bin: file_list.bgImg_1 should be a record, not nothing');
});

it('tells the system package where its pictures are', () => {
  let resolve: ((key: string, size: unknown, mood: unknown) => string) | undefined;
  fakeUpper({
    systemPack: {
      setGetResourcePathHandler: handler => {
        resolve = handler;
      },
    },
  });
  load({ roleImg_1: image('fox') });
  expect(resolve?.('roleImg_1', 'l', '3')).toBe(cdn('fox_l_0_3_720'));
  fakeUpper({ systemPack: undefined });
});
