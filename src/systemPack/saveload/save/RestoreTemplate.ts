import type { LifeScripts } from '../../../engine/corePack/file/systemDocument';
import type { SystemSceneView } from '../../customView/SystemSceneView';
import type { BaseEventManagerT, InterpreterSave } from '../../eventManager/BaseEventManagerT';
import type { PublicEventManager } from '../../eventManager/PublicEventManager';
import { ComponentTypeEnum, type SceneStatus, SceneStatusEnum } from '../../interface/CultivateInterface';
import type { UIBaseView } from '../../middleWidget/UIBaseView';
import { move, put } from '../../tool/movement';
import type { WidgetSave } from './SceneTreeSaver';

/** What a saved scene and a saved showcase have in common. */
interface OwnerSave {
  children?: WidgetSave[];
  scriptData?: { scriptStack?: InterpreterSave; clickStack?: InterpreterSave; publicStack?: InterpreterSave };
}

/** A list or a showcase takes its record itself. */
type Restored = UIBaseView & { restore(record: WidgetSave): void };

/** The scripts of each phase, and the name that interpreters give it. */
const LIVES = {
  [SceneStatusEnum.INIT]: ['scripts_init', 'init'],
  [SceneStatusEnum.AWAKE]: ['scripts_before_ui', 'awake'],
  [SceneStatusEnum.UPDATE]: ['scripts_update', 'update'],
} as const;

/** What no attribute has of a picture that was turned; the angle comes last. */
const TURN = ['rotateCenterX', 'rotateCenterY', 'rotate'];

/** Gives a scene or a showcase that was built anew its saved looks, and its scripts the places where they stood. */
export class RestoreTemplate {
  restoreData!: OwnerSave;
  /** Where the widgets are. */
  target!: Pick<SystemSceneView, 'getTargetById' | 'awaitShowcases'>;
  scripts!: LifeScripts;
  status!: SceneStatus;
  mgr!: { status: SceneStatus };
  scriptEventMgr!: BaseEventManagerT;
  /** Scenes only. */
  clickEventMgr?: BaseEventManagerT;
  /** Showcases only. */
  publicEventMgr?: PublicEventManager;

  execute(): void {
    const { children = [], scriptData = {} } = this.restoreData;
    this.mgr.status = this.status;
    for (const record of children) this._restoreWidget(record);
    this.restoreScriptStack();
    const { clickStack, publicStack } = scriptData;
    if (clickStack) this.clickEventMgr?.restore(clickStack, 'click');
    if (publicStack) {
      this.publicEventMgr?.restore(publicStack, 'public', this.scripts.scripts_follow_parameters);
    }
  }

  /** The scripts of the phase: where they stood, or from their beginning. */
  restoreScriptStack(): void {
    const [list, life] = LIVES[this.status];
    const scripts = this.scripts[list] ?? [];
    const stack = this.restoreData.scriptData?.scriptStack;
    if (stack) this.scriptEventMgr.restore(stack, life, scripts);
    else if (life !== 'init' || !this.target.awaitShowcases())
      this.scriptEventMgr.onInitData(scripts, 0, life);
  }

  /** One that the layout no longer has is passed over. */
  private _restoreWidget(record: WidgetSave): void {
    const widget = record.id === undefined ? undefined : this.target.getTargetById(record.id);
    if (!widget) return;
    if (record.type === ComponentTypeEnum.LISTVIEW || record.type === ComponentTypeEnum.SHOPWIN) {
      (widget as Restored).restore(record);
    }
    const { attributes = {}, follows, movements = [] } = record;
    widget.$dataComponent?.restore(attributes, follows);
    for (const name of TURN) if (attributes[name] !== undefined) put(widget, { [name]: attributes[name] });
    for (const movement of movements) move(widget, movement);
  }
}
