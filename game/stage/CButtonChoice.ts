import type { DButtonIndex } from '../data/DRecords';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { choicePictures } from './choicePictures';

/** On the canvas: under the choice among texts. */
const LEVEL = 3800;

/** The choice among buttons that stand on the scene; what lies between them can still be touched. */
export class CButtonChoice {
  /** The place of the option that was picked; -1 for none yet, and for a choice that was closed. */
  index = -1;
  readonly sp = new OContainer(rt.gGameWidth, rt.gGameHeight);
  private _isWaiting = false;

  constructor() {
    this.sp.setVisible(false);
    this.sp.parent = rt.g;
    this.sp.setIndex(LEVEL);
  }

  /** Options without pictures aren't shown; a choice that has no others is over at once. */
  setupChoice(options: readonly DButtonIndex[]): void {
    this.closeChoice();
    this.index = -1;
    for (const [at, option] of options.entries()) this._show(option, at);
    if (!this.sp.childList.length) return;
    // It may still be fading out with the scene before.
    host.SAL_stopElementAction(this.sp.element);
    this.sp.setAlpha(1);
    this.sp.setVisible(true);
    this._isWaiting = true;
  }

  private _show({ index, x, y }: DButtonIndex, at: number): void {
    const pictures = choicePictures(rt.tv.data.System.Buttons[index]);
    if (!pictures) return;
    const button = new ONButton(...pictures);
    button.setTransparencyFiltering(true);
    button.settle();
    button.addClick(() => this._pick(at));
    this.sp.addChild(button);
    button.setPosition(x, y);
  }

  private _pick(at: number): void {
    this.index = at;
    this.closeChoice();
  }

  isFinish(): boolean {
    return !this._isWaiting;
  }

  closeChoice(): void {
    this.sp.clearChildren();
    this.sp.setVisible(false);
    this._isWaiting = false;
  }

  dispose(): void {
    this.closeChoice();
    this.sp.dispose();
  }
}
