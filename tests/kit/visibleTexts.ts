import type { HostTouch } from '../../host/HostApi';
import type { CanvasElement } from '../../host/scene/CanvasElement';
import type { ParentElement } from '../../host/scene/Element';
import { TextElement } from '../../host/scene/TextElement';
import { findLast } from '../../src/engine/utils/lists';
import { type Box, boxOf, seenElements } from './seenElements';

/** A text element where it's seen. */
interface Piece extends Box {
  readonly text: string;
  readonly parent: ParentElement | null;
}

/** A text as a reader takes it in: one element, or the neighbouring characters of a line. */
export interface SeenText {
  readonly text: string;
  readonly pieces: readonly Piece[];
}

/** Whole texts that stand closer than this, in pixels, are parts of one. */
const TOUCHING = 2;

/** The texts on show in reading order: line by line from the top, each from the left. */
export function visibleTexts(canvases: readonly CanvasElement[]): SeenText[] {
  const pieces = canvases
    .flatMap(seenElements)
    .filter(element => element instanceof TextElement)
    .filter(({ text }) => text)
    .map((element): Piece => ({ ...boxOf(element), text: element.text, parent: element.parent }));
  return toLines(pieces).flatMap(joinNeighbours);
}

/** Where to tap a text: its middle, also when it runs over several lines. White space doesn't count. */
export function findText(seen: readonly SeenText[], text: string, isLowest = false): HostTouch | undefined {
  const wanted = squeeze(text);
  const equal = seen.filter(each => squeeze(each.text) === wanted);
  const whole = equal.at(isLowest ? -1 : 0);
  const part = whole ?? seen.find(each => squeeze(each.text).includes(wanted));
  if (part) return middleOf(part.pieces, wanted);
  const pieces = seen.flatMap(each => each.pieces);
  for (const parent of new Set(pieces.map(piece => piece.parent))) {
    const paragraph = pieces.filter(piece => piece.parent === parent);
    const point = middleOf(paragraph, wanted);
    if (point) return point;
  }
  return undefined;
}

/** Pieces stand on one line when the middle of one lies within the other. */
function toLines(pieces: Piece[]): Piece[][] {
  const lines: Piece[][] = [];
  for (const piece of [...pieces].sort((a, b) => a.top + a.bottom - b.top - b.bottom)) {
    const line = lines.at(-1);
    const middle = (piece.top + piece.bottom) / 2;
    if (line && middle < line[0].bottom && middle >= line[0].top) line.push(piece);
    else lines.push([piece]);
  }
  for (const line of lines) line.sort((a, b) => a.left - b.left);
  return lines;
}

function joinNeighbours(line: Piece[]): SeenText[] {
  const groups: Piece[][] = [];
  for (const piece of line) {
    // Texts that lie over each other have their characters side by side.
    const group = findLast(groups, pieces => areNeighbours(pieces.at(-1)!, piece));
    if (group) group.push(piece);
    else groups.push([piece]);
  }
  return groups
    .map(pieces => ({
      pieces,
      text: pieces
        .map(piece => piece.text)
        .join('')
        .trim(),
    }))
    .filter(({ text }) => text);
}

function areNeighbours(left: Piece, right: Piece): boolean {
  if (left.parent !== right.parent) return false;
  const characters = left.text.length === 1 && right.text.length === 1;
  const room = characters ? (left.bottom - left.top) / 2 : TOUCHING;
  return right.left - left.right < room;
}

function middleOf(pieces: readonly Piece[], wanted: string): HostTouch | undefined {
  const owners = pieces.flatMap(piece => Array.from({ length: squeeze(piece.text).length }, () => piece));
  const start = squeeze(pieces.map(piece => piece.text).join('')).indexOf(wanted);
  const piece = start < 0 ? undefined : owners[start + Math.floor(wanted.length / 2)];
  return piece && { x: (piece.left + piece.right) / 2, y: (piece.top + piece.bottom) / 2 };
}

function squeeze(text: string): string {
  return text.replace(/\s+/g, '');
}
