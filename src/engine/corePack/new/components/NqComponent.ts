import { NqSprite } from '../new_nq_ui/NqSprite';
import { NqSceneDataManager } from './nq_scene/NqSceneDataManager';
import { Render } from './Render';

const MENU = 'nq_menu';

/** A node whose content is a template: a page, or the item of a list. */
export class NqComponent extends NqSprite {
  private _skinName?: string;

  /** Runs right after construction. */
  onCreated(): void {}

  /** Runs each time that it comes on the stage, before its scripts and its children are told. */
  onAddToStage(): void {}

  get skinName(): string | undefined {
    return this._skinName;
  }

  /** Adds the content of a template of the menu's scene. */
  set skinName(name: string | undefined) {
    this._skinName = name;
    this.$initSkin();
  }

  $initSkin(): void {
    const scene = NqSceneDataManager.getScene(MENU);
    const template = this._skinName ? scene?.components[this._skinName] : undefined;
    if (scene && template) Render.renderToNode(this, template, scene);
    else console.log(`不存在的皮肤 ${this._skinName}`);
  }

  override dispose(): void {
    super.dispose();
    this._skinName = undefined;
  }
}
