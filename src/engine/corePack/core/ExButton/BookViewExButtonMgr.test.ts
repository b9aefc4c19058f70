/*
 * Checks the option buttons on a picture book's page by playing a line, a choice and a closing
 * line on a stage. `openPage` replaces the view's handler for choices, so that the story's own
 * command builds the buttons and leaves them in `book`. The tests then tap options and compare the
 * command, the story's position and the events sent. Mocks, token, stage and script data are
 * cleared after each test, since they are shared.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { aside, choice, equals } from '../../../../../tests/kit/chapters';
import { tokenOf } from '../../../../../tests/kit/fakeReader';
import { closeBareStage } from '../../../../../tests/kit/views/bareStage';
import { type OverlayStage, playOverlays } from '../../../../../tests/kit/views/overlayStage';
import { HTTPURL } from '../../../config/HTTPURL';
import { AudioMgr } from '../../../root/AudioMgr';
import { ScriptDataMgr } from '../../createScript/ScriptDataMgr';
import { UploadExData } from '../../data/UploadExData';
import { UserMgr } from '../../data/UserMgr';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { atlases } from './atlases';
import { BookViewExButtonMgr } from './BookViewExButtonMgr';

let play: OverlayStage;
let book: BookViewExButtonMgr;
/**
 * Made once for the whole file, so its calls have to be cleared after each test.
 */
const ready = vi.fn();

/** A line, and a choice on the page of a picture book. */
const openPage = async (isClick = true) => {
  const offer = choice({ One: [aside('One!')], Two: [aside('Two!')], Three: [aside('Three!')] });
  const options: { i_id: number; conditions: object[] }[] = offer.cmd_event!.argv.data;
  // Numbered from 1, so that the share of 40 percent for `i_id` 1 belongs to the option One.
  for (const [at, option] of options.entries()) option.i_id = at + 1;
  // The condition isn't met in this story, so a tap on Three must change nothing.
  options[2].conditions = [equals(1, 5)];
  const shares = { message: { code: 2000 }, data: [{ i_id: 1, status: 1, percentage: 40 }] };
  play = await playOverlays([aside('first'), offer, aside('end')], {
    files: { get_crystal: {}, get_opus_option_percentage: shares, add_opus_option_percentage: {} },
  });
  const { stage, view } = play;
  atlases.pictureBook = `${HTTPURL.CDN_URL}ui/plain.png`;
  // Has to be in place before the tap at the end, which takes the story from its first line to the
  // choice.
  view.show_text_diff = command => {
    book = new BookViewExButtonMgr(isClick);
    // The page around it keeps its touches from the story.
    book.mouseEnable = true;
    view.addChild(book);
    book.show_text_diff(command, view.ui);
    book.setReadyComplete(ready);
  };
  await stage.until(() => stage.sees('first'));
  await stage.wait(500);
  await stage.tap(540, 1900);
};
/**
 * The choice is the second command of the story, and its event is the first entry of that
 * command's core.
 */
const commandOf = () => play.core.getCmd('c-2')!.core![0] as ShowTextDiff;

afterEach(() => {
  vi.restoreAllMocks();
  ready.mockClear();
  UserMgr.clearToken();
  closeBareStage(play.stage);
  ScriptDataMgr.dispose();
});

it('lets the reader choose again, and the story goes on from there', async () => {
  await openPage();
  const { stage, core } = play;
  const report = vi.spyOn(UploadExData.instance, 'uploadExButtonInfo');
  await stage.until(() => ready.mock.calls.length === 1);
  await stage.wait(300);
  const again: unknown[] = [];
  book.addEventListener(BookViewExButtonMgr.IS_RE_SELECT, (command: unknown) => again.push(command));
  // One is tapped twice in a row: choosing the same option again counts as a new choice, with its
  // own event and report.
  for (const title of ['Two', 'One', 'One']) {
    await stage.tapText(title);
    await stage.until(() => stage.sees(`${title}!`));
  }
  // `selectIndex` counts from 0 and holds the latest choice, here One.
  expect([core.currentSid, commandOf().selectIndex]).toEqual(['c-3', 0]);
  expect(again).toEqual([commandOf(), commandOf(), commandOf()]);
  expect(report.mock.calls).toEqual([[commandOf()], [commandOf()], [commandOf()]]);
  stage.picture('choices/book.png');

  await stage.tapText('Three');
  await stage.wait(500);
  expect([core.currentSid, again.length]).toEqual(['c-3', 3]);
});

it('comes in one option after another, the last one first', async () => {
  await openPage();
  const sounds = vi.spyOn(AudioMgr.getInstance(), 'playSysSe');
  await play.stage.until(() => book?.visible && sounds.mock.calls.length === 1);
  // The sounds mark the options coming in: one at first, a second within 50 ms and the third
  // within another 120 ms.
  await play.stage.wait(50);
  expect(sounds).toHaveBeenCalledTimes(2);
  await play.stage.wait(120);
  expect(sounds).toHaveBeenCalledTimes(3);
});

it('is only looked at where the page is a preview', async () => {
  await openPage(false);
  await play.stage.wait(500);
  await play.stage.tapText('One');
  await play.stage.wait(500);
  // -1 means that no option has been chosen, and the story still stands at the choice.
  expect([play.core.currentSid, commandOf().selectIndex]).toEqual(['c-2', -1]);
});

describe("on the platform's own page", () => {
  it('shows the shares with a saved choice, and waits before the story goes on', async () => {
    // Platform and token are set before the page opens, so that the buttons are already built
    // under them.
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_SUPERVIEW;
    UserMgr.token = tokenOf('31');
    await openPage();
    const { stage } = play;
    await stage.wait(500);
    book.selectIId('1');
    await stage.wait(500);
    // Only option 1 has a share in the reply; options without one show 0 percent.
    expect(stage.texts()).toEqual(expect.arrayContaining(['40%', '0%']));
    await stage.tapText('Two');
    await stage.wait(1500);
    // The tap alone doesn't finish the command, even after 1.5 seconds. `clickStatus` lets the
    // story go on.
    expect(commandOf().finish).toBe(false);
    book.clickStatus();
    await stage.frames(2);
    expect(commandOf().finish).toBe(true);
  });
});
