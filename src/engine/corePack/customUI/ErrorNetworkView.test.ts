/*
 * Runs the view that tells of slow pictures and lost requests on a bare stage whose connection can
 * be cut. While `isOffline` is set the stage's answers throw, and `answered` collects the name and
 * status of what got through, so an empty list means that no callback has run. `lose` goes offline
 * and sends; a test that wants an answer has to go online again itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { CoreMgr } from '../CoreMgr';
import { CoreObserver } from '../CoreObserver';
import { ErrorNetworkView } from './ErrorNetworkView';

let stage: Stage;
let view: ErrorNetworkView;
let isOffline: boolean;
let answered: string[];

beforeEach(async () => {
  isOffline = false;
  answered = [];
  const answer = ({ url }: { url: string }) => {
    if (isOffline) throw new Error('no connection');
    return url.includes('/try-') ? coloredPicture('#fff', 130, 130) : '{}';
  };
  stage = await openBareStage({ answer });
  view = CoreMgr.instance.customUIView!.childList.find(child => child instanceof ErrorNetworkView)!;
});

afterEach(() => closeBareStage(stage));

async function lose(...urls: string[]): Promise<void> {
  isOffline = true;
  for (const url of urls) {
    NetworkMgr.instance.request(`http://a/${url}`, 'get', 'json', status => {
      answered.push(`${url} ${status}`);
    });
  }
  await stage.frames(3);
}

it('turns around the menu button until the last slow picture has come', async () => {
  const network = NetworkMgr.instance;
  const isTurning = () => view.restartBtn.visible;
  network.sendSlowNetWork(1, view);
  await stage.frames(3);
  view.setPosInfo(900, 1700, 112, 112);
  // The first load began before the view had a place, and getting one doesn't show the wheel by
  // itself: the next load does.
  expect(isTurning()).toBe(false);
  network.sendSlowNetWork(2, view);
  // The wheel's offsets from the menu button: 900 - 29 = 871 and 1700 - 36 = 1664.
  expect([isTurning(), Math.round(view.restartBtn.x * 1080), Math.round(view.restartBtn.y * 1920)]).toEqual([
    true,
    871,
    1664,
  ]);
  // Loads 1 and 2 are pending. Ending 3, which never began, changes nothing.
  for (const [id, isStillTurning] of [
    [3, true],
    [1, true],
    [2, false],
  ] as const) {
    network.sendSlowNetWork(id, 0);
    expect(isTurning()).toBe(isStillTurning);
  }
});

it('sends everything again that was lost, at one answer of the reader', async () => {
  // The question must count as shown, or `LostRequests` would ask anew with each frame past the
  // standstill.
  const question = vi.fn(confirm => {
    confirm.show = true;
  });
  CoreObserver.instance.watchConfrim(question);
  await lose('save', 'chapter');
  // The standstill is 120 frames, which are 2000 ms at 60 a second. Both requests share one
  // question.
  await stage.wait(2100);
  expect([answered, question.mock.calls.length]).toEqual([[], 1]);
  isOffline = false;
  question.mock.calls[0][0].leftCallBack();
  await stage.frames(3);
  expect(answered).toEqual(['save 200', 'chapter 200']);
});

it('leaves nothing behind that was lost when the player ends', async () => {
  await lose('save');
  CoreMgr.instance.destroy();
  // The request is sent again by itself even after the end, and its callback runs once.
  isOffline = false;
  await stage.wait(4000);
  expect(answered).toEqual(['save 200']);
});
