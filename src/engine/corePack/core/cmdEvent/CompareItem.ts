import { ComparisonCode } from '../../../../../codec/ValueCode';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { CONDITION, evaluate } from '../../../utils/expression';
import { replaceVTX } from '../../../utils/textCodes';
import type { StoryReader } from '../../data/BaseDataStore';
import { Condition } from './Condition';
import { OperandSource, type Operation } from './operations';

const { ABOVE, AT_LEAST, AT_MOST } = ComparisonCode;
/** The left side lies in a section of the value bar. */
const IN_SECTION = 15;

/** A condition list as one expression, in which all of its comparisons must hold. */
export class CompareItem {
  finish = false;
  /** The value as a text; none when the expression can't be read or has no value. */
  result?: string;
  readonly conditionArr: Condition[];

  constructor(conditions: Operation[], store?: StoryReader | null) {
    this.conditionArr = withoutSections(conditions, store).map(each => new Condition(each, store));
  }

  /** Works the expression out once all values are there. */
  update(): void {
    if (this.finish || !this.conditionArr.every(({ finish }) => finish)) return;
    this.finish = true;
    const expression = this.conditionArr.length
      ? this.conditionArr.map(({ result }) => result).join('&&')
      : 'true';
    const isReadable = this.conditionArr.every(each => each.isReadable);
    const value = isReadable ? evaluate(expression, CONDITION)?.value : undefined;
    SALInterface.SAL_log(expression, value == null ? 'is not lawful' : 'varcompare is success');
    if (value != null) this.result = String(value);
  }
}

/**
 * Writes sections of the value bar as comparisons with their bounds: the lower one in their place, the upper one at
 * the end. A section that the bar doesn't have asks for nothing. The list itself stays, for the bounds can move.
 */
function withoutSections(conditions: Operation[], store?: StoryReader | null): Operation[] {
  if (!conditions.some(({ type }) => type === IN_SECTION)) return conditions;
  const upperBounds: Operation[] = [];
  const list = conditions.flatMap(condition => {
    if (condition.type !== IN_SECTION) return [condition];
    const section = Number(condition.var_operated.c_value);
    const range = upper.dataProgressMgr?.analysisRange(section);
    if (!range) return [];
    const [from, to] = range.map(bound => ({
      c_type: OperandSource.FIXED,
      c_value: replaceVTX(String(bound), store),
    }));
    upperBounds.push({ ...condition, type: AT_MOST, var_operated: to });
    return [{ ...condition, type: section === 0 ? AT_LEAST : ABOVE, var_operated: from }];
  });
  return [...list, ...upperBounds];
}
