export interface EncodedForm {
  url: string;
  headers: Record<string, string>;
  body?: string;
}

const CONTENT_TYPE = 'content-type';
const FIELDS = 'application/x-www-form-urlencoded';

/**
 * Encodes a request's fields as its content type says, by default like a page's form. A GET has no body: its
 * fields join the address.
 */
export function encodeForm(
  url: string,
  method: string,
  form: unknown,
  headers: Record<string, string> = {},
): EncodedForm {
  if (form === undefined || form === null) return { url, headers };
  if (method === 'GET') {
    const query = typeof form === 'string' ? form : encodeFields(form);
    return { url: query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, headers };
  }
  const named = Object.keys(headers).find(name => name.toLowerCase() === CONTENT_TYPE);
  const sent = named ? headers : { ...headers, 'Content-Type': FIELDS };
  if (typeof form === 'string') return { url, headers: sent, body: form };
  const isJson = named !== undefined && headers[named].toLowerCase().includes('json');
  return { url, headers: sent, body: isJson ? JSON.stringify(form) : encodeFields(form) };
}

function encodeFields(form: unknown): string {
  const fields = new URLSearchParams();
  for (const [name, value] of Object.entries(form as Record<string, unknown>)) {
    if (value !== undefined) fields.append(name, fieldText(value));
  }
  return fields.toString();
}

/** Lists and records travel in a field as JSON. */
export function fieldText(value: unknown): string {
  if (value === null || value === undefined) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
