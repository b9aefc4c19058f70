import type { CommandArguments } from '../../createScript/chapterScript';
import { DataOperator } from './DataOperator';
import { type Operand, OperandSource } from './operations';

/** Values of the story, chance and the clock. Others are written down, or only a server knows them. */
const CHANGING: ReadonlySet<number> = new Set([
  OperandSource.SYSTEM,
  OperandSource.NUMBER,
  OperandSource.SYSTEM_TEXT,
  OperandSource.STRING,
  OperandSource.RANDOM,
  OperandSource.VALUE_BAR,
  OperandSource.PATH,
  OperandSource.KEPT_NUMBER,
  OperandSource.DEVICE_TIME,
]);

/** A command's arguments with the values that changing operands have now; the same object when it has none. */
export function settledArguments(argv: CommandArguments): CommandArguments {
  const entries = Object.entries(argv).map(([name, part]) => [name, settled(part)] as const);
  return entries.every(([name, part]) => part === argv[name]) ? argv : Object.fromEntries(entries);
}

function settled(part: unknown): unknown {
  if (Array.isArray(part)) {
    const parts = part.map(settled);
    return parts.every((each, at) => each === part[at]) ? part : parts;
  }
  const operand = part as Operand | null | undefined;
  if (!CHANGING.has(Number(operand?.c_type))) return part;
  let value: unknown;
  DataOperator.getDataVar(operand!).then(now => {
    value = now;
  });
  return { ...operand, c_type: OperandSource.FIXED, c_value: value };
}
