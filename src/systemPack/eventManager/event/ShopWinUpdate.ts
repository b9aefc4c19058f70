/*
 * Updates the named widget if it is a ShopWin; a missing or different widget changes nothing, and
 * the event finishes either way.
 */
import type { ScriptOwner } from '../../interface/CultivateInterface';
import { ShopWin } from '../../ShopWin/ShopWin';
import { BaseEvent } from './BaseEvent';

/** A showcase runs its update scripts once more. */
export class ShopWinUpdate extends BaseEvent<{ alias: string }> {
  override exe(owner: ScriptOwner): void {
    const target = this.widgetIn(owner, this.attribuate.alias);
    if (target instanceof ShopWin) target.updateOnce();
    this.exeFinish();
  }
}
