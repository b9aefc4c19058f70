import { textOf } from './storyValues';

const SIGNS: Record<string, string | undefined> = {
  '+=': '+',
  '-=': '-',
  '*=': '×',
  '/=': '÷',
  '%=': '%',
  '=': '=',
};

/** Tells the reader how a value has changed, and what it is now; null for an operator that isn't one. */
export function changeText(name = '', operator = '', operand: unknown, value: unknown): string | null {
  const sign = SIGNS[operator];
  if (!sign) return null;
  return `${name} ${sign} ${textOf(operand)}${'&nbsp;'.repeat(4)}当前${name} ${textOf(value)}`;
}
