import { numberOf } from '../../../utils/expression';
import { DataOperator } from './DataOperator';
import { type Operand, OperandSource } from './operations';

/**
 * Hands over in milliseconds what an operand says in seconds; 0 when it has no value. A number that the author wrote
 * down may be a fraction, which the operand's own value as a whole number would lose.
 */
export function readDuration(operand: Operand | undefined, take: (milliseconds: number) => void): void {
  const inSeconds = (value: unknown) => take(Math.max(numberOf(value) * 1000, 0) || 0);
  if (!operand || operand.c_type === OperandSource.WHOLE_NUMBER) inSeconds(operand?.c_value);
  else DataOperator.getDataVar(operand).then(inSeconds, () => take(0));
}
