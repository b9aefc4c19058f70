/*
 * Plays short made-up chapters on a fake stage and checks how their options arrive, answer taps,
 * scroll, come back from a save and lead on. A test builds its nodes with `offer`, starts them
 * through `open`, and then works through the shared `play`, by taps on the stage or by calls on
 * `view.choices`. What happened is read from the choice command, the replay list, the messages on
 * the bus and the texts on screen. The second group adds a network whose replies a test may swap
 * while the chapter runs. Much of the state is static, so the clean-up after a test has to undo
 * what the tests switch on.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { NetworkRequest } from '../../../../../host/Machine';
import { add, aside, choice, equals, loop, type Node } from '../../../../../tests/kit/chapters';
import { tokenOf } from '../../../../../tests/kit/fakeReader';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import type { StageOptions } from '../../../../../tests/kit/Stage';
import { closeBareStage } from '../../../../../tests/kit/views/bareStage';
import { type OverlayStage, playOverlays } from '../../../../../tests/kit/views/overlayStage';
import type { LList } from '../../../root/LList';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { ScriptDataMgr } from '../../createScript/ScriptDataMgr';
import { DataStore } from '../../data/DataStore';
import { ReplayViewData } from '../../data/ReplayViewData';
import { UploadExData } from '../../data/UploadExData';
import { UserMgr } from '../../data/UserMgr';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { ExButton } from './ExButton';

/**
 * Filled by `open`; `commandOf`, the platform helpers and the clean-up read it, so a test has to
 * open a chapter before it uses them.
 */
let play: OverlayStage;

const open = async (nodes: Node[], options?: StageOptions) => {
  play = await playOverlays(nodes, options);
  return play;
};

/** A choice whose options lead to a line of their titles; those with conditions come last. */
const offer = (titles: string[], conditional: Record<string, object[]> = {}): Node => {
  const all = [...titles, ...Object.keys(conditional)];
  // Titles serve as object keys here, so they must differ from each other, and one that looks like
  // a whole number would move to the front and upset the numbering below.
  const node = choice(Object.fromEntries(all.map(title => [title, [aside(`${title}!`)]])));
  const options: { title: string; conditions: object[]; i_id: number }[] = node.cmd_event!.argv.data;
  options.forEach((option, at) => {
    // Ids count from 1 while `selectIndex` counts from 0: the second title has `i_id` 2 and is
    // chosen as index 1.
    option.i_id = at + 1;
    option.conditions = conditional[option.title] ?? [];
  });
  return node;
};

/**
 * The tests find the first node under `c-1`; a choice that follows one line of dialogue is `c-2`.
 */
const commandOf = (sid = 'c-1') => play.core.getCmd(sid)!.core![0] as ShowTextDiff;

/** Notes what the lists say on the common bus: the name and the first argument. */
const listen = () => {
  // The array keeps growing after it is returned. Only messages sent after the call are in it, so
  // `listen` has to run before the step under test.
  const heard: [string, unknown][] = [];
  const names = ['start', '', 'finish'].map(end => `exbuttonmoveanimation${end}`);
  for (const name of [...names, 'exbuttonfadesenceanimation', 'showSelectDom']) {
    PublicWatch.instance.observe.watch(name, (argument: unknown) => heard.push([name, argument]));
  }
  return heard;
};

// These settings are static and would leak into the next test: `isStoreBack`, for one, would have
// options offered whose conditions fail.
afterEach(() => {
  vi.restoreAllMocks();
  PublicWatch.instance.observe.removeAllWatch();
  NqCommon.isStoreBack = false;
  NqCommon.recordMode = false;
  NqCommon.setDiffProp(true);
  ReplayViewData.instance.clearAllReplayInfo();
  UserMgr.clearToken();
  closeBareStage(play.stage);
  ScriptDataMgr.dispose();
  fakeUpper({ videoMgr: undefined });
});

