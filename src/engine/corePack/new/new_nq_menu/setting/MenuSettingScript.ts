import { startOver } from '../../../startOver';
import { NqEvent } from '../../common/NqEvent';
import { SwitchScript } from '../SwitchScript';

/** The page of settings. */
export class MenuSettingScript extends SwitchScript {
  override onAddToStage(): void {
    this._initSwitches();
    this.part('exitBtn')?.click(this.handleExit, this);
    this.part('reback')?.click(this.reback, this);
  }

  /** Back to the menu's first page. */
  handleExit(): void {
    this.playButtonEffect();
    this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, 'menu_view');
  }

  /** Starts the work over. */
  reback(): void {
    startOver(this.owner);
  }
}
