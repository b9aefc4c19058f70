import type { EndingData } from '../../core/TheEnd/EndView';
import { CustomUIStatic } from '../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../customMenuUI/func/CustomFunc';
import { startOver } from '../../startOver';
import { NqScript } from '../components/NqScript';
import type { NqLabel } from '../new_nq_ui/NqLabel';

/** The page after a chapter that is no ending: its name, and what there still is to find. */
export class NoFinishEndingScript extends NqScript {
  override onAddToStage(): void {
    this.initView();
    this.registEvents();
  }

  initView(): void {
    const { screenShot, endInfo } = this._data;
    const picture = this.item('screenShotSp');
    if (picture) picture.src = screenShot;
    this._write('chapterNameLabel', this._chapterName);
    this._write('chapterSimpLabel', endInfo.tips);
  }

  registEvents(): void {
    this.item('choseBackBtn')?.click(this.handleChoseBack, this);
    this.item('rebackBtn')?.click(this.handleRebackBtn, this);
  }

  /** Shows the choices to go back to, above this page. */
  handleChoseBack(): void {
    this.playButtonEffect();
    CustomFunc.instance.observe.notice(CustomUIStatic.STORE_BACK_VIEW, 1);
  }

  /** Starts the work over. */
  handleRebackBtn(): void {
    this.playButtonEffect();
    startOver(this.owner);
  }

  protected get _data(): EndingData {
    return this.owner.showPageEvt!.argv as EndingData;
  }

  protected get _chapterName(): string {
    return this._data.chapterInfo?.chapter_name ?? '';
  }

  protected _write(id: string, text?: string): void {
    const label = this.item<NqLabel>(id);
    if (label) label.text = text ?? '';
  }
}
