/** What the language makes of a thing that stands in a text. */
export const NO_TEXT = '[object Object]';

/** Says of something that stands among the parts of a story by mistake what the author may have meant. */
export function notAPart(thing: unknown): string {
  if (typeof thing === 'function') {
    const word = thing.name || 'a word';
    return `${word} stands without its brackets: ${word}(...)`;
  }
  const name = thing && typeof thing === 'object' && 'name' in thing ? `"${thing.name}"` : String(thing);
  return `${name} stands among the lines and tells nothing by itself`;
}
