/*
 * Answers the storage, request and preload calls of one host. Storage works within the call, and
 * its callbacks run before the call returns; requests are handed to one shared `Requests`.
 * Preloading fills the caches of the host and notes the outcome in two sets, which
 * SAL_checkSRCPreloaded reads together with the picture cache. When the network comes back, the
 * noted failures are forgotten.
 */
import type { Host } from '../Host';
import type { HostApi, PreloadItem } from '../HostApi';
import { Requests } from '../net/Requests';

export type ServiceApi = Pick<
  HostApi,
  | 'SAL_setStorage'
  | 'SAL_getStorage'
  | 'SAL_removeStorage'
  | 'SAL_clearStorage'
  | 'SAL_getStorageInfo'
  | 'SAL_request'
  | 'SAL_uploadImage'
  | 'SAL_getHTTPProtocol'
  | 'SAL_preload'
  | 'SAL_checkSRCPreloaded'
>;

/**
 * Anchored to the end, so the query and fragment must be cut off before the test.
 */
const SOUND = /\.(mp3|ogg|oga|opus|wav|m4a|aac|flac|weba)$/i;

/** Storage, requests and preloading. */
export function serviceApi(host: Host): ServiceApi {
  const { machine } = host;
  const { store } = machine;
  const requests = new Requests(machine);
  /** Files that a preload couldn't bring. */
  const missing = new Set<string>();
  // Noted here because the check below can look up only pictures in the host.
  const fetchedSounds = new Set<string>();
  machine.onOnline(() => missing.clear());

  /** Fetches a file into the host's cache. */
  async function fetchFile(url: string, isSound: boolean): Promise<PreloadItem> {
    try {
      // Thrown inside the `try`, so an empty address is reported and logged like any failed file.
      if (!url) throw new Error('no address');
      if (isSound) {
        await machine.sound.preload(url);
        fetchedSounds.add(url);
      } else await host.pictures.load(url);
      missing.delete(url);
      return { url, success: true };
    } catch (error) {
      missing.add(url);
      machine.log(`preloading ${url || 'a file'} failed: ${error}`);
      return { url, success: false };
    }
  }

  return {
    SAL_setStorage: (key, text, callback) => {
      // If this throws, the callback isn't called and the caller gets the error.
      store.set(key, text);
      callback?.();
    },
    SAL_getStorage: (key, callback) => callback(store.get(key) ?? ''),
    SAL_removeStorage: (key, callback) => {
      store.remove(key);
      callback?.();
    },
    SAL_clearStorage: callback => {
      store.clear();
      callback?.();
    },
    SAL_getStorageInfo: callback => {
      const keys = store.keys();
      callback?.(keys);
      return keys;
    },

    SAL_request: (url, method, replyType, callback, form, headers) =>
      requests.send(url, method, replyType, callback, form, headers),
    SAL_uploadImage: (url, form, dataUrl, callback) => requests.upload(url, form, dataUrl, callback),

    SAL_getHTTPProtocol: () => machine.protocol,

    SAL_preload: (_canvas, urls, callback, _remain, areSounds = false) => {
      // The loop below reports nothing for an empty list, so completion is told here.
      if (urls.length === 0) callback?.(1);
      let done = 0;
      for (const url of urls) {
        const isSound = areSounds || SOUND.test(url.split(/[?#]/, 1)[0]);
        // All files start at once and are counted as they finish: four files give 0.25, 0.5, 0.75
        // and 1. `fetchFile` turns load errors into an item, so failures count, too.
        fetchFile(url, isSound).then(item => callback?.(++done / urls.length, item));
      }
    },
    // A failed file answers true as well, so that callers don't wait for it again before the
    // network returns.
    SAL_checkSRCPreloaded: (_canvas, url) =>
      missing.has(url) || fetchedSounds.has(url) || host.pictures.peek(url) !== undefined,
  };
}
