import { environment } from '../../config/environment';
import { HTTPURL } from '../../config/HTTPURL';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { LDisplayObject } from '../../root/LDisplayObject';
import { LSprite } from '../../root/LSprite';
import { NumericWindow } from '../../root/NumericWindow';
import { PublicWatch } from '../../root/PublicWatch';
import { SelectDomTip } from '../../root/SelectDomTip';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { isOnReadingPage } from '../../sal/workPage';
import { upper } from '../../upper';
import { CoreMgr } from '../CoreMgr';
import { CircleProgress } from '../core/DataProgressView/CircleProgress';
import { DataProgressMgr } from '../core/DataProgressView/DataProgressMgr';
import { CustomUIStatic } from '../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../customMenuUI/func/CustomFunc';
import { RolesCardView } from '../customMenuUI/menuViews/RolesCardView';
import { DataStore } from '../data/DataStore';
import { ProjectMgr } from '../data/ProjectMgr';
import { UIData } from '../file/UIData';
import type { ReadingHud } from '../layer/stageLayers';
import { NqModel } from '../NqModel';
import { NqSceneDataManager } from '../new/components/nq_scene/NqSceneDataManager';
import { NqMenuComponent } from '../new/new_nq_menu/NqMenuComponent';
import { SceneVisit } from '../SceneVisit';
import { AlertView } from './AlertView';
import { AutoPlayLabel } from './AutoPlayLabel';
import { bottomGroups, menuButtonLook, SharedRoom } from './buttonRow';
import type { CommonAlert } from './CommonAlert';
import { CustomItem } from './CustomItem';
import { ErrorNetworkView } from './ErrorNetworkView';
import { QuickCircle } from './QuickCircle';
import { SceneButton, type SceneButtonSettings } from './SceneButton';
import { SecondTap } from './SecondTap';
import { TopLeftLayerTip } from './TopLeftLayerTip';
import { WorkNumber } from './WorkNumber';

const MENU = 'nq_menu';
const ENDING_NEAR = ['即将进入结局', '即将进入结局.', '即将进入结局..', '即将进入结局...'];

/** The value that the bar shows. */
const MAIN_VALUE = 0;

/** Milliseconds until the picture of the menu button is asked for again: without it there is no menu. */
const PICTURE_AGAIN = 3000;

const MENU_LAYER = 11;
const DIALOG_LAYER = 12;
const ALERT_LAYER = 13;
/** Below the menu, whose pages have their back button in that corner. */
const NUMBER_LAYER = 10;
const ABOVE_ALL = 100;

// biome-ignore lint/suspicious/noExplicitAny: every notice has arguments of its own
type Watcher = (...args: any[]) => void;

/**
 * What lies over the story while it's read: the menu and its button, what the reader is told beside the story, and the
 * buttons along the lower edge.
 */
export class CustomUIView extends LDisplayObject implements ReadingHud {
  private readonly _menuView = new LDisplayObject();
  private readonly _menuBtn = new LSprite();
  private _menuUIView?: NqMenuComponent;
  private readonly _errorNetWorkView = new ErrorNetworkView();
  private readonly _AutoReadTextBtn = new AutoPlayLabel();
  private readonly _selectDomTip = new SelectDomTip();
  /** Hides the value bar without a word to the bar, which comes and goes by itself. */
  private readonly _barHolder = new LDisplayObject();
  private readonly _progressViewMgr = DataProgressMgr.instance;
  private readonly _circleProgress = CircleProgress.instance;
  private _isInitProgress = false;
  private readonly _quickCircleContainer = new QuickCircle();
  private _sceneData?: SceneButtonSettings | null;
  private _suspendSceneButton?: SceneButton;
  /** Measured once the look of the menu button is there. */
  private _groups?: ReturnType<typeof bottomGroups>;
  /** The bottom row, and the value bar. */
  private readonly _room = new SharedRoom();
  private _initMenu = false;
  private readonly _watched: [
    bus: { watch: Watcher; removeWatch: Watcher },
    name: string,
    watcher: Watcher,
  ][];

