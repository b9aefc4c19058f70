import type { ActionDescription, HostAction } from '../HostApi';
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

/** A property that actions change: one or two numbers of an element. */
interface Property {
  readonly bit: number;
  first(element: Element): number;
  second(element: Element): number;
  write(element: Element, first: number, second: number, description: ActionDescription): void;
  /** The end values; what a description leaves out stays as it is. */
  target(description: ActionDescription): [first: number | undefined, second: number | undefined];
}

const PROPERTIES: Record<string, Property> = {
  fadeTo: {
    bit: 1,
    first: element => element.opacity,
    second: () => 0,
    write: (element, opacity) => element.setOpacity(opacity),
    target: ({ opacity }) => [opacity === undefined ? undefined : Math.min(Math.max(opacity, 0), 1), 0],
  },
  moveTo: {
    bit: 2,
    first: element => element.x,
    second: element => element.y,
    write: (element, x, y) => element.setPosition(x, y),
    target: ({ targetX, targetY }) => [targetX, targetY],
  },
  zoomTo: {
    bit: 4,
    first: element => element.scaleX,
    second: element => element.scaleY,
    write: (element, x, y) => element.setScale(x, y),
    target: ({ targetX, targetY }) => [targetX, targetY],
  },
  rotateTo: {
    bit: 8,
    first: element => element.angle,
    second: () => 0,
    write: (element, angle, _, { targetX, targetY }) => element.setRotation(angle, targetX, targetY),
    target: ({ angle }) => [angle, 0],
  },
};

/** Moves one property evenly from where it is when the step begins to its target. */
class Change implements ActionStep {
  readonly properties: number;
  readonly duration: number;
  private readonly _lap: number;
  private _begun = false;
  private _ended = false;
  private _fromFirst = 0;
  private _fromSecond = 0;
  private _toFirst = 0;
  private _toSecond = 0;

  constructor(
    private readonly _property: Property,
    private readonly _description: ActionDescription,
  ) {
    this.properties = _property.bit;
    this._lap = Math.max(_description.duration || 0, 0);
    this.duration = _description.loop && this._lap > 0 ? Number.POSITIVE_INFINITY : this._lap;
  }

  play(element: Element, time: number, owned: number): void {
    if (this._ended || !(owned & this.properties)) return;
    if (!this._begun) this._begin(element);
    this._ended = time >= this.duration;
    const part = this._ended ? 1 : (time % this._lap) / this._lap;
    // In this form a whole part gives the target itself, without a rounding error.
    this._property.write(
      element,
      this._fromFirst * (1 - part) + this._toFirst * part,
      this._fromSecond * (1 - part) + this._toSecond * part,
      this._description,
    );
  }

  private _begin(element: Element): void {
    const [first, second] = this._property.target(this._description);
    this._begun = true;
    this._fromFirst = this._property.first(element);
    this._fromSecond = this._property.second(element);
    this._toFirst = first ?? this._fromFirst;
    this._toSecond = second ?? this._fromSecond;
    // An endless turn that was stopped after whole turns must turn again.
    if (this._description.loop) this._fromFirst %= 360;
  }
}

/** Several steps at once, or one after another. */
class Steps implements ActionStep {
  readonly properties: number;
  readonly duration: number;
  /** When each step begins. */
  private readonly _starts: number[] = [];

  constructor(
    private readonly _steps: ActionStep[],
    inTurn: boolean,
  ) {
    let end = 0;
    let properties = 0;
    for (const step of _steps) {
      const start = inTurn ? end : 0;
      this._starts.push(start);
      end = Math.max(end, start + step.duration);
      properties |= step.properties;
    }
    this.properties = properties;
    this.duration = end;
  }

  play(element: Element, time: number, owned: number): void {
    for (let i = 0; i < this._steps.length; i++) {
      if (time < this._starts[i]) continue;
      this._steps[i].play(element, time - this._starts[i], owned);
    }
  }
}

/** Makes a fresh run of an action; a kind that nobody knows takes its time and changes nothing. */
export function actionStep({ description }: HostAction): ActionStep {
  const { type, actions = [], duration = 0 } = description;
  if (type === 'group' || type === 'sequence') return new Steps(actions.map(actionStep), type === 'sequence');
  const property = PROPERTIES[type];
  return property ? new Change(property, description) : { properties: 0, duration, play() {} };
}
