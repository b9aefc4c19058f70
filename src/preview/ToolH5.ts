/*
 * Translates the engine's requests into JSON texts for the embedding page, and the page's texts
 * into calls of the methods listed in `offered`. Both directions depend on the configured origin:
 * it is the target of what is sent and the condition for what is heard. No message waits for a
 * reply; the page reports new states by calls of its own.
 */
import { NqCommon, type ShareEnding } from '../engine/sal/NqCommon';
import { embeddingOrigin, embeddingWindow, hearMessages, type WindowMessage } from './embedding';
import { type FunctionMessage, MessageBridge } from './MessageBridge';

/** Exchanges window messages with the page that embeds the player's, and with no other. */
export class ToolH5 extends MessageBridge {
  /**
   * The type argument lets the compiler refuse a name that is no public member of this class.
   */
  protected readonly offered: ReadonlySet<string> = new Set<keyof ToolH5>([
    'setWorkInfo',
    'setUserInfo',
    'setLike',
    'setFavor',
    'setFollow',
    'setVolume',
    'setFocus',
  ]);

  /** The text of a message: JSON of exactly these two fields, in this order. */
  static createFun(funName: string, args: unknown[] = []): string {
    // JSON has no undefined: an ending without a `screenShot` gives "args":[null], not an empty
    // list.
    return JSON.stringify({ func: funName, args });
  }

  constructor() {
    super();
    // Hands the function that stops the listening to `atEnd`; otherwise a replaced bridge would go
    // on acting on messages.
    this.atEnd(hearMessages(message => this.reciveMsg(message)));
    const send = (funName: string, args?: unknown[]) => this.sendMsg(ToolH5.createFun(funName, args));
    this.listen({
      actLike: () => send('openLike'),
      actFavor: () => send('setFavor'),
      openShare: () => send('openShare'),
      openReward: () => send('openReward'),
      toLogin: () => this.openLogin(),
      noLogin: (message?: string) => this.askForLogin(message),
      openEndingComment: () => send('openComments'),
      openEndingShare: (picture: string) => send('openEndingCardShare', [picture]),
      openShareEndingView: (ending?: ShareEnding) => send('openEndingCardShare', [ending?.screenShot]),
    });
  }

  sendMsg(text: string): void {
    const page = embeddingWindow();
    const origin = embeddingOrigin();
    if (!page || !origin) return;
    console.log(`发送${text}`);
    page.postMessage(text, origin);
  }

  reciveMsg(message: WindowMessage): void {
    if (message.origin !== embeddingOrigin() || typeof message.data !== 'string') return;
    // The text "null" parses to null, which can't be destructured, hence the empty object.
    const { func, args }: FunctionMessage = this.parse(message.data) ?? {};
    if (func) this.call(func, args);
  }

  setFocus(focused: boolean): void {
    NqCommon.setFocus(focused);
  }

  protected override openLogin(): void {
    this.sendMsg(ToolH5.createFun('toLogin'));
  }
}
