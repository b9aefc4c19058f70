/** Says of something that stands among the parts of a story by mistake what the author may have meant. */
export function notAPart(thing: unknown): string {
  if (typeof thing === 'function') return `${thing.name} stands without its brackets: ${thing.name}()`;
  const name = thing && typeof thing === 'object' && 'name' in thing ? `"${thing.name}"` : String(thing);
  return `${name} stands among the lines and tells nothing by itself`;
}
