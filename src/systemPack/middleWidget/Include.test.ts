import { afterEach, expect, it } from 'vitest';
import { openWidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { layoutText, widget } from '../../../works/writer/layout';
import { SkinMap } from '../customView/SkinMap';
import { SceneData } from '../SceneData';
import type { LayoutNode } from '../tool/Tools';
import { Include } from './Include';
import { UIBaseView } from './UIBaseView';

afterEach(() => {
  SkinMap.map.clear();
  SceneData.sceneData = undefined;
});

it('puts the showcase that it names beside itself, and another one for new data', async () => {
  const layouts: LayoutNode[] = [];
  class Showcase extends UIBaseView {
    init(layout: LayoutNode): void {
      layouts.push(layout);
    }
  }
  SkinMap.registSkin('ShopWin', Showcase);
  const entry = { alias: 'shelf', content: layoutText([widget('TextView')]) };
  SceneData.sceneData = { xml_lib: { include_layout: [entry] } } as never;
  const { stage, root, place } = await openWidgetStage();
  const include = place(new Include(), {
    typeId: 'shelf',
    data: '[{{k1}},{{k2}}]',
    bindEvents: "{'3':'buy'}",
    x: 5,
  });
  expect([include.x, root.childList.length]).toEqual([0, 2]);
  expect(layouts[0]).toMatchObject({
    attribute: { data: '["k1","k2"]', bindEvents: '{"3":"buy"}', x: 5 },
    children: [{ name: 'TextView' }],
  });
  const [, first] = root.childList;
  include.setAttributes({ typeId: 'shelf' });
  expect(first.isDispose).toBe(false);
  include.setAttributes({ typeId: 'shelf', data: '[]' });
  expect([first.isDispose, root.childList.length]).toEqual([true, 2]);
  place(new Include(), { typeId: 'nothing' });
  place(new Include(), { typeId: 'shelf', type: 'Picture' });
  expect(layouts.length).toBe(2);
  stage.close();
});
