import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import { LListItem } from '../../../root/LListItem';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { BaseCore } from '../../core/BaseCore';
import type { ShowTextDiff } from '../../core/cmdEvent/ShowTextDiff';
import type { SwitchChapterList } from '../../core/cmdEvent/SwitchChapterList';
import type { CorePath } from '../../core/rebuild/readerPath';
import { getCoreClass } from '../../coreLifecycle';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { copyOf } from '../../data/storyValues';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import type { ChoicePoint } from './choicePoints';
import { chooseAnew } from './chooseAnew';
import { createEarlierCore, giveLooksBack } from './earlierCore';

/** An earlier choice, alive: the story as it stood there, in a core of its own, with the options to choose from again. */
export class EndingRestoreUI extends LListItem {
  restoreData: ChoicePoint | null;
  /** Whether its chapter has come. */
  isInit = false;
  core: BaseCore | null = null;
  private readonly _restoreWidth: number;
  private readonly _restoreHeight: number;
  private _sp: LSprite | null = null;
  private _isChosen = false;

  /** Its size is in screen pixels. */
  constructor(record: ChoicePoint, width = WindowStatic.SCREEN_WIDTH, height = WindowStatic.SCREEN_HEIGHT) {
    super();
    this.restoreData = record;
    this._restoreWidth = width;
    this._restoreHeight = height;
  }

  getWidth(): number {
    return this._restoreWidth * this.scaleX;
  }

  getHeight(): number {
    return this._restoreHeight * this.scaleY;
  }

  initData(detail: ChapterDetail, way: CorePath): void {
    if (this.isInit || !this.restoreData) return;
    this.isInit = true;
    const mode = ChapterInfoList.instance.getChapterInfo(this.restoreData.chapterId)?.expressionId;
    this.draw(Number(mode), detail, way);
  }

  /** Builds the screen of the choice in the mode of its chapter. */
  draw(mode: number, detail: ChapterDetail, way: CorePath): void {
    const coreClass = getCoreClass(mode);
    if (!coreClass || !this.restoreData) return;
    const record = copyOf(this.restoreData);
    const screen = new LSprite();
    this._sp = screen;
    this.addChild(screen);
    const core = createEarlierCore(screen, coreClass, detail, way, record.dataStore);
    this.core = core;
    const offer = () => {
      if (!this._isDispose) this._offer(core, record.curSid);
    };
    core.restore({ ...record, $config: { isLastCmd: true } } as ChoicePoint, true)?.then(offer);
  }

  /** The reader has chosen: the story goes on from here. */
  gotoNext(selectIndex: number, titles: string[], isChapter = false): void {
    const record = this.restoreData;
    if (!record || this._isChosen) return;
    this._isChosen = true;
    chooseAnew(record, { selectIndex, titles, isChapter });
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.restoreData = null;
    this.core?.dispose();
    this.core = null;
    this._sp = null;
    super.dispose();
    giveLooksBack();
  }

  private _offer(core: BaseCore, sid: string): void {
    this._sp!.mouseEnable = true;
    const node = core.getCmd(sid);
    const choice = node?.core?.[0];
    if (!node) return;
    core.setCurrentSq(node);
    if (choice?.code === ScriptCode.SHOW_TEXT_DIFF) this._offerOptions(core, choice as ShowTextDiff);
    else if (node.getAfterChapterList) this._offerChapters(core, node.getAfterChapterList);
  }

  private _offerOptions(core: BaseCore, choice: ShowTextDiff): void {
    const titles = choice.data.map(({ title }) => title ?? '');
    choice.isSaveDiffRestore = false;
    choice.selectedCallBack = option => this.gotoNext(option, titles);
    // On the page of a picture book earlier choices are only looked at.
    const options = core.cmdMgr.viewMgr.diffButtonMgr;
    if (options && 'isClick' in options) options.isClick = true;
  }

  private _offerChapters(core: BaseCore, list: SwitchChapterList): void {
    const titles = list.data.map(({ title }) => title ?? '');
    list.addFinishCallBack(() => {
      if (list.data[list.selectIndex]?.chapterId) this.gotoNext(list.selectIndex, titles, true);
    });
    // Articles offer them with their page.
    if (core.coreType !== CoreType.ARTICLE_CORE) core.runEvent(list);
  }
}
