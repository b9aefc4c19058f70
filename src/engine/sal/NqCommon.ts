import type { MessageCallback } from '../../../host/HostApi';
import { DataObserver } from '../corePack/data/DataObserver';
import { NqModel } from '../corePack/NqModel';
import { upper } from '../upper';
import { host } from './host';
import { SALInterface } from './SALInterface';
import { StandAloneApp } from './StandAloneApp';
import { isOnWorkPage } from './workPage';

const DEFAULT_VOLUME = 80;
/** How long a finger must rest before the ring that starts fast-forward is drawn, in milliseconds. */
const LONG_PRESS = 1000;

/** The picture resolution in use: 1080, 720 or 540 pixels. */
interface PixMgr {
  setRatio(pixels: number): void;
  getRatio(): number;
}

/** The work's feature switches, as its file gives them. */
export interface FeatureSwitches {
  switch_restore?: number | boolean;
  diff_change_text?: number | boolean;
  /** Hosts whose addresses the work may use; all of them when absent or empty. */
  domain?: string[];
}

/** What fast-forward is for; nothing stands here for the one that a finger holds. */
interface Haste {
  /** The node that it runs to. */
  stopSid?: string;
  /** It runs through what has been read, and gives auto-play back as it was. */
  autoPlayBefore?: boolean;
}

/** What the ending pages hand to the app when they are shared. */
export interface ShareEnding {
  shareData?: unknown;
  screenShot?: string;
}

/**
 * Where engine and host meet: the play state that everybody asks for every frame, and a bus for what changes in
 * it, for what the engine wants of its host, and for the host's answers. The host finds it on `windowInfo` and
 * may call every operation.
 */
export class NqCommon {
  static readonly observer = new DataObserver();

  // Play state

  /** Everything is worked through at once, without animation. */
  static isRealView = false;
  /** The engine runs inside the editor's live preview. */
  static isRealPreview = false;
  static model: NqModel = NqModel.NORMAL;
  /** A branch is being recorded. */
  static recordMode = false;
  /** The wide layout, made for recordings. */
  static isSpecialShowShowUI = false;
  /** A save is being read, so the story doesn't begin at its start node. */
  static readingFile = false;
  /** The replay of the story is open: no sounds, no changes of values. */
  static isBackStoreView = false;
  /** The curtain between two presentations fades. */
  static isUseFadeScenceAni = true;
  /** The next presentation gets a black backdrop. */
  static isShowBlackGround = true;
  /** Options show how many readers chose them. */
  static isShowDiffProp = true;
  /** Options are shown with other texts. */
  static isChangeDiffText = false;
  /** The ending page offers the way back to a choice. */
  static isEndingRestore = false;
  static cmd48JSON?: FeatureSwitches;
  /** The work plays on the mobile site. */
  static isMPlat = false;
  /** A weak device, which gets smaller pictures. */
  static isLowPhone = false;
  static pixMgr?: PixMgr;

  // Volumes in percent; a channel plays at its own times the master's
  static volume = DEFAULT_VOLUME;
  static musicVolume = DEFAULT_VOLUME;
  static effectVolume = DEFAULT_VOLUME;
  static voiceVolume = DEFAULT_VOLUME;

  // What the host says of the reader and the work
  static bLike = false;
  static bShare = false;
  static bFavor = false;
  static bFollow = false;
  static bCoreStatus = false;

  private static readonly _autoPlayHolders = new Set<object>();
  private static _isAutoPlay = false;
  private static readonly _quickHolders = new Set<object>();
  private static _haste: Haste | null = null;
  private static _isQuickDisabled = false;
  private static _isStoreBack = false;
  private static _isShowSceneButton = false;
  private static _muteMusic = false;
  private static _muteEffect = false;
  private static _muteVoice = false;
  private static _pressTimer?: number;

  /** Lines go on by themselves after a wait, unless something lies over the story and holds them. */
  static get bAutoPlayStory(): boolean {
    return NqCommon._isAutoPlay && NqCommon._autoPlayHolders.size === 0;
  }

  static set bAutoPlayStory(on: boolean) {
    NqCommon._isAutoPlay = on;
  }

  /** Lines wait for the reader until the same holder releases them. */
  static holdAutoPlay(holder: object): void {
    NqCommon._autoPlayHolders.add(holder);
    NqCommon._noticeAutoPlay();
  }

  static releaseAutoPlay(holder: object): void {
    if (NqCommon._autoPlayHolders.delete(holder)) NqCommon._noticeAutoPlay();
  }

  /** While set, nothing turns fast-forward on or off. */
  static get stopQuick(): boolean {
    return NqCommon._quickHolders.size > 0;
  }

