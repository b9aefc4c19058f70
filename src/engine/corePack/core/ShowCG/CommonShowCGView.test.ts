/*
 * Plays short chapters on a test stage and checks how an illustration's picture, its text and the
 * taps on it depend on each other over time. Each test opens its nodes with `open`, which puts the
 * running stage into the shared `play`; the helpers for taps, commands and shakes read it from
 * there, so they work only after `open`. The nodes answer to sids counted from "c-1" in the order
 * given. Some tests let the chapter run by itself, others call the view directly to bring about an
 * overlap that needs exact timing.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { aside, command, type Node, node } from '../../../../../tests/kit/chapters';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import type { StageOptions } from '../../../../../tests/kit/Stage';
import { closeBareStage } from '../../../../../tests/kit/views/bareStage';
import { type OverlayStage, playOverlays } from '../../../../../tests/kit/views/overlayStage';
import { NqCommon } from '../../../sal/NqCommon';
import { FileMap } from '../../file/FileMap';
import type { ShowCG } from '../cmdEvent/ShowCG';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';

const TEXT = '门外的脚印已经看不见';
const FILES = {
  'cg_wide.png': coloredPicture('#456', 2000, 1000),
  'cg_tall.png': coloredPicture('#654', 1000, 2400),
};

let play: OverlayStage;

/**
 * `more` is spread last, so it can add fade times and also replace the picture, the text or its
 * position.
 */
const illustration = (cg_id: string, text = TEXT, more = {}): Node =>
  node(command(ScriptCode.SHOW_CG, { cg_id, text, text_pos: 2, ...more }));

const open = async (nodes: Node[], options?: StageOptions) => {
  // The options come after the files: a test that passes its own `files` replaces both pictures
  // rather than adding to them.
  play = await playOverlays([...nodes, aside('')], { files: FILES, ...options });
  return play;
};
const commandOf = (sid = 'c-1') => play.core.getCmd(sid)!.core![0] as ShowCG;
const tap = () => play.stage.tap(540, 100);

afterEach(() => {
  // Fast-forward is a static flag that outlives the stage; left on, it would speed up the tests
  // that follow.
  NqCommon.isQuickSkip = false;
  closeBareStage(play.stage);
  FileMap.instance.dispose();
});

it('fades the picture in over the whole screen, and then types', async () => {
  const { stage, view } = await open([
    illustration('cg_wide.png', TEXT, { animation_timein: 500 }),
    aside('next'),
  ]);
  await stage.until(() => view.cg.isLoadCG);
  const { cgSprit } = view.cg;
  // The height decides the scale here: 1920 / 1000 = 1.92. The picture is then 3840 wide, 2760
  // more than the screen, and half of that, 1380, lies beyond the left edge. `x` is a fraction of
  // the screen's width, hence the factor 1080.
  expect([cgSprit.scaleX, cgSprit.x * 1080, cgSprit.y]).toEqual([1.92, expect.closeTo(-1380), 0]);
  // This tap falls into the fade of 500 milliseconds. The view drops taps while a command still
  // waits for its picture, so after 300 more the text has neither begun nor been completed.
  await tap();
  await stage.wait(300);
  expect([view.cg.isShow, commandOf().showComplete]).toEqual([false, false]);
  await stage.until(() => stage.sees(TEXT));
  await stage.wait(600);
  stage.picture('bands/illustration.png');
  await tap();
  await stage.until(() => stage.sees('next'));
  expect([cgSprit.src, stage.sees(TEXT)]).toEqual(['', false]);
});

it('cuts a tall picture at the bottom', async () => {
  // Here the width decides: 1080 / 1000 = 1.08, against 1920 / 2400 = 0.8. The picture becomes
  // 2592 high and starts at the top, so the lower 672 pixels are cut.
  const { view, stage } = await open([illustration('cg_tall.png')]);
  await stage.until(() => view.cg.isShow);
  expect([view.cg.cgSprit.scaleX, view.cg.cgSprit.x, view.cg.cgSprit.y]).toEqual([1.08, 0, 0]);
});

it.each(['cg_missing.png', ''])('goes on without the picture "%s", and leaves all the same', async name => {
  const { stage, view } = await open([illustration(name)]);
  await stage.until(() => stage.sees(TEXT));
  // Stays undefined until the promise answers, so a fade that never ends can be told from one with
  // a wrong result.
  let isGone: boolean | undefined;
  view.cg.fadeOut(true).then(gone => {
    isGone = gone;
  });
  await stage.frames(2);
  expect([isGone, stage.texts(), view.cg.isShow, view.cg.isOut]).toEqual([true, [], false, true]);
});

