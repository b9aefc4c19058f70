/*
 * Checks when the loading view gives way to the work. Pictures take 500 ms on this stage, so a
 * wait of 600 ms puts a test behind their arrival, and finishing without a wait puts it before.
 * The view counts as gone once it is disposed of, and the work's number is then the one text on
 * the stage.
 */
import { afterEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { PublicWatch } from '../../root/PublicWatch';
import { CoreMgr } from '../CoreMgr';
import { ProjectMgr } from '../data/ProjectMgr';

let stage: Stage;

afterEach(() => {
  // The index is static and would carry over into the next test.
  ProjectMgr.wIndex = '';
  closeBareStage(stage);
});

async function open(files = {}): Promise<void> {
  stage = await openBareStage({ files, pictureDelay: 500 });
  CoreMgr.instance.loadingView!.visible = true;
  ProjectMgr.wIndex = '7';
}

const finish = () => PublicWatch.instance.observe.notice(PublicWatch.FILE_LOAD_FINISH);
const isCovered = () => !CoreMgr.instance.loadingView!._isDispose;

it('something moves until the work is there', async () => {
  await open({ 'loading.svg': sheet() });
  await stage.wait(600);
  const look = () => Buffer.from(stage.pixels());
  const before = look();
  await stage.frames(15);
  expect(look().equals(before)).toBe(false);
  finish();
  // A second notice must do no harm once the view is gone.
  finish();
  expect([isCovered(), stage.texts()]).toEqual([false, ['ID: 7']]);
});

it.each([
  ['comes late', { 'loading.svg': coloredPicture('#fff', 1700, 2040) }],
  ['can’t be had', {}],
])('a work that is there first is shown when the picture %s', async (_case, files) => {
  await open(files);
  finish();
  // The work is ready, but the cover stays until the picture has either come or failed.
  expect(isCovered()).toBe(true);
  await stage.wait(600);
  expect([isCovered(), stage.texts()]).toEqual([false, ['ID: 7']]);
});

/** Each cell of the first column is brighter than the one above. */
function sheet(): string {
  // Ten rows of 204 make the height of 2040, with reds from 0 to 225. Any change of row therefore
  // changes the pixels, which the first test relies on.
  const cells = Array.from({ length: 10 }, (_, at) => {
    return `<rect y="${at * 204}" width="170" height="204" fill="rgb(${at * 25},0,0)"/>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1700" height="2040">${cells.join('')}</svg>`;
}
