import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';

/** Under this key the device keeps, for all works, what the reader has switched off. */
const KEPT_AS = 'muted_sounds';
const SWITCHES = ['muteMusic', 'muteEffect', 'muteVoice'] as const;

/** The reader has switched sounds on or off: it holds until he does it again, also after a reload. */
export function keepMutes(): void {
  const muted = SWITCHES.filter(name => NqCommon[name]);
  SALInterface.SAL_setStorage(KEPT_AS, muted.join());
}

export function takeUpMutes(): void {
  SALInterface.SAL_getStorage(KEPT_AS, text => {
    for (const name of SWITCHES) if (text?.includes(name)) NqCommon[name] = true;
  });
}
