import { keepMutes } from '../../../root/mutedSounds';
import { NqCommon } from '../../../sal/NqCommon';
import { isOnWorkPage } from '../../../sal/workPage';
import { NqScript } from '../components/NqScript';
import type { NqSwitch } from '../new_nq_ui/NqSwitch';

/** A page with switches for what the reader sets. Each of them stands as "switch" in a part of its own. */
export abstract class SwitchScript extends NqScript {
  /** Shows the settings of this moment, and follows the reader's finger from now on. */
  protected _initSwitches(): void {
    // Elsewhere nobody counts the readers.
    this.owner.showParts({ choseProportionBtn: isOnWorkPage() });
    const taps = { autoReadBtn: this.handleAutoRead, choseProportionBtn: this.handleChoseProportion };
    const presses = {
      backgroundMusicBtn: this.handleChangeBgMusic,
      effectMusicBtn: this.handleChangeEffectMusic,
      voiceMusicBtn: this.handleChangeVoiceMusic,
    };
    for (const [id, tap] of Object.entries(taps)) this._switchOf(id)?.click(tap, this);
    for (const [id, press] of Object.entries(presses)) this._switchOf(id)?.touchDown(press, this);
    this._showSettings();
  }

  handleAutoRead(): void {
    this.playButtonEffect();
    NqCommon.setAutoPlayStory(this._switchOf('autoReadBtn')?.btnStatus === 1);
  }

  /** How many readers have chosen each option. */
  handleChoseProportion(): void {
    this.playButtonEffect();
    NqCommon.setDiffProp(this._switchOf('choseProportionBtn')?.btnStatus === 1);
  }

  handleChangeBgMusic(): void {
    this._switchSound('muteMusic');
  }

  handleChangeEffectMusic(): void {
    this._switchSound('muteEffect');
  }

  handleChangeVoiceMusic(): void {
    this._switchSound('muteVoice');
  }

  private _switchSound(name: 'muteMusic' | 'muteEffect' | 'muteVoice'): void {
    this.playButtonEffect();
    NqCommon[name] = !NqCommon[name];
    keepMutes();
    this._showSettings();
  }

  private _showSettings(): void {
    const states = {
      autoReadBtn: NqCommon.bAutoPlayStory,
      choseProportionBtn: NqCommon.isShowDiffProp,
      backgroundMusicBtn: !NqCommon.muteMusic,
      effectMusicBtn: !NqCommon.muteEffect,
      voiceMusicBtn: !NqCommon.muteVoice,
    };
    for (const [id, isOn] of Object.entries(states)) {
      const control = this._switchOf(id);
      if (control) control.btnStatus = isOn ? 1 : 0;
    }
  }

  private _switchOf(id: string): NqSwitch | undefined {
    return this.part(id)?.part<NqSwitch>('switch');
  }
}
