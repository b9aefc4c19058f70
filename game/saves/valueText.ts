/** Stories have values and strings from 0 up to this number. */
const COUNT = 9999;

/** The place of a value; -1 for a number that names none. */
export function placeOf(id: number | string): number {
  const place = typeof id === 'string' && id.trim() === '' ? Number.NaN : Number(id);
  return place >= 0 && place < COUNT ? Math.trunc(place) : -1;
}

/** The values that outlive a playthrough, as they're kept on the device and in the cloud. */
export interface KeptValues {
  /** How many there are, and each one's number and value, "|" behind each. */
  varsEx: string;
  /** Seconds since 1970. */
  time: string;
  limit: string;
  new: string;
  platform: string;
}

/** Without a time the values give way to any that have one. */
export function keptText(values: string, time: number | '', platform: string): string {
  return `varsEx=${values}#time=${time}#limit=1#new=true#platform=${platform}`;
}

/** Fields that the text lacks are empty. */
export function keptValuesOf(text: string): KeptValues {
  const kept: KeptValues = { varsEx: '', time: '', limit: '', new: '', platform: '' };
  if (!text.includes('varsEx=') || !text.includes('#')) return kept;
  for (const field of text.split('#')) {
    const [name] = field.split('=', 1);
    if (Object.hasOwn(kept, name)) kept[name as keyof KeptValues] = field.slice(name.length + 1);
  }
  return kept;
}

/** Which of two texts holds the newer values; the second when nothing tells. */
export function newerOf(first: KeptValues, second: KeptValues): KeptValues {
  if (!first.varsEx || !second.varsEx) return first.varsEx ? first : second;
  if (first.time && second.time) return first.time > second.time ? first : second;
  return first.time ? first : second;
}

/** A copy that gives way to any other. */
export const withoutTime = (text: string) => text.replace(/#time=\d*/, '#time=');
