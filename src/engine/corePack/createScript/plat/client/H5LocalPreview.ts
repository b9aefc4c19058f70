/*
 * Asks the editor around the player for a work's files and matches its later answers to the
 * callbacks that wait for them. A request goes out under a fresh callback name. The editor repeats
 * that name in its answer, which is how the answer finds its callback in the waiting map. Requests
 * and answers travel as JSON text, through window messages or through the desktop channel, and
 * both ways in meet in one receiver. The same receiver passes live preview data and record
 * commands on to `PublicWatch`. The constructor starts the listening and `dispose` ends it.
 */
import {
  embeddingOrigin,
  embeddingWindow,
  hearMessages,
  type WindowMessage,
} from '../../../../../preview/embedding';
import { PublicWatch } from '../../../../root/PublicWatch';
import { NqCommon } from '../../../../sal/NqCommon';
import { createId } from '../../../../utils/codec';
import type { ValuesFile } from '../../../data/DataStore';
import type { ChapterListFile } from '../../../file/ChapterInfoDetail';
import type { FileMapFile } from '../../../file/FileMap';
import type { RoleListFile } from '../../../file/RoleList';
import type { WorkInfoFile } from '../../../file/workInfo';
import type { ChapterDetail } from '../../chapterScript';
import type { Deliver, PreviewStart } from '../../IGamePrivewData';
import { H5Preview } from '../H5Preview';

const FILE = 'getFile';
const LIVE_PREVIEW = 'realPreview';
const LIVE_DATA = 'realData';
const RECORD = 'isRecord';
const CHAPTER = 'chapterDataById';
/** The desktop editor's channel. */
const CHANNEL = 'client_real_preview';

/**
 * A status that isn't listed here, such as "stop", raises no notice.
 */
const RECORD_NOTICES = new Map([
  ['start', PublicWatch.START_RECORD],
  ['pause', PublicWatch.PAUSE_RECORD],
  ['end', PublicWatch.END_RECORD],
]);

/** What the player asks the editor for. */
interface EditorRequest {
  key: string;
  data: { name: string; id?: string };
  callBackName?: string;
  id?: string;
}

/** The editor's answers repeat the request; its own commands name themselves in `key`. */
interface EditorMessage {
  key?: string;
  target?: Partial<EditorRequest> & { status?: string };
  data?: unknown;
}

type ChannelListener = (event: unknown, text: unknown) => void;

/** The desktop editor's message object on `windowInfo`. */
interface EditorChannel {
  on(channel: string, listener: ChannelListener): void;
  removeEventListener(channel: string, listener: ChannelListener): void;
  sendToHost(text: string): void;
}

/**
 * Gets a work's files from the editor around the player, saved or not; what the editor can't hand over comes from
 * the service. The editor is the page that embeds the player's, or the desktop application.
 */
export class H5LocalPreview extends H5Preview {
  readonly id = createId();
  private readonly _channel?: EditorChannel;
  /**
   * Callbacks by callback name. An entry lives from just before its request is sent until its
   * first answer, or until the sending fails.
   */
  private readonly _waiting = new Map<string, Deliver<unknown>>();
  private _stopHearing?: () => void;
  /**
   * Kept in a field because `removeEventListener` needs the very function that was given to `on`.
   */
  private readonly _onChannel: ChannelListener = (_event, text) => this.reciveMsg(text);

  constructor(
    private readonly _start: PreviewStart,
    private readonly _isDesktop = false,
  ) {
    super(_start);
    if (_isDesktop) {
      this._channel = windowInfo.ipcRenderer as EditorChannel | undefined;
      this._channel?.on(CHANNEL, this._onChannel);
    } else {
      this._stopHearing = hearMessages(message => this._receive(message));
    }
  }

  override getWorkInfoDataById(projectId: string | undefined, callBack: Deliver<WorkInfoFile>): void {
    if (!this._ask('workInfo', callBack)) super.getWorkInfoDataById(projectId, callBack);
  }

  override getFileMap(callBack: Deliver<FileMapFile>): void {
    if (!this._ask('fileMap', callBack)) super.getFileMap(callBack);
  }

  override getChaptersInfo(callBack: Deliver<ChapterListFile>): void {
    if (!this._ask('chaptersInfo', callBack)) super.getChaptersInfo(callBack);
  }

  /**
   * Unlike the file map, this has no way round the editor: when the request can't be sent, the
   * call throws.
   */
  override getRoleList(callBack: Deliver<RoleListFile>): void {
    this._need('roleList', callBack);
  }

  override getValues(callBack: Deliver<ValuesFile>): void {
    this._need('values', callBack);
  }

