/*
 * Plays the recorder's part against a VideoSocket on faked timers, and checks which frames go over
 * the line and which requests are answered. Each test gets a new recorder and a new socket.
 * Requests made through ask note their data in one list when they're done, so that list shows
 * their order, too. Time passes only where a test waits.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FilmRecorder } from '../../tests/kit/FilmRecorder';
import { fakeHost } from '../../tests/kit/fakeHost';
import { FrameType, VIDEO_CONFIG, VideoSocket } from './VideoSocket';

let recorder: FilmRecorder;
let link: VideoSocket;
let answered: string[];

const ask = (type: FrameType, data: string) => link.send(type, data, () => answered.push(data));
const wait = (milliseconds = 1) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The socket's heart beats by the host's timers. They're led to setTimeout, which is faked by
  // now, so that wait moves them.
  fakeHost({
    SAL_setTimeout: (step: () => void, delay: number) => setTimeout(step, delay) as never,
    SAL_clearTimeout: (timer: never) => clearTimeout(timer),
  });
  recorder = new FilmRecorder();
  link = new VideoSocket();
  answered = [];
});

afterEach(() => {
  recorder.close();
  link.close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('keeps requests until the recorder is there, and makes those again that a broken line has lost', async () => {
  const opened = vi.fn();
  recorder.isThere = false;
  link.setOpenCallback(opened);
  link.open();
  ask(FrameType.START, 'a;b:c');
  link.send(FrameType.PAUSE, 'nobody hears it');
  await wait(50);
  recorder.isThere = true;
  await wait();
  expect([recorder.frames, answered]).toEqual([['S:0;V:a;b:c'], ['a;b:c']]);

  recorder.isAnswering = false;
  ask(FrameType.END, 'one');
  ask(FrameType.START, 'two');
  recorder.hangUp();
  recorder.isAnswering = true;
  await wait();
  // Frame 0 was answered, 1 and 2 are the sends that the broken line has lost. The repeats begin
  // at 3, in the same order.
  expect(recorder.frames.slice(3)).toEqual(['S:1;V:one', 'S:0;V:two']);
  expect([answered, opened.mock.calls.length]).toEqual([['a;b:c', 'one', 'two'], 1]);
});

it('takes an answer for the oldest request, if it is of its kind', async () => {
  link.open();
  await wait();
  recorder.isAnswering = false;
  ask(FrameType.END, 'one');
  ask(FrameType.START, 'two');
  // The oldest request is of kind 1. Kind 0 would fit the second, but that mustn't overtake the
  // first.
  for (const type of [2, 3, 0]) link.onMessage({ data: `S:${type};V:` });
  expect(answered).toEqual([]);
  link.onMessage({ data: 'S:1;V:x;y:z' });
  expect(answered).toEqual(['one']);
  link.onMessage({ data: 'S:0' });
  expect(answered).toEqual(['one', 'two']);
});

it('gives signs of life while nothing else is sent, and waits for an answer as long as it takes', async () => {
  link.open();
  await wait();
  const beats = () => recorder.beats;
  expect(beats()).toBe(1);
  await wait(VIDEO_CONFIG.heart - 100);
  link.send(FrameType.PAUSE, '""');
  // 9800 ms after the first beat, but 4900 after the pause, which has started the 5000 anew. The
  // next 200 bring the beat.
  await wait(VIDEO_CONFIG.heart - 100);
  expect(beats()).toBe(1);
  await wait(200);
  expect(beats()).toBe(2);

  recorder.isAnswering = false;
  ask(FrameType.START, 'long');
  const asked = beats();
  // Each beat sets the timer for the next, so 1000 intervals bring 1000 beats while the request
  // stays open.
  await wait(1000 * VIDEO_CONFIG.heart + 1);
  expect([answered, beats() - asked]).toEqual([[], 1000]);
  recorder.isAnswering = true;
  expect([answered, recorder.films]).toEqual([['long'], ['long']]);
  link.close();
  const before = beats();
  await wait(100_000);
  expect(beats()).toBe(before);
});
