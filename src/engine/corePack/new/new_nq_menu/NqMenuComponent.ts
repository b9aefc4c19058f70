/*
 * Hosts the scene of the menu's pages and opens or closes it on notices from two buses. Requests
 * end in _open(), which shows the menu and then sends the scene a change of page, or in hide(),
 * which also closes the pages. The flags isShow, visible and NqCommon.disableQuick change together
 * in show() and hide(), so change them there.
 */
import type { WidgetScene } from '../../../../systemPack/interface/CultivateInterface';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { CustomUIStatic, type MenuRequest, type RoleStoryRequest } from '../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../customMenuUI/func/CustomFunc';
import { NqEvent } from '../common/NqEvent';
import { ShowPageEvt } from '../common/ShowPageEvt';
import type { NqSceneParser } from '../components/nq_scene/NqSceneParser';
import { Render } from '../components/Render';
import type { NqScene } from '../new_nq_ui/NqScene';
import { NqSprite } from '../new_nq_ui/NqSprite';

const { CLOSE_ALL, SHOW_VIEW, STORE_BACK_VIEW, SHOW_SAVE, SHOW_READ, SHOW_ROLE_STORE } = CustomUIStatic;
const ROLE_DETAIL = 'checkoutRoleDetail';

/** The menu over the story. While it's open the story stands still; each time that it closes, its pages go. */
export class NqMenuComponent extends NqSprite {
  isShow = false;
  /**
   * Unset until init(); hide() and the opening of a page both need it.
   */
  menuView!: NqScene;
  /**
   * The watchers are kept as built, because dispose() has to pass the same functions to
   * removeWatch() that init() gave to watch().
   */
  private readonly _watched = [
    [CustomFunc.instance.observe, CLOSE_ALL, () => this.hide()],
    [CustomFunc.instance.observe, SHOW_VIEW, (request: MenuRequest) => this.handleShowView(request)],
    [CustomFunc.instance.observe, STORE_BACK_VIEW, (isOpen = 0) => this._showChoices(isOpen)],
    [PublicWatch.instance.observe, ROLE_DETAIL, (role: object) => this.showRoleDetailView(role)],
  ] as const;

  /** Call it once, right after construction. */
  init(scene: NqSceneParser): void {
    // It has no parent; its own nodes find the stage here.
    this.scene = this as unknown as WidgetScene;
    this.mouseThrough = false;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    SALInterface.SAL_setElementScale(this.node, BASE_RATIO_SCALE, BASE_RATIO_SCALE);
    // The node is scaled, so its size is given in units of the design. With a screen 540 wide and
    // a ratio of 0.5, the width is 1080, which covers 540 on the screen.
    this.width = SCREEN_WIDTH / BASE_RATIO_SCALE;
    this.height = SCREEN_HEIGHT / BASE_RATIO_SCALE;
    this.menuView = Render.renderScene(scene) as NqScene;
    this.addChild(this.menuView);
    for (const [bus, name, watcher] of this._watched) bus.watch(name, watcher);
    // Empty as it is, it would take the story's taps.
    this.visible = false;
  }

  showMenu(): void {
    this.show();
    this._showPage('menu_view');
  }

  show(): void {
    this.isShow = true;
    this.visible = true;
    NqCommon.disableQuick = true;
  }

  hide(): void {
    this.isShow = false;
    this.visible = false;
    NqCommon.disableQuick = false;
    this.menuView.closeAll();
  }

  /**
   * Most requests are plain strings; the one for a role is an object with its data. A missing
   * request falls through to the log.
   */
  handleShowView(request: MenuRequest): void {
    if (request === CLOSE_ALL) this.hide();
    else if (request === SHOW_SAVE) this._open('save_file_view');
    else if (request === SHOW_READ) this._open('read_file_view');
    else if (request?.type === SHOW_ROLE_STORE) this.showRoleDetailView(request.data);
    else console.log(`the menu has no page for ${JSON.stringify(request)}`);
  }

  showRoleDetailView(role: RoleStoryRequest['data']): void {
    this._open('role_story_view');
    // The page must be open first, since the role goes to whichever page is current. With none, it
    // is dropped.
    this.menuView.curPageInfo.page?.dispatch(ROLE_DETAIL, role);
  }

  override dispose(): void {
    if (this.isDispose) return;
    for (const [bus, name, watcher] of this._watched) bus.removeWatch(name, watcher);
    super.dispose();
  }

  /**
   * A notice without an argument arrives as 0 and closes the menu; values other than 1 and 0 do
   * nothing. The cached page of choices outlives a change to another page, until hide().
   */
  private _showChoices(isOpen: unknown): void {
    if (isOpen === 1) this._open(new ShowPageEvt({ name: 'back_chose_view', cache: true }));
    else if (isOpen === 0) this.hide();
  }

  private _open(page: string | ShowPageEvt): void {
    this.show();
    this._showPage(page);
  }

  private _showPage(page: string | ShowPageEvt): void {
    this.menuView.dispatch(NqEvent.UIEVENT.CHANGE_PAGE, page);
  }
}
