import { DataStore } from '../corePack/data/DataStore';
import type { Term } from '../corePack/data/storyValues';
import { SALInterface } from '../sal/SALInterface';
import { LEventListener } from './LEventListener';
import { LSprite } from './LSprite';
import { type CardPosition, TermIntroduction } from './TermIntroduction';
import { TermModel } from './TermModel';

/** What the queue reads of a text: the numbers of its terms. */
interface TextWithTerms {
  readonly entryNumArray?: readonly number[] | null;
}

/** Introduces the terms of the texts on show, each when the reader first meets it, one card after another. */
export class TermIntroductionList extends LEventListener {
  /** The terms that need no card any more. */
  existedArr: number[];
  /** The cards that wait for their turn. */
  termIntroductionArr: TermIntroduction[] = [];
  /** The cards that have slid in; an empty place stands for one that was taken away. */
  childArr: (TermIntroduction | null)[] = [];
  data: TermIntroduction['data'] | null = null;
  timeout: number | null = null;

  /** Whether the cards of the latest text have their backgrounds. */
  private _loadAllComplete = false;

  constructor() {
    super();
    this.existedArr = [...TermModel.instance.lockedTermArr];
    this.visible = false;
    this.addEventListener(TermIntroductionList.ENTER_FREAM, this._update, this);
  }

  /** Whether `add` would bring a card for this text. */
  checkHasShowTerm(text: TextWithTerms): boolean {
    const terms = text.entryNumArray ?? [];
    return terms.some(index => !this.existedArr.includes(index) && wantsCard(termOf(index)));
  }

  /** Queues cards for the terms of a text that are new to the reader. */
  add(text: TextWithTerms, positionData?: CardPosition | null): void {
    const cards: TermIntroduction[] = [];
    for (const index of text.entryNumArray ?? []) {
      if (this.existedArr.includes(index)) continue;
      this.existedArr.push(index);
      const term = termOf(index);
      if (wantsCard(term)) cards.push(this._makeCard(term));
    }
    if (cards.length === 0) return;
    this.termIntroductionArr.push(...cards);
    this.data ??= cards[0].data;
    this._loadAllComplete = false;
    let missing = cards.length;
    for (const card of cards) {
      card.bg.addEventListener(LSprite.LOAD_COMPLETE, () => {
        if (positionData) card.refreshPositionY(positionData);
        else card.initPos();
        if (--missing === 0) this._loadAllComplete = true;
      });
    }
  }

  /** Takes the cards on show away, and lets those that wait go. */
  disposeAllTermInteroduction(): void {
    this.childArr = this.childArr.map(card => {
      if (card) this.removeChild(card);
      return null;
    });
    this.termIntroductionArr = [];
  }

  /** Drops the cards that wait. */
  clearTermIntroduction(): void {
    for (const card of this.termIntroductionArr) this.removeChild(card);
    this.termIntroductionArr = [];
  }

  clearTimeout(): void {
    SALInterface.SAL_clearTimeout(this.timeout);
    this.timeout = null;
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.clearTimeout();
    super.dispose();
  }

  private _makeCard({ term_name, term_simple_content, term_content }: Partial<Term>): TermIntroduction {
    const card = new TermIntroduction();
    this.addChild(card);
    card.setTextProperties(term_name ?? '', String(term_simple_content || term_content || ''));
    return card;
  }

  private _update(): void {
    const { data, termIntroductionArr: waiting } = this;
    if (!this._loadAllComplete || waiting.length === 0 || this.timeout !== null || !data) return;
    if (this.isAtOnce) {
      this.clearTermIntroduction();
      return;
    }
    // The first card comes at once; while one is on show, the next one keeps its distance.
    const isOnShow = this.childArr.some(card => card !== null && card.alpha > 0);
    if (!isOnShow) this._playNext();
    this.timeout = SALInterface.SAL_setTimeout(() => {
      this.timeout = null;
      if (isOnShow) this._playNext();
    }, data.waitNextTime);
  }

  private _playNext(): void {
    const card = this.termIntroductionArr.shift();
    if (!card) return;
    this.visible = true;
    card.slideIn();
    for (const former of this.childArr) former?.moveUp();
    this.childArr.push(card);
  }
}

/** Looking a term up counts as meeting it. */
function termOf(index: number): Partial<Term> {
  return DataStore.instance.getValue(DataStore.TERM, index);
}

function wantsCard(term: Partial<Term>): boolean {
  return term.term_first_show === 1;
}
