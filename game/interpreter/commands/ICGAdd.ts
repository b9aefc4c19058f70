import { hasFileItem } from '../../runtime/files';
import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import { type Scene, scenes } from '../../runtime/scenes';
import { EventCommand } from './EventCommand';

/** Puts a picture into the gallery. On phones the reader may share it at once. */
export class ICGAdd extends EventCommand {
  private _view: Scene | undefined;

  init(): boolean {
    const { other } = rt.tv.system;
    other.addCG(this._int(0));
    other.saveData();
    const entry = rt.tv.data.System.CG.cglist[this._int(0)];
    if (!entry || entry.cgpath.IsNil || !GloableData.getInstance().isMobile()) return false;
    if (!hasFileItem(`Graphics/Background/${entry.cgpath}`)) return true;
    this._view = new scenes.TempSCG(entry.message, entry.cgpath.name);
    rt.tv.scene = this._view;
    return false;
  }

  override finish(): boolean {
    return rt.tv.scene !== this._view;
  }
}
