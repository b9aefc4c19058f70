/*
 * Fills the menu's first page and connects its buttons. Most taps either ask for another page
 * through changeView, which sends CHANGE_PAGE from the owner, or go to a helper: DefinitionChoice
 * for the picture definition, PlatformButtons for sharing and liking, skipRead for running ahead.
 * Setting up removes the buttons that have nothing to lead to before it attaches the taps. The
 * insets and the platform buttons live as long as the page and are disposed with it.
 */
import { Utils } from '../../../../utils/Utils';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { BakcStoreView } from '../../../customMenuUI/menuViews/BackStoreView';
import { DataStore } from '../../../data/DataStore';
import { ProjectMgr } from '../../../data/ProjectMgr';
import { RoleList } from '../../../file/RoleList';
import { RatioMgr } from '../../../mgr/RatioMgr';
import { startOver } from '../../../startOver';
import { NqEvent } from '../../common/NqEvent';
import { ShowPageEvt } from '../../common/ShowPageEvt';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import { StoryInset } from '../StoryInset';
import { SwitchScript } from '../SwitchScript';
import { StoryBackExtendView } from '../story_back/StoryBackExtendView';
import { DefinitionChoice } from './DefinitionChoice';
import { PlatformButtons } from './PlatformButtons';
import { skipRead } from './skipRead';

/** The menu's first page, from which the reader goes to all others. Parts that its template lacks are passed over. */
export class NqMenuScript extends SwitchScript {
  private _definitions!: DefinitionChoice;
  private _platform?: PlatformButtons;
  private _newestLines?: StoryInset;
  /** The way that the reader has come, once it's open over the page. */
  private _timeline?: StoryInset<BakcStoreView>;

  override onAddToStage(): void {
    this.owner.writeParts({ chapterNameLabel: ProjectMgr.projectName });
    // Has to exist before _dropEmptyPages, which ends by writing the present definition through
    // it. The attachMenuStatus getter relies on it as well.
    this._definitions = new DefinitionChoice(this.owner);
    this._initSwitches();
    this._platform = new PlatformButtons(this.owner);
    this._showNewestLines();
    this._dropEmptyPages();
    this._initTaps();
  }

  override onDestory(): void {
    this._platform?.dispose();
    this._newestLines?.dispose();
    this._timeline?.dispose();
    // Keeps curView from giving out a disposed view.
    this._timeline = undefined;
  }

  get curView(): BakcStoreView | undefined {
    return this._timeline?.view;
  }

  get attachMenuStatus(): boolean {
    return this._definitions.isOpen;
  }

  // Other pages

  changeView(page: string | ShowPageEvt): void {
    // The sound belongs here, so handlers that only change the page don't play it themselves.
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
    // BackChoseScript.handleBack reads the origin to return to this page; without it, going back
    // there would close the menu.
    this.changeView(new ShowPageEvt({ name: 'back_chose_view', from: 'menu_view', cache: true }));
  }

  /** Shows the way that the reader has come, in place of the page. */
  handleBackPlotBtn(): void {
    // A second timeline would replace the first in the field, and onDestory could then dispose
    // just the newer one.
    if (this._timeline) return;
    this.playButtonEffect();
    this._timeline = new StoryInset(this.owner, new BakcStoreView());
    this._timeline.view.init();
    this.owner.showParts({ myView: false });
  }

  handleExit(): void {
    this.playButtonEffect();
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  }

  /** Starts the work over. */
  reback(): void {
    startOver(this.owner);
  }

  jumpRead(): void {
    this.playButtonEffect();
    // Sends CLOSE_ALL itself, so nothing has to be closed here.
    skipRead();
  }

  // The definition of the pictures

  handleChoseDefinition(): void {
    this.playButtonEffect();
    this._definitions.toggle();
  }

  changeDefinition(pixels: number): void {
    this.playButtonEffect();
    this._definitions.choose(pixels);
  }

  refreshDefinitLabel(): void {
    this._definitions.tellPresent();
  }

  closeAttachMenu(): void {
    this._definitions.close();
  }

  /** Holds the buttons still while a volume is being set. */
  disableSlide(): void {
    // The buttons are let go again in _initTaps, when a touch on otherView ends.
    this._holdButtons(true);
  }

  private _holdButtons(isHeld: boolean): void {
    const buttons = this.part<NqScrollView>('allBtnSp');
    if (buttons) buttons.disableSlide = isHeld;
  }

  private _showNewestLines(): void {
    const box = this.part('storyBackExtendSp');
    // A template without this box gets no view at all, and the field stays undefined for onDestory
    // to pass over.
    if (!box) return;
    const lines = new StoryBackExtendView();
    lines.init();
    this._newestLines = new StoryInset(box, lines);
  }

  private _dropEmptyPages(): void {
    const roles = RoleList.instance.getAllRole();
    // Two conditions hold together: the first role has a role_story, and at least one role has
    // showRoleStory set. An empty list of roles fails the first.
    const hasStories = Boolean(roles[0]?.role_story && roles.some(({ showRoleStory }) => showRoleStory));
    const hasTerms = (DataStore.instance.getAllvalue(DataStore.TERM)?.length ?? 0) > 0;
    // The row goes only when both of its kinds are missing. With terms but no stories,
    // roleStoryBtn is dropped while tirmListBtn and worksRow stay.
    const isDefined = {
      tirmListBtn: hasTerms,
      roleStoryBtn: hasStories,
      worksRow: hasTerms || hasStories,
      choseDefinition: Boolean(Utils.getIsCompressImage()),
    };
    for (const [id, isThere] of Object.entries(isDefined)) if (!isThere) this.part(id)?.dispose();
    // Comes after the removal; if choseDefinition has just gone, tellPresent finds no part to
    // write to.
    this.refreshDefinitLabel();
  }

  private _initTaps(): void {
    const taps = {
      saveBtn: this.handleSaveFile,
      readBtn: this.handleReadFile,
      roleStoryBtn: this.handleRoleStory,
      settingBtn: this.handleOpenSetting,
      exitBtn: this.handleExit,
      reback: this.reback,
      storyBtn: this.handleStoryBack,
      clickArea2: this.handleStoryBack,
      choseDefinition: this.handleChoseDefinition,
      // These three need an argument, hence the arrow functions, which keep this page as their own
      // "this".
      heightDefinition: () => this.changeDefinition(RatioMgr.HEIGHT),
      midDefinition: () => this.changeDefinition(RatioMgr.MID),
      lowDefinition: () => this.changeDefinition(RatioMgr.LOW),
    };
    // The methods in the table are plain references without an owner, so click is given the page
    // to call them on.
    for (const [id, tap] of Object.entries(taps)) this.part(id)?.click(tap, this);
    // The three areas below are looked up inside this button, not on the page, and a template
    // without the button skips them together.
    const story = this.part('storyBtn');
    story?.part('clickArea')?.click(this.handleStoryBack, this);
    story?.part('backChooseBtn')?.click(this.handleBackChoose, this);
    story?.part('backPlotBtn')?.click(this.jumpRead, this);
    const ground = this.part('otherView');
    ground?.touchDown(this.closeAttachMenu, this);
    ground?.touchUp(() => this._holdButtons(false));
  }
}
