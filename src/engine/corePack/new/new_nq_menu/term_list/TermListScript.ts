import { TermModel } from '../../../../root/TermModel';
import { replaceEffectText } from '../../../../utils/textCodes';
import { DataStore } from '../../../data/DataStore';
import { type Term, textOf } from '../../../data/storyValues';
import { NqEvent } from '../../common/NqEvent';
import type { NqInfiniteList } from '../../new_nq_ui/NqInfiniteList';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import { MenuPageScript } from '../MenuPageScript';
import type { TermEntry } from './TermItem';

const UNKNOWN = '？？？';

/** The work's glossary, as far as the reader has met its terms. */
export class TermListScript extends MenuPageScript {
  termData: TermEntry[] = [];

  override onDestory(): void {
    this.termData = [];
  }

  override initView(): void {
    this.fillRows(this._list, row => this.termData[row]);
    this.refreshData();
  }

  override registEvents(): void {
    super.registEvents();
    this.part('bottomExitBtn')?.click(this.handleExit, this);
    this.part('backBtn')?.click(this.showTermList, this);
    this._list.addEventListener(NqEvent.UIEVENT.SELECT_ITEM, this.handleSelectFileItem, this);
  }

  refreshData(): void {
    const met = new Set(TermModel.instance.lockedTermArr);
    this.termData = this._terms.map((term, id) => {
      const lock = met.has(Number(term.index));
      const content = textOf(term.term_simple_content) || textOf(term.term_content);
      return {
        id,
        index: `${id + 1}. `,
        name: lock ? replaceEffectText(term.term_name) : '',
        content: lock ? content : UNKNOWN,
        lock,
      };
    });
    this._list.numItems = this.termData.length;
  }

  /** A term that the reader hasn't met stays a secret. */
  handleSelectFileItem(row: number): void {
    this.playButtonEffect();
    const { id, lock } = this.termData[row];
    if (lock) this.showTermDetil(this._terms[id]);
  }

  showTermDetil({ term_name, term_simple_content, term_content }: Term): void {
    this.owner.writeParts({
      termNameLabel: textOf(term_name),
      termSimpleContentLabel: textOf(term_simple_content || ' '),
      termContentLabel: textOf(term_content),
    });
    this._showDetail(true);
    this.part<NqScrollView>('termDetilSV')?.moveToTop();
  }

  showTermList(): void {
    this.playButtonEffect();
    this._showDetail(false);
  }

  private get _list(): NqInfiniteList {
    return this.part<NqInfiniteList>('fileList')!;
  }

  private get _terms(): Term[] {
    return DataStore.instance.getAllvalue(DataStore.TERM);
  }

  private _showDetail(isShown: boolean): void {
    this.owner.showParts({ termDetilSp: isShown, termScroll: !isShown });
  }
}
