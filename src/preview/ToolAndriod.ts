/*
 * Turns the engine's requests into calls on the app's object and the app's answers back into
 * engine state. The app answers by calling a global function whose name it was given, so each
 * request first installs a function on `windowInfo` and then passes its name. Actions share one
 * such name and pages another, and a newer request replaces the function of an older one. The
 * functions for the ending's share and comment go through `installOnce` instead.
 */
import { NqCommon, type ShareEnding } from '../engine/sal/NqCommon';
import { AppBridge } from './AppBridge';
import { installOnce, isOne, type Reply, readsAsOne } from './replies';

/**
 * Codes that tell the app which action is wanted. The app doesn't send them back; the reply
 * function remembers its own.
 */
const LIKE = 1;
const FAVOR = 2;
const SHARE = 3;
const REWARD = 4;

const PAGE_REPLY = 'jumpAndroidControllerCallBack';

interface LoginAnswer {
  token?: string;
  status?: number | string;
}

/** Speaks with the Android app through its object `pel_box`. */
export class ToolAndriod extends AppBridge {
  constructor() {
    super();
    // A login may be answered before any page was opened from here.
    this.initLoginCallBack();
    this.listen({
      actLike: () => this.openAndriodFun(LIKE),
      actFavor: () => this.openAndriodFun(FAVOR),
      openShare: () => this.openAndriodFun(SHARE),
      openReward: () => this.openAndriodFun(REWARD),
      toLogin: () => this.openLogin(),
      toPay: () => this.jumpAndroidController('androidCrystal', '', data => this.toPayCallBack(data)),
      noLogin: (message?: string) => this.askForLogin(message),
      openEndingShare: (picture: string) =>
        this.openEndingShare(picture, status => NqCommon.endingShareCallBack(status)),
      openEndingComment: () => this.openEndingComment(value => NqCommon.endingCommentCallBack(value)),
      openShareEndingView: (ending?: ShareEnding) => this.openEndingCard(ending),
    });
    this.getLikeFav();
  }

  /** Asks for an action. The reply function always speaks for the latest one. */
  openAndriodFun(type: number, funName = 'defaultAndroidCallBack'): void {
    // The type is bound here because the answer carries only a state. After `openReward` and then
    // `actLike`, an answer ('', '1') counts as type 1, a like.
    windowInfo[funName] = (first: unknown, state: unknown) => this.openAndriodFunCallBack(type, first, state);
    windowInfo.pel_box!.openAndroidFun(type, funName);
  }

  openAndriodFunCallBack(type: number, _first: unknown, state: unknown): void {
    this.acceptAction(type, readsAsOne(state));
  }

  /** Opens a page of the app. The reply function always speaks for the latest page. */
  jumpAndroidController(targetPage: string, targetValue: string, callBack: Reply): void {
    // Installed before the app is called, so that an answer given during the call already meets
    // the right function.
    this.initLoginCallBack(callBack);
    windowInfo.pel_box!.jumpAndroidController(targetPage, targetValue, PAGE_REPLY);
  }

  initLoginCallBack(callBack: Reply = data => this.loginCallBack(data)): void {
    windowInfo[PAGE_REPLY] = (...answer: unknown[]) => callBack(...answer);
  }

  loginCallBack(data?: LoginAnswer | null): void {
    // Any other status, or no data at all, leaves the present login as it is.
    if (isOne(data?.status)) this.acceptLogin(data?.token);
  }

  toPayCallBack(data: unknown): void {
    if (isOne(data)) this.acceptPay();
  }

  openEndingShare(picture: string, callBack?: Reply): void {
    const name = installOnce('openAndriodShareCallBack', callBack);
    windowInfo.pel_box!.openEndingShare(JSON.stringify(this.shareRecord(picture, '')), name);
  }

  openEndingComment(callBack?: Reply): void {
    windowInfo.pel_box!.openEndingComment(installOnce('openEndingCommentCallBack', callBack));
  }

  protected override openLogin(): void {
    this.jumpAndroidController('androidLogin', '', data => this.loginCallBack(data));
  }
}
