/*
 * Slides a widget to a point or by a distance, from where it stands or from a given start. Each
 * axis is worked out alone: the start is set first, then the end is taken from the arguments or
 * added up from the widget's place. An axis without a number is left out of the end, and with
 * neither axis no animation runs.
 */
import type { UIBaseView } from '../../../middleWidget/UIBaseView';
import { put } from '../../../tool/movement';
import { type AnimationArguments, AnimationEvent, type Numeric, type Properties } from './AnimationEvent';

interface MoveArguments extends AnimationArguments {
  startX?: Numeric;
  startY?: Numeric;
  /** Whether it goes to the target, or by the difference. */
  isTargetXY?: unknown;
  targetX?: Numeric;
  targetY?: Numeric;
  moveDiffX?: Numeric;
  moveDiffY?: Numeric;
}

const LINE = `\n${' '.repeat(12)}`;

/** Moves a widget. */
export class MoveEvent extends AnimationEvent<MoveArguments> {
  protected override animate(widget: UIBaseView): void {
    const { startX, startY, isTargetXY, targetX, targetY, moveDiffX, moveDiffY } = this.attribuate;
    const [fromX, fromY] = [this.numberOf(startX), this.numberOf(startY)];
    if (fromX !== undefined) put(widget, { x: fromX });
    if (fromY !== undefined) put(widget, { y: fromY });
    const end: Properties = {};
    // The widget's place is read after the start is put, so a difference counts from the start:
    // startX 100 with moveDiffX 50 ends at 150.
    const x = isTargetXY ? this.numberOf(targetX) : this._sum(widget.x, moveDiffX);
    const y = isTargetXY ? this.numberOf(targetY) : this._sum(widget.y, moveDiffY);
    // Fractions are cut off toward zero: 10.9 ends at 10 and -10.9 at -10.
    if (x !== undefined) end.x = Math.trunc(x);
    if (y !== undefined) end.y = Math.trunc(y);
    this.run(widget, end);
  }

  protected override sendMessage(): void {
    const { alias, startX, startY, isTargetXY, targetX, targetY, moveDiffX, moveDiffY } = this.attribuate;
    const shown = (value: Numeric) => (this.isText(value) ? this.numberOf(value) : value);
    const goal = isTargetXY
      ? [`到达X = ${shown(targetX)}`, `到达Y = ${shown(targetY)}`, '启用 = 到达']
      : [`移动X = ${shown(moveDiffX)}`, `移动Y = ${shown(moveDiffY)}`, '启用 = 移动'];
    const start = [`起始X = ${shown(startX)}`, `起始Y = ${shown(startY)}`];
    this.sendLog('移动动画事件', alias, [...start, ...goal, `持续时间 = ${this.duration}`].join(LINE));
  }

  private _sum(from: number, difference: Numeric): number | undefined {
    const by = this.numberOf(difference);
    return by === undefined ? undefined : from + by;
  }
}
