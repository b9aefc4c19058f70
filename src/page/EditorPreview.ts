import { HTTPURL } from '../engine/config/HTTPURL';
import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import type { ChapterRecord } from '../engine/corePack/file/ChapterInfoDetail';
import { ChapterTypeEnum } from '../engine/corePack/file/ChapterTypeEnum';
import { WindowStatic } from '../engine/root/WindowStatic';
import { UtilFun } from '../engine/utils/UtilFun';
import { AppPreviewCanvas } from './AppPreviewCanvas';
import type { RunMode } from './runModes';
import { startText, takeReaderAndWork } from './startValues';
import { type WorkDetail, workFolder } from './workFolder';

/** Reads a published work inside the web editor. */
export class EditorPreview implements RunMode {
  mounted(): void {
    UtilFun.refreshURLConfig(() => {
      takeReaderAndWork();
      this._findWork().catch(error => console.error(`the work can't be shown: ${error}`));
    });
  }

  private async _findWork(): Promise<void> {
    const token = encodeURIComponent(startText('token'));
    const index = encodeURIComponent(startText('w_index'));
    const url = `${HTTPURL.NQ_WORK}/v1/web/opus/user/find/detail?token=${token}&w_index=${index}`;
    const [, answer] = await UtilFun.asyncRequest(url, 'get', 'json');
    const work: WorkDetail | undefined = answer?.data;
    if (!work) throw new Error(`the platform knows no work ${index}`);
    ProjectMgr.wVer = work.w_ver;
    const { project_id } = work;
    ScriptDataMgr.init(ScriptDataMgr.PLAT_SUPERVIEW, { baseURL: workFolder(work), project_id });
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    ScriptDataMgr.SYS_PLAT = 3;
    const chapterId = startText('chapter_id') || (await this._firstChapter());
    new AppPreviewCanvas(WindowStatic.Canvas!, { chapterId }).mounted();
  }

  /** Empty when the list can't be had: the loader asks for it again, and can tell the author. */
  private async _firstChapter(): Promise<string> {
    const file = await ScriptDataMgr.getChaptersInfo();
    if (!file) return '';
    const chapters: ChapterRecord[] = Object.values(file.chapter_list ?? {});
    const first = chapters.find(each => Number(each.chapter_type) === ChapterTypeEnum.INIT) ?? chapters[0];
    if (!first) throw new Error('chapterinfo.bin names no chapter');
    return String(first.chapter_id);
  }
}
