import { Matrix, Point } from 'pixi.js';
import type { HostTouch } from '../../host/HostApi';
import type { CanvasElement } from '../../host/scene/CanvasElement';
import { type Element, ParentElement } from '../../host/scene/Element';
import { TextElement } from '../../host/scene/TextElement';

/** A text element where it's seen, in canvas pixels. */
interface Piece {
  readonly text: string;
  readonly parent: ParentElement | null;
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** A text as a reader takes it in: one element, or the neighbouring characters of a line. */
export interface SeenText {
  readonly text: string;
  readonly pieces: readonly Piece[];
}

/** Fainter than this nobody reads. */
const FAINT = 0.02;

/** Whole texts that stand closer than this, in pixels, are parts of one. */
const TOUCHING = 2;

/** The texts on show in reading order: line by line from the top, each from the left. */
export function visibleTexts(canvases: readonly CanvasElement[]): SeenText[] {
  const pieces: Piece[] = [];
  for (const canvas of canvases) collect(canvas, canvas, 1, pieces);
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

function collect(element: Element, canvas: CanvasElement, opacity: number, pieces: Piece[]): void {
  const seen = opacity * element.opacity;
  if (!element.visible || seen < FAINT) return;
  if (element instanceof ParentElement) {
    for (const child of element.children) collect(child, canvas, seen, pieces);
  }
  if (!(element instanceof TextElement) || !element.text) return;
  const piece = toPiece(element);
  const { left, right, top, bottom } = piece;
  if (right > 0 && bottom > 0 && left < canvas.width && top < canvas.height) pieces.push(piece);
}

function toPiece(element: TextElement): Piece {
  const { width, height, text, parent } = element;
  const matrix = element.view.getGlobalTransform(new Matrix());
  const corners = [new Point(0, 0), new Point(width, 0), new Point(0, height), new Point(width, height)];
  for (const corner of corners) matrix.apply(corner, corner);
  const xs = corners.map(corner => corner.x);
  const ys = corners.map(corner => corner.y);
  return {
    text,
    parent,
    left: Math.min(...xs),
    right: Math.max(...xs),
    top: Math.min(...ys),
    bottom: Math.max(...ys),
  };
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
    const group = groups.at(-1);
    if (group && areNeighbours(group.at(-1)!, piece)) group.push(piece);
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
