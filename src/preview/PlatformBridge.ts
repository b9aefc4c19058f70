import { NqCommon } from '../engine/sal/NqCommon';
import { Utils } from '../engine/utils/Utils';
import { VButton } from './VButton';

/** What to do for each request that the engine raises. */
// biome-ignore lint/suspicious/noExplicitAny: each request has arguments of its own
export type RequestTable = Record<string, (...args: any[]) => void>;

/** The buttons of the panel for tests by hand, with the request that each raises. */
const TRIED = { 点赞: 'actLike', 收藏: 'actFavor', 分享: 'openShare', 登录: 'toLogin' };
/** Place of the first button and the way to the next, in the page's pixels. */
const PANEL = { x: 10, y: 10, step: 72 };

/**
 * Carries the engine's requests to the host around it, and the answers back. There is one at a time: that of a player who
 * begins anew takes the place of the last one, or the host would hear everything twice.
 */
export abstract class PlatformBridge {
  private static _current?: PlatformBridge;
  private readonly _endings: (() => void)[] = [];

  constructor() {
    for (const end of PlatformBridge._current?._endings ?? []) end();
    PlatformBridge._current = this;
  }

  /** The story is on its way; some hosts want to be told. */
  ready(): void {}

  /** Lays a row of buttons over the page that ask the host for what readers ask. Call it by hand. */
  initTest(): void {
    for (const [at, [title, request]] of Object.entries(TRIED).entries()) {
      const button = new VButton(title);
      button.x = PANEL.x + at * PANEL.step;
      button.y = PANEL.y;
      button.click = () => NqCommon.observer.notice(request);
    }
  }

  setLike(on: boolean): void {
    NqCommon.setLike(on);
  }

  setFavor(on: boolean): void {
    NqCommon.setFavor(on);
  }

  /** Opens the host's login page. */
  protected abstract openLogin(): void;

  protected listen(requests: RequestTable): void {
    for (const [name, act] of Object.entries(requests)) {
      NqCommon.observer.watch(name, act);
      this.atEnd(() => NqCommon.observer.removeWatch(name, act));
    }
  }

  /** What is to be done once another bridge takes its place. */
  protected atEnd(end: () => void): void {
    this._endings.push(end);
  }

  /** Asks the reader to log in, and leads there. */
  protected askForLogin(message?: string): void {
    Utils.alert('当前未登录', message || '请及时登录继续阅读', '立即登录', () => this.openLogin());
  }
}
