/** Says what a word got in place of a text. The start adds the word, and the line in which it stands. */
export class NoText extends TypeError {}

/** A text of an author. Without types he can write anything there. */
export function needText(value: unknown): string {
  if (typeof value === 'string') return value;
  throw new NoText(`needs a text in quotes, and gets ${described(value)}`);
}

function described(value: unknown): string {
  if (value === undefined || value === null) return 'nothing';
  if (Array.isArray(value)) return 'a list';
  if (typeof value !== 'object')
    return typeof value === 'function' ? 'a word without its brackets' : String(value);
  // Values of a story can stand in texts, and say as what.
  const isValue = value.toString !== Object.prototype.toString;
  return isValue ? `a value. Texts have values in them like this: \`\${coins} coins\`` : 'something else';
}
