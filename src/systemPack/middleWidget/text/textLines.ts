import { charactersOf } from '../../../engine/root/textMarkup';
import { isLineBreak, TextMarkup } from './textReg';

/** A piece of text that is drawn at once. Sizes and places are pixels within the text. */
export interface TextRun {
  text: string;
  x: number;
  y: number;
  width: number;
  fontSize: number;
  /** "#rrggbb" */
  fontColor: string;
  fontWeight: string;
  fontStyle: string;
  /** What follows it before the next piece. */
  fontSpace: number;
  isUnderlined: boolean;
  para: number;
}

export interface TextSettings {
  tokens: readonly string[];
  /** Whether codes are drawn as they were typed. */
  isPlain: boolean;
  /** The size that was set, and the one that can be read. */
  fontSize: number;
  shownSize: number;
  fontColor: string;
  fontSpace: number;
  /** Of the font size. */
  lineHeight: number;
  /** Pixels between paragraphs. */
  paragraphHeight: number;
  /** Characters before the first line. */
  indentation: number;
  /** 0 and less for no limit. */
  maxWidth: number;
  maxHeight: number;
  maxLines: number;
}

/** Pixels that a text takes in a size; bold characters are wider than others. */
export type Measure = (text: string, size: number, weight?: string) => number;

export interface TextLayout {
  /** Lines, or columns in vertical texts. */
  lines: TextRun[][];
  width: number;
  height: number;
  /** An alignment has used the whole width, or height. */
  isFullWidth: boolean;
  isFullHeight: boolean;
  /** Where the text begins within its place. */
  x: number;
}

/** What a slanted character leans over the next one. */
const ITALIC_LEAN = 10;
const ITALIC_OVERHANG = 1 / 5;
const CUT = '...';
/** Pixels that sums of fractions may be off. */
const A_HAIR = 0.01;

export const isItalic = ({ fontStyle }: { fontStyle: string }) => fontStyle === 'italic';

/** How a text looks where a token stands. */
export function lookOf(markup: TextMarkup, settings: TextSettings) {
  return {
    fontSize: markup.fontSize ?? settings.shownSize,
    fontColor: markup.fontColor ?? settings.fontColor,
    fontWeight: markup.fontWeight,
    fontStyle: markup.fontStyle,
    isUnderlined: markup.isUnderlined,
  };
}

/** How far an alignment moves a text within the room that is left; 0 for the start. */
export function shareOf(align: string): number {
  return align === 'c' ? 0.5 : align === 'r' ? 1 : 0;
}

/** Lays a text out from left to right, in lines. */
export function layoutLines(settings: TextSettings, measure: Measure): TextLayout {
  const markup = new TextMarkup();
  const lines = breakLines(settings, measure, markup);
  cutLines(lines, settings, measure);
  const layout = placeLines(lines, settings);
  layout.isFullWidth = settings.maxWidth > 0 && alignLines(lines, settings.maxWidth, markup);
  return layout;
}

function breakLines(settings: TextSettings, measure: Measure, markup: TextMarkup): TextRun[][] {
  const { tokens, isPlain, fontSpace, maxWidth } = settings;
  const limit = maxWidth > 0 ? maxWidth : Number.POSITIVE_INFINITY;
  let line: TextRun[] = [];
  const lines = [line];
  let x = (settings.fontSize + fontSpace) * settings.indentation;
  let para = 0;

  const startLine = () => {
    line = [];
    lines.push(line);
    x = 0;
  };

  const place = (text: string, width: number, space: number) => {
    const look = lookOf(markup, settings);
    line.push({ text, x, y: 0, width, ...look, fontSpace: space, para });
    x += width + space + (isItalic(look) ? ITALIC_LEAN : 0);
  };

  for (const token of tokens) {
    if (!isPlain && markup.matchEffectText(token, para)) continue;
    if (isLineBreak(token, isPlain)) {
      startLine();
      para++;
      continue;
    }
    const size = markup.fontSize ?? settings.shownSize;
    const width = measure(token, size, markup.fontWeight);
    const isTooWide = width > limit;
    if (!isTooWide && x + width > limit) startLine();
    if (!isTooWide && /[a-zA-Z0-9]/.test(token)) {
      place(token, width, fontSpace);
      continue;
    }
    const characters = charactersOf(token);
    characters.forEach((character, at) => {
      const own = characters.length === 1 ? width : measure(character, size, markup.fontWeight);
      // What is wider than a line has one to itself.
      if (isTooWide && x + own > limit && line.length > 0) startLine();
      place(character, own, at === characters.length - 1 ? fontSpace : 0);
    });
  }
  return lines;
}

