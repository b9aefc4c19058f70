import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { keepText, readKept } from '../runtime/keepText';
import { TroubleNotice } from '../runtime/TroubleNotice';

/** Where the entries lie that a reader has met. */
export const PICTURES = (savekey: string) => `SCGItem${savekey}`;
export const MUSIC = (savekey: string) => `SBGMItem${savekey}`;

const savekeyNow = () => GloableData.getInstance().savekey;

/** What the reader has met of the galleries, by the numbers of their entries. */
export class saveOther {
  cg_index: number[] = [];
  bgm_index: number[] = [];
  /** Whose they are. */
  private _savekey = '';
  /** What waits until the lists have been read. */
  private readonly _waiting: (() => void)[] = [];
  private _isLoading = false;
  private readonly _notice = new TroubleNotice('图鉴保存失败，下次可能会丢失。');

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
    const isKept = [
      keepText(PICTURES(this._savekey), textOf(this.cg_index)),
      keepText(MUSIC(this._savekey), textOf(this.bgm_index)),
    ];
    this._notice.note(!isKept.includes(false));
  }

  /** Reads both lists anew: another reader may have come. What the last reading has led to is kept before the next. */
  loadData(done?: () => void, savekey = savekeyNow()): void {
    if (this._isLoading) {
      this._waiting.push(() => this.loadData(done, savekey));
      return;
    }
    this._isLoading = true;
    rt.sLoading?.showMask();
    readKept([MUSIC(savekey), PICTURES(savekey)], (bgm, cg) => {
      this._savekey = savekey;
      this.bgm_index = listIn(bgm);
      this.cg_index = listIn(cg);
      rt.sLoading?.hideMask();
      done?.();
      this._isLoading = false;
      for (const next of this._waiting.splice(0)) next();
    });
  }
}

const textOf = (list: readonly number[]) => list.map(entry => `${entry}|`).join('');

function listIn(text: string): number[] {
  const entries = text.split('|').map(int);
  return entries.filter(entry => !Number.isNaN(entry));
}

/** One list with the entries that only another one has behind its own. */
export const withEntriesOf = (own: string, others: string) =>
  textOf([...new Set([...listIn(own), ...listIn(others)])]);
