/*
 * Paints a face onto a context whose origin the caller has put at the bridge of the nose. Mood
 * says what the face expresses, Features whose face it is; face goes through both and calls a
 * painter for each part. Eyes and brows are drawn once for the right half and mirrored for the
 * left, while mouth and tears are placed without mirroring.
 */
import type { Context } from '../draw';
import { ellipse, fill, line } from './paint';
import { INK } from './palette';

/*
 * Faces around the bridge of the nose: a head is about 190 wide and 230 high.
 */

export interface Mood {
  eyes: 'open' | 'happy' | 'down' | 'wide' | 'tired' | 'away';
  brows: 'calm' | 'worried' | 'stern' | 'raised';
  mouth: 'flat' | 'smile' | 'grin' | 'sad' | 'round' | 'wry' | 'bitten' | 'speaking';
  tears?: boolean;
  /**
   * Used as the opacity of the cheeks, so from 0 to 1; without it they get 0.3.
   */
  blush?: number;
}

interface Features {
  /** From the nose to each eye. */
  apart?: number;
  /**
   * A factor for the eyes alone; brows keep their size.
   */
  size?: number;
  brow?: string;
  browWidth?: number;
  /** Of the lines in a face. */
  shadow: string;
  iris?: string;
  lashes?: boolean;
}

const LIPS = '#a8434a';

export function face(context: Context, mood: Mood, features: Features): void {
  const { apart = 46, shadow } = features;
  const { blush = 0.3 } = mood;
  context.save();
  // The restore below brings back full opacity, or the rest of the face would be as pale as the
  // cheeks.
  context.globalAlpha = blush;
  for (const side of [-1, 1]) ellipse(context, side * (apart + 20), 44, 26, 15, '#e8705f');
  context.restore();
  for (const side of [-1, 1]) {
    context.save();
    context.translate(side * apart, 0);
    // Turns the left half around, so a positive x points away from the nose on both sides, and
    // lashes and brows need only one path.
    context.scale(side, 1);
    eye(context, mood, features, side);
    brow(context, mood, features);
    context.restore();
  }
  line(context, 'M-3 22q9 10-1 18q-4 3-9 2', shadow, 5);
  mouth(context, mood, shadow);
  if (mood.tears) tears(context, apart);
}

function eye(
  context: Context,
  { eyes }: Mood,
  { size = 1, iris = INK, lashes, shadow }: Features,
  side: number,
) {
  context.save();
  context.scale(size, size);
  if (eyes === 'happy') line(context, 'M-19 5q19-22 38 0', INK, 7);
  else if (eyes === 'down') {
    line(context, 'M-19-3q19 16 38 0', INK, 7);
    if (lashes) line(context, 'M18-2l8 3', INK, 5);
  } else {
    const isWide = eyes === 'wide';
    // Mirroring would make the eyes look apart, so the shift is multiplied by the side once more.
    // On the left, 6 * -1 is mirrored back to 6, and both eyes look to the right of the picture.
    // The gleams below use the same trick to stay on one side.
    const look = eyes === 'away' ? 6 * side : 0;
    ellipse(context, 0, 1, 18, isWide ? 22 : 19, '#fffaf2');
    ellipse(context, look, 3, isWide ? 10 : 12.5, isWide ? 12 : 15.5, iris);
    ellipse(context, look - 4 * side, -3, 4.2, 5, '#ffffff');
    ellipse(context, look + 4 * side, 9, 2.4, 2.6, '#ffffffaa');
    line(context, isWide ? 'M-19-9q19-20 38-2' : 'M-20-5q18-20 40 0', INK, lashes ? 8 : 6.5);
    if (lashes) line(context, 'M19-5l9-5', INK, 5);
    if (eyes === 'tired') {
      // The lid has to follow the iris to cover its upper part. The name features means the
      // function below here, as eye takes its parameter apart and has no variable of that name.
      fill(context, 'M-21-12Q0-26 21-10V3Q0-6-21 0z', features(shadow));
      line(context, 'M-20 0q20-7 40 2', INK, 6);
      line(context, 'M-15 26q14 6 26 0', shadow, 4);
    }
  }
  context.restore();
}

/** Lids have the skin's own shadow. */
const features = (shadow: string) => shadow;

/**
 * Each path runs from the nose outwards. The worried brow starts at -42 and sinks to -29; the
 * stern one starts low at -24 and rises to -38.
 */
const BROWS = {
  calm: 'M-20-34q20-12 42 0',
  worried: 'M-22-42q22-4 44 13',
  stern: 'M-26-24q26-16 50-14',
  raised: 'M-20-46q22-13 42 1',
};

function brow(context: Context, { brows }: Mood, { brow = INK, browWidth = 8 }: Features): void {
  line(context, BROWS[brows], brow, browWidth);
}

/**
 * The last branch paints the grin, but it also takes any shape without a branch of its own, so a
 * new mouth in Mood would grin until it gets one.
 */
function mouth(context: Context, { mouth: shape }: Mood, shadow: string): void {
  const y = 72;
  context.save();
  context.translate(0, y);
  if (shape === 'flat') line(context, 'M-17 0h32', LIPS, 6);
  else if (shape === 'smile') line(context, 'M-24-4q24 21 48 0', LIPS, 6.5);
  else if (shape === 'wry') line(context, 'M-18 3q20 5 40-10', LIPS, 6.5);
  else if (shape === 'sad') line(context, 'M-19 7q19-14 38 0', LIPS, 6.5);
  else if (shape === 'speaking') {
    ellipse(context, 0, 2, 15, 10, '#7a2735');
    ellipse(context, 0, 8, 9, 4, '#d8636a');
  } else if (shape === 'bitten') {
    line(context, 'M-20 1q10-7 20 0t20 0', LIPS, 6.5);
    line(context, 'M-8 15q8 4 16 0', shadow, 4);
  } else if (shape === 'round') {
    ellipse(context, 0, 3, 11, 14, '#7a2735');
    ellipse(context, 0, 11, 7, 5, '#d8636a');
  } else {
    fill(context, 'M-30-9Q0-2 30-9Q26 25 0 25Q-26 25-30-9z', '#7a2735');
    fill(context, 'M-27-7Q0 0 27-7L25 2Q0 7-25 2z', '#ffffff');
    fill(context, 'M-15 19Q0 6 15 19Q8 25 0 25Q-8 25-15 19z', '#d8636a');
  }
  context.restore();
}

/**
 * Runs outside the mirrored part, so each x carries the sign itself. With the usual distance of 46
 * the tears start at 50 on either side.
 */
function tears(context: Context, apart: number): void {
  for (const side of [-1, 1]) {
    const x = side * (apart + 4);
    line(context, `M${x} 24q${side * 5} 20 ${side * 2} 38`, '#d8ecffcc', 6);
    ellipse(context, x + side * 2, 66, 6, 8, '#d8ecff');
  }
}