  static set stopQuick(on: boolean) {
    if (on) NqCommon._quickHolders.add(NqCommon);
    else NqCommon._quickHolders.delete(NqCommon);
  }

  /** Ends fast-forward, and keeps it off until the same holder releases it. */
  static holdQuick(holder: object): void {
    if (NqCommon.isQuickSkip) NqCommon.isQuickSkip = false;
    NqCommon._quickHolders.add(holder);
  }

  static releaseQuick(holder: object): void {
    NqCommon._quickHolders.delete(holder);
  }

  /** Fast-forward, whatever it's for; switched off, it's over for good. */
  static get isQuickSkip(): boolean {
    return NqCommon._haste !== null;
  }

  static set isQuickSkip(on: boolean) {
    NqCommon._hurry(on ? (NqCommon._haste ?? {}) : null);
  }

  /** Fast-forward through what has been read, up to the first unread node or option. */
  static get isSkipRead(): boolean {
    return NqCommon._haste?.autoPlayBefore !== undefined;
  }

  static set isSkipRead(on: boolean) {
    if (!on) NqCommon._hurry(null);
    else if (!NqCommon.isSkipRead) NqCommon._hurry({ autoPlayBefore: NqCommon._isAutoPlay });
  }

  /** The node that fast-forward runs to; until it is cleared, fast-forward can't be switched off. */
  static get stopSid(): string {
    return NqCommon._haste?.stopSid ?? '';
  }

  static set stopSid(sid: string | null | undefined) {
    if (NqCommon.stopSid) NqCommon._haste = {};
    NqCommon._hurry(sid ? { stopSid: sid } : null);
  }

  /** A line that is shown whole stays for this many frames more in fast-forward. */
  static get quickFrame(): number {
    return NqCommon.isSkipRead ? 0 : 2;
  }

  /** A press doesn't start fast-forward. */
  static get disableQuick(): boolean {
    return NqCommon._isQuickDisabled || NqCommon.isSkipRead;
  }

  static set disableQuick(disabled: boolean) {
    NqCommon._isQuickDisabled = disabled;
  }

  static get isStoreBack(): boolean {
    return NqCommon._isStoreBack;
  }

  /** The page that leads back to a choice is open. */
  static set isStoreBack(on: boolean) {
    NqCommon._isStoreBack = on;
    NqCommon._noticePlayAnim(!on);
  }

  /** Whether tweens and shakes run; otherwise they end at once. */
  static get isPlayAnim(): boolean {
    return !NqCommon.isRealView && !NqCommon.isQuickSkip && !NqCommon._isStoreBack;
  }

  static get isShowSceneButton(): boolean {
    return NqCommon._isShowSceneButton;
  }

  /** The floating button that opens a system scene. */
  static set isShowSceneButton(shown: boolean) {
    NqCommon._isShowSceneButton = shown;
    NqCommon.observer.notice('change_hover_button');
  }

  static get muteMusic(): boolean {
    return NqCommon._muteMusic;
  }

  static set muteMusic(mute: boolean) {
    NqCommon._muteMusic = mute;
    NqCommon.observer.notice('musicVolume');
  }

  static get muteEffect(): boolean {
    return NqCommon._muteEffect;
  }

  static set muteEffect(mute: boolean) {
    NqCommon._muteEffect = mute;
    NqCommon.observer.notice('effectVolume');
  }

  static get muteVoice(): boolean {
    return NqCommon._muteVoice;
  }

  static set muteVoice(mute: boolean) {
    NqCommon._muteVoice = mute;
    NqCommon.observer.notice('voiceVolume');
  }

  // Settings

  static setVolume(volume: number): void {
    NqCommon.volume = volume;
    NqCommon.observer.notice('volume', volume);
  }

  static setMusicVolume(volume: number): void {
    NqCommon.musicVolume = volume;
    NqCommon.observer.notice('musicVolume', volume);
  }

  static setEffectVolume(volume: number): void {
    NqCommon.effectVolume = volume;
    NqCommon.observer.notice('effectVolume', volume);
  }

  static setVoiceVolume(volume: number): void {
    NqCommon.voiceVolume = volume;
    NqCommon.observer.notice('voiceVolume', volume);
  }

  static setAutoPlayStory(on: boolean): void {
    NqCommon.bAutoPlayStory = on;
    NqCommon._noticeAutoPlay();
  }

  static setDiffProp(shown: boolean): void {
    NqCommon.isShowDiffProp = shown;
  }

  static setRealView(on: boolean): void {
    NqCommon.isRealView = on;
  }

