/*
 * Runs a foreground layer on a simulated stage and checks how long its commands take and what is
 * then visible. `change` issues a command without waiting, and `timeOf` lets the stage run until
 * that command finishes, so a test can let commands overlap by leaving out the wait. Stage, root
 * and layer are built anew for each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Element } from '../../../../../host/scene/Element';
import type { SpriteElement } from '../../../../../host/scene/SpriteElement';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import { NqCommon } from '../../../sal/NqCommon';
import { ChangeForeground } from '../cmdEvent/ChangeForeground';
import { ForeGroundView } from './ForeGroundView';

/**
 * On the 1080 by 1920 screen the square has to grow by 1920 / 108 to cover the height, while the
 * other fits exactly at 10.
 */
const files = { 'rain.png': coloredPicture('#258', 108, 108), 'frame.png': coloredPicture('#852', 108, 192) };
const addressOf = (key: string) => `https://pictures.example/${key}.png`;

let stage: Stage;
let root: LCanvas;
let layer: ForeGroundView;

beforeEach(async () => {
  // Answers for `late` are held back far longer than the waits below, so that picture stays on its
  // way.
  stage = await openStage({ files, answerDelay: url => (url.includes('late') ? 1e6 : 0) });
  fakeUpper({ fileMap: { getSrc: addressOf } });
  root = new LCanvas('stage', 1080, 1920);
  layer = new ForeGroundView();
  root.addChild(layer);
});

afterEach(() => {
  // This flag is shared state, so fast-forward would otherwise carry over into the next test.
  NqCommon.isQuickSkip = false;
  layer.dispose();
  root.dispose();
  fakeUpper({ fileMap: undefined });
  stage.close();
});

function change(key: string, more: object = {}): ChangeForeground {
  // An empty key gives status 0 and no `res_id`. `more` is spread last, so a row can override the
  // status.
  const argv = { ...(key && { res_id: key }), status: key ? 1 : 0, animation: 500, ...more };
  const command = new ChangeForeground({ code: 202, argv });
  layer.change_bg(command);
  return command;
}

async function timeOf(command: ChangeForeground): Promise<number> {
  const start = stage.machine.clock.now();
  await stage.until(() => command.finish);
  // Rounding absorbs the odd frame: 516 counts as 500.
  return Math.round((stage.machine.clock.now() - start) / 100) * 100;
}

const picture = () => layer.childList[0];
const opacity = () => (picture().container as Element).opacity;

it('fades a picture over the whole screen, and away again', async () => {
  expect(await timeOf(change('rain'))).toBe(500);
  expect([opacity(), picture().scaleX]).toEqual([1, 1920 / 108]);
  expect(await timeOf(change('rain'))).toBe(0);
  expect(await timeOf(change('frame'))).toBe(500);
  expect(picture().scaleX).toBe(10);
  expect(await timeOf(change(''))).toBe(500);
  expect([opacity(), layer.getBgSrc()]).toEqual([0, '']);
});

// After the title come the key, the overrides, the expected time and the expected opacity. `none`
// has no entry in `files`.
it.each([
  ['a removal of nothing takes its time', '', {}, 500, 0],
  ['a removal that is no removal takes it twice', '', { status: 1 }, 1000, 1],
  ['a picture that is only prepared stays unseen', 'rain', { status: 2 }, 0, 0],
  ['a missing picture holds nobody for good', 'none', {}, 500, 1],
])('%s', async (_, key, more, time, shown) => {
  expect(await timeOf(change(key, more))).toBe(time);
  expect(opacity()).toBe(shown);
});

it('stays away when its picture comes after the story has taken it away', async () => {
  const { network } = stage.machine;
  // Bound before the spy replaces it; calling `network.send` inside the mock would recurse.
  const send = network.send.bind(network);
  vi.spyOn(network, 'send').mockImplementation(async request => {
    await new Promise(resolve => stage.machine.clock.setTimeout(() => resolve(null), 300));
    return send(request);
  });
  change('rain', { animation: 0 });
  await stage.frames();
  expect(await timeOf(change(''))).toBe(500);
  // Outlasts the 300 by which the answer is delayed, so the picture has had its chance to appear
  // wrongly.
  await stage.wait(2000);
  expect([opacity(), layer.getBgSrc()]).toEqual([0, '']);
});

it('brings the next picture while the last one is still leaving', async () => {
  // Covers both a different picture and the very one that is leaving.
  for (const next of ['frame', 'rain']) {
    await timeOf(change('rain'));
    change('');
    // Leaves 50 of the removal's 500 to run when the next picture is asked for.
    await stage.wait(450);
    await timeOf(change(next));
    await stage.wait(600);
    expect([layer.getBgSrc(), opacity()]).toEqual([addressOf(next), 1]);
  }
  // This removal ends while the next picture is being loaded.
  change('', { animation: 0 });
  await timeOf(change('frame'));
  expect([layer.getBgSrc(), opacity()]).toEqual([addressOf('frame'), 1]);
});

it('shows a saved picture in the usual time, also after a removal, and at once in fast-forward', async () => {
  layer.setBg(addressOf('rain'));
  // Half the opacity after 500 means a fade of about 1000, hence the wait of 1100 below.
  await stage.wait(500);
  expect(opacity()).toBeCloseTo(0.5, 1);
  await timeOf(change(''));
  layer.setBg(addressOf('frame'));
  await stage.wait(1100);
  expect(opacity()).toBe(1);
  await timeOf(change(''));
  NqCommon.isQuickSkip = true;
  layer.setBg(addressOf('rain'));
  await stage.frames(2);
  expect(opacity()).toBe(1);
});

it('doesn’t show the former picture again while the next one is on its way', async () => {
  expect(await timeOf(change('frame'))).toBe(500);
  // Opacity alone isn't enough: an element without an address shows nothing even when opaque.
  const seen = () => opacity() > 0 && (picture().dom as SpriteElement).url !== '';
  change('rain');
  await stage.until(seen);
  // In fast-forward all of that happens at once.
  for (const key of ['frame', '', 'late']) change(key);
  await stage.wait(1000);
  expect(seen()).toBe(false);
});
