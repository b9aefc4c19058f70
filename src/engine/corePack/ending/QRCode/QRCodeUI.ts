import { environment } from '../../../config/environment';
import { across, down } from '../../../root/designPixels';
import { LButton } from '../../../root/LButton';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { EndingFun } from '../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../core/TheEnd/EndingStatic';
import type { EndingData } from '../../core/TheEnd/EndView';
import { EndState } from '../../core/TheEnd/endStates';
import { CustomItem } from '../../customUI/CustomItem';
import { ProjectMgr } from '../../data/ProjectMgr';
import { FileMap } from '../../file/FileMap';
import { RoleList } from '../../file/RoleList';
import { UIData } from '../../file/UIData';
import { EndingBaseUI } from '../base/EndingBaseUI';
import type { GroupLayout, ImageLayout } from '../base/endingLayout';
import { EndingBtn } from '../component/EndingBtn';
import { EndingNet } from '../Mgr/EndingNet';
import type { EndFinishInfo } from '../Mgr/EndingUIMgr';
import { HeaderUrlCollector } from './HeaderUrlCollector';
import { alignMiddle, centre, frame, keepShape } from './placing';

const SHARED = 'endingShareCallBack';
/** By the number that the app answers with. */
const STATUS_TEXTS = ['分享成功', '分享失败', '取消分享'];
const FAILED = 1;

const SYNOPSIS_LENGTH = 15;
/** By which the host tells the card's picture from others. */
const CARD_PICTURE = 100;
/** Milliseconds after which the card is shown with the pictures that are there, and that a message stays. */
const PATIENCE = 1500;

/** Of the app's answer: it rises, stays to be read, and goes. Design pixels and milliseconds. */
const STATUS = { size: 60, y: 900, rise: 200, time: 300, stay: 1200 };

/** Between the parts of the three centred rows, in design pixels. */
const GAPS = { chapter: 45, role: 10, portrait: 25, progress: 35, work: 42 };

/** The card with which a reader shows friends the ending that he has reached. The app gets it as one picture. */
export class QRCodeUI extends EndingBaseUI {
  /** The last picture of the card. */
  screenShotImg = '';

  // The elements of the description
  declare main: LSprite;
  declare bg: LSprite;
  declare decorate: LSprite;
  declare shareBtn: LSprite;
  declare cancelBtn: LSprite;
  declare screenShot: LSprite;
  declare screenShotBg: LSprite;
  declare endingTypeLabel: LSprite;
  declare endingTypeText: LText;
  declare finishEndingLabel: LText;
  declare roleHeaderImg: LSprite;
  declare roleHeaderImgBg: LSprite;
  declare chapterName: LText;
  declare chapterSynopsis: LText;
  declare userHeaderImg: LSprite;
  declare userHeaderBg: LSprite;
  declare endingProgressLabel: LText;
  declare endingProgressNum: LText;
  declare fromWorkLabel: LText;
  declare fromWorkName: LText;
  declare QRCodeImg: LSprite;

  private _callback: ((picture: string) => void) | null = null;
  /** The pictures without which the card isn't shown yet. */
  private readonly _awaited = new Set<LSprite>();
  private readonly _onShared = (status: number) => this.showShareStatus(status);

  constructor(readonly shareData: EndingData & { endFinishInfo?: EndFinishInfo }) {
    super();
    this.alpha = 0;
    // Taps beside the buttons don't reach the story.
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    this.mouseEnable = true;
    this.init(UIData.endingUiData!.QRCode);
    // A card that can't be filled is never seen, and would hide the way on.
    this.getPromise()!.catch(error => {
      console.error(error);
      if (this._isDispose) return;
      upper.coreObserver?.toast(STATUS_TEXTS[FAILED], PATIENCE);
      this.handleCancel();
    });
  }

  override childrenCreated(): void {
    this._listen(this.shareBtn, this.btnShareHandle);
    this._listen(this.cancelBtn, this.handleCancel);
    NqCommon.observer.watch(SHARED, this._onShared);
    for (const head of [this.userHeaderImg, this.userHeaderBg, this.roleHeaderImg, this.roleHeaderImgBg]) {
      head.visible = false;
    }
    this._tell();
    this._loadPictures();
    SALInterface.SAL_setTimeout(() => this._showWithout(), PATIENCE);
  }

