import type { Device } from '../host/Machine';
import { packageSettings } from '../src/packageSettings';
import { showNote } from './pageNote';
import { readerStore } from './ReaderStore';

const DEVICE_ID = 'deviceId';

/** Stands in for the app around the player: asks the person at the page. */
export const pageDevice: Device = {
  alert: showNote,
  watchAdvert: () => confirm('An advert would play now. Was it watched to its end?'),
  share: title => confirm(`The app would share “${title}” now. Was it shared?`),
  openWebView: (_style, address) => {
    const url = new URL(String(address), location.href);
    if (url.protocol.startsWith('http')) open(url, '_blank', 'noopener');
  },
  message: answer,
};

/** The records that the player reads; for any other message it's enough that the app has taken it. */
function answer(type: string): unknown {
  switch (type) {
    case 'getDeviceAndUser':
      return { deviceId: deviceId(), userId: '' };
    case 'callRegisterOnlyInterface':
      return { userName: packageSettings.previewAccount, password: packageSettings.previewPassword };
  }
}

/** The same for every visit of this browser. */
export function deviceId(): string {
  const known = readerStore.get(DEVICE_ID);
  if (known) return known;
  const fresh = crypto.randomUUID();
  readerStore.set(DEVICE_ID, fresh);
  return fresh;
}
