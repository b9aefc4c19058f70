import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PageVideo } from './PageVideo';

/** A film of which the browser gets nothing that it can play. */
class BrokenFilm extends EventTarget {
  error: Error | null = null;
  getVideoPlaybackQuality = () => ({ totalVideoFrames: 0 });
  play = async () => {};
  pause(): void {}
  load(): void {}
  removeAttribute(): void {}
}

const onEnd = vi.fn();
let films: BrokenFilm[];
let page: EventTarget & { hidden: boolean };
let video: PageVideo;

beforeEach(() => {
  vi.useFakeTimers();
  films = [];
  onEnd.mockClear();
  const createElement = () => films[films.push(new BrokenFilm()) - 1];
  page = Object.assign(new EventTarget(), { hidden: false, createElement });
  vi.stubGlobal('document', page);
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  video = new PageVideo({ url: 'film.mp4', onPicture: () => {}, onEnd });
});
afterEach(() => {
  video.stop();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

async function fail(seconds: number): Promise<void> {
  const film = films.at(-1)!;
  film.error = new Error('unknown format');
  film.dispatchEvent(new Event('error'));
  await vi.advanceTimersByTimeAsync(seconds * 1000);
}

it('soon gives up what the server has and the browser can’t play', async () => {
  vi.stubGlobal('fetch', async () => new Response());
  for (const times of [1, 2]) {
    expect([films.length, onEnd.mock.calls.length]).toEqual([times, 0]);
    await fail(1);
  }
  await fail(0);
  expect(onEnd).toHaveBeenCalledWith('unknown format');
});

it('asks for what got lost once the network is back, and somebody looks', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no connection')));
  await fail(0);
  page.hidden = true;
  page.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(5000);
  expect(films.length).toBe(1);
  page.hidden = false;
  await vi.advanceTimersByTimeAsync(2000);
  expect(films.length).toBe(2);
});
