/** Reads a form that carries files: texts by their names, and files as their bytes. */
export function readMultipart(contentType: string, body: Uint8Array): Record<string, string | Uint8Array> {
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1];
  if (!boundary) throw new Error('a form of several parts must name what stands between them');
  const whole = Buffer.from(body);
  const fields: Record<string, string | Uint8Array> = Object.create(null);
  const between = `\r\n--${boundary}`;
  // The first part has no line before it.
  let at = whole.indexOf(between.slice(2)) + between.length - 2;
  for (let end = whole.indexOf(between, at); end >= 0; end = whole.indexOf(between, at)) {
    const part = whole.subarray(at, end);
    const head = part.indexOf('\r\n\r\n');
    const header = part.subarray(0, head).toString();
    const name = /[; ]name="([^"]*)"/i.exec(header)?.[1];
    const content = part.subarray(head + 4);
    if (name !== undefined) fields[name] = /[; ]filename="/i.test(header) ? content : content.toString();
    at = end + between.length;
  }
  return fields;
}
