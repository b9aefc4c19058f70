import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { PublicWatch } from '../engine/root/PublicWatch';
import { upper } from '../engine/upper';
import { UtilFun } from '../engine/utils/UtilFun';
import { postToIos } from '../preview/postToIos';
import { ClientPreview } from './ClientPreview';
import type { RunMode } from './runModes';

/** The node that the host wants to see. */
interface ShownNode {
  chapter_id: string;
  s_id: string;
  i_id: string;
  /** 2: in the history beside the story. */
  isOtherView?: number;
}

const READY_REPLY = 'readyPreviewComplete';

/** The live preview: an editor or app says which chapter and node to show. */
export class RealPreview implements RunMode {
  mounted(): void {
    UtilFun.refreshURLConfig(() => {
      upper.renderDataMgr?.platInit(ScriptDataMgr.PLAT_CLIENTPREVIEW);
      this._offer();
      new ClientPreview().mounted();
    });
  }

  /** What the host calls to choose. */
  private _offer(): void {
    const show = (data: unknown) => PublicWatch.instance.observe.notice(PublicWatch.REAL_VIEW_DATA, { data });
    const showChapter = (chapterId: string) => show({ name: 'realInit', chapterId });
    windowInfo.previewChangeChapter = showChapter;
    windowInfo.previewChangeSId = ({ chapter_id, s_id, i_id, isOtherView }: ShownNode) =>
      show({ name: 'changePreviewData', chapterId: chapter_id, data: { iid: i_id, sid: s_id, isOtherView } });
    if (windowInfo.plat !== 'ios') return;
    windowInfo[READY_REPLY] = ({ chapter_id }: ShownNode) => showChapter(chapter_id);
    postToIos('readyPreview', '', READY_REPLY);
  }
}
