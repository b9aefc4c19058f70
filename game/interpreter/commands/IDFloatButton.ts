import { rt } from '../../runtime/globals';
import { SFloatButton } from '../../screens/SFloatButton';
import { EventCommand } from './EventCommand';

const FIRST_WITH_CONTROLS = 104;
const ALL = -1;

/** Shows or hides a group of floating controls, or all of them. */
export class IDFloatButton extends EventCommand {
  init(): boolean {
    if (rt.tv.DataVer < FIRST_WITH_CONTROLS) return true;
    rt.tv.canvas.sFloatButton ??= new SFloatButton();
    const show = this._int(0) === 1;
    const group = this.data.Argv.length < 3 ? ALL : this._int(2);
    if (group === ALL) rt.tv.canvas.sFloatButton.setVisible(show);
    else rt.tv.canvas.sFloatButton.showButtonByIndex(group, show);
    return true;
  }
}
