import { Sensors } from '../../utils/Sensors';
import type { BaseCore } from '../corePack/core/BaseCore';
import type { BaseEvent } from '../corePack/core/cmdEvent/BaseEvent';
import { DataStore } from '../corePack/data/DataStore';
import type { Term } from '../corePack/data/storyValues';
import { STATIC_RES } from '../resources/STATIC_RES';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { wallTime } from '../sal/wallTime';
import { isOnWorkPage } from '../sal/workPage';
import { upper } from '../upper';
import { atLeisure } from '../utils/leisure';
import { across, down } from './designPixels';
import { LAdaptText } from './LAdaptText';
import { LClipList } from './LClipList';
import { LListItem } from './LListItem';
import { LSprite } from './LSprite';
import { PublicWatch } from './PublicWatch';
import { WindowStatic } from './WindowStatic';

/** Lengths in design pixels, from the panel's edges. */
const LAYOUT = {
  panelWidth: 945,
  panelHeight: 651,
  /** Highest panel, as a fraction of the screen. */
  highest: 0.63,
  titleSize: 54,
  titleTop: 45,
  titleWidth: 400,
  /** Room that the title leaves to the close button. */
  titleRight: 55,
  closeRight: 110,
  closeTop: 40,
  closeScale: 0.75,
  textSize: 45,
  textLineHeight: 1.6,
  listTop: 150,
  listBottom: 90,
  /** Width and first height of the list, as fractions of the panel. */
  listWidth: 0.9,
  listHeight: 0.8,
};
const INK = [53, 65, 104];
const BACK_INSETS = [10, 10, 10, 10];
const PANEL_INSETS = [15, 15, 15, 15];
/** Above everything else. */
const TOP = 100000;
/** Told for terms that were only met, in milliseconds. */
const UNLOCK_DURATION = 3000;

/** The window that explains a term of the glossary, and the list of the terms that the reader has met. */
export class TermModel extends LSprite {
  private static _instance: TermModel | null = null;

  private _lockedTermArr: number[] = [];
  private _oneOpenTerm: Term | null = null;
  /** Of the story in which it was asked for. */
  private _core?: BaseCore | null;
  /** Milliseconds since 1970. */
  private _oneTermOpenTime = 0;
  /** A term that was asked for before the window was ready, and what the story was at then. */
  private _awaited: { index: number; command?: BaseEvent | null } | null = null;

  private readonly _modelMask = new LSprite();
  private readonly _modelContainer = new LSprite();
  private readonly _modelIcon = new LSprite();
  private _modelTitle: LAdaptText | null = null;
  private _modelList: LClipList | null = null;
  private _modelListItem: LListItem | null = null;
  private _modelText: LAdaptText | null = null;

  static get instance(): TermModel {
    TermModel._instance ??= new TermModel();
    return TermModel._instance;
  }

  constructor() {
    super();
    this.visible = false;
    const { observe } = PublicWatch.instance;
    observe.watch('showTermModal', this._onShow, this);
    observe.watch('destroyTermModal', this._forget, this);
    observe.watch('translated', this._unlock, this);
    atLeisure(() => this._addPictures());
  }

  /** The terms that the reader has met, in that order. */
  get lockedTermArr(): number[] {
    return this._lockedTermArr;
  }

  /** Takes the list of a save. */
  restore(terms?: number[] | null): void {
    this._lockedTermArr = terms ? [...terms] : [];
  }

  showModal(index: number): void {
    if (!this._modelTitle) {
      this._awaited = { index, command: upper.coreMgr?.core?.current_cmd };
      this._addPictures();
      return;
    }
    const term: Partial<Term> = DataStore.instance.getValue(DataStore.TERM, index);
    if (term.index === undefined) return;
    if (!this.parent) upper.coreMgrFun.addCustomViewChild(this);
    this._oneOpenTerm = term as Term;
    this._oneTermOpenTime = wallTime();
    this.zIndex = TOP;
    this._core = upper.coreMgr?.core;
    NqCommon.holdAutoPlay(this);
    this._showTitle(term.term_name ?? '');
    this._showText(String(term.term_content || term.term_simple_content || ''));
    this.visible = true;
    this._modelList?.setTop(0);
  }

  hideModal(): void {
    this._close();
    if (this._oneOpenTerm && isOnWorkPage()) {
      this._report(this._oneOpenTerm, 1, wallTime() - this._oneTermOpenTime);
    }
  }

  /** It goes with the story that it explains. */
  override __update(): void {
    super.__update();
    if (this.visible && upper.coreMgr?.core !== this._core) this._close();
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = PublicWatch.instance;
    observe.removeWatch('showTermModal', this._onShow);
    observe.removeWatch('destroyTermModal', this._forget);
    observe.removeWatch('translated', this._unlock);
    NqCommon.releaseAutoPlay(this);
    super.dispose();
    this._lockedTermArr = [];
    if (TermModel._instance === this) TermModel._instance = null;
  }

  private _onShow(index: number | 'close'): void {
    if (index !== 'close') {
      this.showModal(index);
      return;
    }
    this._awaited = null;
    this._close();
  }

  private _close(): void {
    this.visible = false;
    NqCommon.releaseAutoPlay(this);
  }

  private _forget(): void {
    this._oneOpenTerm = null;
    this._lockedTermArr = [];
  }

