import type { Element } from '../scene/Element';

/** One part of a running action. Times are milliseconds since the part began. */
export interface ActionStep {
  /** The properties that it changes, one bit each. */
  readonly properties: number;
  /** Infinity when it repeats until it's stopped. */
  readonly duration: number;
  /** Brings the element to a moment; `owned` are the properties that no later action has taken over. */
  play(element: Element, time: number, owned: number): void;
}
