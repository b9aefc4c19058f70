import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { getLocalTimeByType, getServerTimeByType } from './clock';

/** Changes a number as stories say it: set, add, subtract, multiply, divide, remainder; nothing else changes it. */
export function combine(current: number, operator: number, operand: number, isReal = false): number {
  switch (operator) {
    case 0:
      return operand;
    case 1:
      return current + operand;
    case 2:
      return current - operand;
    case 3:
      return current * operand;
    case 4:
      if (operand === 0) return Number.NaN;
      return isReal ? current / operand : Math.trunc(current / operand);
    case 5:
      return current % operand;
    default:
      return current;
  }
}

type Source = (operand: string) => number;

const value = (id: number) => rt.tv.system.vars.getVar(id);

/** Between two bounds, "low|high"; the higher one never comes. */
function drawn(bounds: string, isReal = false): number {
  const [low, high] = bounds.split('|').map(int);
  const above = Math.random() * (high - low);
  return low + (isReal ? above : Math.trunc(above));
}

/** Where an operand comes from, by the number that stories name it by. */
const SOURCES: readonly Source[] = [
  int,
  operand => value(int(operand)),
  operand => drawn(operand),
  operand => rt.tv.system.varsEx.getVar(int(operand)),
  operand => value(value(int(operand)) - 1),
  operand => getServerTimeByType(int(operand)),
  () => Number(GloableData.getInstance().userData.totalFlower),
  operand => Math.max(...itemsOf(operand)),
  operand => Math.min(...itemsOf(operand)),
  // Points of tasks, which no player has.
  () => 0,
  operand => getLocalTimeByType(int(operand)),
];

const FLOWERS = 6;
const LARGEST = 7;
const SMALLEST = 8;
const RANDOM = 2;

/** Sources that only the advanced change has. */
const ADVANCED = [FLOWERS, LARGEST, SMALLEST];

/** "v|3,n|10": a value, and a number itself. */
function itemsOf(list: string): number[] {
  return list.split(',').map(item => {
    const [kind, number] = item.split('|');
    return kind === 'v' ? value(int(number)) : int(number);
  });
}

/** An operand of a plain change; unknown sources give 0. */
export function operandOf(source: number, operand = '', isReal = false): number {
  if (ADVANCED.includes(source)) return 0;
  return isReal && source === RANDOM ? drawn(operand, true) : advancedOperandOf(source, operand);
}

export function advancedOperandOf(source: number, operand = ''): number {
  return SOURCES[source]?.(operand) ?? 0;
}
