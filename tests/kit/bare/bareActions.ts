import type { BareElement } from './BareElement';
import type { BareHost } from './BareHost';

interface Description {
  type: string;
  duration?: number;
  opacity?: number;
  targetX?: number;
  targetY?: number;
  loop?: boolean;
  actions?: Description[];
}

/**
 * Moves, fades or zooms an element in even steps. Actions run side by side, also those of one kind, and one that is
 * stopped never calls back.
 */
export function runBareAction(
  host: BareHost,
  element: BareElement,
  action: Description,
  onDone?: (() => void) | null,
): void {
  const token = {};
  element.actions = [...element.actions, token];
  const isOver = () => element.isDestroyed || !element.actions.includes(token);
  start(host, element, action, isOver, () => {
    if (isOver()) return;
    element.actions = element.actions.filter(each => each !== token);
    onDone?.();
  });
}

function start(
  host: BareHost,
  element: BareElement,
  action: Description,
  isOver: () => boolean,
  onDone: () => void,
): void {
  const { type, duration = 0, actions = [], loop } = action;
  if (type === 'group') {
    let left = actions.length;
    const end = () => --left === 0 && onDone();
    for (const each of actions) start(host, element, each, isOver, end);
    return;
  }
  if (type === 'sequence') {
    const [first, ...others] = actions;
    if (!first) host.reply(onDone);
    else
      start(host, element, first, isOver, () =>
        start(host, element, { ...action, actions: others }, isOver, onDone),
      );
    return;
  }
  const begin = host.clock.now();
  const change = changeOf(element, action);
  if (duration <= 0) {
    change(1);
    host.reply(onDone);
    return;
  }
  const stop = host.clock.onFrame(() => {
    if (isOver()) return stop();
    const part = Math.min((host.clock.now() - begin) / duration, 1);
    change(part);
    if (part < 1 || loop) return;
    stop();
    onDone();
  });
}

/** Brings an element as far as it has come. */
function changeOf(element: BareElement, { type, opacity = 1, targetX = 0, targetY = 0 }: Description) {
  const { x, y, scale, opacity: before } = element;
  const between = (from: number, to: number, part: number) => from + (to - from) * part;
  const changes: Record<string, (part: number) => Partial<BareElement>> = {
    fadeTo: part => ({ opacity: between(before, opacity, part) }),
    moveTo: part => ({ x: between(x, targetX, part), y: between(y, targetY, part) }),
    zoomTo: part => ({ scale: { x: between(scale.x, targetX, part), y: between(scale.y, targetY, part) } }),
  };
  return (part: number) => Object.assign(element, changes[type]?.(part));
}
