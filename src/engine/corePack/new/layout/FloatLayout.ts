/*
 * Keeps a row or column of children in order: it listens to the owner for new children and to the
 * children for changes, and each event leads to onResize(), where a subclass sets the positions.
 */
import type { CultivateDisplayObject } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { NqEvent } from '../common/NqEvent';
import { NqScript } from '../components/NqScript';

const { ADD_CHILD, RESIZE, REMOVE_FROME_STAGE } = NqEvent.UIEVENT;

/** Lines the owner's children up, anew whenever one of them comes, goes or changes its size. */
export abstract class FloatLayout extends NqScript {
  private readonly _arrange = () => this.onResize();

  override _onAdded(): void {
    super._onAdded();
    this.owner.addEventListener(ADD_CHILD, this.onInvalid, this);
    this.initEvent();
    this.onResize();
  }

  onInvalid(child: CultivateDisplayObject): void {
    this._follow(child);
    this.onResize();
  }

  initEvent(): void {
    for (const child of this.owner.childList) this._follow(child);
  }

  abstract onResize(): void;

  /**
   * Removing first keeps a child that is added again from being heard twice. That works because
   * _arrange is one function for the script's whole life.
   */
  private _follow(child: CultivateDisplayObject): void {
    for (const event of [RESIZE, REMOVE_FROME_STAGE]) {
      child.removeEventListener(event, this._arrange);
      child.addEventListener(event, this._arrange);
    }
  }
}
