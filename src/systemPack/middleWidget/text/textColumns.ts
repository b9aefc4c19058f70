/*
 * Stacks characters from top to bottom and turns them into placed runs. Filling reads the tokens
 * once, setting each run's y and gathering the alignment codes in the shared markup; only then can
 * columns get an x and be moved down. Places are counted from the left at first and mirrored at
 * the end, since the whole width is known only after the last column.
 */
import { charactersOf } from '../../../engine/root/textMarkup';
import { lookOf, type Measure, shareOf, type TextLayout, type TextRun, type TextSettings } from './textLines';
import { isLineBreak, TextMarkup } from './textReg';

/** Of the font size. */
const CELL_HEIGHT = 1.25;

const cellOf = ({ fontSize }: TextRun) => fontSize * CELL_HEIGHT;

/** Lays a text out downwards, in columns from right to left. */
export function layoutColumns(settings: TextSettings, measure: Measure): TextLayout {
  const markup = new TextMarkup();
  const { columns, paragraphs } = fillColumns(settings, measure, markup);
  const { lineHeight, paragraphHeight, maxWidth, maxHeight } = settings;
  let width = 0;
  let height = 0;
  for (const column of columns) {
    const last = column.at(-1);
    if (!last) continue;
    for (const run of column) run.x = width + run.para * paragraphHeight;
    const widest = Math.max(...column.map(run => run.width));
    // Bold characters wider than their font size do not widen a column, and letters alone make a
    // slim one: 20 wide at 1.25 gives 25, an ideograph of 40 gives 50.
    width += Math.min(widest, largestOf(column)) * lineHeight;
    height = Math.max(height, last.y + cellOf(last));
  }
  if (paragraphHeight > 0) width += paragraphs * paragraphHeight;
  // Has to follow fillColumns, which leaves the alignment codes in markup.
  const isFullHeight = maxHeight > 0 && alignColumns(columns, maxHeight, markup);
  for (const column of columns) mirror(column, width);
  // The beginning stays to be seen, at the right.
  const x = maxWidth > 0 && width > maxWidth ? maxWidth - width : 0;
  return { lines: columns, width, height, isFullWidth: false, isFullHeight, x };
}

function fillColumns(settings: TextSettings, measure: Measure, markup: TextMarkup) {
  const { tokens, isPlain, fontSpace, maxHeight } = settings;
  let column: TextRun[] = [];
  const columns = [column];
  let y = 0;
  let para = 0;

  const startColumn = () => {
    column = [];
    columns.push(column);
    y = 0;
  };

  for (const token of tokens) {
    if (!isPlain && markup.matchEffectText(token, para)) continue;
    if (isLineBreak(token, isPlain)) {
      startColumn();
      para++;
      continue;
    }
    const look = lookOf(markup, settings);
    const cell = look.fontSize * CELL_HEIGHT;
    for (const text of charactersOf(token)) {
      // Cells of 50 under a limit of 100 break before the third character. At y 0 the test cannot
      // hold, so no empty column arises here.
      if (maxHeight > 0 && y + cell > maxHeight && cell < maxHeight) startColumn();
      const width = measure(text, look.fontSize, look.fontWeight);
      column.push({ text, x: 0, y, width, ...look, fontSpace, para });
      y += cell + fontSpace;
    }
  }
  return { columns, paragraphs: para };
}

function largestOf(column: TextRun[]): number {
  return Math.max(...column.map(run => run.fontSize));
}

function alignColumns(columns: TextRun[][], maxHeight: number, { align, paraAlignArr }: TextMarkup): boolean {
  const move = (runs: TextRun[], share: number) => {
    const last = runs.at(-1);
    const free = last ? maxHeight - (last.y + cellOf(last)) : 0;
    for (const run of runs) run.y += share * free;
  };
  // "l" moves nothing, yet it still silences the alignments of paragraphs.
  if (align) {
    const share = shareOf(align);
    if (share) for (const column of columns) move(column, share);
    return share > 0;
  }
  let hasActed = false;
  for (const { para, align: paragraphAlign } of paraAlignArr) {
    const share = shareOf(paragraphAlign);
    if (!share) continue;
    hasActed = true;
    for (const column of columns) {
      // Each break opens a column, so this takes the whole column or nothing.
      const runs = column.filter(run => run.para === para);
      move(runs, share);
    }
  }
  return hasActed;
}

/** Turns a column's places from the left into places from the right; narrow characters stand in its middle. */
function mirror(column: TextRun[], width: number): void {
  if (column.length === 0) return;
  const largest = largestOf(column);
  // Only a column with a full-width character centres the others: 20 wide beside 40 moves in by
  // 10. Letters alone keep to the right edge.
  const isFull = column.some(run => run.width >= largest);
  for (const run of column) {
    run.x = width - (run.x + run.width) - (isFull ? (largest - run.width) / 2 : 0);
  }
}