/** Drops the lines that are too many; the last one ends in "...". */
function cutLines(lines: TextRun[][], { maxLines, fontSize }: TextSettings, measure: Measure): void {
  if (!(maxLines > 0) || lines.length <= maxLines) return;
  lines.length = Math.ceil(maxLines);
  const last = lines[lines.length - 1];
  const width = measure(CUT, fontSize);
  let room = 0;
  for (let run = last.at(-1); run; run = last.at(-1)) {
    room += run.width;
    if (width <= room) {
      run.text = CUT;
      run.width = width;
      return;
    }
    last.pop();
  }
}

/** Small characters stand on the same ground as the largest one of their line. */
function placeLines(lines: TextRun[][], settings: TextSettings): TextLayout {
  const { fontSize, lineHeight, paragraphHeight, maxWidth } = settings;
  let width = 0;
  let height = 0;
  let paragraphs = 0;
  for (const line of lines) {
    const largest = line.length > 0 ? Math.max(...line.map(run => run.fontSize)) : fontSize;
    for (const run of line) {
      run.y = height + largest - run.fontSize + run.para * paragraphHeight;
      paragraphs = Math.max(paragraphs, run.para);
    }
    const last = line.at(-1);
    if (last && last.x + last.width > width) {
      width = last.x + last.width + (isItalic(last) ? last.fontSize * ITALIC_OVERHANG : 0);
    }
    height += Math.max(largest, fontSize) * lineHeight;
  }
  if (paragraphHeight > 0) height += paragraphs * paragraphHeight;
  if (width === 0 && maxWidth > 0) width = maxWidth;
  return { lines, width, height, isFullWidth: false, isFullHeight: false, x: 0 };
}

/** Whether an alignment has acted. One of the whole text silences those of its paragraphs. */
function alignLines(lines: TextRun[][], maxWidth: number, { align, paraAlignArr }: TextMarkup): boolean {
  if (align) {
    const share = shareOf(align);
    if (!share) return false;
    for (const line of lines) {
      const last = line.at(-1);
      const free = last ? maxWidth - (last.x + last.width + last.fontSpace) : 0;
      if (free > 0) for (const run of line) run.x += share * free;
    }
    return true;
  }
  let hasActed = false;
  for (const { para, align: paragraphAlign } of paraAlignArr) {
    const share = shareOf(paragraphAlign);
    if (!share) continue;
    hasActed = true;
    for (const line of lines) {
      const runs = line.filter(run => run.para === para);
      const last = runs.at(-1);
      if (!last) continue;
      const free = maxWidth - (last.x + last.width);
      for (const run of runs) run.x += share * free;
    }
  }
  return hasActed;
}

/** Lets pieces that follow each other in one look be drawn as one: long texts are full of them. */
export function joinRuns(line: readonly TextRun[]): TextRun[] {
  const joined: TextRun[] = [];
  for (const run of line) {
    const last = joined.at(-1);
    if (last && goesOn(last, run)) {
      last.text += run.text;
      last.width += run.width;
    } else joined.push({ ...run });
  }
  return joined;
}

/** Slanted pieces lean over the next one, so each keeps its place. */
function goesOn(last: TextRun, run: TextRun): boolean {
  return (
    last.fontSpace === 0 &&
    run.fontSpace === 0 &&
    run.y === last.y &&
    Math.abs(last.x + last.width - run.x) < A_HAIR &&
    run.fontStyle === 'normal' &&
    (['fontSize', 'fontColor', 'fontWeight', 'fontStyle', 'isUnderlined'] as const).every(
      key => run[key] === last[key],
    )
  );
}
