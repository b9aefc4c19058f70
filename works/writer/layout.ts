/** An attribute's value; nothing leaves the attribute out. */
type Value = string | number | undefined | null;

/** How a value stands in the markup of layouts. */
function escaped(value: string | number): string {
  return String(value).replaceAll('&', '&amp;').replaceAll('"', '&quot;').replace(/\r?\n/g, '&#10;');
}

/** A widget of a scene as markup: `widget('TextView', { text: 'Tea', x: 40 })`. */
export function widget(name: string, attributes: Record<string, Value> = {}, ...children: string[]): string {
  const written = Object.entries(attributes)
    .filter(([, value]) => value != null)
    .map(([key, value]) => ` ${key}="${escaped(value!)}"`);
  return `<${name}${written.join('')}>${children.join('')}</${name}>`;
}

/** A layout in the form in which scenes and showcases hold it. */
export function layoutText(widgets: readonly string[], size: { w?: number; h?: number } = {}): string {
  const markup = widget('Scene', { ...size }, ...widgets);
  // Whoever reads it takes the first " = " for a slip, wherever it stands: this one goes in place of the author's.
  const spare = markup.includes(' = ') ? ' = ' : '';
  return Buffer.from(encodeURIComponent(spare + markup)).toString('base64');
}
