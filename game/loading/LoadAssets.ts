import { awaitPictures, isMissing } from '../runtime/awaitPictures';
import { fileListFato } from '../runtime/files';
import { rt } from '../runtime/globals';
import { type Scene, scenes } from '../runtime/scenes';
import type { SaveFrame } from '../saves/FrameInfo';
import { fetchEffects } from './fetchEffects';
import { ofCustomScreen, ofSave, ofScreen, type Pictures } from './pictures';
import { StartUp } from './StartUp';
import { StoryScan } from './StoryScan';
import { showVersionNotice } from './versionNotice';

/** Screens by the name under which they ask for their pictures. */
type ScreenKey =
  'STitle' | 'SMenu' | 'SSavefile' | 'SReplay' | 'SSystem' | 'SBGM' | 'SCG' | 'SCUI' | 'NewMall' | 'Mall';

/** More pictures than this are worth a cover. */
const FEW = 5;

/** For whom the host keeps pictures. */
const SCREENS = 1;
const CUSTOM_SCREENS = 3;

/** Brings the player up, and from then on the pictures of the next screen or the next stretch of the story. */
export class LoadAssets implements Scene {
  readonly kind = 'LoadAssets';
  /** Pictures are on their way: the scene stands still. */
  bloadAssets = false;
  /** The screen that has asked for them; empty for the story. */
  curLoadScene: ScreenKey | '' = '';
  private readonly _startUp = new StartUp();
  /** Screens whose pictures have been fetched. */
  private readonly _known = new Set<ScreenKey>();
  /** Pictures that hadn't come when a screen or a stretch of the story went on without them: neither waits again. */
  private readonly _late = new Set<string>();
  private _scan: StoryScan | undefined;
  private _hasBegun = false;
  private _isFinished = false;
  private _progress = 0;

  /** One frame of the start, or of the pictures under way. */
  update(): void {
    if (!this._startUp.isComplete) {
      if (!this._startUp.update()) return;
      this._progress = this._startUp.progress;
      if (!this._startUp.isComplete) {
        this._showProgress(this._progress);
        return;
      }
      this._isFinished = true;
    } else if (this.bloadAssets && !this._hasBegun) {
      this._hasBegun = true;
      this._begin();
    }
    if (!this._isFinished || !rt.isLoadExData) {
      this._showProgress(this._progress);
      return;
    }
    rt.sVLoadImg?.updateProcess(1);
    // The splash ends by itself, perhaps after a tap.
    if (rt.splash) rt.splash.setProgress(1);
    else this.endScene();
  }

  private _showProgress(value: number): void {
    rt.sVLoadImg?.updateProcess(value);
    rt.splash?.setProgress(value);
  }

  /** Everything is there: the scene goes on, or the first one comes. */
  endScene(): void {
    this._isFinished = false;
    this._hasBegun = false;
    this._progress = 0;
    this.bloadAssets = false;
    this.curLoadScene = '';
    const { scene } = rt.tv;
    if (scene.waits) {
      scene.waits = false;
      scene.init?.();
    } else if (scene === this) {
      rt.tv.scene = new scenes.SStart();
    }
  }

  /** Builds a screen as soon as its pictures are there; many are already. */
  prepare(scene: Scene, key: ScreenKey): void {
    // Under way is what the story needs: the screen comes with it.
    const isBusy = this.bloadAssets;
    if (!isBusy) this.curLoadScene = key;
    scene.waits = isBusy || this.isNeedLoad();
    if (!scene.waits) scene.init?.();
  }

  /** Whether the screen that asks, or else the story, has to wait for pictures. */
  isNeedLoad(): boolean {
    this.bloadAssets = this.curLoadScene ? this._isNew(this.curLoadScene) : this._isStoryDue();
    if (!this.bloadAssets) this.curLoadScene = '';
    return this.bloadAssets;
  }

  /** Custom screens may look different each time. */
  private _isNew(key: ScreenKey): boolean {
    if (key === 'SCUI') return true;
    const isNew = !this._known.has(key);
    this._known.add(key);
    return isNew;
  }

  private _isStoryDue(): boolean {
    const { scene } = rt.tv;
    if (scene.kind !== 'SGame') return scene === this;
    this._scan ??= new StoryScan();
    const isDue = this._scan.isDue();
    // A command that was asked whether it's done may have led to another scene.
    return isDue && rt.tv.scene === scene;
  }

  private _begin(): void {
    const key = this.curLoadScene;
    if (!key) this._beginStory();
    else if (key === 'SCUI') {
      const { CUIFromIndex, data } = rt.tv;
      const channel = data.System.MenuIndex === CUIFromIndex ? SCREENS : CUSTOM_SCREENS;
      this._fetch(ofCustomScreen(CUIFromIndex), FEW, channel);
    } else {
      const { gameNewMall, data } = rt.tv;
      if (key === 'NewMall' && gameNewMall?.animation)
        data.animations.load([gameNewMall.animation], () => {});
      this._fetch(ofScreen(key), 0, SCREENS);
    }
  }

  private _beginStory(): void {
    const scan = this._scan;
    if (!scan) {
      this._isFinished = true;
      return;
    }
    const { tv } = rt;
    tv.data.getStory(scan.story, story => {
      if (rt.tv !== tv) return;
      const { pictures, effects } = scan.read(story);
      this._fetch(pictures, FEW);
      fetchEffects(effects);
    });
  }

  private _fetch(pictures: Pictures, fewest: number, channel?: number): void {
    const missing = this._missing(pictures);
    if (missing.length > fewest) rt.sVLoadImg?.show();
    const reported = (progress: number) => {
      this._progress = progress;
      if (progress !== 1) return;
      for (const address of missing.filter(isMissing)) this._late.add(address);
      this._isFinished = true;
    };
    awaitPictures(missing, reported, channel);
  }

  /** Addresses that the host doesn't hold yet, and that are worth waiting for. */
  private _missing(pictures: Pictures): string[] {
    const addresses = pictures.map(picture => (/graphics/i.test(picture) ? fileListFato(picture) : picture));
    return [...new Set(addresses)].filter(
      address => address && !address.endsWith('.mp4') && !this._late.has(address) && isMissing(address),
    );
  }

  /** Whether the custom screen at hand has pictures that are still to come. */
  SCUINeedLoadTask(): boolean {
    return this._missing(ofCustomScreen(rt.tv.CUIFromIndex)).length > 0;
  }

  /** Fetches what a save shows, so that its moment is there as a whole. */
  fetchSaved(frame: SaveFrame, done: () => void): void {
    const missing = this._missing(ofSave(frame));
    if (missing.length) this.customPreload(missing, done);
    else done();
  }

  /** Fetches pictures behind a cover. */
  customPreload(list: string[], callback: () => void): void {
    const cover = rt.sVLoadImg;
    cover?.show();
    const reported = (progress: number) => {
      cover?.updateProcess(progress);
      if (progress === 1) callback();
    };
    awaitPictures(list, reported, SCREENS);
  }

  /** Apps that are too old for the work call it, on the page's `gLoadAssets`. */
  popupVersionWarning(): void {
    showVersionNotice();
  }

  dispose(): void {
    this._startUp.dispose();
  }
}