  /** The page has, or has lost, the reader's attention; without it no frames are drawn. */
  static setFocus(focused: boolean): void {
    NqCommon.observer.notice('set_focus', focused);
  }

  /** Frames per second while the page has focus. */
  static getFps(): number {
    return NqCommon.isRealPreview ? 24 : 60;
  }

  static setPix(pixels: number): void {
    NqCommon.pixMgr?.setRatio(pixels);
  }

  static getPix(): number | undefined {
    return NqCommon.pixMgr?.getRatio();
  }

  /** At a chapter's end nothing hurries on by itself. */
  static clearStatus(): void {
    NqCommon.isQuickSkip = false;
    NqCommon.setAutoPlayStory(false);
  }

  static dispose(): void {
    NqCommon.isQuickSkip = false;
    NqCommon.bAutoPlayStory = false;
    NqCommon.volume = DEFAULT_VOLUME;
    NqCommon.musicVolume = DEFAULT_VOLUME;
    NqCommon.effectVolume = DEFAULT_VOLUME;
    NqCommon.voiceVolume = DEFAULT_VOLUME;
  }

  // The menu's entries in a preview, which only say what they would do

  static savePreview(): void {
    NqCommon._preview('savePreview', '存档预览');
  }

  static readPreview(): void {
    NqCommon._preview('readPreview', '读档预览');
  }

  static replayPreview(): void {
    NqCommon._preview('replayPreview', '回放预览');
  }

  static moneyPreview(): void {
    NqCommon._preview('moneyPreview', '金钱预览');
  }

  static setPreview(): void {
    NqCommon._preview('setPreview', '设置预览');
  }

  // The long press that starts fast-forward

  /** A finger went down: the ring around it begins when it rests for a second. */
  static setQuickSkipStart(): void {
    SALInterface.SAL_clearTimeout(NqCommon._pressTimer);
    NqCommon._pressTimer = SALInterface.SAL_setTimeout(() => {
      NqCommon._pressTimer = undefined;
      NqCommon.observer.notice('startDrawCircle', true);
    }, LONG_PRESS);
  }

  /** The ring is complete. */
  static drawCircleEnd(_flag?: boolean): void {
    NqCommon.isQuickSkip = true;
    NqCommon.observer.notice('setQuick');
  }

  /** The finger is gone. */
  static setQuickSkipEnd(): void {
    if (NqCommon.isQuickSkip) NqCommon.isQuickSkip = false;
    SALInterface.SAL_clearTimeout(NqCommon._pressTimer);
    NqCommon._pressTimer = undefined;
  }

  // Answers of the host

  static setLike(on: boolean): void {
    NqCommon.bLike = on;
    NqCommon.observer.notice('bLike', on);
  }

  static setShare(on: boolean): void {
    NqCommon.bShare = on;
    NqCommon.observer.notice('bShare', on);
  }

  static setFavor(on: boolean): void {
    NqCommon.bFavor = on;
    NqCommon.observer.notice('bFavor', on);
  }

  static setFollow(on: boolean): void {
    NqCommon.bFollow = on;
    NqCommon.observer.notice('bFollow', on);
  }

  static setCoreStatus(paused: boolean): void {
    NqCommon.bCoreStatus = paused;
    NqCommon.observer.notice('bCoreStatus', paused);
  }

  /** 0 shared, 1 failed, 2 cancelled. */
  static endingShareCallBack(result: unknown): void {
    NqCommon.observer.notice('endingShareCallBack', result);
  }

  static endingCommentCallBack(result: unknown): void {
    NqCommon.observer.notice('endingCommentCallBack', result);
  }

  // Requests to the host; the platform's bridge hears them on the bus

  static openReward(): void {
    if (!NqCommon._isOnDetailPage()) return;
    host.SAL_log('打赏');
    if (NqCommon._hasLogin()) NqCommon.observer.notice('openReward');
  }

  static actLike(): void {
    if (!NqCommon._isOnDetailPage()) return;
    host.SAL_log('设置点赞');
    if (NqCommon._hasLogin()) NqCommon.observer.notice('actLike');
  }

  static openShare(): void {
    if (!NqCommon._isOnDetailPage()) return;
    host.SAL_log('分享');
    NqCommon.observer.notice('openShare');
  }

  static actFavor(): void {
    if (!NqCommon._isOnDetailPage() || !NqCommon._hasLogin()) return;
    host.SAL_log('设置收藏');
    NqCommon.observer.notice('actFavor');
  }

  /** Shares the picture of the ending card. */
  static openEndingShare(picture: string): void {
    if (!NqCommon._isOnDetailPage() || !NqCommon._hasLogin()) return;
    host.SAL_log('唤起结局分享');
    NqCommon.observer.notice('openEndingShare', picture);
  }

