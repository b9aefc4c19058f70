import { FRAME } from '../../../host/time/SteppedClock';
import { SALInterface as engine } from '../../../src/engine/sal/SALInterface';
import { UIBaseViewScript } from '../../../src/systemPack/component/UIBaseViewScript';
import { UIDataScript } from '../../../src/systemPack/component/UIDataScript';
import type { Attributes } from '../../../src/systemPack/interface/CultivateInterface';
import { Container } from '../../../src/systemPack/middleWidget/Container';
import type { UIBaseView } from '../../../src/systemPack/middleWidget/UIBaseView';
import { SALInterface } from '../../../src/systemPack/sal/SALInterface';
import { SystemTimer } from '../../../src/systemPack/tool/SystemTimer';
import { SystemTweenMgr } from '../../../src/systemPack/tool/SystemTweenMgr';
import { SystemViewStatic } from '../../../src/systemPack/tool/SystemViewStatic';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { PlainScene } from './PlainScene';

/** Widgets on a running host, in a scene of their own. Design pixels are screen pixels here. */
export interface WidgetStage {
  stage: Stage;
  scene: PlainScene;
  /** What widgets are added to. It takes its step in every frame. */
  root: Container;
  /** Puts a widget there as layouts do: with its scripts, then its attributes. */
  place<W extends UIBaseView>(widget: W, attributes?: Attributes, parent?: UIBaseView): W;
}

/** `const { stage, place } = await openWidgetStage(); place(new Container(), { x: '40' }); await stage.frames();` */
export async function openWidgetStage(options?: StageOptions): Promise<WidgetStage> {
  const stage = await openStage({ drawsOnDemand: true, ...options });
  const { width, height } = windowInfo;
  const canvas = engine.SAL_getCanvas('stage', true, width, height);
  SALInterface.init(engine);
  SystemViewStatic.onResize();
  const scene = new PlainScene();
  const root = new Container();
  root.setWH(width, height);
  root.scene = scene;
  engine.SAL_addElement(canvas, root.node);
  // The scenes' clock begins anew, without what an earlier test has put off.
  const timer = SystemTimer.instance;
  timer.stop();
  timer.clearAll();
  timer.start();
  timer.addTickUpdate(elapsed => SystemTweenMgr.update(elapsed));
  let time = 0;
  engine.SAL_globalUpdate(canvas, () => {
    time += FRAME;
    timer.update(time);
    root.update();
    timer.exeCallLater();
  });
  return {
    stage,
    scene,
    root,
    place(widget, attributes = {}, parent = root) {
      widget.setDataSource(attributes);
      widget.setDataComponent(new UIDataScript());
      widget.addComponent(new UIBaseViewScript());
      parent.addChild(widget);
      widget.$initAttribute(attributes);
      return widget;
    },
  };
}
