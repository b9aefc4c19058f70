import { rt } from '../../runtime/globals';
import { int } from '../../runtime/int';
import {
  areaOf,
  areaOfLayer,
  checkPaltform,
  compareVar,
  getValueB,
  isTouched,
  leftOf,
  subjectOf,
} from '../conditions';
import { ConditionCommand } from './ConditionCommand';

/** The operand itself, a value, or one that outlives the playthrough. */
const SOURCES = [0, 1, 2];
/** The right side of a source that this command doesn't know. */
const UNKNOWN = -1;

/** One condition. */
export class IIF extends ConditionCommand {
  protected get _hasElse(): boolean {
    return this._int(4) !== 0;
  }

  protected _check(): boolean {
    const [first] = this.data.Argv;
    const subject = subjectOf(first);
    if (subject === 'touch') return this._isTouched();
    if (subject === 'platform') return this._int(3) === checkPaltform();
    if (subject === 'task') return true;
    const source = this._int(2);
    const right = SOURCES.includes(source) ? getValueB(source, this._int(3)) : UNKNOWN;
    return compareVar(leftOf(subject, first), right, this._int(1));
  }

  /** Asks for the touch alone, or for a press; whatever it finds, the press is no tap any more. */
  private _isTouched(): boolean {
    const [, kind, where, gesture] = this.data.Argv;
    const area = kind === '0' ? areaOf(where) : areaOfLayer(where);
    const isMet = area !== undefined && isTouched(area) && (int(gesture) === 0 || rt.onTouchImageClick);
    rt.onTouchDown = false;
    return isMet;
  }
}
