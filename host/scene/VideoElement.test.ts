import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { HostApi, HostElement } from '../HostApi';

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
