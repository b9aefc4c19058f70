import { Ease } from '../../../root/Ease';
import { Tween } from '../../../root/Tween';
import { SALInterface } from '../../../sal/SALInterface';
import type { EndingData } from '../../core/TheEnd/EndView';
import { CustomUIStatic } from '../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../customMenuUI/func/CustomFunc';
import { startOver } from '../../startOver';
import { NqScript } from '../components/NqScript';
import type { NqSprite } from '../new_nq_ui/NqSprite';

/** Milliseconds that the buttons take to come up, and how much is seen of them at first. */
const COMING = 1000;
const FAINT = 0.3;

/** The page after a chapter that is no ending: its name, and what there still is to find. */
export class NoFinishEndingScript extends NqScript {
  override onAddToStage(): void {
    this.initView();
    this.registEvents();
  }

  initView(): void {
    const { screenShot, endInfo } = this._data;
    const picture = this.part('screenShotSp');
    if (picture) picture.src = screenShot;
    this.owner.writeParts({ chapterNameLabel: this._chapterName, chapterSimpLabel: endInfo.tips ?? '' });
  }

  registEvents(): void {
    this.part('choseBackBtn')?.click(this.handleChoseBack, this);
    this.part('rebackBtn')?.click(this.handleRebackBtn, this);
    for (const id of ['choseBackBtn', 'rebackBtn']) this._bringUp(this.part(id));
  }

  /** Shows the choices to go back to, above this page. */
  handleChoseBack(): void {
    this.playButtonEffect();
    CustomFunc.instance.observe.notice(CustomUIStatic.STORE_BACK_VIEW, 1);
  }

  /** Starts the work over. */
  handleRebackBtn(): void {
    startOver(this.owner);
  }

  /** Readers who tap to read on have their finger there: a button takes no taps until it has come. */
  private _bringUp(button?: NqSprite): void {
    if (!button) return;
    button.touchEable = false;
    button.alpha = FAINT;
    Tween.get(button).to({ alpha: 1 }, COMING, Ease.quadOut);
    SALInterface.SAL_setTimeout(() => {
      if (!button.isDispose) button.touchEable = true;
    }, COMING);
  }

  protected get _data(): EndingData {
    return this.owner.showPageEvt!.argv as EndingData;
  }

  protected get _chapterName(): string {
    return this._data.chapterInfo?.chapter_name ?? '';
  }
}
