/*
 * Connects the player's calls for logging, sharing, adverts, web views and messages to the device.
 * Calls that wait for the app pass through `askDevice`, so a failure is logged there and arrives
 * here as `undefined`. Each call then decides what that means: a refusal for sharing and adverts,
 * an empty answer for web views and messages.
 */
import type { Host } from '../Host';
import type { HostApi, MessageCallback } from '../HostApi';
import { askDevice, readable } from './askDevice';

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
  // Raised before use, so the first code is 1 and no two adverts of this API share one.
  let lastRequestCode = 0;

  async function share(
    title: string,
    imageUrl: string,
    onSuccess?: MessageCallback | null,
    onFail?: MessageCallback | null,
  ): Promise<void> {
    const shared = await askDevice(
      machine,
      'sharing',
      () => machine.device.share?.(title, imageUrl) ?? false,
    );
    // A missing function gives `false` and a failed one `undefined`; both end in `onFail`.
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
      const answer = await askDevice(machine, 'web view', () => machine.device.openWebView?.(style, value));
      callback?.(DONE, answer);
    },

    SAL_share: share,
    SAL_openShareMenu: share,

    SAL_showADVideo: (onReward, onFail, mark) => {
      const requestCode = ++lastRequestCode;
      // `requestCode` belongs to this call, so adverts that end in another order still answer with
      // their own codes.
      askDevice(machine, 'advert', () => machine.device.watchAdvert?.(mark) ?? false).then(watched => {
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
      // Without a message function there is no callback at all, while a function that fails is
      // called back with `undefined`.
      if (!machine.device.message) return;
      const answer = await askDevice(machine, message.type, () =>
        machine.device.message!(message.type, message.data),
      );
      callback?.(DONE, answer);
    },
  };
}

function readMessage(text: string): AppMessage | undefined {
  try {
    const message = JSON.parse(text) as Partial<AppMessage> | null;
    // `JSON.parse` also accepts `null`, numbers and texts; the optional chaining and the type
    // check turn them down without a throw.
    if (typeof message?.type !== 'string') return undefined;
    return { type: message.type, data: message.data ?? {} };
  } catch {
    return undefined;
  }
}
