import type { Host } from '../Host';
import type { HostApi, MessageCallback } from '../HostApi';

export type DeviceApi = Pick<
  HostApi,
  | 'SAL_log'
  | 'SAL_alert'
  | 'SAL_setVisibleChangeListener'
  | 'SAL_openWebView'
  | 'SAL_share'
  | 'SAL_openShareMenu'
  | 'SAL_showADVideo'
  | 'SAL_sendMessage'
>;

/** What the app's answers carry first: done, or refused and failed. */
const DONE = 200;
const FAILED = -1;

interface AppMessage {
  type: string;
  data: Record<string, unknown>;
}

/** The log and the app around the player. */
export function deviceApi({ machine }: Host): DeviceApi {
  let lastRequestCode = 0;

  /** The device's answer, always on a later turn; a device that fails or throws is logged and has no answer. */
  async function ask<T>(what: string, question: () => Promise<T> | T): Promise<T | undefined> {
    try {
      return await question();
    } catch (error) {
      machine.log(`${what} failed: ${readable(error)}`);
      return undefined;
    }
  }

  async function share(
    title: string,
    imageUrl: string,
    onSuccess?: MessageCallback | null,
    onFail?: MessageCallback | null,
  ): Promise<void> {
    const shared = await ask('sharing', () => machine.device.share?.(title, imageUrl) ?? false);
    if (shared) onSuccess?.(DONE);
    else onFail?.(FAILED);
  }

  return {
    SAL_log: (...values) => {
      for (const value of values) machine.log(readable(value));
    },

    SAL_alert: text => {
      if (machine.device.alert) machine.device.alert(text);
      else machine.log(text);
    },

    SAL_setVisibleChangeListener: callback => machine.onVisibility(callback),

    SAL_openWebView: async (style, value, callback) => {
      const answer = await ask('web view', () => machine.device.openWebView?.(style, value));
      callback?.(DONE, answer);
    },

    SAL_share: share,
    SAL_openShareMenu: share,

    SAL_showADVideo: (onReward, onFail, mark) => {
      const requestCode = ++lastRequestCode;
      ask('advert', () => machine.device.watchAdvert?.(mark) ?? false).then(watched => {
        if (watched) onReward(DONE, { requestCode });
        else onFail(FAILED, { requestCode });
      });
      return requestCode;
    },

    SAL_sendMessage: async (text, callback) => {
      const message = readMessage(text);
      if (!message) {
        machine.log(`not a message to the app: ${text}`);
        return;
      }
      if (!machine.device.message) return;
      const answer = await ask(message.type, () => machine.device.message!(message.type, message.data));
      callback?.(DONE, answer);
    },
  };
}

function readMessage(text: string): AppMessage | undefined {
  try {
    const message = JSON.parse(text) as Partial<AppMessage> | null;
    if (typeof message?.type !== 'string') return undefined;
    return { type: message.type, data: message.data ?? {} };
  } catch {
    return undefined;
  }
}

/** One line for people: texts as they are, errors by their message, lists item by item, records as JSON. */
function readable(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return `${value.name}: ${value.message}`;
  if (Array.isArray(value)) return value.map(readable).join(' ');
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return String(value); // a record that contains itself
  }
}