  /**
   * The id travels in the request's `data` and comes back in the answer's `target`, where
   * `_receiveFile` needs it to ask the service for the same chapter.
   */
  override getChapterDataById(id: string, callBack: Deliver<ChapterDetail>): void {
    this._need(CHAPTER, callBack, id);
  }

  override getRealData(): void {
    this.sendMsg({ key: LIVE_PREVIEW, data: { name: LIVE_DATA } });
  }

  /**
   * Requests still unanswered stay that way: their callbacks aren't told that the listening has
   * ended.
   */
  override dispose(): void {
    this._stopHearing?.();
    this._channel?.removeEventListener(CHANNEL, this._onChannel);
  }

  /** Whether the message could be sent. */
  sendMsg(message: EditorRequest): boolean {
    // The player's own `id` is spread last and so replaces any `id` in the message; a chapter's id
    // is apart from it, within `data`.
    const text = JSON.stringify({ ...message, id: this.id });
    if (this._isDesktop) {
      this._channel?.sendToHost(text);
      return this._channel !== undefined;
    }
    const page = embeddingWindow();
    const origin = embeddingOrigin();
    if (!page || !origin) return false;
    page.postMessage(text, origin);
    return true;
  }

  /**
   * Answers are told by the key of the request that they repeat in `target`, a record command by
   * its own `key`. Text that can't be read, and any other key, is dropped without an error.
   */
  reciveMsg(text: unknown): void {
    const message = parse(text);
    const key = message?.target?.key;
    if (key === FILE) this._receiveFile(message!);
    else if (key === LIVE_PREVIEW) this._receiveLiveData(message!);
    else if (message?.key === RECORD) {
      const notice = RECORD_NOTICES.get(message.target?.status ?? '');
      if (notice) PublicWatch.instance.observe.notice(notice, message);
    }
  }

  private _receive(message: WindowMessage): void {
    // Without a known embedding origin no window message is accepted, just as none is sent.
    const origin = embeddingOrigin();
    if (origin && message.origin === origin) this.reciveMsg(message.data);
  }

  private _need<T>(name: string, callBack: Deliver<T>, id?: string): void {
    if (!this._ask(name, callBack, id)) throw new Error(`${name}: no editor can be asked for it`);
  }

  /**
   * Returns false when there is nobody to ask. Nothing is left waiting then, so the caller may
   * turn to the service without the callback running twice.
   */
  private _ask<T>(name: string, callBack: Deliver<T>, id?: string): boolean {
    const callBackName = createId();
    // Before the message goes out: an editor may answer at once.
    this._waiting.set(callBackName, callBack as Deliver<unknown>);
    const isSent = this.sendMsg({ key: FILE, data: { name, id }, callBackName });
    if (!isSent) this._waiting.delete(callBackName);
    return isSent;
  }

  private _receiveFile({ target, data }: EditorMessage): void {
    const callBackName = target?.callBackName ?? '';
    const callBack = this._waiting.get(callBackName);
    // Removed before the callback runs, so a repeated answer finds nothing and is ignored.
    this._waiting.delete(callBackName);
    if (!callBack) return;
    // Only chapters get a second try on the service; any other file is delivered as the editor
    // sent it, even when `data` is absent.
    const chapterId = target?.data?.name === CHAPTER ? target.data.id : undefined;
    if (chapterId && this._isLookedForOnService(data as ChapterDetail)) {
      super.getChapterDataById(chapterId, callBack as Deliver<ChapterDetail>);
    } else {
      callBack(data);
    }
  }

  /** In the live preview an empty chapter is what the author sees too. */
  private _isLookedForOnService(chapter?: Partial<ChapterDetail> | null): boolean {
    // Only an explicit false rules the service out; a start without `needNetWork` still allows it.
    if (NqCommon.isRealPreview || this._start.needNetWork === false) return false;
    // One filled list is enough to keep the editor's chapter. For example, `{
    // cmd_sequence_list_history: [1] }` is delivered as it is, while `{ cmd_sequence_list: [] }`
    // or no chapter at all is looked for on the service.
    return !chapter?.cmd_sequence_list?.length && !chapter?.cmd_sequence_list_history?.length;
  }

  private _receiveLiveData({ target, data }: EditorMessage): void {
    if (target?.data?.name !== LIVE_DATA) return;
    PublicWatch.instance.observe.notice(PublicWatch.REAL_VIEW_DATA, { data, isRealView: 1 });
  }
}

/** Other messages pass through the same window: what is no JSON text isn't meant for the player. */
function parse(text: unknown): EditorMessage | null {
  if (typeof text !== 'string') return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
