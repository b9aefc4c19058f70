import type { LDisplayObject } from '../../../../root/LDisplayObject';
import { ShowShakeTargetEnum } from '../../cmdEvent/ShowShakeTargetEnum';
import { type ShakeRequest, ShakeTool } from '../../Shake/ShakeTool';

const { TEXT, THIS_TEXT } = ShowShakeTargetEnum;

/** What stands above the dialogue of a call shakes whenever its texts do. */
export function shakeWithTexts(part: LDisplayObject, [{ sid, targetArr }]: readonly ShakeRequest[]): void {
  if (targetArr.includes(TEXT) || targetArr.includes(THIS_TEXT)) ShakeTool.getInstance().addTarget(part, sid);
}
