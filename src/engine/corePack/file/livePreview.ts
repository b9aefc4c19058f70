import { PublicWatch } from '../../root/PublicWatch';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { type Confirm, CoreObserver } from '../CoreObserver';
import type { LivePreviewRecord } from '../core/ViewManager';
import type { ChapterDetail } from '../createScript/chapterScript';
import { ScriptDataMgr } from '../createScript/ScriptDataMgr';
import { DataStore } from '../data/DataStore';
import { ChapterInfoList } from './ChapterInfoList';
import { FileMap } from './FileMap';
import type { LoadWorkFile } from './LoadWorkFile';
import { brokenFile, describeFailure } from './loadFailure';
import { RoleList } from './RoleList';
import { getRequestCommonUI, getRequestPlayUI, getRequestUi } from './uiDescriptions';

/** The node at which an author points. */
export interface PointedNode {
  sid?: string;
  /** The authoring tool's own id of the node. */
  iid?: string;
  /** 2: among the earlier messages of a chat. */
  isOtherView?: number;
}

/** What the editor says of its live preview. */
export interface EditorMessage {
  /** "realInit": another chapter; "changePreviewData": another node. */
  name: string;
  chapterId: string;
  data?: PointedNode;
}

export const IN_HISTORY = 2;
const BESIDE_STORY = 1;

/** Between two chapters in quick succession, in milliseconds. */
const PAUSE = 100;

/** A node whose pictures take longer is shown without them, in milliseconds. */
const PATIENCE = 1000;

/** Brings the chapter that an author is writing onto the stage, and reads anew what he changes. */
export class LivePreview {
  /** The chapter that the editor has named last, until it's read. */
  private _wanted?: string;
  /** The chapter that is being read, and the one on the stage. */
  private _coming?: string;
  private _shown?: string;
  /** The node that the editor has named since; it waits for its chapter. */
  private _pointed?: EditorMessage;
  private _readings = 0;
  private _fault?: Confirm;
  private _isDisposed = false;
  private readonly _onMessage = ({ data }: { data: EditorMessage }) => {
    if (data.name === 'realInit') this._want(String(data.chapterId ?? ''));
  };

  constructor(private readonly _loader: LoadWorkFile) {}

  /** Follows the editor. */
  init(): void {
    PublicWatch.instance.observe.watch(PublicWatch.REAL_VIEW_DATA, this._onMessage);
  }

  dispose(): void {
    PublicWatch.instance.observe.removeWatch(PublicWatch.REAL_VIEW_DATA, this._onMessage);
    this._isDisposed = true;
    this._wanted = undefined;
    this._readings++;
  }

  /** Reads the chapter that was named last and shows it, once there is a stage. */
  async refresh(): Promise<void> {
    const chapterId = this._wanted;
    if (!chapterId || this._coming || !upper.coreMgr?.MLCanvas) return;
    this._wanted = undefined;
    this._coming = chapterId;
    this._shown = undefined;
    let node: EditorMessage | undefined;
    try {
      await this._bring(chapterId);
      node = this._pointedIn(chapterId) ?? (await lastNodeOf(chapterId));
      this._shown = chapterId;
    } catch (error) {
      if (this._isDisposed) return;
      this.report(error, this._pointedIn(chapterId) ?? { name: 'realInit', chapterId });
    }
    this._coming = undefined;
    if (this._wanted) SALInterface.SAL_setTimeout(() => void this.refresh(), PAUSE);
    else if (node) send(node);
  }

  /**
   * Whether a node that the editor has named can't be shown yet, because another chapter is on the stage. It's named
   * again as soon as its own is there.
   */
  holdsBack(message: EditorMessage): boolean {
    this._clearFault();
    const chapterId = String(message.chapterId);
    if (!this._coming && !this._wanted && this._shown === chapterId && upper.coreMgr?.core) return false;
    if ((this._wanted ?? this._coming) !== chapterId) this._want(chapterId);
    this._pointed = message;
    return true;
  }

