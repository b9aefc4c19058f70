import type { BitmapFont } from '../display/BitmapFont';
import type { TempVar } from '../interpreter/TempVar';
import type { fileData, fileData1 } from '../loading/fileData';
import type { LoadAssets } from '../loading/LoadAssets';
import type { SLoading } from '../loading/SLoading';
import type { Splash } from '../loading/Splash';
import type { SVLoad } from '../loading/SVLoad';
import type { CHPLockErrorMessageView } from '../overlays/CHPLockErrorMessageView';
import type { OperationFrame } from '../saves/OperationFrame';
import type { Account } from '../services/Account';
import type { CloudProxy } from '../services/CloudProxy';
import type { CountServer } from '../services/CountServer';
import type { ServerAjax } from '../services/ServerAjax';
import type { WebConfig } from '../services/WebConfig';
import type { MallProxy } from '../shop/MallProxy';
import type { CHintMessage } from '../stage/CHintMessage';
import type { CRotate } from '../stage/CRotate';
import type { HostElement, MaybeElement } from './host';
import type { OAudio } from './OAudio';
import type { Utils } from './Utils';

/** The server's clock, which a timer moves on every second. */
export interface ServerTime {
  /** Seconds since 1970. */
  timestramp: number;
  second: number;
  minute: number;
  hour: number;
  day: number;
  /** 0 is Sunday. */
  week: number;
  /** 1 to 12. */
  month: number;
  year: number;
}

/** What the account service knows of the reader's real name; 0 where nothing was shown. */
interface RealName {
  userRealName: number | string;
  userRealAge: number | string;
}

/** Where a work's file lies: from the file list, or from the map of a split story file. */
export type WorkFile = fileData | fileData1;

/** What belongs to the page: every start finds it as it is. */
interface PageState {
  /** Muted by the page. */
  silence: boolean;
  /** The mobile site, with menu pictures of its own. */
  isM: boolean;
  /** Test servers. */
  testPath: boolean;
  /** Builds that aren't published say so in a banner. */
  isTestVer: boolean;
  toolVer: string;
  /** The reader's id in a mini-game. */
  userId: string;
  exitGameCallback: (() => void) | null;
  /** Null until the server has answered, -1 when it couldn't. */
  serverTime: ServerTime | -1 | null;
  /** The timer that moves the server's clock on. */
  maintainingTimeID: number;
}

/** What the player has read and put on the canvas; none of it outlives him. */
interface Player {
  tv: TempVar;
  splash: Splash | null;
  gLoadAssets: LoadAssets | null;
  sVLoadImg: SVLoad | null;
  sLoading: SLoading | null;
  fastImg: MaybeElement;
  errorMessageView: CHPLockErrorMessageView | null;
  /** By normalised path. */
  fileList: Map<string, WorkFile>;
  /** The first entry of each digest. */
  md5Map: Map<string, WorkFile>;
}

/** What belongs to one run of a work, from its start to the next one. */
interface RunState extends Player {
  // The work, from the start call, the platform or the story file

  guid: string;
  ver: string;
  /** The work's index on the platform. */
  gIndex: string;
  gGameWidth: number;
  gGameHeight: number;
  /** "31" for compressed pictures, whose full sizes the file list tells; "32" for the originals. */
  quality: string;
  /** Voice-mod group and its version. */
  groupid: string;
  groupVer: string;
  /** Timed publishing: the page names the version. */
  timerPublish: boolean;
  publishVersion: number;
  /** The folder of a work that is played from disk. */
  localProjectPath: string;
  /** Path of the split map; -1 when the story file is in one piece. */
  game_bin_path: string | -1;
  /** The story file is split: its stories are fetched one by one. */
  isNew: boolean;
  /** Digests of pictures that a review has taken back. */
  investigateImageList: string[];
  /** Address of the work's cover, which stands for the pictures of saves. */
  gameCover: string;
  /** The fonts that the work brings; made when somebody asks for them. */
  fonts: BitmapFont | null;

  // Touches and keys, as everybody asks for them once a frame

  /** A press that nobody has taken for a drag or a touched region. */
  onTouchDown: boolean;
  onTouchMove: boolean;
  /** In game pixels; -1 after a release. */
  onTouchX: number;
  onTouchY: number;
  /** Frames since the press. */
  downTime: number;
  /** True in exactly one frame. */
  onTouchClick: boolean;
  /** The press may still be a tap on a picture. */
  onTouchImageClick: boolean;
  /** A touched region has taken the press: its release is no click. */
  clickThrough: boolean;
  /** The reader hurries on. */
  onTouchLong: boolean;
  /** Step of the ring that a long press draws, up to 8. */
  fastTime: number;
  /** The story has gone on: a press from before is no tap on a picture. */
  isCheckClick: boolean;