  constructor() {
    super();
    this.addChild(this._menuView);
    this._menuView.zIndex = MENU_LAYER;
    this._menuView.addChild(this._menuBtn);
    const secondTap = new SecondTap(() => {
      return this._menuUIView?.menuView.curPageInfo.name || (SceneVisit.isAboveAll ? 'scene' : '');
    });
    this.addChild(secondTap);
    // Some scenes lie above every layer, and so must this.
    const stage = CoreMgr.instance.comCanvas!.container;
    SALInterface.SAL_removeElement(this.node, secondTap.container);
    SALInterface.SAL_addElement(stage, secondTap.container);
    SALInterface.SAL_setElementIndex(stage, secondTap.container, ABOVE_ALL);
    this.addChild(this._errorNetWorkView);
    this.addChild(this._AutoReadTextBtn);
    this.addChild(new NumericWindow());
    this.addChild(this._selectDomTip);
    this.addChild(AlertView.instance);
    AlertView.instance.zIndex = ALERT_LAYER;
    this.addChild(this._barHolder);
    this._barHolder.addChild(this._progressViewMgr);
    this._room.show(this._barHolder, true);
    this._room.show(this._circleProgress, false);
    this.addChild(this._circleProgress);
    this.addChild(this._quickCircleContainer);
    const { observe } = PublicWatch.instance;
    const { observer } = NqCommon;
    const showNumber = () => {
      observe.removeAllWatch('showWorkNum');
      this.createWorkNumber();
    };
    this._watched = [
      [
        observe,
        PublicWatch.SHOW_ALERT,
        (...alert: Parameters<AlertView['show']>) => AlertView.instance.show(...alert),
      ],
      [observe, PublicWatch.SHOW_COMMON_ALERT, (dialog: CommonAlert) => this.showCommonAlert(dialog)],
      [observe, PublicWatch.MENU_SCENE_THERE, () => this._initMenu && this.initMenuView()],
      [observe, PublicWatch.REFRESH_MENU_BTN, () => this.refreshMenubtn()],
      [observe, 'changeJumpEndChapterTip', (isNear: boolean) => this.changeJumpEndChapterTipStatus(isNear)],
      [observe, 'showWorkNum', showNumber],
      [observe, 'show_scene_btn', (isHidden: boolean) => this.setBottomBtnVisible(isHidden)],
      [observe, 'show_menu_btn', (isShown: boolean) => this.setmenuBtnVisible(isShown)],
      [observer, 'change_hover_button', () => this.isShowSceneButton(NqCommon.isShowSceneButton)],
      [observer, 'bAutoPlayStory', () => this._showAutoPlay()],
    ];
    for (const [bus, name, watcher] of this._watched) bus.watch(name, watcher);
  }

  /** Called with every chapter; the buttons are made for the first one. */
  initMenu(): void {
    this.initURL();
    // What it says belongs to the scene before.
    this._selectDomTip.openconditionTip(false);
    TopLeftLayerTip.instance.setRebackView(Boolean(CoreMgr.instance.resumePrompt));
    if (this._initMenu) return;
    this._initMenu = true;
    const background = UIData.commonUiData?.menu?.sub_menu.background.src;
    if (background) PublicWatch.instance.observe.notice('loadAssets', [STATIC_RES.get(background)]);
    this.initMenuView();
    this._groups = bottomGroups(UIData.commonUiData);
    this.initSceneButton();
    this.initMenuButton();
    if (NqCommon.model === NqModel.NORMAL) {
      this._AutoReadTextBtn.init();
      this.initProgress();
      this._room.show(this._circleProgress, !NqCommon.isSpecialShowShowUI);
      this._groups.right.append(this._circleProgress, 2);
      this._groups.left.append(this._AutoReadTextBtn, 2);
    }
    this._groups.left.append(TopLeftLayerTip.instance, 3);
    CoreMgr.instance.addChildToTopLayer(RolesCardView.instance);
  }

  initURL(): void {
    const { click_se = '', pic_src = '' } = UIData.commonUiData ?? {};
    UIData.BASE_URL = HTTPURL.CDN_URL;
    UIData.BASE_SE_URL = UIData.BASE_URL + click_se;
    WindowStatic.SYS_COMMON_UI = HTTPURL.CDN_URL + pic_src;
  }

  /** Builds the value bar and its gauge, once the work's values and their look are there. */
  initProgress(): void {
    const isReady = DataStore.instance.getSysVar(MAIN_VALUE) && UIData.progress_ui;
    if (this._isInitProgress || !this._progressViewMgr.isOpenPlay || !isReady) return;
    this._isInitProgress = true;
    this._progressViewMgr.init();
    this._circleProgress.init();
    this._progressViewMgr.refresh(null, true);
  }

  // The menu

  /** Whether the menu is open; the story stands still then. */
  get isShowMenu(): boolean {
    return this._menuUIView?.isShow ?? false;
  }

  updateStatus(): boolean {
    return this.isShowMenu;
  }

  /** Without the menu's scene there is none. */
  initMenuView(): void {
    const scene = NqSceneDataManager.getScene(MENU);
    if (!scene || this._menuUIView) return;
    this._menuUIView = new NqMenuComponent();
    SALInterface.SAL_addElement(this._menuView.container, this._menuUIView.node);
    this._menuUIView.init(scene);
  }

