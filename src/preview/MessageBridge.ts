import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon } from '../engine/sal/NqCommon';
import { PlatformBridge } from './PlatformBridge';
import { takeLogin } from './takeLogin';

/** A message that names a function of the other side. */
export interface FunctionMessage {
  func?: string;
  args?: unknown;
}

interface WorkMessage {
  w_name?: string;
  w_index?: string | number | null;
}

interface UserMessage {
  uid?: string;
  uname?: string;
  token?: string;
}

/** Bridges to hosts that exchange messages, each naming a function and carrying its arguments: methods here are theirs. */
export abstract class MessageBridge extends PlatformBridge {
  /** The methods that the host may call; no other name reaches the engine. */
  protected abstract readonly offered: ReadonlySet<string>;

  setWorkInfo(work?: WorkMessage | null): void {
    if (work?.w_name) ProjectMgr.projectName = work.w_name;
    const index = work?.w_index ?? '';
    if (index !== '') ProjectMgr.wIndex = String(index);
  }

  setUserInfo(user?: UserMessage | null): void {
    if (!user) return;
    UserMgr.userId = user.uid ?? '';
    UserMgr.userName = user.uname ?? '';
    // Last: the id inside a token counts more than the one beside it.
    takeLogin(user.token);
  }

  setFollow(on: boolean): void {
    NqCommon.setFollow(on);
  }

  /** From 0 to 100. */
  setVolume(volume: number): void {
    NqCommon.setVolume(volume);
  }

  protected parse(text: string): FunctionMessage | null {
    try {
      return JSON.parse(text) as FunctionMessage | null;
    } catch {
      // Without the text, which may hold a login.
      console.error('a message of the host is no JSON');
      return null;
    }
  }

  protected call(name: string, args: unknown): void {
    if (!this.offered.has(name)) {
      console.error(`the host asks for "${name}", which isn't offered`);
    } else if (!Array.isArray(args)) {
      console.error(`the host calls "${name}" without a list of arguments`);
    } else {
      (this as unknown as Record<string, (...args: unknown[]) => void>)[name](...args);
    }
  }
}