  btnShareHandle(): void {
    this.setCallback(picture => {
      if (picture) NqCommon.openEndingShare(picture);
      else this.showShareStatus(FAILED);
    });
    this.handleShare();
  }

  handleCancel(): void {
    EndingFun.instance.observe.notice(EndingStatic.BACK_VIEW);
  }

  /** Gets the next picture of the card, and no other. */
  setCallback(callback: (picture: string) => void): void {
    this._callback = callback;
  }

  getUserHeader(): ReturnType<EndingNet['getUserHeader']> {
    return new EndingNet().getUserHeader();
  }

  show(): void {
    this.visible = true;
  }

  /** Lays the card out with what is there, and takes its picture. */
  handleShare(): void {
    // The statistics may have come since.
    const { endFinishInfo } = this.shareData;
    if (endFinishInfo) this.endingProgressNum.text = endFinishInfo.endingProgress;
    this._layOutRows();
    this._layOutScreenShot();
    this.alpha = 1;
    const callback = this._callback;
    this._callback = null;
    SALInterface.SAL_setTimeout(() => {
      if (this._isDispose) return;
      this.screenShotImg = this._takePicture();
      callback?.(this.screenShotImg);
    }, 0);
  }

  /** Tells how the sharing went. */
  showShareStatus(status: number): void {
    const label = new LText();
    label.textSize = STATUS.size * WindowStatic.BASE_RATIO_SCALE;
    label.textColor = '#ffffff';
    label.setOutLine(6 * WindowStatic.BASE_RATIO_SCALE, '#141b38');
    label.text = STATUS_TEXTS[status] ?? '';
    this.addChild(label);
    this.childCenter(label);
    label.y = WindowStatic.BASE_RATIO_Y + down(STATUS.y);
    label.moveTo(label.x, label.y - down(STATUS.rise), STATUS.time, () =>
      SALInterface.SAL_setTimeout(() => label.dispose(), STATUS.stay),
    );
  }

  override dispose(): void {
    if (this._isDispose) return;
    NqCommon.observer.removeWatch(SHARED, this._onShared);
    super.dispose();
  }

  private _listen(button: LSprite, action: () => void): void {
    if (button instanceof EndingBtn) {
      button.addEvent(LButton.CLICK, action, this);
      return;
    }
    button.mouseEnable = true;
    button.addEventListener(LSprite.CLICK, () => {
      CustomItem.PlaySysBtnSe();
      action.call(this);
    });
  }

  private _tell(): void {
    const { chapterInfo, endInfo } = this.shareData;
    this.fromWorkName.text = `《${ProjectMgr.projectName}》`;
    this.chapterName.text = chapterInfo?.chapter_name;
    for (const name of [this.fromWorkName, this.chapterName]) name.setAmit();
    const synopsis = chapterInfo?.endSetting?.end_proiles;
    if (synopsis) this.chapterSynopsis.text = beginning(synopsis);
    this.endingTypeText.text = endInfo.endType;
    this.endingTypeLabel.visible = Boolean(endInfo.endType);
  }

  /** The reader's portrait may come late or never: the card doesn't wait for it. */
  private _loadPictures(): void {
    const { QRCodeImg, screenShot, roleHeaderImg, userHeaderImg } = this;
    for (const picture of [QRCodeImg, screenShot, roleHeaderImg]) this._awaited.add(picture);
    for (const picture of [QRCodeImg, screenShot, roleHeaderImg, userHeaderImg]) {
      picture.addEventListener(LSprite.LOAD_COMPLETE, () => this._take(picture, Boolean(picture.src)));
      picture.addEventListener(LSprite.LOAD_ERROR, () => this._take(picture, false));
    }
    QRCodeImg.src = environment.looks.workCode;
    screenShot.src = this.shareData.screenShot;
    roleHeaderImg.src = this._roleHead();
    this.getUserHeader().then(
      reply => {
        const avatar = reply?.isOk && reply.data?.avatar;
        if (avatar && !this._isDispose) userHeaderImg.src = HeaderUrlCollector.getUrl(avatar);
      },
      () => {},
    );
  }

  private _take(picture: LSprite, isThere: boolean): void {
    picture.visible = isThere;
    if (isThere && picture === this.screenShot) this._cropScreenShot();
    if (isThere && picture === this.roleHeaderImg) keepShape(picture);
    this._awaited.delete(picture);
    if (this._awaited.size === 0) this.handleShare();
  }

