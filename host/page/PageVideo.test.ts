import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PageVideo } from './PageVideo';
import { PreparedVideos } from './PreparedVideos';

/** A film of which the browser gets nothing that it can play. */
class BrokenFilm {
  error: Error | null = null;
  onerror = () => {};
  onloadeddata = () => {};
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
  page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  const take = () => films[films.push(new BrokenFilm()) - 1];
  const videos = { take, giveBack() {} } as unknown as PreparedVideos;
  video = new PageVideo({ url: 'film.mp4', onPicture: () => {}, onEnd }, videos);
});
afterEach(() => {
  video.stop();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

async function fail(seconds: number): Promise<void> {
  const film = films.at(-1)!;
  film.error = new Error('unknown format');
  film.onerror();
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

it('a film on show that gets lost is asked for in what a tap has prepared, however often', async () => {
  video.stop();
  films = [];
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no connection')));
  const createElement = () => films[films.push(new BrokenFilm()) - 1];
  const videos = new PreparedVideos();
  Object.assign(page, { createElement }).dispatchEvent(new Event('click'));
  const prepared = films.length;
  video = new PageVideo({ url: 'film.mp4', onPicture: () => {}, onEnd }, videos);
  for (const film of films) film.onloadeddata();
  for (let times = 0; times < 5; times++) {
    for (const film of films) film.onerror();
    await vi.advanceTimersByTimeAsync(2000);
  }
  expect(films.length).toBe(prepared);
});
