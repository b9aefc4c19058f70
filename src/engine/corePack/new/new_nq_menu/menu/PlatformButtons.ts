import { NqCommon } from '../../../../sal/NqCommon';
import { isOnWorkPage } from '../../../../sal/workPage';
import { CustomItem } from '../../../customUI/CustomItem';
import type { NqSprite } from '../../new_nq_ui/NqSprite';
import type { NqSwitch } from '../../new_nq_ui/NqSwitch';

/** What the reading platform does with a work: share it, and keep it as a favourite or a like of the reader. */
export class PlatformButtons {
  private readonly _showFavor = () => this._showState('collectBtn', NqCommon.bFavor);
  private readonly _showLike = () => this._showState('supportBtn', NqCommon.bLike);

  constructor(private readonly _page: NqSprite) {
    const requests = {
      shareBtn: () => NqCommon.openShare(),
      collectBtn: () => NqCommon.actFavor(),
      supportBtn: () => NqCommon.actLike(),
    };
    // Elsewhere nobody hears of a like or a share.
    if (!isOnWorkPage()) {
      for (const id of [...Object.keys(requests), 'platformRow']) _page.part(id)?.dispose();
      return;
    }
    for (const [id, ask] of Object.entries(requests)) this._initButton(id, ask);
    this._showFavor();
    this._showLike();
    NqCommon.observer.watch('bFavor', this._showFavor);
    NqCommon.observer.watch('bLike', this._showLike);
  }

  dispose(): void {
    NqCommon.observer.removeWatch('bFavor', this._showFavor);
    NqCommon.observer.removeWatch('bLike', this._showLike);
  }

  /** The platform's answer changes the button, not the tap. */
  private _initButton(id: string, ask: () => void): void {
    const button = this._page.part<NqSwitch>(id);
    if (!button) return;
    button.mode = 1;
    button.btnStatus = 0;
    button.click(() => {
      CustomItem.PlaySysBtnSe();
      ask();
    });
  }

  private _showState(id: string, isOn: boolean): void {
    const button = this._page.part<NqSwitch>(id);
    if (button) button.btnStatus = isOn ? 1 : 0;
  }
}
