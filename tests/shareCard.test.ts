/*
 * Plays a small work with an object in place of the app's pel_box, and checks the card on which a
 * reached ending is shared. Both tests hand a token to the page's callback, read to the end, and
 * then call openShareEndingView for the card. The first shares from it, goes back, and loads a
 * bookmark while it is open; the second asks for it while requests fail, and again afterwards.
 */
import { expect, it } from 'vitest';
import type { PelBox } from '../src/preview/appObjects';
import { goTo } from '../works/writer/flow';
import { Work } from '../works/writer/Work';
import { tokenOf } from './kit/fakeReader';
import { openWork } from './kit/WorkReader';

it('an app shares the ending that its reader has reached, who then goes on from there', async () => {
  const work = new Work('Harbour');
  const quay = work.chapter('Quay');
  const home = work.ending('Home', { synopsis: 'All are there.' }).tells('Home.');
  work.ending('Sea').tells('Waves.');
  quay.tells('A ship.', goTo(home));

  const shared: string[] = [];
  const app: Partial<PelBox> = {
    openAndroidFun() {},
    // The page passes its record as JSON text and the name of a function on window. Calling that
    // function with 0 is the reply that the 分享成功 below waits for.
    openEndingShare(record, replyName) {
      shared.push(JSON.parse(record).shareCover);
      windowInfo[replyName](0);
    },
  };
  const reader = await openWork(work, { isOnWorkPage: true, windowInfo: { pel_box: app as PelBox } });
  const { stage } = reader;
  windowInfo.jumpAndroidControllerCallBack({ status: 1, token: tokenOf('7') });
  await stage.wait(2000);
  // Kept at the first line, so that the load from the card at the end has somewhere to lead: back
  // to 'A ship.'.
  await reader.bookmark(1);
  await reader.read();
  await reader.until(() => stage.sees('从头开始'));

  windowInfo.NqCommon.openShareEndingView({});
  await reader.until(() => stage.sees('《Harbour》'));
  // Home is the one ending reached out of two. Sea counts in the total although no chapter leads
  // to it.
  expect(stage.texts()).toEqual(expect.arrayContaining(['Home', 'All are there.', '1/2']));
  await stage.tapText('分享');
  await reader.until(() => stage.sees('分享成功'));
  expect(shared).toEqual([expect.stringMatching(/^data:image/)]);

  await stage.tapText('返回');
  expect([stage.sees('从头开始'), stage.sees('《Harbour》')]).toEqual([true, false]);

  // From the card itself the menu leads back into the story.
  windowInfo.NqCommon.openShareEndingView({});
  await reader.until(() => stage.sees('《Harbour》'));
  reader.engine.CustomFunc.instance.openType('showRead');
  await stage.wait(500);
  await stage.tapText('读取', true);
  await reader.until(() => reader.line() === 'A ship.');
  await stage.wait(2000);
  expect([stage.sees('A ship.'), stage.sees('返回'), stage.sees('从头开始')]).toEqual([true, false, false]);
  reader.close();
});

it('opens when it is asked for again once the connection is back', async () => {
  let isLost = false;
  const work = new Work('Harbour');
  const quay = work.chapter('Quay');
  quay.tells('A ship.', goTo(work.ending('Home').tells('Home.')));
  // Asked anew on each call, so flipping isLost cuts or restores the connection while the work
  // stays open.
  const trouble = () => (isLost ? 0 : undefined);
  const app: Partial<PelBox> = { openAndroidFun() {} };
  const reader = await openWork(work, {
    isOnWorkPage: true,
    trouble,
    windowInfo: { pel_box: app as PelBox },
  });
  const { stage } = reader;
  windowInfo.jumpAndroidControllerCallBack({ status: 1, token: tokenOf('7') });
  await stage.wait(2000);
  await reader.read();
  await reader.until(() => stage.sees('从头开始'));
  isLost = true;
  windowInfo.NqCommon.openShareEndingView({});
  await stage.wait(2000);
  expect(stage.sees('《Harbour》')).toBe(false);
  isLost = false;
  windowInfo.NqCommon.openShareEndingView({});
  await reader.until(() => stage.sees('《Harbour》'));
  await stage.tapText('返回');
  // What was lost is sent again, for nobody.
  await stage.wait(31_000);
  expect([stage.sees('《Harbour》'), stage.sees('从头开始')]).toEqual([false, true]);
  reader.close();
});
