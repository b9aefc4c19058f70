const COLOUR = /^#[\da-f]{6}([\da-f]{2})?$/i;

/** A colour of an author. Players know neither names nor shorter codes, and show something else in their place. */
export function needColour(colour: string): string {
  if (COLOUR.test(colour)) return colour;
  throw new Error(`"${colour}" is no colour of a story: they are written as "#d98f3b"`);
}
