import { AudioMgr } from '../../root/AudioMgr';
import { NqCommon } from '../../sal/NqCommon';
import { UIData } from '../file/UIData';

export class CustomItem {
  /** Plays a button's own sound, given by its path, or that of all buttons. The replay of the story has none. */
  static PlaySysBtnSe(look?: { click_se?: string }): void {
    if (NqCommon.isBackStoreView) return;
    const sound = look?.click_se ? UIData.BASE_URL + look.click_se : UIData.BASE_SE_URL;
    AudioMgr.getInstance().playSysSe(sound);
  }
}
