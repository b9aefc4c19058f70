/*
 * Feeds markup to the registry and checks both the parsed scene and what a lookup by name returns.
 * Two tests use small documents written inline; the last reads the platform's scene files from
 * disk, so renaming a page there makes it fail. The registry is static and keeps its scenes from
 * one test to the next, so two documents of the same name replace each other.
 */
import { readFileSync } from 'node:fs';
import { expect, it, vi } from 'vitest';
import { Tools } from '../../../../../systemPack/tool/Tools';
import { NqSceneDataManager } from './NqSceneDataManager';

const register = (text: string) => NqSceneDataManager.registScene(Tools.stringToXml(text));

/** A scene of the platform, as it is served. */
const served = (name: string) => {
  const scene = new URL(`../../../../../../platform/ui/scenes/${name}.xml`, import.meta.url);
  return register(readFileSync(scene, 'utf8'));
};

it('reads templates, sheets, the root and the data', () => {
  const scene = register(`<Nq name="test">
    <SpriteSheet><group><dataSource name="s" imgUrl="s.png" jsonUrl="s.json"/></group></SpriteSheet>
    <Components>
      <templete componentName="page" skinName="page_skin" componentScript="A,B" x="">
        <!-- the title --><Label id="title" x="" y="5" componentScript="C"/>
        <templete componentName="inner" componentDataSource="text,icon" width="9"><Sprite/></templete>
      </templete>
      <templete componentName="inner" width="10"></templete>
    </Components>
    <Skin> <Scene width="1080"/> <Other/> </Skin>
    <staticData all="1"><talk><name color="#fff" size=""/></talk><attributes x="1"/></staticData>
  </Nq>`);
  expect(NqSceneDataManager.getScene('test')).toBe(scene);
  expect(scene.spriteSheet).toEqual([{ name: 's', imgUrl: 's.png', jsonUrl: 's.json' }]);
  // Both templates called inner enter the table, the nested one too. The later in the document
  // wins, so width 10 stands and the nested one's Sprite is absent.
  expect(scene.components.inner).toEqual({
    nodeName: 'inner',
    type: 'templete',
    attributes: { width: '10' },
  });
  // Empty attributes such as x are dropped. Within the page the nested template is read as a plain
  // node, so it keeps its tag and its componentName.
  expect(scene.components.page).toMatchObject({
    nodeName: 'page',
    type: 'templete',
    attributes: {},
    skinName: 'page_skin',
    componentScript: 'A,B',
    children: [
      { nodeName: 'Label', type: 'Label', attributes: { id: 'title', y: '5' }, componentScript: 'C' },
      { nodeName: 'templete', attributes: { componentName: 'inner' }, children: [{ nodeName: 'Sprite' }] },
    ],
  });
  expect(scene.skin).toEqual({ nodeName: 'Scene', type: 'scene', attributes: { width: '1080' } });
  // The child element named attributes gives way to the attributes of staticData itself: x is
  // gone, all stays.
  expect(scene.STATIC_DATA).toEqual({
    attributes: { all: '1' },
    talk: { name: { attributes: { color: '#fff' } } },
  });
});

it('the later reading of a scene holds; one that lacks its sections is empty and says so', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  register('<Nq name="twice"/>');
  // The parser reads the name before the other sections, so the message can carry it.
  expect(error).toHaveBeenCalledWith('the scene "twice" has no element Skin');
  const later = register('<Nq name="twice"><Skin/></Nq>');
  expect(NqSceneDataManager.getScene('twice')).toBe(later);
  // A Skin without a child gives the same empty object as a missing one.
  expect([later.components, later.skin, later.spriteSheet]).toEqual([{}, {}, []]);
  expect(NqSceneDataManager.getScene('none')).toBeNull();
  error.mockRestore();
});

it('the platform’s scenes have the pages that the player opens', () => {
  const menu = served('nq_menu');
  const pages = 'menu save_file read_file back_chose story_back role_story term_list project_setting'.split(
    ' ',
  );
  expect([menu.name, menu.skin.nodeName, served('ending').name]).toEqual(['nq_menu', 'Scene', 'ending']);
  expect(Object.keys(menu.components)).toEqual(expect.arrayContaining(pages.map(page => `${page}_view`)));
  expect(served('ending').components.finish_ending_view).toBeDefined();
  expect(menu.STATIC_DATA.storyBackExtend.diff.text.attributes?.fontColor).toMatch(/^#/);
});
