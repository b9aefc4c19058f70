import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SYSInterface } from '../../sal/SYSInterface';
import type { SceneArguments } from '../../sal/sceneParameters';
import { upper } from '../../upper';
import { UIData } from '../file/UIData';
import { SceneKind, SceneVisit } from '../SceneVisit';
import { CustomItem } from './CustomItem';

/** The scene that a work's own button opens, and how the button looks. */
export interface SceneButtonSettings extends SceneArguments {
  /** An address, or the key of one of the work's pictures. */
  icon_src?: string;
  /** Set: the picture is the whole button; otherwise it lies on a plate. */
  icon_type?: number | boolean;
}

/** A work's own button beside the menu: it opens a scene and keeps what that hands back. */
export class SceneButton extends LSprite {
  private _visit?: SceneVisit;

  /** `_show` is told whether the button is wanted. */
  constructor(
    private readonly _settings: SceneButtonSettings,
    private readonly _show: (isWanted: boolean) => void,
  ) {
    super();
    const { icon_src = '', icon_type, sceneCode, isSys } = _settings;
    const picture = upper.fileMap?.getSrc(icon_src) || icon_src;
    this.visible = false;
    this.mouseEnable = true;
    this.mouseThrough = false;
    this.scale = WindowStatic.BASE_RATIO_SCALE;
    const plate = UIData.commonUiData?.icon_src;
    if (icon_type || !plate) {
      this.src = picture;
    } else {
      this.addEventListener(LSprite.LOAD_COMPLETE, () => {
        const icon = new LSprite();
        icon.src = picture;
        this.addChild(icon);
      });
      this.setAtlas(WindowStatic.SYS_COMMON_UI, [plate.x, plate.y, plate.w, plate.h]);
    }
    upper.coreMgrFun.preloadSystemScene(sceneCode, Boolean(isSys));
    this.addEventListener(LSprite.CLICK, this._openScene, this);
  }

  /** Shows the button as far as the story and the open scenes let it. */
  show(isWanted: boolean): void {
    if (isWanted && !NqCommon.isShowSceneButton) return;
    this._show(isWanted && (Boolean(this._settings.isSys) || !SYSInterface.sys_hasHoverButton()));
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._visit?.end();
    super.dispose();
  }

  private _openScene(): void {
    CustomItem.PlaySysBtnSe();
    const { sceneCode, isSys } = this._settings;
    const isOpen = this._visit?.isOver === false;
    // The package stands still with the story.
    const isHeld = !upper.coreMgrFun.checkGameViewUpdate();
    if (isOpen || isHeld || sceneCode === '' || !upper.systemPack) return;
    const visit = new SceneVisit();
    this._visit = visit;
    visit.whenLoaded(() => {
      upper.saveLoad.saveBeforeScene();
      visit.holdReading();
      visit.open(isSys ? SceneKind.SHOP : SceneKind.READER, this._settings);
    });
  }
}
