import type { IosMessage } from './appObjects';

/** Sends a message to the iOS app. It answers by the function on `windowInfo` that `callBack` names. */
export function postToIos(key: string, data: unknown, callBack: string): void {
  const message: IosMessage = { key, data, callBack };
  windowInfo.webkit!.messageHandlers.iOSWKMethod!.postMessage(message);
}