describe('options', () => {
  it('come in from below, answer a tap at once and lead on', async () => {
    const { stage } = await open([offer(['Open it', 'Leave it', 'Wait'])]);
    const heard = listen();
    const report = vi.spyOn(UploadExData.instance, 'uploadExButtonInfo');
    // `showComplete` is set after the last positions and the finish message have gone out, so both
    // are in `heard` by then.
    await stage.until(() => commandOf().showComplete);
    // Three options of 110 and two gaps of 30 stand at the bottom of their area, with some room below.
    const height = 3 * 110 + 2 * 30;
    const places = heard.filter(([name]) => name === 'exbuttonmoveanimation').at(-1)![1];
    // The height is 390, so the options begin at 1500 - 390 = 1110, 1250 and 1390, each divided by
    // 1920. The step of 140 is one option and one gap.
    expect(places).toEqual([0, 140, 280].map(y => ({ x: 0, y: expect.closeTo((1500 - height + y) / 1920) })));
    // The finish message carries what `fit` answered: the needed 390 plus 35 of room below, 425 in
    // all.
    expect(heard.at(-1)).toEqual(['exbuttonmoveanimationfinish', height + 35]);

    // The hesitation is timed from the arrival of the options to the tap, so this pause is what
    // makes the reported time exceed 900.
    await stage.wait(1000);
    await stage.tapText('Leave it');
    expect(heard.at(-1)).toEqual(['exbuttonfadesenceanimation', 200]);
    expect(report.mock.calls[0][1]).toBeGreaterThan(900);
    // The options are still fading, but `_leave` has taken their click callbacks away. A second
    // tap therefore neither changes `selectIndex` nor reports again.
    await stage.tapText('Wait');
    await stage.until(() => stage.sees('Leave it!'));
    expect([commandOf().selectIndex, report.mock.calls.length]).toEqual([1, 1]);
    expect(ReplayViewData.instance.replayList.map(({ text }) => text)).toEqual(['Leave it', 'Leave it!']);
  });

  it('are grey and only give a tip when the reader misses their conditions', async () => {
    // Variable 1 starts at 0, so the condition that it equals 5 fails.
    const { stage, view } = await open([offer(['Open it'], { 'Break it': [equals(1, 5)] })]);
    const heard = listen();
    await stage.wait(500);
    expect(view.choices.uiData.font_color).toEqual([40, 40, 60]);
    await stage.tapText('Break it');
    expect(heard.at(-1)).toEqual(['showSelectDom', undefined]);
    await stage.wait(500);
    // The refused tap ends before `_isPicked` is set. That is why nothing is chosen here and the
    // tap on the other option below still counts.
    expect([stage.texts(), commandOf().selectIndex]).toEqual([
      ['未满足该选项的条件', 'Open it', 'Break it'],
      -1,
    ]);
    stage.picture('choices/grey.png');
    await stage.tapText('Open it');
    // One more message follows the one that takes the tip back, hence the last but one.
    expect(heard.at(-2)).toEqual(['showSelectDom', false]);
  });

  it('are passed by when none can be taken, also after a round of a loop that could', async () => {
    // In the first round variable 1 is 0 and the option can be taken. The line `next` then adds 1,
    // so in the second round the condition fails, the choice is skipped and `next` follows
    // directly.
    const body = [offer([], { Go: [equals(1, 0)] }), { ...aside('next'), cmd_list: [add(1, 1)] }];
    const { stage } = await open([loop(2, body), aside('end')]);
    await stage.until(() => stage.sees('Go'));
    // The option can be seen while it slides in, but gets its click callback only when the slide
    // ends.
    await stage.wait(300);
    await stage.tapText('Go');
    for (const text of ['Go!', 'next', 'next']) {
      await stage.until(() => stage.sees(text));
      await stage.wait(1000);
      await stage.tap(540, 960);
    }
    await stage.until(() => stage.sees('end'));
    const lines = ReplayViewData.instance.replayList.map(({ text }) => text);
    expect(lines).toEqual(['Go', 'Go!', 'next', 'next', 'end']);
  });

  it('save nothing when they are passed by', async () => {
    const { stage } = await open([aside('first'), offer([], { Go: [equals(1, 5)] }), aside('end')]);
    await stage.wait(1000);
    // Spied on only once the first line stands, so that just the saves caused by leaving it are
    // counted; one made for the skipped choice would raise the number.
    const saves = vi.spyOn(play.core, 'noticeAutoSave');
    await stage.tap(540, 960);
    await stage.until(() => stage.sees('end'));
    // That of the line before.
    expect(saves).toHaveBeenCalledTimes(1);
  });

  it('scroll when there are more than fit, without a choice', async () => {
    // With the sizes of the first test, seven options need 7 × 110 + 6 × 30 = 950. That is more
    // than the area holds, so `fit` leaves it at its full height and the hint appears.
    const titles = ['One', 'Two', 'Three', 'Four', 'Five', 'Six', 'Seven'];
    const { stage, view } = await open([offer(titles)], { realTextWidths: true });
    await stage.wait(500);
    const { scrollHint } = view.choices;
    expect([scrollHint.visible, scrollHint.strip.getScreenX()]).toEqual([true, 90 / 1080]);
    stage.picture('choices/many.png');
    // The finger comes down on the hint, over a half-hidden option.
    const hint = scrollHint.strip.getScreenY() * 1920 + 10;
    // The down callback notes that the finger is on the hint, and the click callback then ignores
    // the tap, although an option lies beneath.
    await stage.tap(540, hint);
    expect([scrollHint.visible, commandOf().selectIndex]).toEqual([true, -1]);
    await stage.press(540, hint);
    // Twenty moves of 20 pixels drag the list up by 400, which is enough to bring the last option
    // in and hide the hint.
    for (let y = hint - 20; y >= hint - 400; y -= 20) await stage.move(540, y);
    await stage.wait(700);
    await stage.release(540, hint - 400);
    await stage.wait(500);
    stage.picture('choices/scrolled.png');
    expect([scrollHint.visible, commandOf().selectIndex]).toEqual([false, -1]);
    await stage.tapText('Seven');
    await stage.until(() => stage.sees('Seven!'));
  });

  it('may reach over the sides of their area, and are tapped there, also by a finger that slides', async () => {
    const { stage, view } = await open([offer(['One', 'Two'])]);
    const { diff_text: look } = view.ui;
    // `look` is the very object inside `view.ui`, so the `restore` below builds its options with a
    // picture that begins 60 to the left of them.
    look.bg_src0 = { ...look.bg_src0, x: -60 };
    view.choices.restore({ sid: 'c-1' }, play.core, view.ui);
    await stage.wait(500);
    // 50 to the left is outside the list but still within the 60 that the picture reaches over.
    const left = look.viewport.x - 50;
    const top = 1920 * view.choices.childList[0].getScreenY();
    // The finger goes down 20 below the top of the first option and up at 60. Both are inside its
    // height of 110, so the slide still counts as a tap.
    await stage.press(left, top + 20);
    await stage.move(left, top + 60);
    await stage.release(left, top + 60);
    await stage.until(() => stage.sees('One!'));
  });

  it('take no time in fast-forward, and no taps in a preview', async () => {
    const { stage, view } = await open([offer(['One', 'Two'])]);
    await stage.wait(500);
    const heard = listen();
    NqCommon.isQuickSkip = true;
    // A released finger would end it.
    NqCommon.stopQuick = true;
    view.choices.restore({ sid: 'c-1' }, play.core, view.ui);
    // Two frames are enough, because the slide takes no time in fast-forward.
    await stage.frames(2);
    await stage.tapText('One');
    expect(heard.at(-1)).toEqual(['exbuttonfadesenceanimation', 0]);
    NqCommon.stopQuick = false;
    NqCommon.isQuickSkip = false;
    // `_slideIn` reads this when a slide ends and then attaches no callbacks, so it must be set
    // before the options are offered again.
    NqCommon.isRealView = true;
    // The tap on the first option left 0 here; without the reset the check below couldn't tell
    // that the second tap did nothing.
    commandOf().selectIndex = -1;
    view.choices.restore({ sid: 'c-1' }, play.core, view.ui);
    await stage.wait(500);
    await stage.tapText('Two');
    expect(commandOf().selectIndex).toBe(-1);
  });

  it('show the values of now when a saved choice comes back', async () => {
    const { stage, view } = await open([offer(['Pay #v[1]'])]);
    await stage.until(() => stage.sees('Pay 0'));
    DataStore.instance.setValue(DataStore.VAR, 1, 7);
    // Removes the options without finishing the command, so the same choice can be offered again.
    view.choices.clearEx();
    await stage.frames();
    expect(stage.texts()).toEqual([]);
    // Without a node to go to, `restore` returns early; these records must neither throw nor get
    // in the way of the real one that follows.
    for (const record of [null, {}, { sid: 'nowhere' }]) view.choices.restore(record, play.core, view.ui);
    view.choices.restore({ sid: 'c-1' }, play.core, view.ui);
    await stage.until(() => stage.sees('Pay 7'));
  });

  it('are all offered, and wait, on the page that leads back to a choice', async () => {
    const { stage, view } = await open([aside('first'), offer([], { Go: [equals(1, 5)] })]);
    // Without this the choice would be passed by, since its only condition fails.
    NqCommon.isStoreBack = true;
    view.choices.restore({ sid: 'c-2' }, play.core, view.ui);
    await stage.wait(500);
    expect([stage.sees('Go'), commandOf('c-2').finish]).toEqual([true, false]);
  });

  it('are taken by the recorder of branches', async () => {
    const ways: object[] = [];
    const { stage } = await open([aside('first'), offer(['One', 'Two'], { Three: [equals(1, 5)] })]);
    NqCommon.recordMode = true;
    fakeUpper({
      videoMgr: {
        // `push` answers the new length, which is never 0 here, so the whole expression is 1 and
        // the recorder picks the second option.
        getSeleceIndex: (way: object) => ways.push(way) && 1,
      },
    });
    await stage.wait(500);
    await stage.tap(540, 960);
    await stage.until(() => stage.sees('Two!'));
    // The third option, index 2, is missing from `canChoose` because variable 1 isn't 5.
    expect(ways).toEqual([{ sid: 'c-2', canChoose: [0, 1] }]);
  });
});

