/*
 * Shows pictures of several shapes behind a bust screen and checks how far they reach beyond its
 * edges after each move. Every test opens its own stage through open, which leaves stage, root and
 * view in shared variables for the helpers and for the clean-up. Results are pairs of overhangs,
 * left and right; a move shifts pixels from one to the other, so their sum stays the same as long
 * as the picture does.
 */
import { afterEach, expect, it } from 'vitest';
import type { Element } from '../../../../../host/scene/Element';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { plainBustLook } from '../../../../../tests/kit/views/bustStage';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { UIData } from '../../file/UIData';
import { ChangeBg } from '../cmdEvent/ChangeBg';
import { BustBgView } from './BustBgView';
import { BustCoreStatic } from './BustCoreStatic';
import { bustMoves } from './bustMoves';
import { Side } from './speakerSides';

const SIZES = { usual: [1200, 1800], half: [600, 900], phone: [1080, 1920], wide: [2400, 1800] } as const;
const addressOf = (key: string) => `https://pictures.example/${key}.png`;

let stage: Stage;
let root: LCanvas;
let view: BustBgView;

async function open(key: string, width = 1080, height = 1920): Promise<void> {
  const pictures = Object.entries(SIZES).map(([name, size]) => [
    `${name}.png`,
    coloredPicture('#258', ...size),
  ]);
  stage = await openStage({ width, height, files: Object.fromEntries(pictures) });
  fakeUpper({ fileMap: { getSrc: addressOf } });
  UIData.init(`3_${UIData.play_id}_${UIData.style_id}`, { ...plainBustLook() });
  // The measures hold from one reset to the next, so each screen size needs a new one before a
  // picture is scaled by them.
  BustCoreStatic.reset();
  root = new LCanvas('stage', width, height);
  view = new BustBgView(width, height);
  root.addChild(view);
  view.setBg(addressOf(key));
  await stage.frames(2);
}

afterEach(() => {
  NqCommon.isQuickSkip = false;
  bustMoves.background = true;
  view.dispose();
  root.dispose();
  fakeUpper({ fileMap: undefined });
  stage.close();
});

/** How far the picture lies beyond the left and the right edge of the screen, in pixels. */
function overhangs(): number[] {
  const { x, width } = ((view.childList[0] as LSprite).sprite as Element).view.getBounds();
  // Adding 0 turns a rounded -0 into 0, which toEqual would tell apart.
  return [-x, x + width - windowInfo.width].map(value => Math.round(value) + 0);
}

/**
 * Waits after each move, so that the next one starts from a picture at rest.
 */
async function pan(...sides: Side[]): Promise<number[]> {
  for (const side of sides) {
    view.moveBg(side);
    await stage.wait(250);
  }
  return overhangs();
}

const { LEFT, RIGHT } = Side;

it.each([
  ['usual', 1080, 1920, 100],
  ['usual', 1080, 2340, 240],
  ['usual', 1536, 2048, 50],
  ['half', 1080, 1920, 100],
  // It's narrower than others, and must not bare the stage.
  ['phone', 1080, 1920, 50],
])(
  'a picture "%s" on a screen of %i by %i rests at the side of the speaker',
  async (key, width, height, spare) => {
    await open(key, width, height);
    // Height decides for "usual" on 1080 by 1920: 1200 * 1920 / 1800 is 1280, which leaves 100 on
    // each side. On 1536 by 2048 the width decides: 1536 + 100 leaves 50.
    expect(overhangs()).toEqual([spare, spare]);
    expect(await pan(RIGHT)).toEqual([2 * spare, 0]);
    expect(await pan(LEFT)).toEqual([0, 2 * spare]);
    expect(await pan(LEFT)).toEqual([0, 2 * spare]);
    expect(await pan(RIGHT)).toEqual([2 * spare, 0]);
  },
);

it('one that is far wider moves as much as others do', async () => {
  await open('wide');
  // Scaled to the height it's 2560 wide, and (2560 - 1080) / 2 is 740. The first move covers 100,
  // later ones from side to side 200.
  expect(overhangs()).toEqual([740, 740]);
  expect(await pan(LEFT)).toEqual([640, 840]);
  expect(await pan(RIGHT, LEFT, RIGHT)).toEqual([840, 640]);
});

it('a new picture begins in the middle, and moves once it has come', async () => {
  await open('usual');
  await pan(LEFT);
  const command = new ChangeBg({ code: 201, argv: { res_id: 'phone', animation_fadein: 2 } });
  view.change_bg(command);
  await stage.wait(300);
  // The picture is still coming, so the move is only noted. It starts when the command has
  // finished, which is why the edges are even at first.
  view.moveBg(RIGHT);
  await stage.until(() => command.finish);
  expect(overhangs()).toEqual([50, 50]);
  await stage.wait(250);
  expect(overhangs()).toEqual([100, 0]);
});

it('moves after a camera that goes up, which the same picture shown again lets go on', async () => {
  await open('usual');
  await pan(LEFT);
  const upwards = { move_direction: 1, move_time: 0.5, move_speed_type: 1, wait_timeout: 0 };
  const shown = (animation_tween?: object) =>
    new ChangeBg({ code: 201, argv: { res_id: 'usual', animation_fadein: 4, animation_tween } });
  const moved = shown({ move_style: 2, move_single: upwards });
  view.change_bg(moved);
  await stage.until(() => moved.finish);
  view.moveBg(RIGHT);
  // Neither another picture nor a sideways camera, so change_bg keeps the side that is waiting.
  view.change_bg(shown());
  await stage.wait(300);
  expect(overhangs()).toEqual([0, 200]);
  await stage.wait(500);
  expect(overhangs()).toEqual([200, 0]);
});

it('moves at once in fast-forward, and not at all in chapters that want it still', async () => {
  await open('usual');
  NqCommon.isQuickSkip = true;
  view.moveBg(LEFT);
  await stage.frames();
  expect(overhangs()).toEqual([0, 200]);
  bustMoves.background = false;
  expect(await pan(RIGHT)).toEqual([0, 200]);
});
