/*
 * Fades a widget to an opacity worked out from the script's argument. A variable's percentage is
 * reduced first, then a number still above 1 is taken as a share of 255; without a number nothing
 * runs. The animation gets the opacity itself, while the attributes get it times 255.
 */
import type { UIBaseView } from '../../../middleWidget/UIBaseView';
import { type AnimationArguments, AnimationEvent, type Numeric } from './AnimationEvent';

interface AlphaArguments extends AnimationArguments {
  /** An opacity up to 1, or on the attributes' scale up to 255; variables hold percentages. */
  targetAlpha?: Numeric;
}

const OPAQUE = 255;
const PERCENT = 100;

/** Fades a widget. */
export class AlphaAniEvent extends AnimationEvent<AlphaArguments> {
  protected override animate(widget: UIBaseView): void {
    const alpha = this._opacity();
    if (alpha !== undefined) this.run(widget, { alpha }, { alpha: alpha * OPAQUE });
  }

  protected override sendMessage(): void {
    const { alias, targetAlpha } = this.attribuate;
    const shown = this.isText(targetAlpha) ? this._percentage() : targetAlpha;
    this.sendLog('图片渐变', alias, `透明值 = ${shown}\n${' '.repeat(8)}时间 = ${this.duration}`);
  }

  private _opacity(): number | undefined {
    const alpha = this._percentage();
    return alpha !== undefined && alpha > 1 ? alpha / OPAQUE : alpha;
  }

  /**
   * A variable that holds 50 gives 0.5 here; a plain 51 passes unchanged, and _opacity makes it
   * 0.2.
   */
  private _percentage(): number | undefined {
    const { targetAlpha } = this.attribuate;
    const alpha = this.numberOf(targetAlpha);
    return alpha !== undefined && alpha > 1 && this.isText(targetAlpha) ? alpha / PERCENT : alpha;
  }
}
