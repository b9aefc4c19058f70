import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { leaveScene, scenes } from '../../runtime/scenes';
import { AUTO_SLOT, frameIn } from '../../saves/OperationFrame';
import { EventCommand } from './EventCommand';

const SAVE = '0';
const LOAD = '1';

/** Saves to a slot or loads from it, as the story wants it. */
export class IMustSaveRead extends EventCommand {
  private _isDone = false;

  init(): void {
    const [what] = this.data.Argv;
    const slot = this._int(1);
    // Written now, the automatic save would lead here again and again.
    if (what !== LOAD || slot !== AUTO_SLOT) rt.tv.system.rwFile.autoSave(this.data);
    if (what === SAVE) rt.operationFrame.DeParseFrameInfo(slot, false);
    if (what === LOAD) this._load(slot);
    else this._isDone = true;
  }

  override finish(): boolean {
    return this._isDone;
  }

  private _load(slot: number): void {
    const { storyList } = rt.tv;
    storyList.follow(this.main, () => this._isDone || !this._isAwaited);
    const isWanted = () => rt.tv.storyList === storyList && this._isAwaited;
    const { operationFrame } = rt;
    const key = operationFrame.keyOf(slot);
    operationFrame.getLocalCloudData(slot, text => {
      const frame = frameIn(text);
      if (frame && operationFrame.isInWork(frame))
        operationFrame.ParseFrameInfo(frame, () => this._goOn(key), isWanted);
      else this._isDone = true;
    });
  }

  private _goOn(key: string): void {
    if (this.data.Argv[2] === '1') host.SAL_removeStorage(key);
    leaveScene(rt.tv.scene);
    rt.tv.scene = new scenes.SGame();
    this._isDone = true;
    // The main story stands where the save has it. Whatever else ran this has no place in it.
    if (this.main === rt.tv.inter) return;
    this.main.event = null;
    this.main.isEnd = true;
  }
}
