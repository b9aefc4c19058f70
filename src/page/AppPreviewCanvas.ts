import { CoreObserver } from '../engine/corePack/CoreObserver';
import { LoadWorkFile } from '../engine/corePack/file/LoadWorkFile';
import { PublicWatch } from '../engine/root/PublicWatch';
import { NqCommon } from '../engine/sal/NqCommon';
import { upper } from '../engine/upper';
import { UtilFun } from '../engine/utils/UtilFun';
import { NqWeb } from './NqWeb';
import { PageNotices } from './PageNotices';

/** Where a run begins. */
export interface MountData {
  /** Empty: the work's own start. */
  chapterId?: string;
  /** Previews only: the node to start at, and the option to take there. */
  option?: { s_id?: string; select_index?: string | number };
}

/** Builds the stage and has the work loaded. */
export class AppPreviewCanvas {
  constructor(
    private readonly _canvasId: string,
    private readonly _data: MountData,
  ) {}

  mounted(): void {
    NqWeb.document?.addEventListener('visibilitychange', () => this.visibilityChange());
    this.runPriview();
  }

  runPriview(): void {
    console.log('run canvas');
    const stage = upper.coreMgrFun;
    if (NqCommon.isRealView) {
      stage.main(this._canvasId);
      this._showNotices();
      // The editor says what is loaded and shown; it may have spoken already.
      void LoadWorkFile.instance.livePreview.refresh();
      return;
    }
    const stopSid = UtilFun.getQueryString('stop_id');
    if (stopSid) NqCommon.stopSid = String(stopSid);
    stage.main(this._canvasId);
    this._showNotices();
    this._startWork();
  }

  /** A hidden page doesn't race through the story. */
  visibilityChange(): void {
    if (NqWeb.document?.hidden) NqCommon.setQuickSkipEnd();
  }

  private _showNotices(): void {
    const stage = upper.coreMgr!.MLCanvas!;
    const notices = new PageNotices(stage);
    CoreObserver.instance.watchConfrim(confirm => notices.confirm(confirm));
    CoreObserver.instance.watchToast((message, time, position) => notices.toast(message, time, position));
  }

  private _startWork(): void {
    const { chapterId, option = {} } = this._data;
    const { s_id, select_index } = option;
    // Apps may give the first option as a 0.
    const index = Number.parseInt(String(select_index), 10);
    const selectIndex = Number.isNaN(index) ? undefined : index;
    const start = () => void LoadWorkFile.instance.start(chapterId, s_id, selectIndex);
    // A preview begins behind its loading screen, once that can be seen.
    if (!this._data.option || !upper.coreMgr!.loadingView) {
      start();
      return;
    }
    const { observe } = PublicWatch.instance;
    const startOnce = () => {
      observe.removeWatch(PublicWatch.LOADING_SPRITE_OK, startOnce);
      start();
    };
    observe.watch(PublicWatch.LOADING_SPRITE_OK, startOnce);
  }
}
