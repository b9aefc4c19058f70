/*
 * Shows the roles that have a story, and the page of one role with a link into its side story.
 * refreshData makes one entry for each such role, and _entryOf completes it once
 * VarCompareController has told whether the story is open. A tap on an open row, or a
 * checkoutRoleDetail event on the owner, leads to _open, which sets curDetail and fills the role's
 * page. jumpChapter takes the chapter from curDetail, closes the menu and the ending pages, and
 * leaves through roleJump.
 */
import { replaceVTX } from '../../../../utils/textCodes';
import { CoreObserver } from '../../../CoreObserver';
import { RolesCardVI } from '../../../core/cmdEvent/RolesCardVI';
import { isTrueResult } from '../../../core/cmdEvent/VarCompare';
import { EndingFun } from '../../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../../core/TheEnd/EndingStatic';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { ChapterInfoList } from '../../../file/ChapterInfoList';
import { type Role, RoleList } from '../../../file/RoleList';
import { RoleStoreRestoreData } from '../../../roleStore/RoleStoreRestoreData';
import { NqEvent } from '../../common/NqEvent';
import type { NqLabel } from '../../new_nq_ui/NqLabel';
import type { NqList } from '../../new_nq_ui/NqList';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import { VarCompareController } from '../../VarCompareController';
import { MenuPageScript } from '../MenuPageScript';
import type { RoleStoryEntry } from './RoleStoryItem';

/**
 * Stands in for the name of a role whose story is locked.
 */
const UNKNOWN = '？？？';
const LINE_WIDTH = 5;

/** The stories about the work's roles: a list, and the page of a single role, from which his side story is read. */
export class RoleStoryScript extends MenuPageScript {
  roleData: RoleStoryEntry[] = [];
  /** The role whose page is open. */
  curDetail: Role | null = null;

  override onDestory(): void {
    this.roleData = [];
    this.curDetail = null;
  }

  getFileList(): NqList {
    return this.part<NqList>('fileList')!;
  }

  override initView(): void {
    // The entry is looked up anew for each request, so refreshData may replace the whole array
    // without connecting the rows again.
    this.fillRows(this.getFileList(), row => this.roleData[row]);
    this._showDetail(false);
    this.refreshData();
  }

  override registEvents(): void {
    super.registEvents();
    this.part('bottomExitBtn')?.click(this.handleExit, this);
    this.part('backBtn')?.click(this.handleBack, this);
    this.part('routerChapterLabel')?.click(this.jumpChapter, this);
    this.getFileList().addEventListener(NqEvent.UIEVENT.SELECT_ITEM, this.handleSelectFileItem, this);
    // A way in that bypasses the list, and with it the check of the mask in handleSelectFileItem.
    this.owner.addEventListener('checkoutRoleDetail', this.showDetailView, this);
  }

  refreshData(): void {
    const roles = RoleList.instance.getAllRole().filter(({ showRoleStory }) => showRoleStory);
    this.roleData = roles.map(role => this._entryOf(role));
    // Follows the new array: rows asked for by a larger count would otherwise find no entry.
    this.getFileList().numItems = this.roleData.length;
  }

  handleSelectFileItem(row: number): void {
    this.playButtonEffect();
    const { mask, roleId } = this.roleData[row];
    if (!mask) this._open(roleId);
  }

  /** Opens a role's page, also that of a locked one: whoever asks for it has shown the role. */
  showDetailView({ roleId }: { roleId?: string | number }): void {
    this.playButtonEffect();
    this._open(String(roleId));
  }

  /** Leads into the side story. The open page would hold it back. */
  jumpChapter(): void {
    this.playButtonEffect();
    // Taken out before the notices below, because closing the page may run onDestory, which sets
    // curDetail to null. With no role open, the empty object leaves both values undefined and the
    // method ends.
    const { role_id, role_story } = this.curDetail ?? {};
    const chapterId = role_story?.chapter_id;
    if (!role_id || !chapterId) return;
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
    EndingFun.instance.observe.notice(EndingStatic.CLOSE_ALL);
    this.roleJump(chapterId, role_id);
  }

