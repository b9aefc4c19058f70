/*
 * Turns the engine's notices into records for the iOS app, and the app's answers into actions,
 * logins and payments. The app answers by calling a function on `windowInfo` by name, so each
 * request installs its function before it posts. Functions from `installOnce` vanish with their
 * first answer; those for actions and for the token stay until the next request replaces them.
 */
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon, type ShareEnding } from '../engine/sal/NqCommon';
import { AppBridge } from './AppBridge';
import { postToIos } from './postToIos';
import { installOnce, isOne, type Reply, readsAsOne } from './replies';
import { takeLogin } from './takeLogin';

/**
 * These numbers go to the app as `type` and come back in `refreshWorkDetailStatus`, so they can't
 * change on this side alone.
 */
const REWARD = 0;
const LIKE = 1;
const FAVOR = 2;
const SHARE = 3;

interface ActionAnswer {
  success?: number;
  status?: number | string;
}

interface LoginAnswer {
  token?: string;
  success?: number;
}

/**
 * Has no success flag: whether there is a token decides.
 */
interface TokenAnswer {
  token?: string;
  uid?: string;
  name?: string;
}

/** A like or favour that changed in the app. */
interface WorkStatus {
  type?: number;
  status?: number | string;
}

/** Speaks with the iOS app through its message handler. */
export class TooliOS extends AppBridge {
  constructor() {
    super();
    // Stays installed, since the app may report changes nobody asked for. Without a state the type
    // becomes NaN, which equals none of the action numbers, and the status reads as false.
    windowInfo.refreshWorkDetailStatus = (state?: WorkStatus | null) =>
      this.acceptAction(Number(state?.type), readsAsOne(state?.status));
    this.listen({
      actLike: () => this.openiOSFun(LIKE),
      actFavor: () => this.openiOSFun(FAVOR),
      openShare: () => this.openiOSFun(SHARE),
      openReward: () => this.openiOSFun(REWARD),
      toLogin: () => this.openLogin(),
      toPay: () => this.jumpiOSController('iOSCrystal', '', data => this.toPayCallBack(data)),
      noLogin: (message?: string) => this._renewLogin(message),
      // `endingShareCallBack` is looked up only when the answer arrives, so one that is set after
      // the request still gets it.
      openEndingShare: (picture: string) =>
        this.openEndingShare(picture, status => NqCommon.endingShareCallBack(status)),
      openEndingComment: () => this.openEndingComment(value => NqCommon.endingCommentCallBack(value)),
      openShareEndingView: (ending?: ShareEnding) => this.openEndingCard(ending),
      watchAd: (watched: () => void, missed: () => void) => this._showAdvert(watched, missed),
    });
    this.getLikeFav();
  }

  /** Asks for an action. The reply function always speaks for the latest one. */
  openiOSFun(type: number, funName = 'defaultiOSCallBack'): void {
    // The type is kept in the closure, because the app's answer doesn't name the action.
    windowInfo[funName] = (answer: ActionAnswer) => this.openiOSFunCallBack(type, answer);
    postToIos('calliOSWorkPPCS', { type }, funName);
  }

  /**
   * Needs success as the number 1, but takes the status as number or text: { success: 1, status:
   * "1" } passes on true, status 0 passes on false, and success "1" does nothing.
   */
  openiOSFunCallBack(type: number, args?: ActionAnswer | null): void {
    if (args?.success === 1) this.acceptAction(type, readsAsOne(args.status));
  }

  /** Opens a page of the app. */
  jumpiOSController(targetPage: string, targetValue: string, callBack?: Reply): void {
    // Login and top-up share this name, so opening one page replaces a reply still awaited from
    // the other. Without `callBack` the app is given an empty name.
    const name = installOnce('jumpiOSControllerCallBack', callBack);
    postToIos('jumpiOSController', { targetPage, targetValue }, name);
  }

  openEndingComment(callBack?: Reply): void {
    const name = installOnce('calliOSWorkCommentCallBack', callBack);
    postToIos('calliOSWorkComment', { type: '', value: '' }, name);
  }

  openEndingShare(picture: string, callBack?: Reply): void {
    postToIos('openiOSShare', this.shareRecord(picture, '1'), installOnce('openiOSShareCallBack', callBack));
  }

  /** Asks the app for its login; only the latest question is answered. */
  refreshTokenData(): Promise<TokenAnswer | null | undefined> {
    return new Promise(resolve => {
      // A second call overwrites `resolve`, and the earlier promise then stays pending for good,
      // together with whatever awaits it. Further answers to a settled promise have no effect.
      windowInfo.refreshToken = resolve;
      postToIos('getiOSTokenInfo', '', 'refreshToken');
    });
  }

  loginCallBack(data?: LoginAnswer | null): void {
    if (data?.success === 1) this.acceptLogin(data.token);
  }

  /**
   * Less strict than the login: 1 and "1" both count.
   */
  toPayCallBack(data?: { success?: number | string } | null): void {
    if (isOne(data?.success)) this.acceptPay();
  }

  protected override openLogin(): void {
    this.jumpiOSController('iOSLogin', '', data => this.loginCallBack(data));
  }

  /** The app may hold a newer login than the engine; only without one the reader is asked. */
  private async _renewLogin(message?: string): Promise<void> {
    const answer = await this.refreshTokenData();
    // No answer, an empty token and one known to be outdated all end in asking the reader.
    if (!answer?.token || UserMgr.behindTokens.includes(answer.token)) {
      this.askForLogin(message);
      return;
    }
    // The id and name follow the token so that the app's own values remain: a token for "5" that
    // comes with uid "6" leaves "6". Missing ones become empty rather than keeping those of the
    // former reader.
    takeLogin(answer.token);
    UserMgr.userId = answer.uid ?? '';
    UserMgr.userName = answer.name ?? '';
  }

  private _showAdvert(watched: () => void, missed: () => void): void {
    // Exactly one of the two functions runs per answer; a missing answer or any status but 1 or
    // "1" counts as missed.
    const name = installOnce('watchAdCallBack', (answer?: { status?: number | string } | null) => {
      if (isOne(answer?.status)) watched();
      else missed();
    });
    postToIos('openAdPage', { workId: ProjectMgr.wIndex }, name);
  }
}
