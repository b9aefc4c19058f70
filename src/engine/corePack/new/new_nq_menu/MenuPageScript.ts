import { NqEvent } from '../common/NqEvent';
import { NqScript } from '../components/NqScript';

/** A page of the menu from which the reader goes back to the first one. */
export abstract class MenuPageScript extends NqScript {
  override onAddToStage(): void {
    this.initView();
    this.registEvents();
  }

  abstract initView(): void;

  registEvents(): void {
    this.item('exitBtn')?.click(this.handleExit, this);
    this.item('backUpBtn')?.click(this.handleBackUpView, this);
  }

  handleBackUpView(): void {
    this.playButtonEffect();
    this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, 'menu_view');
  }

  handleExit(): void {
    this.handleBackUpView();
  }
}
