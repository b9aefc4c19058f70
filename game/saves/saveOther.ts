import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { keepText } from '../runtime/keepText';

/** What the reader has met of the galleries, by the numbers of their entries. */
export class saveOther {
  cg_index: number[] = [];
  bgm_index: number[] = [];
  /** What waits until the lists have been read. */
  private readonly _waiting: (() => void)[] = [];
  private _isLoading = false;

  addCG(index: number): void {
    this.loadData(() => {
      if (!this.cg_index.includes(index)) this.cg_index.push(index);
    });
  }

  addBGM(index: number): void {
    this.loadData(() => {
      if (!this.bgm_index.includes(index)) this.bgm_index.push(index);
    });
  }

  /** What was added before is kept, too. */
  saveData(): void {
    if (this._isLoading) {
      this._waiting.push(() => this.saveData());
      return;
    }
    keepText(keyOf('SCGItem'), textOf(this.cg_index));
    keepText(keyOf('SBGMItem'), textOf(this.bgm_index));
  }

  /** Reads both lists anew: another reader may have come. What the last reading has led to is kept before the next. */
  loadData(done?: () => void): void {
    if (this._isLoading) {
      this._waiting.push(() => this.loadData(done));
      return;
    }
    this._isLoading = true;
    rt.sLoading?.showMask();
    host.SALlocalStorage.getItem(keyOf('SBGMItem'), bgm => {
      host.SALlocalStorage.getItem(keyOf('SCGItem'), cg => {
        this.bgm_index = listIn(bgm);
        this.cg_index = listIn(cg);
        rt.sLoading?.hideMask();
        done?.();
        this._isLoading = false;
        for (const next of this._waiting.splice(0)) next();
      });
    });
  }
}

const keyOf = (gallery: string) => gallery + GloableData.getInstance().savekey;
const textOf = (list: readonly number[]) => list.map(entry => `${entry}|`).join('');

function listIn(text: string | null | undefined): number[] {
  const entries = (text ?? '').split('|').map(entry => Number.parseInt(entry, 10));
  return entries.filter(entry => !Number.isNaN(entry));
}
