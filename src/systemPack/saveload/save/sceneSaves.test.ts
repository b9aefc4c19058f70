/*
 * Saves scenes and restores them into ones built anew, first for the looks of widgets, then for
 * the places of scripts. In the first test `SceneTreeSaver` writes records of a changed tree, and
 * `RestoreTemplate` applies them to a second tree with the same ids. In the other the template
 * finds no widgets and gets only a status and perhaps a script stack; what the scripts say shows
 * where they went on.
 */
import { afterEach, expect, it } from 'vitest';
import {
  add,
  answer,
  heard,
  interpreter,
  N,
  say,
  scriptOwner,
  wait,
} from '../../../../tests/kit/scenes/scriptOwner';
import { openWidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import { BaseEventManagerT } from '../../eventManager/BaseEventManagerT';
import { ComponentTypeEnum, type SceneStatus, SceneStatusEnum } from '../../interface/CultivateInterface';
import { Container } from '../../middleWidget/Container';
import { UIBaseView } from '../../middleWidget/UIBaseView';
import { SystemTween } from '../../tool/SystemTween';
import { RestoreTemplate } from './RestoreTemplate';
import { SceneTreeSaver, type WidgetSave } from './SceneTreeSaver';

class Picture extends UIBaseView {
  /**
   * With a type, a widget gets a record even when nothing has changed, as number 4 does.
   */
  override $type = ComponentTypeEnum.IMGVIEW;
}

/** A list of pictures, of which the second one is selected. */
class PictureList extends Container {
  override $type = ComponentTypeEnum.LISTVIEW;
  restored?: WidgetSave;
  getAllItem = () => this.childList as UIBaseView[];
  getSaveData = () => ['a', 'b'];
  getSelectIndex = () => 1;
  /**
   * Only keeps the record, which shows that the template hands it to the list.
   */
  restore(record: WidgetSave): void {
    this.restored = record;
  }
}

afterEach(() => SystemTween.removeAllTween());

it('widgets come back as they were, and where their tweens lead', async () => {
  const { stage, place, root, scene } = await openWidgetStage();
  // Both trees need the same ids, since the template looks widgets up by them.
  const fill = () => {
    const still = place(new Picture(), { id: '1', x: '10', alpha: '255' });
    const fading = place(new Picture(), { id: '2', alpha: '255' });
    const list = place(new PictureList(), { id: '3' });
    place(new Picture(), { id: '4' }, list);
    // It has no type: the saver descends into it, and records it only because its `y` changes.
    const box = place(new Container(), { id: '6' });
    const inner = place(new Picture(), { id: '5' }, box);
    return { still, fading, list, box, inner };
  };
  const { still, fading, box, inner } = fill();
  box.setAttr('y', 9);
  inner.setAttr('x', 12);
  still.setAttr('x', 30);
  still.setAttr('alpha', 127.5);
  // Saved as it will end, not as it stands: alpha is 0.2 * 255 = 51, and x is 7.
  SystemTween.get(fading).to({ alpha: 0.2, x: 7 }, 1000);
  const children: WidgetSave[] = JSON.parse(JSON.stringify(SceneTreeSaver.instance.save(root)));
  expect(children).toEqual([
    { id: 1, type: 1, attributes: { x: 30, alpha: 127.5 } },
    { id: 2, type: 1, attributes: { x: 7, alpha: 51 } },
    {
      id: 3,
      type: 3,
      attributes: {},
      children: [{ id: 4, type: 1, attributes: {} }],
      dataBase: ['a', 'b'],
      selectIndex: 1,
    },
    { id: 6, attributes: { y: 9 } },
    { id: 5, type: 1, attributes: { x: 12 } },
  ]);
  root.removeAllChild();

  const next = fill();
  const template = new RestoreTemplate();
  const scripts = interpreter(scriptOwner());
  // No widget has the id 99, so that record must be passed over without stopping those after it.
  Object.assign(template, {
    restoreData: { children: [{ id: 99, type: 1, attributes: { x: 1 } }, ...children] },
    target: scene,
    scripts: {},
    status: SceneStatusEnum.UPDATE,
    mgr: {},
    scriptEventMgr: scripts,
  });
  template.execute();
  // Attributes count alpha up to 255, widgets up to 1: 127.5 / 255 = 0.5 and 51 / 255 = 0.2.
  expect([next.still.x, next.still.alpha, next.fading.x, next.fading.alpha]).toEqual([30, 0.5, 7, 0.2]);
  expect([next.box.y, next.inner.x]).toEqual([9, 12]);
  expect(next.list.restored).toEqual(children[2]);
  stage.close();
});

it.each<[string, SceneStatus, boolean, string]>([
  ['before the layout', SceneStatusEnum.AWAKE, false, 'awake'],
  ['in its first scripts', SceneStatusEnum.INIT, false, 'init'],
  ['in what it does every frame', SceneStatusEnum.UPDATE, false, 'update 1 update 2'],
  ['in a wait', SceneStatusEnum.UPDATE, true, '1 update 2'],
])('a scene that was saved %s goes on there', (_where, status, isWaiting, said) => {
  // The name comes before the wait and the counter after it: a script that starts over is heard as
  // "update 1", one that resumes in its wait as "1".
  const life = (name: string) => [say(name), wait(isWaiting ? 100 : 0), add(N), say('#i{this.int-0}')];
  const scripts = {
    scripts_before_ui: [say('awake')],
    scripts_init: [say('init')],
    scripts_update: life('update'),
  };
  const begin = () => interpreter(scriptOwner());
  const saved = begin();
  if (isWaiting) saved.onInitData(scripts.scripts_update, 0, 'update');
  // Without a stack the template starts the scripts of the phase from their beginning.
  const scriptData = isWaiting ? { scriptStack: saved.save() } : undefined;
  saved.dispose();
  const template = new RestoreTemplate();
  const scriptEventMgr = begin();
  const mgr = { status: 0 };
  // If showcases were awaited, the template would not start the init scripts itself.
  template.target = { getTargetById: () => undefined, awaitShowcases: () => false };
  Object.assign(template, { restoreData: { scriptData }, scripts, status, mgr, scriptEventMgr });
  template.execute();
  BaseEventManagerT.restoreAllEventManagerParentMgr();
  for (let waits = 0; waits < 2; waits++) {
    scriptEventMgr.onUpdate();
    scriptEventMgr.onUpdate();
    if (isWaiting) answer();
  }
  scriptEventMgr.onUpdate();
  // Further rounds may say more, so only the beginning is compared.
  expect(heard.join(' ').startsWith(said)).toBe(true);
  expect(mgr.status).toBe(status);
});
