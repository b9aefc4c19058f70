import type { ValuesFile } from '../../../data/DataStore';
import type { ChapterListFile, ChapterRecord } from '../../../file/ChapterInfoDetail';
import type { FileMapFile } from '../../../file/FileMap';
import type { RoleListFile } from '../../../file/RoleList';
import type { SystemPackageData } from '../../../file/systemDocument';
import type { WorkInfoFile } from '../../../file/workInfo';
import type { ChapterDetail } from '../../chapterScript';
import type { Deliver } from '../../IGamePrivewData';
import { H5Preview } from '../H5Preview';

/** Asks the authoring app for its own copy of a work's files; the service has the ones that the app lacks. */
export abstract class AppPreview extends H5Preview {
  /** Calls back with the app's copy, or runs `ask`, which gets it from the service. */
  protected abstract fetchFromApp<T>(fileName: string, callBack: Deliver<T>, ask: () => void): void;

  override getWorkInfoDataById(projectId: string | undefined, callBack: Deliver<WorkInfoFile>): void {
    this.fetchFromApp('workinfo.bin', callBack, () => super.getWorkInfoDataById(projectId, callBack));
  }

  override getRoleList(callBack: Deliver<RoleListFile>): void {
    this.fetchFromApp('rolelist.bin', callBack, () => super.getRoleList(callBack));
  }

  override getValues(callBack: Deliver<ValuesFile>): void {
    this.fetchFromApp('values.bin', callBack, () => super.getValues(callBack));
  }

  override getFileMap(callBack: Deliver<FileMapFile>): void {
    this.fetchFromApp('filemap.bin', callBack, () => super.getFileMap(callBack));
  }

  override getChaptersInfo(callBack: Deliver<ChapterListFile>): void {
    this.fetchFromApp('chapterinfo.bin', callBack, () => super.getChaptersInfo(callBack));
  }

  override getChapterDataById(id: string, callBack: Deliver<ChapterDetail>): void {
    this.fetchFromApp(`chapter_${id}.bin`, callBack, () => super.getChapterDataById(id, callBack));
  }

  /** The app's preview has no system package. */
  override getCultivate(callBack: Deliver<Partial<SystemPackageData>>): void {
    callBack({});
  }

  override getChapterInfo(_id: string, callBack: Deliver<ChapterRecord>): void {
    callBack();
  }
}
