import { CommonScript } from '../../../../systemPack/component/CommonScript';
import { CustomItem } from '../../customUI/CustomItem';
import { NqEvent } from '../common/NqEvent';
import type { NqSprite } from '../new_nq_ui/NqSprite';
import type { NqNode } from './Nq';

const { ADD_TO_STAGE, REMOVE_FROME_STAGE } = NqEvent.UIEVENT;

/**
 * What a node does. Scenes name the scripts of their nodes, and the methods that taps on its parts call (`onclick`); the
 * node's parts by name are there from the start.
 */
export class NqScript extends CommonScript {
  declare owner: NqSprite;

  override _onAdded(): void {
    const { owner } = this;
    if (this.onAddToStage !== NqScript.prototype.onAddToStage) {
      if (owner.scene) this.addToStage();
      else owner.addEventListener(ADD_TO_STAGE, this.addToStage, this);
    }
    if (this.onDestory !== NqScript.prototype.onDestory) {
      owner.addEventListener(REMOVE_FROME_STAGE, this.onDestory, this);
    }
  }

  /** Runs right after construction. */
  onCreated(): void {}

  addToStage(): void {
    this.onAddToStage();
    this.registEventListenerFromChildrenId();
  }

  /** Runs each time that the owner comes on the stage. */
  onAddToStage(): void {}

  /** Runs when the owner is disposed, while its parts are still there. */
  onDestory(): void {}

  /** Ties the owner's named parts to the methods that their `onclick` names. */
  registEventListenerFromChildrenId(): void {
    for (const item of this.owner.getItemDic?.()?.values() ?? []) {
      const [scriptName, method] = item.onclick?.split('.') ?? [];
      const script = scriptName && this.owner.getComponent(scriptName);
      const callback = script && method && Reflect.get(script, method);
      if (typeof callback !== 'function') continue;
      item.removeClick(callback, script);
      item.click(callback, script);
    }
  }

  /** A named part of the owner. */
  part<Part extends NqNode = NqSprite>(id: string): Part | undefined {
    return this.owner.part<Part>(id);
  }

  playButtonEffect(): void {
    CustomItem.PlaySysBtnSe();
  }
}