describe("on the platform's own page", () => {
  const ANSWERED = { message: { code: '2000' } };
  // Ids, states and percentages come both as numbers and as strings on purpose. They must be read
  // alike: `'33.3'` becomes 33, and `'0'` means not selected.
  const shares = {
    ...ANSWERED,
    data: [
      { i_id: 1, status: 1, percentage: '33.3' },
      { i_id: '2', status: '0', percentage: 66 },
    ],
  };
  /** What the platform answers, by the end of the address. */
  let answers: Record<string, unknown>;
  let asked: string[];

  const openPage = async (nodes: Node[]) => {
    asked = [];
    answers = {
      get_crystal: ANSWERED,
      get_opus_option_percentage: shares,
      add_opus_option_percentage: ANSWERED,
    };
    const answer = async ({ url }: NetworkRequest) => {
      // Drops the query and keeps the last part of the path, so `a/get_crystal?x=1` gives
      // `get_crystal`.
      const name = url.split('?')[0].split('/').at(-1)!;
      if (!(name in answers)) return undefined;
      // Noted before the reply is awaited, so a request shows up in `asked` even while its answer
      // is held back. The reply is looked up per request, which lets a test replace it midway.
      asked.push(name);
      return (await answers[name]) as object;
    };
    await open([aside('first'), ...nodes], { answer, realTextWidths: true });
    // Platform and token are set while the leading line stands, before the tap below brings on the
    // choice that asks for the shares.
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_SUPERVIEW;
    UserMgr.token = tokenOf('31');
    await play.stage.wait(500);
    await play.stage.tap(540, 960);
  };

  const optionsOf = () => {
    // The area is added before the scroll hint, so it is the first child. It holds no list once
    // the options are cleared, which gives an empty array.
    const [band] = play.view.choices.childList;
    const list = band.childList[0] as LList | undefined;
    return (list?.items ?? []) as ExButton[];
  };
  const counts = () => asked.filter(name => name.startsWith('add')).length;

  it('they show how many readers took them, and one choice counts once', async () => {
    await openPage([offer(['One', 'Two'])]);
    const { stage } = play;
    await stage.wait(500);
    // `splice(0)` also empties the list, so the later check sees only the requests that the tap
    // causes.
    expect(asked.splice(0)).toEqual(['get_crystal', 'get_opus_option_percentage']);
    expect(optionsOf().map(({ isSelected, progress }) => [isSelected, progress])).toEqual([
      [true, 33],
      [false, 66],
    ]);
    await stage.tapText('Two');
    // The first tap has set `_isPicked`, so this one is ignored, and only one `add` request
    // appears below.
    await stage.tapText('One');
    await stage.frames(30);
    expect(asked).toEqual(['add_opus_option_percentage', 'get_crystal', 'get_opus_option_percentage']);
    const count = stage.machine.network.requests.find(({ url }) =>
      url.endsWith('/add_opus_option_percentage'),
    );
    expect(String(count?.body)).toMatch(/s_id=c-2&i_id=2/);
    expect(stage.texts()).toEqual(expect.arrayContaining(['33%', '66%']));
    stage.picture('choices/shares.png');
    // A tap on the scene needn't wait for the two seconds.
    await stage.tap(540, 300);
    // Well short of the two seconds, so seeing the next line proves that the tap cut the wait
    // short.
    await stage.wait(700);
    expect(stage.sees('Two!')).toBe(true);
  });

  it('they leave at once for a reader who wants to see no shares', async () => {
    await openPage([offer(['One'])]);
    NqCommon.setDiffProp(false);
    await play.stage.wait(500);
    await play.stage.tapText('One');
    await play.stage.wait(700);
    // The choice is still counted, though no shares are shown.
    expect([play.stage.sees('One!'), counts()]).toEqual([true, 1]);
  });

  it('a lost login stops neither the options nor, after a new login, the choice', async () => {
    await openPage([offer(['One', 'Two'])]);
    const { stage } = play;
    const logins = vi.fn();
    NqCommon.observer.watch('noLogin', logins);
    await stage.wait(500);
    answers.add_opus_option_percentage = { message: { code: 3700 } };
    await stage.tapText('Two');
    // Longer than the time the shares stay up, so the missing line means that the choice was not
    // taken, not that it is late.
    await stage.wait(3000);
    expect([UserMgr.token, stage.sees('Two!'), logins.mock.calls.length > 0]).toEqual(['', false, true]);
    expect(optionsOf().map(({ isSelected, isCurrentSelect }) => [isSelected, isCurrentSelect])).toEqual([
      [true, false],
      [false, false],
    ]);
    await stage.tapText('Two');
    // Without a token `clickItem` returns at the login check, so no second request goes out.
    expect(counts()).toBe(1);

    UserMgr.token = tokenOf('32');
    answers.add_opus_option_percentage = ANSWERED;
    // Now the count succeeds and only the shares fail, which must not undo the choice.
    answers.get_opus_option_percentage = { message: { code: 3700 } };
    await stage.tapText('Two');
    expect(optionsOf().map(({ isCurrentSelect }) => isCurrentSelect)).toEqual([false, true]);
    await stage.wait(3000);
    expect(stage.sees('Two!')).toBe(true);
    // The clean-up after each test clears another observer, not this one.
    NqCommon.observer.removeWatch('noLogin', logins);
  });

  it('they come without shares when the platform has none to tell', async () => {
    // The extra line takes the tap in `openPage`, which leaves time to change the reply before the
    // choice asks for its shares.
    await openPage([aside('second'), offer(['One'])]);
    answers.get_opus_option_percentage = { message: { code: 3700 } };
    await play.stage.wait(500);
    await play.stage.tap(540, 960);
    await play.stage.wait(500);
    expect([play.stage.sees('One'), optionsOf()[0].progress]).toEqual([true, 0]);
  });

  it('what comes late for a choice that has gone reaches no other', async () => {
    await openPage([offer(['One', 'Two'])]);
    const { stage, view } = play;
    await stage.wait(500);
    let count = (_reply: object) => {};
    // The executor runs at once, so `count` is the real resolver from here on, and the request
    // hangs until it is called.
    answers.add_opus_option_percentage = new Promise<object>(resolve => {
      count = resolve;
    });
    // Only the stage's network waits for answers, so the tap isn't awaited.
    const tapped = stage.tapText('Two');
    await vi.waitFor(() => expect(counts()).toBe(1));
    view.choices.clearEx();
    // The same command is offered anew, so only the new showing sets these options apart from
    // those the pending reply belongs to.
    view.choices.show_text_diff(commandOf('c-2'), view.ui);
    count(ANSWERED);
    // Awaited only after the reply is released, as the tap would otherwise never end.
    await tapped;
    await stage.wait(3000);
    expect([stage.sees('Two!'), optionsOf().length]).toEqual([false, 2]);
    // The new options must not have inherited the earlier pick: they can still be tapped and lead
    // on.
    await stage.tapText('One');
    await stage.wait(3000);
    expect(stage.sees('One!')).toBe(true);
  });
});
