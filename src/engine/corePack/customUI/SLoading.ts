import { environment } from '../../config/environment';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { UploadInterval } from '../data/UploadInterval';

/** The sheet's cells in pixels; they are shown at twice that size on every screen. */
const WIDTH = 170;
const HEIGHT = 204;
const SIDE = 10;
const SCALE = 2;

const COVER_INSETS = [1, 1, 1, 1];

/** Covers the stage with something that moves until the work's files are there. */
export class SLoading extends LSprite {
  private readonly _fadeMask = new LSprite();
  private readonly _logoSp = new LSprite();
  private _isLoadAni = false;
  private _isCallBack = false;
  private readonly _runLoadFinishCallBack = () => this.runCallBack();

  constructor() {
    super();
    const { observe } = PublicWatch.instance;
    observe.watch(PublicWatch.FILE_LOAD_FINISH, this._runLoadFinishCallBack);
    this.addChild(this._fadeMask);
    this.addChild(this._logoSp);
    this._fadeMask.sizeGrid(COVER_INSETS, WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    // Nothing must wait for a picture that can't be had.
    whenLoaded(this._fadeMask, STATIC_RES.get('engine/img/black.png'), () => {
      observe.notice(PublicWatch.LOADING_SPRITE_OK);
    });
    whenLoaded(this._logoSp, environment.looks.loadingSheet, () => this._startMoving());
  }

  /** The work is there. */
  runCallBack(): void {
    this._isCallBack = true;
    if (this._isLoadAni) this._close();
  }

  override dispose(): void {
    if (this._isDispose) return;
    PublicWatch.instance.observe.removeWatch(PublicWatch.FILE_LOAD_FINISH, this._runLoadFinishCallBack);
    super.dispose();
  }

  private _startMoving(): void {
    this._isLoadAni = true;
    if (this._isCallBack) {
      this._close();
      return;
    }
    const logo = this._logoSp;
    if (!logo.relayWdith) return;
    logo.scale = SCALE;
    logo.x = 0.5 - (WIDTH * SCALE) / 2 / WindowStatic.SCREEN_WIDTH;
    logo.y = 0.5 - (HEIGHT * SCALE) / 2 / WindowStatic.SCREEN_HEIGHT;
    logo.initClipAnimation(WIDTH, HEIGHT, SIDE, SIDE);
    logo.runAnimation(1, 1, null, null, true);
  }

  private _close(): void {
    UploadInterval.instance.startHourGlass(true);
    PublicWatch.instance.observe.notice('showWorkNum');
    this.dispose();
  }
}

function whenLoaded(picture: LSprite, src: string, done: () => void): void {
  picture.addEventListener(LSprite.LOAD_COMPLETE, done);
  picture.addEventListener(LSprite.LOAD_ERROR, done);
  picture.src = src;
}
