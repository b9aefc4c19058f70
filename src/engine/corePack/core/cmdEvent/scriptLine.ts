type Argument = string | number | boolean | null | readonly Argument[];

/** A line of a performance: a call with its arguments, as the performance reads them. */
export function scriptLine(call: string, ...values: Argument[]): string {
  return `${call}(${values.map(written).join()})`;
}

/** A text between quotes, whatever it holds. */
function quote(text: string): string {
  return `'${text.replace(/['\\]/g, '\\$&').replaceAll('\n', '\\n')}'`;
}

function written(value: Argument): string {
  if (typeof value === 'string') return quote(value);
  return Array.isArray(value) ? `[${value.map(written).join()}]` : String(value);
}
