/*
 * Posts what scripts do to the page that embeds the player, while that page says it listens.
 * Creating the instance asks for this state; the answer passes through `reciveMsg` and sets the
 * switch that `sendLog` looks at. What is logged before then is dropped, not kept for later.
 */
import { embeddingOrigin, embeddingWindow, hearMessages } from '../../preview/embedding';
import { Tools } from './Tools';

/** Tells the authoring tool, when its page embeds the player's, what scripts do. */
export class SystemLog {
  private static _instance?: SystemLog;
  /** The names of the messages. */
  static readonly funcType = {
    event: 'showEventLog',
    data: 'showDataLog',
    developSwitch: 'developSwitch',
    getDevelopState: 'getDevelopState',
  } as const;

  private readonly _stopHearing?: () => void;
  /** Scripts switch the log of their events. */
  private _isOpenLog = false;
  /** The tool says whether it listens at all. */
  private _isSwitch = false;

  static get instance(): SystemLog {
    SystemLog._instance ??= new SystemLog();
    return SystemLog._instance;
  }

  constructor() {
    if (!isWebPage()) return;
    this._stopHearing = hearMessages(message => {
      // The origin is compared here because `reciveMsg` gets only the data.
      if (isWebPage() && message.origin === embeddingOrigin()) this.reciveMsg(message.data);
    });
    // Asked once hearing has begun, so that the answer can't be missed.
    this.cheakState();
  }

  get isSendLog(): boolean {
    return this._isOpenLog && this._isSwitch;
  }

  get isOpenLog(): boolean {
    return this._isOpenLog;
  }

  changeLogStatus(isOpen: boolean): void {
    this._isOpenLog = isOpen;
  }

  sendLog(data: unknown, funcName: string): void {
    if (isWebPage() && this._isSwitch) post(funcName, data);
  }

  cheakState(): void {
    post(SystemLog.funcType.getDevelopState, '');
  }

  reciveMsg(message: unknown): void {
    // Takes JSON text as well as a ready object; other text has no `funcName` and changes nothing.
    const told = Tools.readJson(message, message) as { funcName?: unknown; data?: unknown } | null;
    // Any data but "open" switches it off.
    if (told?.funcName === SystemLog.funcType.developSwitch) this._isSwitch = told.data === 'open';
  }

  dispose(): void {
    this._stopHearing?.();
    SystemLog._instance = undefined;
  }
}

function isWebPage(): boolean {
  return windowInfo.plat === 'h5';
}

function post(funcName: string, data: unknown): void {
  const origin = embeddingOrigin();
  if (origin) embeddingWindow()?.postMessage({ funcName, data }, origin);
}
