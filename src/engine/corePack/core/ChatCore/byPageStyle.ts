import type { LookColour, TextInsets } from '../HalfCoreView/halfLook';
import type { ByPageStyle, BySide } from './chatLook';

/** The value for a chapter's page style; a style that a list lacks looks like the first one. */
export function ofStyle<T>(value: ByPageStyle<T>, style: number): T {
  return Array.isArray(value) ? (value[style] ?? value[0]) : (value as T);
}

/** The same for insets and colours, which are lists themselves. */
export function listOfStyle<T extends readonly number[]>(value: T | readonly T[], style: number): T {
  return typeof value[0] === 'number' ? (value as T) : ofStyle(value as readonly T[], style);
}

/** A colour for a page style, from one for all or from a list of them. */
export function colourOfStyle(value: LookColour | readonly LookColour[], style: number): LookColour {
  if (typeof value === 'string' || typeof value[0] === 'number') return value as LookColour;
  return ofStyle(value as readonly LookColour[], style);
}

/** What serves both sides is a list; otherwise each side has a list by page style. */
export function ofSide<T extends TextInsets | LookColour>(
  value: readonly number[] | BySide<T>,
  side: keyof BySide<T>,
  style: number,
): T {
  return 'left' in value ? ofStyle(value[side], style) : (value as unknown as T);
}
