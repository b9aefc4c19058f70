import { OBitmap } from '../display/OBitmap';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';
import { type Scene, scenes } from '../runtime/scenes';
import { setTestVer } from '../runtime/start';
import { AUTO_SLOT, frameIn } from '../saves/OperationFrame';
import { startFirstStory } from './firstStory';
import { SInGameConfirm } from './SInGameConfirm';

const LEVEL = 6000;

/** Empties the stage for a new game, offers once a run to go on with the last one, and leads to the title. */
export class SStart implements Scene {
  readonly kind = 'SStart';
  /** The save that the reader can go on from; empty without one. */
  autoSaveData = '';
  /** The offer to do so, while it's on show. */
  continueGame: SInGameConfirm | null = null;
  /** Lies behind the offer. */
  private _ground: OBitmap | undefined;
  /** Nothing is under way. */
  loadDataFinish = true;

  constructor() {
    this.init();
  }

  init(): void {
    setTestVer();
    const { canvas, system } = rt.tv;
    rt.operationFrame.beginGame();
    canvas.clear();
    system.clear();
    GloableData.getInstance().clearMallBuyCount();
    rt.oaudio.stopAll();
    if (rt.localProjectPath || !rt.needPopupResume) return;
    rt.needPopupResume = false;
    this._findSave();
  }

  private _findSave(): void {
    this.loadDataFinish = false;
    rt.operationFrame.getLocalCloudData(AUTO_SLOT, text => {
      this.autoSaveData = frameIn(text) ? text : '';
      this.loadDataFinish = true;
    });
  }

  /** The offer is made anew, unless the last reader has taken it. */
  readerChanged(): void {
    if (!this.loadDataFinish) return;
    rt.operationFrame.beginGame();
    this._closeOffer();
    this._findSave();
  }

  update(): void {
    // Under the cover that tells how far the pictures are nobody can answer.
    this.continueGame?.setVisible(!rt.sVLoadImg?.isLoad);
    if (!this.loadDataFinish || this.continueGame) return;
    if (this.autoSaveData) {
      this._offerToResume();
      return;
    }
    this.loadDataFinish = false;
    if (rt.tv.data.System.SkipTitle) startFirstStory(() => this._play());
    else rt.tv.scene = new scenes.STitle(true);
  }

  private _offerToResume(): void {
    this._ground = new OBitmap(paths.splashBG);
    this._ground.parent = rt.g;
    this._ground.setIndex(LEVEL);
    this._ground.setSize(rt.gGameWidth, rt.gGameHeight);
    this.continueGame = new SInGameConfirm(
      '是否从上次播放处继续观看？',
      '继续观看',
      '从头开始',
      () => this.loadData(),
      () => this.startGame(),
    );
  }

  /** From the beginning; the save stays until the new game writes its own. */
  startGame(): void {
    this.autoSaveData = '';
    this.loadDataFinish = true;
    this._closeOffer();
  }

  /** From where the reader left off. The story may come late: until then he can still begin anew. */
  loadData(): void {
    const frame = frameIn(this.autoSaveData);
    if (!this.loadDataFinish || !frame || !rt.operationFrame.isInWork(frame)) return;
    this.loadDataFinish = false;
    const offer = this.continueGame;
    const isWanted = () => this.continueGame === offer;
    rt.operationFrame.ParseFrameInfo(frame, () => this._play(), isWanted);
  }

  /** The panel of the play-time limit may have come meanwhile. */
  private _play(): void {
    this.dispose();
    if (rt.tv?.scene === this) rt.tv.scene = new scenes.SGame();
  }

  private _closeOffer(): void {
    this.continueGame?.dispose();
    this.continueGame = null;
    this._ground?.dispose();
    this._ground = undefined;
  }

  dispose(): void {
    this._closeOffer();
  }
}
