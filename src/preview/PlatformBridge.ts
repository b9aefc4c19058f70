import { NqCommon } from '../engine/sal/NqCommon';
import { Utils } from '../engine/utils/Utils';

/** What to do for each request that the engine raises. */
// biome-ignore lint/suspicious/noExplicitAny: each request has arguments of its own
export type RequestTable = Record<string, (...args: any[]) => void>;

/** Carries the engine's requests to the host around it, and the answers back. There is one for the whole run. */
export abstract class PlatformBridge {
  /** The story is on its way; some hosts want to be told. */
  ready(): void {}

  /** Opens the host's login page. */
  protected abstract openLogin(): void;

  protected listen(requests: RequestTable): void {
    for (const [name, act] of Object.entries(requests)) NqCommon.observer.watch(name, act);
  }

  /** Asks the reader to log in, and leads there. */
  protected askForLogin(message?: string): void {
    Utils.alert('当前未登录', message || '请及时登录继续阅读', '立即登录', () => this.openLogin());
  }
}