  /** Fills the room that the description gives the last screen with its middle, from a little above what is said. */
  private _cropScreenShot(): void {
    const { screenShot } = this;
    const room = (this.uiData!.main as GroupLayout).screenShot as ImageLayout;
    if (!room.width || !room.height) return;
    screenShot.cancelSizeGrid();
    const { width, height } = screenShot;
    const scale = Math.max(room.width / width, room.height / height);
    const [w, h] = [room.width / scale, room.height / scale];
    screenShot.clip((width - w) / 2, (height - h) * 0.4, w, h);
    screenShot.resetGrid();
  }

  private _showWithout(): void {
    if (this._isDispose || this._awaited.size === 0) return;
    this._awaited.clear();
    this.handleShare();
  }

  /** The head of the role whose ending this is. */
  private _roleHead(): string | null {
    const { chapterInfo, endInfo } = this.shareData;
    const { UPDATEING_HAVE_END_COMPLETE_ROLE, ENDED_HAVE_END_COMPLETE_ROLE } = EndState;
    const state = Number(endInfo.id);
    if (state !== UPDATEING_HAVE_END_COMPLETE_ROLE && state !== ENDED_HAVE_END_COMPLETE_ROLE) return null;
    const image = RoleList.instance.getImageId(chapterInfo?.endSetting?.end_role_id ?? '');
    return FileMap.instance.getSrc(image?.roleImageId, 0, 'f');
  }

  private _layOutRows(): void {
    const { roleHeaderImg, userHeaderImg, userHeaderBg, endingProgressLabel, fromWorkLabel } = this;
    const role = roleHeaderImg.visible ? [roleHeaderImg, GAPS.role] : [];
    centre(this.finishEndingLabel, GAPS.chapter, ...role, this.chapterName);

    const portrait = userHeaderImg.visible ? [userHeaderImg, GAPS.portrait] : [];
    centre(...portrait, endingProgressLabel, GAPS.progress, this.endingProgressNum);
    alignMiddle(userHeaderImg, endingProgressLabel);
    userHeaderBg.visible = userHeaderImg.visible;
    if (userHeaderImg.visible) frame(userHeaderBg, userHeaderImg, 1);

    centre(fromWorkLabel, GAPS.work, this.fromWorkName);
    alignMiddle(this.fromWorkName, fromWorkLabel);
    this.childCenter(this.chapterSynopsis);
  }

  private _layOutScreenShot(): void {
    const { screenShot, screenShotBg, endingTypeLabel: tag, endingTypeText: type } = this;
    this.childCenter(screenShot);
    frame(screenShotBg, screenShot, 2);
    screenShotBg.visible = screenShot.visible;
    // The ribbon hangs on the picture's left edge.
    if (screenShot.visible) tag.x = screenShot.x - across(7);
    else this.childCenter(tag);
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    type.x = tag.x + (tag.spWidth - type.width) / 2 / SCREEN_WIDTH - across(2.5);
    type.y = tag.y + (tag.spHeight - type.height) / 2 / SCREEN_HEIGHT;
  }

  /** The host draws the whole screen into a picture: for that moment the card's body fills it. */
  private _takePicture(): string {
    const { main, bg, decorate } = this;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const right = decorate.x * SCREEN_WIDTH + decorate.spWidth;
    const top = decorate.y * SCREEN_HEIGHT;
    const width = right - (SCREEN_WIDTH - right);
    const height = bg.y * SCREEN_HEIGHT + bg.spHeight - top;
    // Its outermost pixels stay outside: they let through what lies behind, and such pictures are three times as large.
    main.scaleX = SCREEN_WIDTH / (width - 2);
    main.scaleY = SCREEN_HEIGHT / (height - 2);
    main.x = (right - SCREEN_WIDTH - 1) / (width - 2);
    main.y = -(top + 1) / (height - 2);
    let picture = '';
    const take = (taken: string) => {
      picture = taken;
    };
    upper.coreMgrFun.screenShotGl(main, width, height, take, CARD_PICTURE);
    main.scale = 1;
    main.x = 0;
    main.y = 0;
    return picture;
  }
}

function beginning(text: string): string {
  const characters = [...text];
  if (characters.length <= SYNOPSIS_LENGTH) return text;
  return `${characters.slice(0, SYNOPSIS_LENGTH).join('')}…`;
}
