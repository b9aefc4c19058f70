import { expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { SceneUIParser } from './SceneUIParser';

const layout = (nodes: string) => base64Encode(encodeURIComponent(`<Layout>${nodes}</Layout>`));
const scene = (index: number, nodes: string) => ({ index, scene_code: { ui: { content: layout(nodes) } } });

it('lists what stands directly in a scene, then what its showcases show, each once', () => {
  const script = { scripts_init: [] };
  const showcase = {
    alias: 'shop',
    content: layout('<Button src="b"/><ImgView src="a"/>'),
    scripts: script,
  };
  const nodes = [
    '<ImgView src="a"/><ImgView src="a"/><ImgView src="#v{x}"/>',
    '<Container><ImgView src="inner"/></Container>',
    '<ProgressBar sourceType="0" background="back" progress="bar"/><ProgressBar sourceType="1" background="no"/>',
    '<Include typeId="shop"/><ListView childItem="shop"/>',
  ];
  const parser = new SceneUIParser([scene(1, nodes.join('')), scene(2, '<ImgView/>')], [showcase]);
  parser.anlysis(1);
  expect(parser.getSceneData('1')).toEqual({
    scripts: [script],
    srcArr: ['a', 'back', 'bar', 'b', 'a'],
    hasImg: true,
  });
  expect(parser.getSceneData(2)).toBeUndefined();
  parser.anlysis();
  expect(parser.getSceneData(2)).toEqual({ scripts: [], srcArr: [], hasImg: true });
});

it('goes on without a showcase that is missing, and without a layout that is broken', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const broken = { index: 7, scene_code: { ui: { content: base64Encode('%') } } };
  const parser = new SceneUIParser([broken, scene(8, '<Include typeId="gone"/><ImgView src="a"/>')], []);
  parser.anlysis();
  expect(parser.getSceneData(7)?.srcArr).toEqual([]);
  expect(parser.getSceneData(8)?.srcArr).toEqual(['a']);
  expect(error).toHaveBeenCalledWith(expect.stringContaining('cultivate.bin: the layout of scene 7'));
  expect(warn).toHaveBeenCalledWith('有不存在的橱窗 gone');
  vi.restoreAllMocks();
});
