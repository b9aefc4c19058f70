import { ARITHMETIC, evaluate, numberOf } from '../../../utils/expression';

/** What a number is changed by: itself, or the value of the sum that a text holds; null when it's neither. */
export function readOperand(operand: unknown): number | boolean | null {
  if (typeof operand === 'number' || typeof operand === 'boolean') return operand;
  const sum = typeof operand === 'string' ? evaluate(operand, ARITHMETIC) : null;
  return sum && (sum.value as number | boolean);
}

/** A value after its change. Adding to a text appends; operators that only compare leave the value as it is. */
export function changed(current: unknown, operator: string, operand: number | boolean): unknown {
  const number = Number(operand);
  switch (operator) {
    case '+=':
      return typeof current === 'string' ? current + operand : numberOf(current) + number;
    case '-=':
      return numberOf(current) - number;
    case '*=':
      return numberOf(current) * number;
    case '/=':
      return numberOf(current) / number;
    case '%=':
      return numberOf(current) % number;
    case '=':
      return operand;
    default:
      return current;
  }
}

/** The whole number that the story keeps of a result: rounded down, and 0 when it's no number or without end. */
export function keptNumber(result: unknown): number {
  const number = Math.floor(numberOf(result));
  return Number.isFinite(number) ? number : 0;
}

export function warnOfOperand(targetSource: number): void {
  console.warn(`这个不是正常的数值操作项 ${targetSource}`);
}