  /**
   * Shows a node on a core of its own, in whatever mode the chapter has by now. The node before stays until the new one stands,
   * and nothing of it is left then.
   */
  async show(record: LivePreviewRecord): Promise<void> {
    try {
      const detail = await this.refreshMainData();
      if (!detail) return;
      const reading = this._readings;
      const { createCore, getGameView } = upper.coreMgrFun;
      const core = createCore(getGameView(), this._loader.getCore(detail.chapter_id), detail);
      const { cmdMgr } = core;
      cmdMgr.viewMgr.visible = false;
      try {
        await Promise.race([cmdMgr.restoreRealData(record), pause(PATIENCE)]);
        if (reading !== this._readings) return;
        cmdMgr.viewMgr.visible = true;
        upper.coreMgr?.setCurrentCore(core);
      } finally {
        if (upper.coreMgr?.core !== core) core.dispose();
      }
    } catch (error) {
      this.report(error, record as EditorMessage);
    }
  }

  /** Reads anew what an author changes most, and answers the chapter; nothing when something newer has come meanwhile. */
  async refreshMainData(
    chapterId = ChapterInfoList.instance.curChapterId,
  ): Promise<ChapterDetail | undefined> {
    const reading = ++this._readings;
    const [files, roles, detail, values] = await Promise.all([
      ScriptDataMgr.getFileMap(),
      ScriptDataMgr.getRoleList(),
      ScriptDataMgr.getChapterDataById(chapterId),
      ScriptDataMgr.getValuse(),
    ]);
    if (reading !== this._readings) return undefined;
    // What is lost on the way takes nothing from the screen.
    if (hasContent(files)) FileMap.instance.init(files);
    if (hasContent(roles)) RoleList.instance.init(roles);
    if (hasContent(values)) DataStore.instance.init(values);
    upper.coreMgrFun.initProgress();
    if (!detail) throw brokenFile(`chapter_${chapterId}.bin`);
    const chapters = ChapterInfoList.instance;
    chapters.addChapterDetail({ ...chapters.getChapterInfo(chapterId)?.record, ...detail });
    const { expressionId, expression } = chapters.getChapterInfo(chapterId)!;
    const before = upper.coreMgr?.core?.chapter_expression;
    if (JSON.stringify(expression) !== JSON.stringify(before)) await getRequestUi(expressionId, chapterId);
    return reading === this._readings ? detail : undefined;
  }

  /** Tells the author what can't be shown, until the editor's next message. */
  report(error: unknown, message: EditorMessage): void {
    const text = describeFailure(error);
    console.error(`live preview: ${text}`);
    upper.renderDataMgr?.forget();
    this._clearFault();
    this._fault = CoreObserver.instance.confirm(
      '提示',
      text,
      '重试',
      '',
      () => send(message),
      () => {},
    );
  }

  private _want(chapterId: string): void {
    this._clearFault();
    this._readings++;
    this._wanted = chapterId;
    this._pointed = undefined;
    void this.refresh();
  }

  private async _bring(chapterId: string): Promise<void> {
    upper.coreMgrFun.resetSceneButton();
    await this._loader.loadAsyncData();
    await Promise.all([getRequestCommonUI(), getRequestPlayUI()]);
    await this._loader.showChapter(chapterId);
    upper.coreMgr?.core?.onRealViewInit();
  }

  private _pointedIn(chapterId: string): EditorMessage | undefined {
    return String(this._pointed?.chapterId) === chapterId ? this._pointed : undefined;
  }

  private _clearFault(): void {
    if (this._fault) this._fault.show = false;
    this._fault = undefined;
  }
}

function send(data: EditorMessage): void {
  PublicWatch.instance.observe.notice(PublicWatch.REAL_VIEW_DATA, { data });
}

const pause = (time: number) => new Promise<void>(end => SALInterface.SAL_setTimeout(end, time));

const hasContent = (file?: object | null): boolean => Boolean(file && Object.keys(file).length > 0);

/** What an author is writing is at the end, as a rule. A chapter without nodes has none. */
async function lastNodeOf(chapterId: string): Promise<EditorMessage | undefined> {
  const detail = await ScriptDataMgr.getChapterDataById(chapterId);
  if (!detail) throw brokenFile(`chapter_${chapterId}.bin`);
  const last = detail.cmd_sequence_list.at(-1);
  if (!last) return undefined;
  const data = { iid: last.i_id, isOtherView: BESIDE_STORY, sid: last.s_id };
  return { name: 'changePreviewData', chapterId, data };
}
