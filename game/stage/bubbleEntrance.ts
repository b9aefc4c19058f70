import type { OShowContainer } from '../display/OShowContainer';
import { host } from '../runtime/host';
import { RIGHT } from './bubbleStyle';

const SOLID = 255;

/**
 * Lets a bubble come in where it lies. Only what the host draws begins elsewhere: its own fields go on telling its
 * place, by which the chat measures how far it reaches.
 */
export function enter(bubble: OShowContainer, framed: OShowContainer, kind: number, side: number): void {
  const { x, y, width } = bubble;
  /** Away from the middle of the chat. */
  const out = side === RIGHT ? 1 : -1;
  const begin = (startX: number, startY: number) => {
    host.SAL_setPosition(bubble.element, startX, startY);
    host.SAL_setElementOpacity(bubble.element, 0);
  };
  const beginClosed = (startX: number) => {
    host.SAL_setPosition(bubble.element, startX, y);
    host.SAL_setElementScale(bubble.element, 0, 0);
  };
  const entrances = [
    () => {
      begin(x, y);
      bubble.effectFadeIn(SOLID);
    },
    () => {
      begin(x + 50 * out, y);
      bubble.effectSameSideIn(side, SOLID, x + 50 * out, y);
    },
    () => {
      beginClosed(side === RIGHT ? x + 50 + width : x - 50);
      bubble.effectSameSideScale(side, x + 50 * out, y, width);
    },
    () => {
      begin(x, y + 50);
      bubble.effectDownIn(SOLID, x, y + 50);
    },
    () => {
      const contentX = framed.x - 140 * out;
      begin(x + 70 * out, y);
      host.SAL_setPosition(framed.element, contentX, framed.y);
      bubble.effectCrossIn(side, SOLID, x + 70 * out, y, framed.element, contentX, framed.y);
    },
    () => {
      begin(x + 50 * out, y);
      bubble.effectElastic(side, SOLID, x + 50 * out, y);
    },
    () => {
      const start = side === RIGHT ? x + width : x;
      beginClosed(start);
      bubble.effectExtend(side, start, y, width);
    },
  ];
  entrances[kind]?.();
}
