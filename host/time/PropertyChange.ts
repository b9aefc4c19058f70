import type { ActionDescription } from '../HostApi';
import type { Element } from '../scene/Element';
import type { ActionStep } from './ActionStep';

/** A property that actions change: one or two numbers of an element. */
interface Property {
  readonly bit: number;
  first(element: Element): number;
  second(element: Element): number;
  write(element: Element, first: number, second: number, description: ActionDescription): void;
  /** The end values; what a description leaves out stays as it is. */
  target(description: ActionDescription): [first: number | undefined, second: number | undefined];
}

/** By the type of action. */
const PROPERTIES: Record<string, Property | undefined> = {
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
export class PropertyChange implements ActionStep {
  readonly properties: number;
  readonly duration: number;
  /** Milliseconds of one run, of which a looping turn has many. */
  private readonly _lap: number;
  private readonly _loops: boolean;
  private _begun = false;
  private _ended = false;
  private _fromFirst = 0;
  private _fromSecond = 0;
  private _toFirst = 0;
  private _toSecond = 0;

  /** Nothing when no property is changed by this type of action. */
  static make(description: ActionDescription): PropertyChange | undefined {
    const property = PROPERTIES[description.type];
    return property && new PropertyChange(property, description);
  }

  private constructor(
    private readonly _property: Property,
    private readonly _description: ActionDescription,
  ) {
    this.properties = _property.bit;
    this._lap = Math.max(_description.duration || 0, 0);
    this._loops = _property === PROPERTIES.rotateTo && !!_description.loop && this._lap > 0;
    this.duration = this._loops ? Number.POSITIVE_INFINITY : this._lap;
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
    if (this._loops) this._fromFirst %= 360;
  }
}