it('keeps a picture that comes while the last one leaves, and tells those who wait for that', async () => {
  const { stage, view } = await open([
    illustration('cg_wide.png', TEXT, { animation_timeout: 500 }),
    illustration('cg_tall.png', 'next'),
  ]);
  await stage.until(() => commandOf().showComplete);
  const gone: string[] = [];
  // Both calls meet the same picture, and each leaves its own entry in the waiting list; the
  // second must not make the first one's promise hang.
  view.cg.fadeOut().then(() => gone.push('first'));
  view.cg.fadeOut().then(() => gone.push('second'));
  await stage.wait(100);
  expect(gone).toEqual([]);
  // The new picture arrives 100 milliseconds into a fade of 500. `showCG` first stops that fade,
  // whose end would empty `src`, and then answers both waiting promises in the order of their
  // calls.
  view.cg.showCG(commandOf('c-2'));
  await stage.wait(1000);
  expect(gone).toEqual(['first', 'second']);
  expect([view.cg.cgSprit.src, stage.sees('next')]).toEqual([commandOf('c-2').cgPic, true]);
});

it('never shows a text that left before its picture came', async () => {
  const { stage, view } = await open([
    aside('first'),
    illustration('cg_wide.png', TEXT, { animation_timeout: 200 }),
  ]);
  await stage.until(() => stage.sees('first'));
  const late = commandOf('c-2');
  // No turn passes between this call and `fadeOut`, so the leaving withdraws the command before
  // its picture can start the text. The narration "first" is all that may remain on the stage.
  view.cg.showCG(late);
  let hasLeft = false;
  view.cg.fadeOut().then(() => {
    hasLeft = true;
  });
  await stage.wait(500);
  expect([view.cg.isShow, stage.texts(), hasLeft]).toEqual([false, ['first'], true]);
});

it('stands in its place after a shake in which it came', async () => {
  const { stage, view } = await open([aside('first'), illustration('cg_tall.png')]);
  const shakes = ShakeTool.getInstance();
  const shake = { sid: 'c-1', time: 1, rate: 1, maxDis: 5, isWait: 0 };
  shakes.addTarget(view.cg.cgSprit, shake.sid);
  shakes.shakeObj(shake, () => {});
  // Waits until the shake has really moved the sprite, so that the new picture is placed in the
  // middle of a shake and not before it.
  await stage.until(() => view.cg.cgSprit.relayX !== 0);
  view.cg.showCG(commandOf('c-2'));
  await stage.wait(2500);
  expect([view.cg.cgSprit.x, view.cg.cgSprit.y]).toEqual([0, 0]);
});

it('comes back from a save with its text whole', async () => {
  const { stage, view, core } = await open([aside('first'), illustration('cg_wide.png')]);
  await stage.until(() => view.aside.isShow);
  // Restores the second node while the first is still on show, as loading a save does, without
  // playing the way there.
  view.cg.restore({ sid: 'c-2' }, core);
  await stage.frames(5);
  expect([stage.sees(TEXT), commandOf('c-2').showComplete]).toEqual([true, true]);
});

it('ends at once in fast-forward', async () => {
  // At their usual pace these two fades alone would take ten seconds.
  const slow = { animation_timein: 5000, animation_timeout: 5000 };
  const { stage } = await open([aside('first'), illustration('cg_wide.png', TEXT, slow), aside('last')]);
  NqCommon.isQuickSkip = true;
  await stage.until(() => play.core.currentSid === 'c-3', 500);
  expect(commandOf('c-2').showComplete).toBe(true);
});

describe('shakes', () => {
  // Answers which parts a shake request would move, by name. The shared tool's `addTarget` is
  // swapped for a recorder during the call and put back afterwards, so nothing really shakes.
  const parts = (request: Partial<ShakeRequest>) => {
    const { cg } = play.view;
    const names = new Map<unknown, string>([
      ...([
        [cg, 'all'],
        [cg.text, 'text'],
        [cg.textBg, 'band'],
        [cg.cgSprit, 'picture'],
      ] as const),
    ]);
    const taken: unknown[] = [];
    const tool = ShakeTool.getInstance();
    const addTarget = tool.addTarget;
    // The view passes either one part or an array of parts; wrapping and flattening turns both
    // into a plain list.
    tool.addTarget = target => void taken.push(...[target].flat());
    // The default type is -1 because type 0 takes the picture along whatever the targets are,
    // which would blur the cases that are about targets.
    cg.addShake([{ sid: 's', type: -1, targetArr: [], ...request }]);
    tool.addTarget = addTarget;
    return taken.map(part => names.get(part));
  };

  it('take the parts along that they name', async () => {
    await open([illustration('cg_wide.png')]);
    expect(parts({ type: 0 })).toEqual(['picture']);
    expect(parts({ targetArr: [2] })).toEqual(['all']);
    expect(parts({ targetArr: [9, 10] })).toEqual(['text', 'band', 'picture']);
    // A 0 among the targets is not the type 0: it names no part of this view.
    expect(parts({ targetArr: [0] })).toEqual([]);
  });
});
