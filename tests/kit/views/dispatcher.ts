import { vi } from 'vitest';
import type { HostApi } from '../../../host/HostApi';
import { BaseCmdMgr } from '../../../src/engine/corePack/core/BaseCmdMgr';
import type { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import { BaseEvent } from '../../../src/engine/corePack/core/cmdEvent/BaseEvent';
import type { CommandHandlers, ViewManager } from '../../../src/engine/corePack/core/ViewManager';
import type { CommandArguments } from '../../../src/engine/corePack/createScript/chapterScript';
import { ReplayViewData } from '../../../src/engine/corePack/data/ReplayViewData';
import { UploadInterval } from '../../../src/engine/corePack/data/UploadInterval';
import { NqModel } from '../../../src/engine/corePack/NqModel';
import { NqCommon } from '../../../src/engine/sal/NqCommon';
import { clearUpper } from '../fakeUpper';
import { freshStore } from '../freshStore';

type Fields = Record<string, unknown>;

/** A dispatcher that is ready, over a view with these handlers only. */
export function dispatcherOf(handlers: CommandHandlers = {}, core: Fields = {}): BaseCmdMgr {
  const listeners = new Set<() => void>();
  const view: ViewManager = {
    viewCore: Object.assign(core, { isStory: core.isStory ?? true }) as unknown as BaseCore,
    visible: true,
    update: () => listeners.forEach(listener => void listener()),
    dispose: vi.fn(),
    save: () => 'the screen',
    restore: () => undefined,
    restoreRealData: vi.fn(),
    addEventListener: (_type, listener) => listeners.add(listener),
    removeEventListener: (_type, listener) => listeners.delete(listener),
    ...handlers,
  };
  const mgr = new BaseCmdMgr(view);
  mgr.active();
  return mgr;
}

/** A command with the fields that its class would have. */
export function commandOf<T extends Fields>(
  code: number,
  argv: CommandArguments = {},
  fields = {} as T,
): BaseEvent & T {
  const { core, ...own } = fields;
  const command = new BaseEvent({ code, argv }, core as BaseCore | undefined);
  command.sid = 'n';
  // Changes of pictures settle their numbers first.
  return Object.assign(command, { settle() {} }, own as T);
}

/** A story that just began, on a host whose timers and time of day are Vitest's. */
export function quietStory(host: Partial<HostApi> = {}) {
  vi.useFakeTimers({ now: 1_000_000 });
  vi.stubGlobal('windowInfo', { plat: 'h5', width: 1080, height: 1920 });
  return freshStore({}, undefined, {
    SAL_setTimeout: (callback, delay) => setTimeout(callback!, delay) as unknown as number,
    SAL_clearTimeout: timer => clearTimeout(timer as number),
    SAL_setInterval: (callback, delay) => setInterval(callback!, delay) as unknown as number,
    SAL_clearInterval: timer => clearInterval(timer as number),
    SAL_wallTime: () => Date.now(),
    SAL_request: () => {},
    SAL_sendMessage: () => {},
    ...host,
  });
}

/** Puts back what a test has changed in the play state and in the table of late objects. */
export function endStory(): void {
  UploadInterval.instance.destroy();
  ReplayViewData.instance.clearAllReplayInfo();
  NqCommon.model = NqModel.NORMAL;
  NqCommon.isSkipRead = false;
  NqCommon.isRealView = false;
  NqCommon.isRealPreview = false;
  NqCommon.isBackStoreView = false;
  NqCommon.bAutoPlayStory = false;
  clearUpper();
  vi.useRealTimers();
  vi.unstubAllGlobals();
}
