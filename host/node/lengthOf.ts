/** Milliseconds that a sound or video lasts, found by its address or file name; null for one that can't be played. */
export function lengthOf(url: string, lengths: Record<string, number | null>, usual: number): number | null {
  const name = url.slice(url.lastIndexOf('/') + 1);
  for (const key of [url, name]) if (key in lengths) return lengths[key];
  return usual;
}