  static endingComment(): void {
    if (!NqCommon._isOnDetailPage() || !NqCommon._hasLogin()) return;
    host.SAL_log('结局评论');
    NqCommon.observer.notice('openEndingComment');
  }

  static openShareEndingView(ending: ShareEnding, ...more: unknown[]): void {
    if (!NqCommon._isOnDetailPage() || !NqCommon._hasLogin()) return;
    NqCommon.observer.notice('openShareEndingView', ending, ...more);
  }

  static actFollow(): void {
    host.SAL_log('设置关注');
    NqCommon.observer.notice('actFollow');
  }

  /** Opens the host's login page. */
  static toLogin(): void {
    host.SAL_log('打开登录界面');
    NqCommon.observer.notice('toLogin');
  }

  /** Tells the reader that this needs a login. */
  static notifyLogin(message?: string): void {
    NqCommon.observer.notice('noLogin', message);
  }

  static toPay(): void {
    NqCommon.observer.notice('toPay');
  }

  /** Shows a rewarded advert in the apps; "watchAdSuccess" or "watchAderror" follows. */
  static watchAd(): void {
    const watched = () => NqCommon.observer.notice('watchAdSuccess');
    const missed = () => NqCommon.observer.notice('watchAderror');
    if (SALInterface.SAL_isIOS()) {
      // An app that only packs the player may have no bridge, and then nobody would ever answer.
      if (NqCommon.observer.isWatched('watchAd')) NqCommon.observer.notice('watchAd', watched, missed);
      else missed();
    } else if (SALInterface.SAL_isAndroid()) NqCommon._showAdvert(watched, missed);
  }

  // Messages to the stand-alone app

  /** The login that keeps minors from playing too long. The work and the screen go into the caller's record. */
  static Addiction(data: Record<string, unknown>, reply?: MessageCallback | null): void {
    StandAloneApp.login(data, reply);
  }

  /** The reader's account as a text: at once in a preview, from the app in the stand-alone package. */
  static callRegisterOnlyInterface(): string | Promise<string> {
    return StandAloneApp.showAccount();
  }

  /** Logs in and nothing else; calls that follow within two seconds share the answer. */
  static callLoginOnlyInterface(type: unknown, reply?: MessageCallback | null): void {
    StandAloneApp.loginOnly(type, reply);
  }

  /** When the last login-only message went out, in milliseconds. */
  static get nowtime(): number | undefined {
    return StandAloneApp.lastLoginOnly;
  }

  private static _showAdvert(watched: () => void, missed: () => void): void {
    /** Replies of other adverts pass by. */
    const ifMine =
      (done: () => void): MessageCallback =>
      (_status, reply?: { requestCode?: number } | null) => {
        if (code !== undefined && reply?.requestCode === code) done();
      };
    let code: number | undefined;
    code = SALInterface.SAL_showADVideo(ifMine(watched), ifMine(missed), upper.projectMgr.wIndex);
  }

  /** What concerns the published work has no meaning in a preview. */
  private static _isOnDetailPage(): boolean {
    if (isOnWorkPage()) return true;
    upper.coreObserver?.toast('预览模式暂时不支持此功能~', 1000);
    return false;
  }

  /** Without a login the reader is led to it; the request itself is dropped. */
  private static _hasLogin(): boolean {
    if (upper.utils.isLogin()) return true;
    NqCommon.toLogin();
    return false;
  }

  private static _noticeAutoPlay(): void {
    NqCommon.observer.notice('bAutoPlayStory', NqCommon.bAutoPlayStory);
  }

  private static _noticePlayAnim(plays: boolean): void {
    NqCommon.observer.notice('changePlayAnim', [plays]);
  }

  private static _preview(name: string, text: string): void {
    host.SAL_log(text);
    NqCommon.observer.notice(name);
  }

  /** All changes of fast-forward come here. Watchers are told each time, while the old state still stands. */
  private static _hurry(haste: Haste | null): void {
    const before = NqCommon._haste;
    if (NqCommon.stopQuick || before?.stopSid) return;
    if (haste !== before) {
      if (before?.autoPlayBefore !== undefined) NqCommon.bAutoPlayStory = before.autoPlayBefore;
      if (haste?.autoPlayBefore !== undefined) NqCommon.bAutoPlayStory = false;
    }
    if (before && !haste) upper.skipReadData.uploadData();
    NqCommon._noticePlayAnim(!haste);
    NqCommon.observer.notice('quickSkipStatus', haste !== null);
    NqCommon._haste = haste;
  }
}
