import type { PhoneLook } from '../../../src/engine/corePack/core/phoneModel/phoneLook';
import { at, type Context, disc, TURN, upright } from '../draw';
import { Atlas } from './Atlas';
import { band, bandTimes } from './bands';
import { optionsOn, optionTimes } from './options';
import { card, DUSK, DUSK_EDGE, MARGIN, MOODS, TEXT_SIZE, WHITE } from './paper';
import { speechOn, speechTimes } from './speech';

/*
 * A phone call: the caller's head looks over a night blue card with name, state and the red button; what is said
 * stands below, as in the half-body scene.
 */

/** Of the caller's name alone. */
const NAME_SIZE = 64;
const RED = ['#e8685c', '#cf4a44'];

const CARD = { top: 470, w: 720, h: 620 };
/** On a phone the button is 51 points wide. */
const BUTTON = { y: 954, radius: 67 };

const HEAD = { y: 262, scale: 0.8 };
const HEAD_SIDE = 510 * HEAD.scale;

const atlas = new Atlas(1908, 1092);

/** A receiver that lies down. */
function receiver(context: Context): void {
  context.strokeStyle = WHITE;
  context.lineCap = 'butt';
  context.lineWidth = 15;
  context.beginPath();
  context.arc(0, 44, 48, TURN * 0.605, TURN * 0.895);
  context.stroke();
  context.fillStyle = WHITE;
  for (const side of [-1, 1]) {
    at(
      context,
      side * 31,
      9,
      () => {
        context.beginPath();
        context.roundRect(-12, -10, 24, 21, 6);
        context.fill();
      },
      side * 0.32,
    );
  }
}

function callCard(context: Context, width: number, height: number): void {
  card(context, width, height, DUSK, DUSK_EDGE, 56);
  at(context, width / 2, MARGIN + BUTTON.y - CARD.top, () => {
    context.fillStyle = upright(context, BUTTON.radius, ...RED);
    disc(context, 0, 0, BUTTON.radius);
    context.fill();
    receiver(context);
  });
}

/** The caller's picture is cut to the same round; only the head looks out of it. */
function ground(context: Context, width: number, height: number): void {
  context.fillStyle = upright(context, height, ...MOODS[0]);
  disc(context, width / 2, height / 2, width / 2);
  context.fill();
}

/** The description of the mode; the player adds the path of the picture. */
export const phoneLook: Omit<PhoneLook, 'pic_src'> = {
  animation: { ...speechTimes, ...bandTimes, ...optionTimes },
  ...speechOn(atlas),
  diff_text: optionsOn(atlas),
  aside: band,
  cg: band,
  phone: {
    otherHead: HEAD,
    otherHeadBg: { src: atlas.add(HEAD_SIDE, HEAD_SIDE, ground) },
    closeBtn: {
      y: CARD.top + CARD.h / 2,
      src: atlas.add(CARD.w + 2 * MARGIN, CARD.h + 2 * MARGIN, callCard),
    },
    roleName: { textSize: NAME_SIZE, textColor: WHITE, y: 696 },
    talkTip: { textSize: TEXT_SIZE, textColor: '#c9d3ee', y: 790 },
  },
};
export const phoneAtlas = () => atlas.file;