  // How it runs

  /** 1 runs, 2 is paused. */
  gameState: number;
  offline: boolean;
  /** The values that outlive a playthrough have been asked for. */
  isLoadExData: boolean;
  /** The offer to resume is still to be made. */
  needPopupResume: boolean;
  /** No save screen has been opened yet. */
  firstSave: boolean;
  /** The story fades to its title: nothing may come between. */
  isLeaving: boolean;
  /** The platform has closed the player. */
  isNeedPreventEnter: boolean;

  // The reader's allowance

  /** Seconds that the reader may still play. */
  addictionPreventionSurplusTime: number | undefined;
  /** Server time at which the allowance begins anew. */
  addictionPreventionResetTime: number | undefined;
  addictionPreventionMsg: string;
  addictionPreventionUserInfo: RealName | undefined;
  /** The panel of the limit has been opened. */
  addictionPreventionFlag: boolean;
  /** The limit has been reached since the seconds were last counted from 0. */
  isLimitReached: boolean;

  // Files and saves

  /** How often files have been asked for again. */
  errortimes: number;
  /** Pictures that somebody has waited for in vain: nobody does so again. */
  latePictures: Set<string>;
  /** Counts the levels while the stack of stories is written. */
  allDepth: number;
}

/** What every start makes first. */
interface Equipment {
  /** The canvas. */
  g: HostElement;
  oaudio: OAudio;
  webConfig: WebConfig;
  countServer: CountServer;
  hintMessage: CHintMessage;
  /** Hears every touch on the canvas. */
  eventContainer: HostElement;
}

/** Made on first use, anew for each start. */
export interface Services {
  readonly utils: Utils;
  readonly operationFrame: OperationFrame;
  readonly account: Account;
  readonly serverAjax: ServerAjax;
  readonly crotate: CRotate;
  readonly mallProxy: MallProxy;
  readonly cloudProxy: CloudProxy;
}

/**
 * The state of the whole player, which every part reads and some write. Modules can't assign to each other's
 * variables, so all of them stand in one object. This file imports types only.
 */
export interface Runtime extends PageState, RunState, Equipment, Services {}

/** Frames that the player counts in a second. */
export const FPS = 60;

const noPlayer = () =>
  ({
    tv: null,
    splash: null,
    gLoadAssets: null,
    sVLoadImg: null,
    sLoading: null,
    fastImg: null,
    errorMessageView: null,
    fileList: new Map(),
    md5Map: new Map(),
  }) as unknown as Player;

const newRun = (): RunState => ({
  ...noPlayer(),
  guid: '',
  ver: '',
  gIndex: '',
  gGameWidth: 960,
  gGameHeight: 540,
  quality: '',
  groupid: '',
  groupVer: '',
  timerPublish: false,
  publishVersion: -1,
  localProjectPath: '',
  game_bin_path: -1,
  isNew: false,
  investigateImageList: [],
  gameCover: '',
  fonts: null,
  onTouchDown: false,
  onTouchMove: false,
  onTouchX: -1,
  onTouchY: -1,
  downTime: 0,
  onTouchClick: false,
  onTouchImageClick: false,
  clickThrough: false,
  onTouchLong: false,
  fastTime: 0,
  isCheckClick: false,
  gameState: 1,
  offline: false,
  isLoadExData: false,
  needPopupResume: true,
  firstSave: true,
  isLeaving: false,
  isNeedPreventEnter: false,
  addictionPreventionSurplusTime: undefined,
  addictionPreventionResetTime: undefined,
  addictionPreventionMsg: '',
  addictionPreventionUserInfo: undefined,
  addictionPreventionFlag: false,
  isLimitReached: false,
  errortimes: 0,
  latePictures: new Set(),
  allDepth: 0,
});

const page: PageState = {
  silence: false,
  isM: false,
  testPath: false,
  isTestVer: false,
  toolVer: '2.5.11.0201',
  userId: '',
  exitGameCallback: null,
  serverTime: null,
  maintainingTimeID: 0,
};

export const rt = { ...page, ...newRun() } as Runtime;

/** Nothing is left of the run before but what belongs to the page. */
export function beginRun(work: Partial<RunState>): void {
  Object.assign(rt, newRun(), work);
}

/** The player has been left. What still arrives for its reader finds whose it is. */
export function endRun(): void {
  Object.assign(rt, noPlayer());
}
