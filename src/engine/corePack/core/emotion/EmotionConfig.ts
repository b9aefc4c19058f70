import { across, down } from '../../../root/designPixels';
import { WindowStatic } from '../../../root/WindowStatic';
import { HalfCoreStatic } from '../HalfCoreView/HalfCoreStatic';

/** Where a bubble's tip points, as fractions of the screen, and which way the bubble faces. */
export interface BubblePlace {
  x: number;
  y: number;
  /** -1 mirrors the frame. */
  scaleX: number;
  scaleY: number;
}

/** The modes that show bubbles: those with half-body roles, and the one with busts. */
export type BubbleModel = 'half' | 'bust';

/** Bubbles stand beside the heads of talking half-body roles; design pixels above their middle. */
const ABOVE_MIDDLE = 300;

/** The places of the bubbles by model and position of the speaker; none where no bubble is shown. */
export function bubblePlaces(): Record<BubbleModel, Readonly<Record<number, BubblePlace | undefined>>> {
  const { BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
  const { DATA_TALK_LEFT_TALKING, DATA_TALK_CENTER_TALKING, DATA_TALK_RIGHT_TALKING } = HalfCoreStatic;
  const side = (x: number, shift: number, scaleX: number): BubblePlace => ({
    x: x + across(shift),
    y: 0.5 - down(ABOVE_MIDDLE),
    scaleX,
    scaleY: 1,
  });
  const bust = (x: number, scaleX: number): BubblePlace => ({
    x: x - BASE_RATIO_X,
    y: 0.35 - BASE_RATIO_Y,
    scaleX,
    scaleY: 1,
  });
  return {
    half: {
      0: side(DATA_TALK_LEFT_TALKING.x, 180, -1),
      1: side(DATA_TALK_CENTER_TALKING.x, -160, 1),
      2: side(DATA_TALK_RIGHT_TALKING.x, -200, 1),
      /** The main character's box. */
      3: { x: 0.38, y: 0.55, scaleX: -1, scaleY: 1 },
    },
    bust: { 0: bust(0.52, -1), 2: bust(0.48, 1) },
  };
}
