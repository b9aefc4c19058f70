import { vi } from 'vitest';
import type { ScriptRecord } from '../../../src/engine/corePack/file/systemDocument';
import type { BaseEventManagerT } from '../../../src/systemPack/eventManager/BaseEventManagerT';
import { type AnyEvent, EventFactory } from '../../../src/systemPack/eventManager/EventFactory';
import { SceneInterfaceFunc } from '../../../src/systemPack/SceneInterfaceFunc';
import type { DataModule } from '../../../src/systemPack/systemData/DataModule';
import { interpreter, type PlainOwner, scriptOwner } from './scriptOwner';

type EventClass = new () => AnyEvent;

interface Message {
  key: string;
  index?: string;
  value?: unknown;
  data?: unknown;
}

export interface SceneScript {
  scene: PlainOwner;
  store: DataModule;
  /** The story's values by their paths. */
  story: Record<string, unknown>;
  interpreter: BaseEventManagerT;
  /** Runs events in a row, each as its class and arguments, and says whether they're all done. */
  run(...events: [EventClass, object][]): boolean;
}

/**
 * A scene that has variables and scripts, and nothing to show. `answer` stands for whatever the platform would say to
 * a request of the scene's.
 */
export function sceneScript(
  answer: (message: Message, reply?: (reply: unknown) => void) => unknown = () => {},
) {
  const story: Record<string, unknown> = {};
  const requests = new SceneInterfaceFunc();
  requests.initInterFunc((asked, reply) => {
    const message = asked as Message;
    const { key, index = '', value } = message;
    if (key === 'get') return story[index];
    if (key !== 'set') return answer(message, reply);
    story[index] = value;
    return undefined;
  });
  const scene = Object.assign(scriptOwner(), { sceneInterfaceFunc: requests });
  const manager = interpreter(scene);
  const run = (...events: [EventClass, object][]) => {
    EventFactory.instance.init(events.map(([evt], code) => ({ code, evt })));
    const records = events.map(([, argv], code) => ({ cmd_event: { code, argv } }) as ScriptRecord);
    manager.onInitData(records);
    return manager.finish;
  };
  return { scene, store: scene._dataManager, story, interpreter: manager, run } satisfies SceneScript;
}

/** Silences what a test provokes. */
export function quietConsole(method: 'error' | 'warn') {
  return vi.spyOn(console, method).mockImplementation(() => undefined);
}
