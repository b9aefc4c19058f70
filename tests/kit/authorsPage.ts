import { vi } from 'vitest';
import { packageSettings } from '../../src/packageSettings';
import { SystemLog } from '../../src/systemPack/tool/SystemLog';

const ORIGIN = 'https://editor.example';

interface LogLine {
  type: string;
  name?: string | null;
  value: string;
  code?: number;
}

export interface AuthorsPage {
  /** What the player has told the page, and the origin that each message was for. */
  messages: { funcName: string; data: LogLine | string; origin: string }[];
  send(data: unknown, origin?: string): void;
  close(): void;
}

/** The authoring tool's page around the player. */
export function authorsPage(): AuthorsPage {
  const messages: AuthorsPage['messages'] = [];
  let receive: (message: { data: unknown; origin: string }) => void = () => {};
  const parent = {
    postMessage: (message: object, origin: string) => messages.push({ ...message, origin } as never),
  };
  packageSettings.embeddingOrigin = ORIGIN;
  vi.stubGlobal('windowInfo', { plat: 'h5', parent });
  vi.stubGlobal('addEventListener', (_name: string, listener: typeof receive) => {
    receive = listener;
  });
  SystemLog.instance.dispose();
  messages.length = 0;
  void SystemLog.instance;
  return {
    messages,
    send: (data, origin = ORIGIN) => receive({ data, origin }),
    close: () => {
      packageSettings.embeddingOrigin = '';
      vi.unstubAllGlobals();
      SystemLog.instance.dispose();
    },
  };
}
