import type { UIBaseView } from '../../../middleWidget/UIBaseView';
import { put } from '../../../tool/movement';
import {
  type AnimationArguments,
  AnimationEvent,
  type CenterPoint,
  type Numeric,
  type Properties,
} from './AnimationEvent';

interface ZoomArguments extends AnimationArguments {
  /** The point that stays where it is; the top left corner when it's absent. */
  centerPoint?: CenterPoint;
  /** Factors; variables hold percentages. The common one goes before those of an axis. */
  startZoom?: Numeric;
  startZoomX?: Numeric;
  startZoomY?: Numeric;
  targetZoom?: Numeric;
  targetZoomX?: Numeric;
  targetZoomY?: Numeric;
}

const PERCENT = 100;
const LINE = `\n${' '.repeat(12)}`;

/** The properties that a zoom changes along each axis. */
const AXES = [
  { scale: 'scaleX', place: 'x', size: 'width' },
  { scale: 'scaleY', place: 'y', size: 'height' },
] as const;

/** Zooms a widget about a point of it. */
export class ZoomAniEvent extends AnimationEvent<ZoomArguments> {
  protected override animate(widget: UIBaseView): void {
    const { start, target } = this._scales();
    const center = this._center();
    const end: Properties = {};
    AXES.forEach(({ scale, place, size }, axis) => {
      const before = widget[scale];
      const unscaled = before ? widget[size] / Math.abs(before) : sizeAtRest(widget, scale, size);
      // Where the widget has to stand at a scale, so that its centre stays.
      const placeAt = (factor: number) => widget[place] + unscaled * center[axis] * (widget[scale] - factor);
      const from = start[axis];
      if (from !== undefined) {
        put(widget, { [place]: placeAt(from), [scale]: from });
      }
      const to = target[axis];
      if (to === undefined) return;
      end[scale] = to;
      if (center[axis]) end[place] = placeAt(to);
    });
    this.run(widget, end);
  }

  protected override sendMessage(widget?: UIBaseView): void {
    if (!widget) return;
    const { start, target } = this._scales();
    const lines = [
      `缩放中心点 = ${this._center()[0] ? '中心点' : '左上角'}`,
      `初始缩放率 = (${start[0] ?? widget.scaleX},${start[1] ?? widget.scaleY})`,
      `目标缩放率 = (${target[0] ?? 1},${target[1] ?? 1})`,
      `缩放时间 = ${this.duration}`,
    ];
    this.sendLog('图片缩放', this.attribuate.alias, lines.join(LINE));
  }

  private _scales() {
    const { startZoom, startZoomX, startZoomY, targetZoom, targetZoomX, targetZoomY } = this.attribuate;
    const scale = (common: Numeric, own: Numeric) => this._scale(common) ?? this._scale(own);
    return {
      start: [scale(startZoom, startZoomX), scale(startZoom, startZoomY)],
      target: [scale(targetZoom, targetZoomX), scale(targetZoom, targetZoomY)],
    };
  }

  /** The number 0 is what older editors wrote for nothing; a text with it is a zoom to nothing. */
  private _scale(value: Numeric): number | undefined {
    if (value === 0) return undefined;
    const scale = this.numberOf(value);
    return scale !== undefined && this.isText(value) ? scale / PERCENT : scale;
  }

  private _center(): [number, number] {
    const { x, y } = this.attribuate.centerPoint ?? { x: 0, y: 0 };
    return [this.numberOf(x) ?? 0, this.numberOf(y) ?? 0];
  }
}

/** A widget at scale 0 measures nothing: its size is asked for at scale 1. */
function sizeAtRest(widget: UIBaseView, scale: 'scaleX' | 'scaleY', size: 'width' | 'height'): number {
  widget[scale] = 1;
  const unscaled = widget[size];
  widget[scale] = 0;
  return unscaled;
}
