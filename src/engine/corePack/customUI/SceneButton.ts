import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { type SceneClosed, SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import { type SceneArguments, sceneParameters, takeValues } from '../core/dispatch/systemScenes';
import { UIData } from '../file/UIData';
import { CustomItem } from './CustomItem';

/** The scene that a work's own button opens, and how the button looks. */
export interface SceneButtonSettings extends SceneArguments {
  /** An address, or the key of one of the work's pictures. */
  icon_src?: string;
  /** Set: the picture is the whole button; otherwise it lies on a plate. */
  icon_type?: number | boolean;
}

/** How a scene is opened: as a shop of the platform, or over the story. */
const SHOP = 1;
const FLOATING = 2;

/** A work's own button beside the menu: it opens a scene and keeps what that hands back. */
export class SceneButton extends LSprite {
  /** From the first tap until its scene has closed. */
  isOpen = false;

  constructor(
    private readonly _settings: SceneButtonSettings,
    private readonly _onVisible: () => void,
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
    if (this.isOpen || (isWanted && !NqCommon.isShowSceneButton)) return;
    this.visible = isWanted && (Boolean(this._settings.isSys) || !SYSInterface.sys_hasHoverButton());
    this._onVisible();
  }

  private _openScene(): void {
    CustomItem.PlaySysBtnSe();
    const { sceneCode, isSys, paramsOutKeys } = this._settings;
    if (this.isOpen || sceneCode === '' || !upper.systemPack) return;
    this.isOpen = true;
    upper.coreMgrFun.loadCultivateData(() => {
      if (this._isDispose) return;
      upper.saveLoad.saveBeforeScene();
      const kind = isSys ? SHOP : FLOATING;
      const wasAutoPlay = NqCommon.bAutoPlayStory;
      let isClosed = false;
      NqCommon.stopQuick = true;
      if (wasAutoPlay) NqCommon.setAutoPlayStory(false);
      const closed: SceneClosed = (values, keys) => {
        takeValues(values, keys);
        isClosed = true;
        this.isOpen = false;
        NqCommon.stopQuick = false;
        if (!this._isDispose) this.show(NqCommon.isShowSceneButton);
        PublicWatch.instance.observe.notice(PublicWatch.CLOSE_SUPER_MARKET);
        if (kind === SHOP) PublicWatch.instance.observe.notice('show_scene_btn', false);
        if (wasAutoPlay) NqCommon.setAutoPlayStory(true);
      };
      SYSInterface.sys_show_scene(
        kind,
        sceneCode,
        sceneParameters(this._settings),
        paramsOutKeys ?? [],
        closed,
      );
      if (isClosed) return;
      this.visible = Boolean(isSys) && NqCommon.isShowSceneButton;
      this._onVisible();
      if (kind === SHOP) PublicWatch.instance.observe.notice('show_scene_btn', true);
    });
  }
}
