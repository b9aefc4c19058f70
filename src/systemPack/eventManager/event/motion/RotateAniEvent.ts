/*
 * Sets a picture's turning point and start angle, then animates its rotation to the target angle.
 * A start value that isn't given keeps what the picture has. A widget that is no ImgView is left
 * alone, though the base class still sends the log.
 */
import { ImgView } from '../../../middleWidget/picture/ImgView';
import { UIBaseView } from '../../../middleWidget/UIBaseView';
import { put } from '../../../tool/movement';
import { type AnimationArguments, AnimationEvent, type CenterPoint, type Numeric } from './AnimationEvent';

interface RotateArguments extends AnimationArguments {
  centerPoint?: CenterPoint;
  /** Degrees. */
  startAngle?: Numeric;
  targetAngle?: Numeric;
}

/** Turns a picture about a point of it. */
export class RotateAniEvent extends AnimationEvent<RotateArguments> {
  protected override animate(widget: UIBaseView): void {
    if (!(widget instanceof ImgView)) return;
    const { centerPoint, startAngle, targetAngle } = this.attribuate;
    put(widget, {
      rotateCenterX: this.numberOf(centerPoint?.x) ?? widget.rotateCenterX,
      rotateCenterY: this.numberOf(centerPoint?.y) ?? widget.rotateCenterY,
      rotate: this.numberOf(startAngle) ?? widget.rotate,
    });
    const rotate = this.numberOf(targetAngle);
    // Without a target the centre and the start angle have been set already, but no turn and no
    // notice follow.
    if (rotate === undefined) return;
    this.run(widget, { rotate });
    // No attribute has it.
    widget.dispatch(UIBaseView.DEPEND_DATA_CHANGE, ['rotate', rotate]);
  }

  protected override sendMessage(): void {
    const { alias, targetAngle } = this.attribuate;
    const value = `缩放值 = ${this.numberOf(targetAngle)}\n${' '.repeat(8)}时间 = ${this.duration}`;
    this.sendLog('图片缩放', alias, value);
  }
}
