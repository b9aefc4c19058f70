import { UtilFun } from '../engine/utils/UtilFun';
import { embeddingWindow } from './embedding';
import type { PlatformBridge } from './PlatformBridge';
import { ToolAndriod } from './ToolAndriod';
import { ToolH5 } from './ToolH5';
import { TooliOS } from './TooliOS';
import { ToolKuaiYingYong } from './ToolKuaiYingYong';

/** From this version on the iOS app is known by its version alone, also inside a frame. */
const IOS_FRAMED_VERSION = 1.9;

/** Knows what the player runs in, and holds the one bridge to it. */
export class ToolMgr {
  /** Inside the Android app. */
  static readonly ANDROID = 1;
  /** Inside the iOS app. */
  static readonly IOS = 2;
  /** Mini program. */
  static readonly XIAOCHENGXU = 3;
  /** Mobile web page, and whatever isn't known. */
  static readonly M = 4;
  /** Desktop web page; servers know the code, but no player reports it. */
  static readonly PC = 5;
  /** Quick app. */
  static readonly KUAIYINGYONG = 6;
  /** The game platform's co-operation package. */
  static readonly PEL_PREVIEW = 7;

  /** Version of the app around the player, for the reading reports. */
  static APP_VERSION = '';

  readonly plat = ToolMgr.GetPlat();
  app_ver: string | undefined = '';
  private readonly _bridge: PlatformBridge;

  constructor() {
    this._readAppVersion();
    this._bridge = this._createBridge();
  }

  /** What the player runs in now. Asked anew each time, since hosts may add their objects late. */
  static GetPlat(): number {
    const word = String(UtilFun.getQueryString('plat') ?? '').toLowerCase();
    if (word === 'kuaiyingyong') return ToolMgr.KUAIYINGYONG;
    if (isIosApp()) return ToolMgr.IOS;
    if (word === 'wx_routine') return ToolMgr.XIAOCHENGXU;
    if (word === 'pel_preview') return ToolMgr.PEL_PREVIEW;
    return windowInfo.pel_box ? ToolMgr.ANDROID : ToolMgr.M;
  }

  /** The two codes that the reading reports carry. */
  static GetPlatTypeAndChannelType(): [platType: number, channelType: string | undefined] {
    switch (ToolMgr.GetPlat()) {
      case ToolMgr.IOS:
        return [4, '4'];
      case ToolMgr.ANDROID:
        return [1, UtilFun.getQueryString('channel_type') as string | undefined];
      case ToolMgr.PEL_PREVIEW:
        return [5, '21'];
      case ToolMgr.M:
        return [3, '20'];
      case ToolMgr.XIAOCHENGXU:
        return [0, '0'];
      default:
        return [5, '20'];
    }
  }

  /** Tells the host that the story is on its way, where it wants to know. */
  ready(): void {
    this._bridge.ready();
  }

  private _readAppVersion(): void {
    const { iOSinfo, pel_box } = windowInfo;
    if (this.plat === ToolMgr.IOS) this.app_ver = typeof iOSinfo === 'object' ? iOSinfo.ver : undefined;
    else if (this.plat === ToolMgr.ANDROID && pel_box?.getAppVer) this.app_ver = pel_box.getAppVer();
  }

  private _createBridge(): PlatformBridge {
    switch (this.plat) {
      case ToolMgr.KUAIYINGYONG:
        return new ToolKuaiYingYong();
      case ToolMgr.IOS:
        return new TooliOS();
      case ToolMgr.ANDROID:
        return new ToolAndriod();
      default:
        return new ToolH5();
    }
  }
}

function isIosApp(): boolean {
  const { iOSinfo } = windowInfo;
  if (!iOSinfo) return false;
  return Number.parseFloat(String(iOSinfo)) >= IOS_FRAMED_VERSION || !embeddingWindow();
}
