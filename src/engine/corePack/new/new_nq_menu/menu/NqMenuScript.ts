import type { CultivateDisplayObject } from '../../../../../systemPack/middleWidget/CultivateDisplayObject';
import { Timer } from '../../../../root/Timer';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import { SALInterface } from '../../../../sal/SALInterface';
import { isOnWorkPage } from '../../../../sal/workPage';
import { upper } from '../../../../upper';
import { Utils } from '../../../../utils/Utils';
import { ScriptCode } from '../../../createScript/ScriptCode';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { BakcStoreView } from '../../../customMenuUI/menuViews/BackStoreView';
import { DataStore } from '../../../data/DataStore';
import { ProjectMgr } from '../../../data/ProjectMgr';
import { SkipReadData, tellOfSkip } from '../../../data/SkipReadData';
import { RoleList } from '../../../file/RoleList';
import { startOver } from '../../../startOver';
import { NqEvent } from '../../common/NqEvent';
import { ShowPageEvt } from '../../common/ShowPageEvt';
import type { NqLabel } from '../../new_nq_ui/NqLabel';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import type { NqSprite } from '../../new_nq_ui/NqSprite';
import type { NqSwitch } from '../../new_nq_ui/NqSwitch';
import { SwitchScript } from '../SwitchScript';
import { StoryBackExtendView } from '../story_back/StoryBackExtendView';

const TICKER = 'ticker';
const HIGH = 1080;
const MIDDLE = 720;
const LOW = 540;
const DEFINITIONS: Record<number, string | undefined> = { [HIGH]: '高清', [MIDDLE]: '标清', [LOW]: '低清' };
/** How far the choice of definitions reaches over its button, in design pixels. */
const OVERLAP = 40;
/** What it leaves free at the screen's edge. */
const MARGIN = 16;

/** Here the reader acts himself: there is nothing to skip. */
const READERS_TURN: readonly number[] = [
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.SHOW_SCENE,
  ScriptCode.WAIT_OPERATE,
  ScriptCode.SWITCH_CHAPTER_LIST,
];

/** The menu's first page. Its parts are those of the scene; one that is missing is passed over. */
export class NqMenuScript extends SwitchScript {
  /** The choice of definitions is open. */
  attachMenuStatus = false;
  /** The way that the reader has come, once it's open over the page. */
  curView?: BakcStoreView;
  private _newestLines?: StoryBackExtendView;
  /** It has no place among the stage's own nodes, which hear of each frame. */
  private readonly _step = () => this.curView?.__update();
  private readonly _showFavor = () => this._showState('collectBtn', NqCommon.bFavor);
  private readonly _showLike = () => this._showState('supportBtn', NqCommon.bLike);

  override onAddToStage(): void {
    const name = this.item<NqLabel>('chapterNameLabel');
    if (name) name.text = ProjectMgr.projectName;
    this._initSwitches();
    this._initStory();
    this._initPlatform();
    this._showNewestLines();
    this._dropEmptyPages();
    this._onTaps({
      saveBtn: this.handleSaveFile,
      readBtn: this.handleReadFile,
      roleStoryBtn: this.handleRoleStory,
      settingBtn: this.handleOpenSetting,
      exitBtn: this.handleExit,
      reback: this.reback,
      choseDefinition: this.handleChoseDefinition,
      heightDefinition: () => this.changeDefinition(HIGH),
      midDefinition: () => this.changeDefinition(MIDDLE),
      lowDefinition: () => this.changeDefinition(LOW),
    });
    const ground = this.item('otherView');
    ground?.touchDown(this.closeAttachMenu, this);
    ground?.touchUp(() => {
      const buttons = this.item<NqScrollView>('allBtnSp');
      if (buttons) buttons.disableSlide = false;
    });
  }

  override onDestory(): void {
    NqCommon.observer.removeWatch('bFavor', this._showFavor);
    NqCommon.observer.removeWatch('bLike', this._showLike);
    this._newestLines?.dispose();
    Timer.instance.removeWatch(TICKER, this._step);
    this.curView?.dispose();
    this.curView = undefined;
  }

  // Other pages