  /** The reader has met a term. */
  private _unlock(term?: Term | null): void {
    if (!term || this._lockedTermArr.includes(Number(term.index))) return;
    if (isOnWorkPage() && !term.term_first_show) this._report(term, 0, UNLOCK_DURATION);
    this._lockedTermArr.push(Number(term.index));
  }

  private _report({ term_name = '' }: Term, is_open: number, event_duration: number): void {
    Sensors.instance.uploadTerm({ term_name, is_open, event_duration });
  }

  /** Begins to build the window, once. */
  private _addPictures(): void {
    if (this._isDispose || this._modelMask.parent) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE: scale } = WindowStatic;
    const { _modelMask: mask, _modelContainer: panel, _modelIcon: icon } = this;
    mask.sizeGrid(BACK_INSETS, SCREEN_WIDTH, SCREEN_HEIGHT);
    panel.sizeGrid(PANEL_INSETS, LAYOUT.panelWidth * scale, LAYOUT.panelHeight * scale);
    icon.scale = LAYOUT.closeScale * scale;
    this.addChild(mask);
    mask.addChild(panel);
    panel.addChild(icon);
    for (const part of [mask, panel, icon]) {
      // Its listeners also keep touches from the story below.
      SALInterface.SAL_addTouchDown(part.container, endQuickSkip);
      SALInterface.SAL_addTouchUp(part.container, ignoreTouch);
      part.mouseEnable = true;
    }
    SALInterface.SAL_addTouchMove(this.container, ignoreTouch);
    mask.addEventListener(LSprite.CLICK, this.hideModal, this);
    icon.addEventListener(LSprite.CLICK, this.hideModal, this);
    this._load(mask, 'maskBackground.png');
    this._load(panel, 'modelBackground.png');
    this._load(icon, 'closeIcon.png');
  }

  private _load(part: LSprite, file: string): void {
    part.addEventListener(LSprite.LOAD_COMPLETE, this._onPicture, this);
    // A missing picture must not keep the words from the reader.
    part.addEventListener(LSprite.LOAD_ERROR, this._onPicture, this);
    part.src = STATIC_RES.get(`engine/termUI/${file}`);
  }

  /** The layout needs the sizes of all three pictures. */
  private _onPicture(): void {
    const parts = [this._modelMask, this._modelContainer, this._modelIcon];
    if (this._modelTitle || !parts.every(part => part.loadComplete)) return;
    this._build();
    const { _awaited: awaited } = this;
    this._awaited = null;
    // Who has read on meanwhile doesn't want it any more.
    if (awaited && upper.coreMgr?.core?.current_cmd === awaited.command) this.showModal(awaited.index);
  }

  private _build(): void {
    const { SCREEN_WIDTH, BASE_RATIO_SCALE: scale } = WindowStatic;
    const panel = this._modelContainer;
    const width = LAYOUT.panelWidth * scale;
    const listWidth = width * LAYOUT.listWidth;
    this._modelIcon.x = across(LAYOUT.panelWidth - LAYOUT.closeRight);
    this._modelIcon.y = down(LAYOUT.closeTop);
    panel.x = (SCREEN_WIDTH - width) / 2 / SCREEN_WIDTH;

    const title = new LAdaptText('', INK, Math.floor(LAYOUT.titleSize * scale));
    title.y = down(LAYOUT.titleTop);
    const text = new LAdaptText('', INK, Math.floor(LAYOUT.textSize * scale));
    text.lineHeight = LAYOUT.textLineHeight;
    text.maxWidth = listWidth;
    const item = new LListItem();
    item.itemWidth = listWidth;
    item.addChild(text);
    const list = new LClipList(listWidth, LAYOUT.panelHeight * scale * LAYOUT.listHeight);
    list.x = (width - listWidth) / 2 / SCREEN_WIDTH;
    list.y = down(LAYOUT.listTop);
    list.addItem(item);
    list.addEventListener(LSprite.DOWN, endQuickSkip);
    panel.addChild(title);
    panel.addChild(list);
    this._modelTitle = title;
    this._modelText = text;
    this._modelListItem = item;
    this._modelList = list;
  }

  private _showTitle(name: string): void {
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const title = this._modelTitle!;
    title.text = name;
    title.convertEffectText(LAYOUT.titleWidth * scale);
    title.showAllText();
    const room = Math.abs(LAYOUT.panelWidth * scale - title.width) - LAYOUT.titleRight * scale;
    title.x = room / 2 / WindowStatic.SCREEN_WIDTH;
  }

  /** The panel grows with the text; one that is too long for the highest panel scrolls. */
  private _showText(content: string): void {
    const { SCREEN_HEIGHT, BASE_RATIO_SCALE: scale } = WindowStatic;
    const [text, item, list] = [this._modelText!, this._modelListItem!, this._modelList!];
    text.text = content;
    text.showAllText();
    item.itemHeight = text.height;
    const around = (LAYOUT.listTop + LAYOUT.listBottom) * scale;
    const height = Math.min(text.height + around, LAYOUT.highest * SCREEN_HEIGHT);
    this._modelContainer.sizeGrid(PANEL_INSETS, LAYOUT.panelWidth * scale, height);
    this._modelContainer.y = (SCREEN_HEIGHT - height) / 2 / SCREEN_HEIGHT;
    list.resize(item.itemWidth, height - around);
    list.drawItems();
  }
}

function ignoreTouch(): void {}

function endQuickSkip(): void {
  NqCommon.setQuickSkipEnd();
}
