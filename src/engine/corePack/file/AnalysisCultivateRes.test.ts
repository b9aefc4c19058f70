import { afterEach, expect, it } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { constants } from '../../../../tests/kit/freshStore';
import { HTTPURL } from '../../config/HTTPURL';
import { CultivateData } from './CultivateData';

afterEach(() => CultivateData.instance.dispose());

const layout = (xml: string) => base64Encode(encodeURIComponent(xml));
const event = (code: number, argv: object, invalid?: boolean) => ({ cmd_event: { code, argv, invalid } });
const show = (sceneCode: number) => event(6020, { sceneCode });
const named = (text: string) => event(6001, { text });

/** A scene with one picture, unless it has none, that runs some events at its start. */
function scene(index: number, events: object[], picture = `scene${index}.png`) {
  const content = layout(`<Scene>${picture && `<ImgView src="${picture}"/>`}</Scene>`);
  return { index, scene_code: { ui: { content }, scripts: { scripts_init: events } } };
}

const CONSTANTS = [
  constants({ icon: 'a.png' }, { icon: 'logicIcon_b', name: 'Sword' }),
  constants({ icon: 'c.JPG' }, { icon: 'd.png' }),
];

/** The pictures that the first scene needs. */
function needs(scenes: object[], functions: object[] = []): string[] | undefined {
  const { instance } = CultivateData;
  instance.initData({ scene_lib: scenes, function_lib: functions, constant_lib: CONSTANTS } as object);
  instance.analysisDataRes();
  return instance.getResBySceneId(1);
}

it('a scene needs its own pictures and those of all scenes behind it, each once', () => {
  const branch = (...events: object[]) => ({ sequence_list: events });
  const choice = event(6080, { data: [branch(show(2)), branch(event(6083, { scripts: [show(3)] }))] });
  const scenes = [scene(1, [choice, show(9)]), scene(2, [show(1)]), scene(3, [named('scene2.png')])];
  expect(needs(scenes)).toEqual(['scene1.png', 'scene2.png', 'scene3.png']);
  expect(CultivateData.instance.getResBySceneId(2)).toEqual(['scene2.png', 'scene1.png', 'scene3.png']);
});

it('a called function counts, a switched-off event does not', () => {
  const functions = [{ func_index: 4, scripts: [show(2), named('called.png')] }];
  const events = [event(6030, { functionIndex: '4' }), event(6001, { text: 'off.png' }, true)];
  expect(needs([scene(1, events), scene(2, [])], functions)).toEqual([
    'scene1.png',
    'called.png',
    'scene2.png',
  ]);
});

it('constants count where the layout shows pictures', () => {
  const events = [named('root.constant_lib-0-1.icon'), named('root.constant_lib-#v{root.int-1}')];
  expect(needs([scene(1, events)])).toEqual(['scene1.png', 'logicIcon_b']);
  expect(needs([scene(1, events, '')])).toEqual([]);
});

it.each(['https://Cdn.example/', '//cdn.example/', 'cdn.example/files/'])(
  'pictures of the library at %s count, whatever they are called',
  address => {
    const { CDN_URL } = HTTPURL;
    HTTPURL.CDN_URL = address;
    const library = [constants({ icon: 'https://cdn.example/res_ver3/7', link: 'https://a.example/7' })];
    CultivateData.instance.initData({ scene_lib: [scene(1, [])], constant_lib: library } as object);
    CultivateData.instance.analysisDataRes();
    HTTPURL.CDN_URL = CDN_URL;
    expect(CultivateData.instance.getResFromConst(['root.constant_lib-0-0'])).toEqual([
      'https://cdn.example/res_ver3/7',
    ]);
  },
);

it('paths to constants lead to their pictures', () => {
  needs([scene(1, [])]);
  const pictures = (...paths: string[]) => CultivateData.instance.getResFromConst(paths);
  expect(pictures('root.constant_lib-1', 'root.constant_lib-1-0')).toEqual(['c.JPG', 'd.png']);
  expect(pictures('root.constant_lib-1-1', 'root.constant_lib-1')).toEqual(['d.png', 'c.JPG']);
  expect(pictures('root.constant_lib-7-1', 'root.constant_lib-7')).toEqual([]);
});
