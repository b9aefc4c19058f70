/*
 * Sends each request as a JSON text that also names the method the host should call with its
 * answer. Such an answer arrives as an ordinary message and passes the same check against
 * `offered` as any other call, so a reply method must be listed there to be reached. Like and
 * favor states come as numbers or texts, and both setters are overridden to read them before they
 * reach the engine.
 */
import { NqCommon } from '../engine/sal/NqCommon';
import { type FunctionMessage, MessageBridge } from './MessageBridge';
import { readsAsOne } from './replies';

/** Exchanges messages with a quick-app host through its channel `system`. */
export class ToolKuaiYingYong extends MessageBridge {
  protected readonly offered: ReadonlySet<string> = new Set<keyof ToolKuaiYingYong>([
    'setWorkInfo',
    'setUserInfo',
    'setLike',
    'setFavor',
    'setFollow',
    'setVolume',
    'actLikeCallBack',
    'actFavorCallBack',
    'engineReadyCallBack',
    'toLoginCallBack',
    'toPayCallBack',
  ]);

  /** The text of a message. The host answers by calling the function that `callFun` names. */
  static createFun(funName: string, args: unknown[] = [], callFun = ''): string {
    return JSON.stringify({ func: funName, args, callFun });
  }

  constructor() {
    super();
    // Without a channel the bridge still watches the requests, but `sendMsg` then drops them
    // silently.
    if (windowInfo.system) windowInfo.system.onmessage = text => this.reciveMsg(text);
    this.listen({
      actLike: () => this._ask('openLike', 'actLikeCallBack'),
      actFavor: () => this._ask('setFavor', 'actFavorCallBack'),
      openShare: () => this._ask('openShare'),
      toLogin: () => this._ask('toLogin', 'toLoginCallBack'),
      toPay: () => this._ask('toPay', 'toPayCallBack'),
      // The host's readers always get the same words.
      noLogin: () => this.askForLogin(),
    });
  }

  override ready(): void {
    this._ask('engineReady', 'engineReadyCallBack');
  }

  sendMsg(text: string): void {
    windowInfo.system?.postMessage(text);
  }

  reciveMsg(text: string): void {
    // The default covers only missing `args`, so a bare function name is a valid call here. An
    // explicit null stays null and is refused by `call`.
    const { func, args = [] }: FunctionMessage = this.parse(text) ?? {};
    if (func) this.call(func, args);
  }

  /**
   * Serves both a direct "setLike" and the answer to a like: 1 and '1' switch it on, while true
   * doesn't.
   */
  override setLike(state: unknown): void {
    NqCommon.setLike(readsAsOne(state));
  }

  override setFavor(state: unknown): void {
    NqCommon.setFavor(readsAsOne(state));
  }

  actLikeCallBack(status: unknown): void {
    this.setLike(status);
  }

  actFavorCallBack(status: unknown): void {
    this.setFavor(status);
  }

  engineReadyCallBack(like: unknown, favor: unknown): void {
    this.setLike(like);
    this.setFavor(favor);
  }

  /** The host tells of the login itself by "setUserInfo". */
  toLoginCallBack(): void {}

  /**
   * Does nothing, but has to exist and be offered, because `toPay` names it as its reply function.
   */
  toPayCallBack(): void {}

  protected override openLogin(): void {
    this._ask('toLogin');
  }

  private _ask(funName: string, callFun?: string): void {
    this.sendMsg(ToolKuaiYingYong.createFun(funName, [], callFun));
  }
}
