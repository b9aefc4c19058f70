import { afterEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { Dictionary } from '../../../lib/Dictionary';
import { material, refreshScale } from '../../utils/misc';
import { FileMap, type FileMapFile } from '../file/FileMap';
import { RatioMgr } from './RatioMgr';

afterEach(() => {
  material.resolution = 1080;
  refreshScale();
  FileMap.instance.dispose();
  fakeUpper({ scriptDataMgr: undefined, coreMgrFun: undefined, preloadAssets: undefined });
});

async function switchTo(pixels: number, file?: FileMapFile | null): Promise<void> {
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1, getFileMap: async () => file } });
  new RatioMgr().setRatio(pixels);
  await new Promise(setImmediate);
}

const mapOf = (image_info_url: string): FileMapFile => ({ file_list: { bgImg_1: { image_info_url } } });

it('draws all that follows at the new resolution', async () => {
  const calls: string[] = [];
  const command = (name: string) => ({ resetEvent: () => calls.push(name) });
  const sqList = new Dictionary<object>();
  sqList.insert('1', { after: [command('after')], core: [command('main')], before: [command('before')] });
  sqList.insert('2', { after: null, core: null, before: null });
  fakeUpper({
    coreMgrFun: {
      getCurrentCore: () => ({ sqList, currentSid: '2' }),
    },
  });
  const start = vi.fn();
  fakeUpper({ preloadAssets: { start, next: () => {} } });
  await switchTo(720, mapOf('new'));
  expect(FileMap.instance.getSrc('bgImg_1')).toMatch(/new_720$/);
  expect([material.scale, calls, start.mock.calls]).toEqual([
    1000 / 700,
    ['before', 'main', 'after'],
    [['2']],
  ]);
});

it('keeps the material that it knows when the new map does not arrive', async () => {
  FileMap.instance.init(mapOf('old'));
  for (const answer of [undefined, null, {}]) await switchTo(540, answer);
  expect([FileMap.instance.getSrc('bgImg_1')?.endsWith('old_540'), material.scale]).toEqual([true, 2]);
});
