/*
 * Carries a widget's events to its scene. Once the script is added, those events enter the widget
 * in the scene's registers, pass on the event list of a tap, have followed attributes redrawn and
 * take the widget out again. Without a scene these handlers do nothing, so it has to be set before
 * the widget registers.
 */
import { CommonScript } from './CommonScript';

/** Ties a widget to its scene: scripts find it there, a tap starts its event list, its attributes follow variables. */
export class UIBaseViewScript extends CommonScript {
  override _onAdded(): void {
    const { owner } = this;
    owner.addEventListener('remove', this.$removeFromStage, this);
    owner.addEventListener('ui_click', this.$handleClick, this);
    owner.addEventListener('regist_to_scene', this.$registToScene, this);
    owner.addEventListener('insert_id_to_scene', this.$insertIdToScene, this);
    owner.addEventListener('reDraw', this.$reDraw, this);
    // An arrow keeps `this` on the script when the widget calls it as a method of its own.
    owner.setAttr = (key, value, kind) => this.setAttr(key, value, kind);
  }

  $registToScene(): void {
    const { scene, alias, $id } = this.owner;
    if (!scene) return;
    if (alias) scene.insertDomByName(alias, this.owner);
    scene.pushChildItemById($id, this.owner);
    this.$insertIdToScene();
  }

  /**
   * Has an event of its own too, so an id can be entered apart from the rest; an id of 0 counts as
   * none.
   */
  $insertIdToScene(): void {
    const { scene, id } = this.owner;
    if (scene && id) scene.insertTargetById(id, this.owner);
  }

  /** Two widgets of one name share the entry: it goes with the first of them. */
  $removeFromStage(): void {
    const { owner } = this;
    const { scene, alias, id } = owner;
    if (!scene) return;
    scene.removeDomById(owner.$id);
    if (alias) scene.removeDomByName(alias);
    if (id) scene.removeTargetById(id);
    // Reads `owner.scene`, so it must run before that becomes null.
    this.relieveBind();
    owner.scene = null;
  }

  relieveBind(): void {
    if (this.owner.hasBindValue) this.owner.scene?.contactBinding(this.owner);
  }

  $handleClick(): void {
    this.owner.scene?.notice(this.owner.clickEvents);
  }

  $reDraw(): void {
    this.owner.scene?.refreshVDataById(this.owner.$id);
  }

  override clear(): void {
    const { scene, alias, $id } = this.owner;
    this.relieveBind();
    if (alias) scene?.removeDomByName(alias);
    this.owner.setDataSource(null);
    scene?.removeDomById($id);
  }

  setAttr(key: string, value: unknown, kind = 0): void {
    this.owner.takeAttr(key, value, kind, true);
  }
}
