import { evaluate, numberOf, PERFORMANCE, type Token, tokensOf } from '../../../utils/expression';

/** What stands between the parentheses of a line. */
export type ScriptValue = number | string | boolean | null | undefined | ScriptValue[];

/** A line of a performance, such as `move_to(1,540,null,800)`. */
export interface ScriptLine {
  call: string;
  values: ScriptValue[];
}

const WORDS = new Map<string, ScriptValue>([
  ['true', true],
  ['false', false],
  ['null', null],
  ['undefined', undefined],
]);

/** Reads a line, or answers null when it isn't one call with literals. */
export function readLine(text: string): ScriptLine | null {
  const tokens = tokensOf(text);
  const name = tokens?.shift();
  if (name?.kind !== 'word' || !isSign(tokens?.shift(), '(')) return null;
  try {
    const values = readList(tokens!, ')');
    return tokens!.length === 0 ? { call: name.text, values } : null;
  } catch {
    return null;
  }
}

/** Takes literals with commas between them, up to the sign that closes the list. */
function readList(tokens: Token[], end: string): ScriptValue[] {
  const values: ScriptValue[] = [];
  if (isSign(tokens[0], end)) {
    tokens.shift();
    return values;
  }
  while (true) {
    values.push(readLiteral(tokens));
    const next = tokens.shift();
    if (isSign(next, end)) return values;
    if (!isSign(next, ',')) throw new SyntaxError('no literal');
  }
}

function readLiteral(tokens: Token[]): ScriptValue {
  const token = tokens.shift();
  if (isSign(token, '[')) return readList(tokens, ']');
  if (token?.kind === 'text') return token.text;
  if (token?.kind === 'word' && WORDS.has(token.text)) return WORDS.get(token.text);
  const hasSign = isSign(token, '-') || isSign(token, '+');
  const number = hasSign ? tokens.shift() : token;
  if (number?.kind !== 'number') throw new SyntaxError('no literal');
  return isSign(token, '-') ? -Number(number.text) : Number(number.text);
}

function isSign(token: Token | undefined, text: string): boolean {
  return token?.kind === 'sign' && token.text === text;
}

const VARIABLE = /#ex_sprite_var\[(\d+)\]/;
/** A variable that holds its own code would be filled in for ever. */
const MOST_PASSES = 100;

/** The text with the variables of the performance in the place of their codes; one that isn't set reads 0. */
export function fillVariables(text: string, variables: ReadonlyMap<string, ScriptValue>): string {
  let filled = text.trimEnd();
  for (let pass = 0; pass < MOST_PASSES && VARIABLE.test(filled); pass++) {
    filled = filled.replace(VARIABLE, (_code, key) => String(variables.get(key) || 0)).trimEnd();
  }
  return filled;
}

export function isTrue(condition: string): boolean {
  return Boolean(evaluate(condition, PERFORMANCE)?.value);
}

/** A map, so that a line reaches nothing else by the operator's name. */
const SUMS = new Map<string, (left: number, right: number) => number>([
  ['+', (left, right) => left + right],
  ['-', (left, right) => left - right],
  ['*', (left, right) => left * right],
  ['/', (left, right) => left / right],
  ['%', (left, right) => left % right],
]);

/** A variable's value after `=` or a sum; texts are worked out first. */
export function calculate(current: ScriptValue, operator: string, operand: ScriptValue): ScriptValue {
  if (operator === '=') return operand;
  const sum = SUMS.get(operator);
  if (!sum) throw new SyntaxError(`"${operator}" is no operator`);
  return sum(toNumber(current), toNumber(operand));
}

function toNumber(value: ScriptValue): number {
  return numberOf(typeof value === 'string' && value.trim() ? evaluate(value, PERFORMANCE)?.value : value);
}