  /** Keeps the way back, and leaves for the chapter. */
  roleJump(chapterId: string, roleId: string): void {
    RoleStoreRestoreData.instance.start();
    RoleStoreRestoreData.instance.addMainStory(roleId);
    CoreObserver.instance.dispachChangerChange(chapterId);
  }

  handleBack(): void {
    this.playButtonEffect();
    this._showDetail(false);
    this.curDetail = null;
  }

  /** A role card that had led here goes on. */
  override handleExit(): void {
    CustomFunc.instance.observe.notice(CustomUIStatic.RUN_NEXT_IN_CARD);
    super.handleExit();
  }

  private _entryOf(role: Role): RoleStoryEntry {
    // The mask starts as false although nothing is known yet. That opens nothing early, since
    // RoleStoryItem takes no taps until its picture has completed, and it asks for no picture
    // while src is undefined.
    const entry: RoleStoryEntry = { roleId: role.role_id, name: '', mask: false };
    VarCompareController.instance.test(role.role_story!, result => {
      // The answer may come after the page has been disposed, when there is no list left to draw.
      if (this.owner.isDispose) return;
      entry.mask = !isTrueResult(result);
      entry.name = entry.mask ? UNKNOWN : nameOf(role);
      // An empty text still tells RoleStoryItem that the answer is in; undefined would keep it
      // waiting.
      entry.src = RolesCardVI.pictureOf(role, true) ?? '';
      // The entry was changed in place and is the very object that roleData holds, so drawing
      // again is enough.
      this.getFileList().updateRender();
    });
    return entry;
  }

  private _open(roleId: string): void {
    const role = RoleList.instance.getRole(roleId);
    // A role without an id counts as not found, and whatever the page shows stays as it is.
    if (!role.role_id) return;
    this.curDetail = role;
    const { title = '', content = '', chapter_id } = role.role_story ?? {};
    this.owner.writeParts({
      roleNameLabel: nameOf(role),
      roleIntroduceLabel: replaceVTX(title),
      roleStoryLabel: replaceVTX(content),
    });
    const picture = this.part('roleSp');
    if (picture) picture.src = RolesCardVI.pictureOf(role, true) ?? '';
    this._showLink(chapter_id);
    this._showDetail(true);
    // All roles share this one page, so it would otherwise open where the last story was left.
    this.part<NqScrollView>('roleDetilSV')?.moveToTop();
  }

  /** There is no link to a chapter that the work lacks. */
  private _showLink(chapterId?: string): void {
    const chapter = chapterId ? ChapterInfoList.instance.getChapterInfo(chapterId) : null;
    const isThere = Boolean(chapter);
    // Runs for a missing chapter too, so that the link of the role shown before doesn't remain.
    this.owner.showParts({
      staticRouterChapterLabel: isThere,
      routerChapterLabel: isThere,
      chapterLineSp: isThere,
    });
    const [label, line] = [this.part<NqLabel>('routerChapterLabel'), this.part('chapterLineSp')];
    if (!chapter || !label) return;
    label.text = chapter.chapter_name ? `${chapter.chapter_name} >` : '';
    if (!line) return;
    // Measured after the text is set, so that the line is as long as the new chapter name.
    line.width = label.textWidth;
    line.height = LINE_WIDTH;
    line.backgroundColor = line.getProperty('lineColor') as string;
  }

  private _showDetail(isShown: boolean): void {
    this.owner.showParts({ roleDetilSp: isShown, roleScroll: !isShown });
  }
}

function nameOf({ role_name, role_story }: Role): string {
  const beanId = role_story?.image_bean_id;
  // A bean without a style name, or with an empty one, falls back to the role's own name.
  return (beanId && RoleList.instance.getStyleNameByBeanId(beanId)) || role_name;
}