  changeView(page: string | ShowPageEvt): void {
    this.playButtonEffect();
    this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, page);
  }

  handleSaveFile(): void {
    this.changeView('save_file_view');
  }

  handleReadFile(): void {
    this.changeView('read_file_view');
  }

  handleRoleStory(): void {
    this.changeView('role_story_view');
  }

  handleStoryBack(): void {
    this.changeView('story_back_view');
  }

  handleTirmList(): void {
    this.changeView('term_list_view');
  }

  handleOpenSetting(): void {
    this.changeView('project_setting_view');
  }

  handleBackChoose(): void {
    this.changeView(new ShowPageEvt({ name: 'back_chose_view', from: 'menu_view', cache: true }));
  }

  /** Shows the way that the reader has come, in place of the page. */
  handleBackPlotBtn(): void {
    if (this.curView) return;
    this.playButtonEffect();
    const view = new BakcStoreView();
    this.curView = view;
    SALInterface.SAL_addElement(this.owner.node, view.node);
    view.scale = 1 / WindowStatic.BASE_RATIO_SCALE;
    view.init();
    Timer.instance.watch(TICKER, this._step);
    const page = this.item('myView');
    if (page) page.visible = false;
  }

  handleExit(): void {
    this.playButtonEffect();
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  }

  /** Starts the work over. */
  reback(): void {
    this.playButtonEffect();
    startOver(this.owner);
  }

  // Skipping what has been read

  /** Has the story run to the next place that is new or needs the reader. */
  jumpRead(): void {
    this.playButtonEffect();
    upper.dataProgressMgr?.fadeOut(() => {}, false);
    const event = upper.coreMgrFun.getCurrentCore()?.current_cmd;
    const isReadersTurn = !event || READERS_TURN.includes(event.code);
    // Closing gives fast-forward back, which skipping takes away again.
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
    if (isReadersTurn) tellOfSkip('请先完成这里的操作');
    else if (SkipReadData.instance.checkJump(event.sid)) NqCommon.isSkipRead = true;
    else tellOfSkip('这里还没有读过，不能快进');
  }

  // The definition of the pictures

  /** Opens the choice above its button, or closes it. */
  handleChoseDefinition(): void {
    this.playButtonEffect();
    const [button, choice] = [this.item('choseDefinition'), this.item('attachMenuSp')];
    if (!button || !choice) return;
    if (!this.attachMenuStatus) {
      const label = button.getItemDic()?.get('definitionLabel') ?? button;
      const middle = placeWithin(choice.parent, label).x + label.width / 2;
      const farthest = (choice.parent?.width ?? Number.POSITIVE_INFINITY) - choice.width - MARGIN;
      choice.x = Math.min(middle - choice.width / 2, farthest);
      choice.y = placeWithin(choice.parent, button).y - choice.height + OVERLAP;
    }
    this._showChoice(!this.attachMenuStatus);
  }

  changeDefinition(pixels: number): void {
    this.playButtonEffect();
    NqCommon.setPix(pixels);
    this.refreshDefinitLabel();
    this.closeAttachMenu();
  }

  refreshDefinitLabel(): void {
    const label = this.item('choseDefinition')?.getItemDic()?.get('definitionLabel') as NqLabel | undefined;
    const name = DEFINITIONS[NqCommon.getPix() ?? 0];
    if (label && name) label.text = name;
  }

  /** It waits a turn, so that a tap on the choice still counts. */
  closeAttachMenu(): void {
    const choice = this.item('attachMenuSp');
    if (!choice?.visible) return;
    SALInterface.SAL_setTimeout(() => {
      if (!choice.isDispose) this._showChoice(false);
    }, 0);
  }

  /** Holds the buttons still while a volume is being set. */
  disableSlide(): void {
    const buttons = this.item<NqScrollView>('allBtnSp');
    if (buttons) buttons.disableSlide = true;
  }

  /** What lies behind the choice hears of taps beside it. */
  private _showChoice(isOpen: boolean): void {
    this.attachMenuStatus = isOpen;
    for (const id of ['attachMenuSp', 'otherView']) {
      const part = this.item(id);
      if (part) part.visible = isOpen;
    }
  }

  private _initStory(): void {
    const story = this.item('storyBtn');
    const part = (id: string) => story?.getItemDic()?.get(id);
    for (const entry of [this.item('clickArea2'), story, part('clickArea')])
      entry?.click(this.handleStoryBack, this);
    part('backChooseBtn')?.click(this.handleBackChoose, this);
    part('backPlotBtn')?.click(this.jumpRead, this);
  }

  /** What the reading platform does. Its answer changes the buttons, not the tap. */
  private _initPlatform(): void {
    const requests = {
      shareBtn: () => NqCommon.openShare(),
      collectBtn: () => NqCommon.actFavor(),
      supportBtn: () => NqCommon.actLike(),
    };
    // Elsewhere nobody hears of a like or a share.
    if (!isOnWorkPage()) {
      for (const id of [...Object.keys(requests), 'platformRow']) this.item(id)?.dispose();
      return;
    }
    for (const [id, ask] of Object.entries(requests)) {
      const button = this.item<NqSwitch>(id);
      if (!button) continue;
      button.mode = 1;
      button.btnStatus = 0;
      button.click(() => {
        this.playButtonEffect();
        ask();
      });
    }
    this._showFavor();
    this._showLike();
    NqCommon.observer.watch('bFavor', this._showFavor);
    NqCommon.observer.watch('bLike', this._showLike);
  }

  private _showNewestLines(): void {
    const box = this.item('storyBackExtendSp');
    if (!box) return;
    this._newestLines = new StoryBackExtendView();
    this._newestLines.init();
    SALInterface.SAL_addElement(box.node, this._newestLines.node);
    this._newestLines.scale = 1 / WindowStatic.BASE_RATIO_SCALE;
  }

  private _dropEmptyPages(): void {
    const roles = RoleList.instance.getAllRole();
    const hasStories = Boolean(roles[0]?.role_story && roles.some(({ showRoleStory }) => showRoleStory));
    const hasTerms = (DataStore.instance.getAllvalue(DataStore.TERM)?.length ?? 0) > 0;
    const isDefined = {
      tirmListBtn: hasTerms,
      roleStoryBtn: hasStories,
      worksRow: hasTerms || hasStories,
      choseDefinition: Boolean(Utils.getIsCompressImage()),
    };
    for (const [id, isThere] of Object.entries(isDefined)) if (!isThere) this.item(id)?.dispose();
    this.refreshDefinitLabel();
  }

  private _onTaps(taps: Record<string, () => void>): void {
    for (const [id, tap] of Object.entries(taps)) this.item<NqSprite>(id)?.click(tap, this);
  }

  private _showState(id: string, isOn: boolean): void {
    const button = this.item<NqSwitch>(id);
    if (button) button.btnStatus = isOn ? 1 : 0;
  }
}

/** Where a node stands in one of those around it. */
function placeWithin(outer: CultivateDisplayObject | null | undefined, node: CultivateDisplayObject) {
  let [x, y] = [0, 0];
  for (let each: typeof outer = node; each && each !== outer; each = each.parent) {
    x += each.x;
    y += each.y;
  }
  return { x, y };
}
