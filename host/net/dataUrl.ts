/** Takes a Base64 data address apart; undefined when it isn't one. */
export function decodeDataUrl(url: string): { type: string; bytes: Uint8Array<ArrayBuffer> } | undefined {
  const parts = /^data:([^;,]*)(?:;[^;,]*)*;base64,(.*)$/s.exec(url);
  if (!parts) return undefined;
  try {
    const binary = atob(parts[2]);
    return { type: parts[1] || 'text/plain', bytes: Uint8Array.from(binary, char => char.charCodeAt(0)) };
  } catch {
    return undefined;
  }
}
