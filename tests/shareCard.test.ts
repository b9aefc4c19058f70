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
    openEndingShare(record, replyName) {
      shared.push(JSON.parse(record).shareCover);
      windowInfo[replyName](0);
    },
  };
  const reader = await openWork(work, { isOnWorkPage: true, windowInfo: { pel_box: app as PelBox } });
  const { stage } = reader;
  windowInfo.jumpAndroidControllerCallBack({ status: 1, token: tokenOf('7') });
  await stage.wait(2000);
  await reader.read();
  await reader.until(() => stage.sees('从头开始'));

  windowInfo.NqCommon.openShareEndingView({});
  await reader.until(() => stage.sees('《Harbour》'));
  expect(stage.texts()).toEqual(expect.arrayContaining(['Home', 'All are there.', '1/2']));
  await stage.tapText('分享');
  await reader.until(() => stage.sees('分享成功'));
  expect(shared).toEqual([expect.stringMatching(/^data:image/)]);

  await stage.tapText('返回');
  await stage.tapText('从头开始');
  await reader.until(() => reader.line() === 'A ship.');
  expect(stage.sees('返回')).toBe(false);
  reader.close();
});