  initMenuButton(): void {
    const button = this._menuBtn;
    const { x, y } = menuButtonLook(UIData.commonUiData);
    button.addEventListener(LSprite.LOAD_COMPLETE, () => {
      this._errorNetWorkView.setPosInfo(x, y, button.width, button.height);
    });
    const show = () => {
      button.src = environment.looks.menuButton;
    };
    button.addEventListener(LSprite.LOAD_ERROR, () => SALInterface.SAL_setTimeout(show, PICTURE_AGAIN));
    show();
    this._room.show(button, !NqCommon.isSpecialShowShowUI);
    button.scale = WindowStatic.BASE_RATIO_SCALE;
    button.mouseThrough = false;
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
    this._groups?.right.append(button, 0);
    const { container } = button;
    // A finger that was laid down elsewhere only passes by.
    SALInterface.SAL_addClick(container, () => this.showMenuView());
    SALInterface.SAL_addTouchDown(container, () => CustomItem.PlaySysBtnSe());
  }

  showMenuView(): void {
    if (NqCommon.isRealView) return;
    // The menu offers to start over, too, and the question would lie on it.
    upper.coreMgrFun?.closeAutoReadTips();
    this.initMenuView();
    this._menuUIView?.showMenu();
  }

  /** The platform's description names another sheet: the button is cut from that. */
  refreshMenubtn(): void {
    const { pic_src = '' } = UIData.commonUiData ?? {};
    if (HTTPURL.CDN_URL + pic_src === WindowStatic.SYS_COMMON_UI) return;
    this.initURL();
    const { x, y, w, h } = menuButtonLook(UIData.commonUiData).choose_src;
    this._menuBtn.setAtlas(WindowStatic.SYS_COMMON_UI, [x, y, w, h]);
    this._menuBtn.scale = WindowStatic.BASE_RATIO_SCALE;
  }

  setmenuBtnVisible(isShown: boolean): void {
    // The page around the wide layout has a menu of its own.
    this._room.show(this._menuBtn, isShown && !NqCommon.isSpecialShowShowUI);
    if (!this._isInitProgress) this._room.show(this._circleProgress, isShown);
    this.isShowSceneButton(isShown);
    this._groups?.right.layOut();
  }

  // The work's own button

  initSceneButton(settings?: SceneButtonSettings | null): void {
    this._sceneData ??= settings;
    const isInTurn = this._groups && (this._initMenu || NqCommon.isRealPreview);
    if (!isInTurn || this._suspendSceneButton || !this._sceneData?.icon_src) return;
    if (this._sceneData.isSys && isOnReadingPage()) return;
    const button = new SceneButton(this._sceneData, isWanted => {
      this._room.show(button, isWanted);
      this._groups?.right.layOut();
    });
    this._suspendSceneButton = button;
    button.addEventListener(LSprite.LOAD_COMPLETE, () => this._groups?.right.append(button, 1));
    this.addChild(button);
    button.show(NqCommon.isShowSceneButton);
  }

  isShowSceneButton(isShown: boolean): void {
    this._suspendSceneButton?.show(isShown);
  }

  clearSceneButtonData(): void {
    this._sceneData = null;
    const button = this._suspendSceneButton;
    this._suspendSceneButton = undefined;
    if (!button) return;
    this._groups?.right.remove(button);
    this._room.forget(button);
    button.dispose();
  }

  /** A scene that lies above all needs the room of the bottom row. */
  setBottomBtnVisible(isHidden: boolean): void {
    this._room.take(isHidden);
    this._groups?.right.layOut();
  }

  // What the reader is told

  changeJumpEndChapterTipStatus(isNear: boolean): void {
    if (isNear) TopLeftLayerTip.instance.init(ENDING_NEAR);
    else TopLeftLayerTip.instance.hide();
    this._showAutoPlay();
  }

  showCommonAlert(dialog: CommonAlert): void {
    this.addChild(dialog);
    dialog.zIndex = DIALOG_LAYER;
  }

  createWorkNumber(): void {
    const { listedIndex } = ProjectMgr;
    if (!Number(listedIndex)) return;
    const badge = new WorkNumber(listedIndex);
    this.addChild(badge);
    badge.zIndex = NUMBER_LAYER;
  }

  override dispose(): void {
    if (this._isDispose) return;
    for (const [bus, name, watcher] of this._watched) bus.removeWatch(name, watcher);
    this._menuUIView?.dispose();
    super.dispose();
  }

  /** The tip takes the place of the label. */
  private _showAutoPlay(): void {
    this._AutoReadTextBtn.show(NqCommon.bAutoPlayStory && !TopLeftLayerTip.instance.isActive);
    this._groups?.left.layOut();
  }
}
