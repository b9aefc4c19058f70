import type { Sprite } from 'pixi.js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { HostApi, HostElement } from '../HostApi';
import type { CanvasElement } from './CanvasElement';
import type { VideoElement } from './VideoElement';

let stage: Stage;
let host: HostApi;
let video: HostElement;

beforeEach(async () => {
  stage = await openStage({ videos: { 'short.mp4': 500, 'long.mp4': 2000, 'broken.mp4': null } });
  host = stage.host.api;
  video = host.SALVideo();
  host.SAL_addElement(stage.canvas, video);
});
afterEach(() => stage.close());

it('is finished before it plays and after its end, also when it fails', async () => {
  expect(host.SAL_VideoFinish(video)).toBe(true);
  for (const url of ['a/short.mp4', 'broken.mp4', 'of no length.mp4']) {
    host.SAL_playVideo(video, url);
    expect(host.SAL_VideoFinish(video)).toBe(false);
    await stage.wait(600);
    expect(host.SAL_VideoFinish(video)).toBe(true);
  }
  expect(stage.machine.lines).toEqual(["video broken.mp4 can't be played: no such video"]);
});

it("isn't finished by the end of a video that another one has replaced", async () => {
  host.SAL_playVideo(video, 'short.mp4');
  host.SAL_playVideo(video, 'long.mp4');
  await stage.wait(1900);
  expect(host.SAL_VideoFinish(video)).toBe(false);
  host.SAL_destroyElement(video);
  expect(host.SAL_VideoFinish(video)).toBe(true);
  host.SAL_playVideo(video, 'long.mp4');
  expect(host.SAL_VideoFinish(video)).toBe(true);
});

it.each([
  ['each picture of a film once, and its last one', true, [0, 1, 0, 1]],
  ['one for each of the screen, where the browser tells of none', false, [5, 5, 5, 1]],
])('gives the renderer %s', (_what, tells, given) => {
  const film = stage.machine.createCanvas(8, 8) as unknown as HTMLVideoElement;
  const hear = vi.fn<HTMLVideoElement['requestVideoFrameCallback']>();
  if (tells) film.requestVideoFrameCallback = hear;
  let end = () => {};
  stage.machine.playVideo = ({ onPicture, onEnd }) => {
    onPicture(film);
    end = onEnd;
    return { stop: () => {} };
  };
  host.SAL_playVideo(video, 'film.mp4');
  const [{ texture }] = (video as VideoElement).view.children as Sprite[];
  const update = vi.spyOn(texture.source, 'update');
  let time = stage.machine.clock.now();
  /** What the renderer gets for something that happens, and five pictures of the screen with several frames each. */
  const after = (act: () => void) => {
    update.mockClear();
    act();
    for (const end = time + 250; time < end; time += 50) (stage.canvas as CanvasElement).frame(time);
    return update.mock.calls.length;
  };
  const nothing = () => {};
  const newPicture = () => hear.mock.lastCall?.[0](0, {} as VideoFrameCallbackMetadata);
  after(nothing);
  expect([nothing, newPicture, nothing, end].map(after)).toEqual(given);
});
