import { HTTPURL } from '../config/HTTPURL';
import type { ChapterDetail } from '../corePack/createScript/chapterScript';
import { ScriptDataMgr } from '../corePack/createScript/ScriptDataMgr';
import { type EditorMessage, IN_HISTORY, type PointedNode } from '../corePack/file/livePreview';
import { brokenFile } from '../corePack/file/loadFailure';
import { PublicWatch } from '../root/PublicWatch';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { checkFile, type NeededFields } from '../utils/checkFile';
import { getQueryString } from '../utils/misc';
import { ScriptChain } from './ScriptChain';
import { screenAsRead } from './screenAsRead';
import { screenAt } from './screenAt';

const NEEDED: NeededFields = { chapter_expression: { s_id: 'number' } };

/** Tells by a chapter's script alone what the screen shows at a node, for authors. */
export class RenderDataMgr {
  private static _instance?: RenderDataMgr;

  /** The chapter that was asked about last. */
  private _chain?: ScriptChain;
  /** The chapter's script and the node that the author sees, as one text. */
  private _seen = '';
  /** Counts the editor's messages: only the newest is answered. */
  private _messages = 0;

  static get instance(): RenderDataMgr {
    RenderDataMgr._instance ??= new RenderDataMgr();
    return RenderDataMgr._instance;
  }

  private constructor() {
    PublicWatch.instance.observe.watch(PublicWatch.REAL_VIEW_DATA, ({ data }: { data: EditorMessage }) => {
      if (data.name !== 'realInit' && data.name !== 'changePreviewData') return;
      this._messages++;
      if (data.name === 'realInit' || data.data?.isOtherView === IN_HISTORY) this.forget();
      else if (data.data && !upper.loadWorkFile?.livePreview.holdsBack(data))
        void this._show(data, data.data);
    });
  }

  /** Starts the live preview: everything is there at once, and the story doesn't go on by itself. */
  platInit(plat: number): void {
    NqCommon.setRealView(true);
    NqCommon.isRealPreview = true;
    const [project_id, token] = ['project_id', 'token'].map(
      name => getQueryString(name) as string | undefined,
    );
    ScriptDataMgr.init(plat, { baseURL: HTTPURL.GET_PROJECT_INFO, project_id, token });
  }

  /** The author doesn't see his last node: named again, it's shown. */
  forget(): void {
    this._seen = '';
  }

  /** Has a node shown, unless the author sees it already. */
  private async _show(message: EditorMessage, node: PointedNode): Promise<void> {
    const { chapterId } = message;
    const count = this._messages;
    try {
      const detail = await ScriptDataMgr.getChapterDataById(chapterId);
      if (count !== this._messages) return;
      const file = `chapter_${chapterId}.bin`;
      if (!checkFile(file, '', detail, NEEDED)) throw brokenFile(file);
      const seen = JSON.stringify([node, detail]);
      if (seen === this._seen) return;
      this._seen = seen;
      const chain = this._chainOf(detail!);
      const entry = chain.find(node.sid);
      PublicWatch.instance.observe.notice(PublicWatch.REAL_VIEW_DATA, {
        data: {
          name: 'realRender',
          chapterId,
          data: screenAt(chain, node.sid),
          screen: entry && (() => screenAsRead(chain, entry)),
        },
      });
    } catch (error) {
      upper.loadWorkFile?.livePreview.report(error, message);
    }
  }

  private _chainOf(detail: ChapterDetail): ScriptChain {
    if (this._chain?.detail !== detail) this._chain = new ScriptChain(detail);
    return this._chain;
  }
}
