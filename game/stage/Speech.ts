import type { ODisplayObject } from '../display/ODisplayObject';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { CButtonChoice } from './CButtonChoice';
import { CMessage } from './CMessage';
import { CTextChoice } from './CTextChoice';

/** On the canvas; higher ones lie above lower ones. */
const MESSAGE_DEPTH = 3200;
const MESSAGE_BOXES = 3;

/** What somebody tells and asks with: the message boxes, and the choices of either kind. */
export class Speech {
  readonly message: readonly CMessage[];
  /** The message box in use. */
  msgIndex = 0;
  readonly ButtonChoice: CButtonChoice;
  readonly TextChoice: CTextChoice;

  /** Whoever breaks in on the story has one of his own. */
  constructor(readonly speaker: object | null = null) {
    this.message = Array.from({ length: MESSAGE_BOXES }, (_, index) => {
      const box = new CMessage();
      box.setLevel(MESSAGE_DEPTH + index);
      box.msgBoxFadeOut();
      return box;
    });
    this.ButtonChoice = new CButtonChoice();
    this.TextChoice = new CTextChoice();
  }

  private get _views(): ODisplayObject[] {
    return [...this.message.map(({ view }) => view), this.ButtonChoice.sp, this.TextChoice.sp];
  }

  /** Out of sight and out of reach, and otherwise as it is. */
  setAside(): void {
    for (const { element } of this._views) host.SAL_removeElement(rt.g, element);
  }

  comeBack(): void {
    for (const view of this._views) view.setIndex(view.index);
  }

  /** The stage is emptied. */
  clear(): void {
    this.closeChoices();
    for (const box of this.message) {
      box.megboxClear();
      box.msgBoxFadeOut();
    }
  }

  closeChoices(): void {
    this.TextChoice.closeChoice();
    this.ButtonChoice.closeChoice();
  }

  dispose(): void {
    for (const part of [...this.message, this.ButtonChoice, this.TextChoice]) part.dispose();
  }
}
