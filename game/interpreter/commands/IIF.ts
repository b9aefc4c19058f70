import { checkPaltform, compareVar, getValueB, leftOf, subjectOf } from '../conditions';
import { meetsTouch } from '../touches';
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
    const [first, kind, where, gesture] = this.data.Argv;
    const subject = subjectOf(first);
    if (subject === 'touch') return meetsTouch([kind, where, gesture]);
    if (subject === 'platform') return this._int(3) === checkPaltform();
    if (subject === 'task') return true;
    const source = this._int(2);
    const right = SOURCES.includes(source) ? getValueB(source, this._int(3)) : UNKNOWN;
    return compareVar(leftOf(subject, first), right, this._int(1));
  }
}
