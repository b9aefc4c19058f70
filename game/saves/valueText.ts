import { int } from '../runtime/int';

/** Stories have values and strings from 0 up to this number. */
const COUNT = 9999;

/** The place of a value; -1 for a number that names none. */
export function placeOf(id: number | string): number {
  const place = typeof id === 'string' && id.trim() === '' ? Number.NaN : Number(id);
  return place >= 0 && place < COUNT ? Math.trunc(place) : -1;
}

/** Whole numbers by their places; those that aren't there are 0. */
export type Values = ReadonlyMap<number, number>;

export const wholeOf = (value: number | string) =>
  typeof value === 'number' ? Math.trunc(value) : int(value);

/** How many values are set, and each one's number and value. */
export function listOf(values: Values): number[] {
  const set = [...values].filter(([, value]) => value).sort(([a], [b]) => a - b);
  return [set.length, ...set.flat()];
}

export function valuesIn([count, ...parts]: readonly string[]): Map<number, number> {
  const pairs = Math.min(int(count) || 0, parts.length / 2);
  const set = Array.from({ length: pairs }, (_, at): [number, number] => [
    placeOf(parts[at * 2]),
    wholeOf(parts[at * 2 + 1] ?? 0),
  ]);
  return new Map(set.filter(([place]) => place >= 0));
}

// Values that outlive a playthrough

/** As they're kept on the device and in the cloud. */
export interface KeptValues {
  /** The list of values, "|" behind each part. */
  varsEx: string;
  /** Seconds since 1970. */
  time: string;
  limit: string;
  new: string;
  platform: string;
  /** What is known elsewhere already, as a list; only on devices, and there only while they know more. */
  shared: string;
}

const textOf = (values: Values) => `${listOf(values).join('|')}|`;

export function keptText(values: Values, time: number, platform: string, shared?: Values): string {
  const text = `varsEx=${textOf(values)}#time=${time}#limit=1#new=true#platform=${platform}`;
  return shared ? `${text}#shared=${textOf(shared)}` : text;
}

/** Fields that the text lacks are empty. */
export function keptValuesOf(text: string): KeptValues {
  const kept: KeptValues = { varsEx: '', time: '', limit: '', new: '', platform: '', shared: '' };
  if (!text.includes('varsEx=') || !text.includes('#')) return kept;
  for (const field of text.split('#')) {
    const [name] = field.split('=', 1);
    if (Object.hasOwn(kept, name)) kept[name as keyof KeptValues] = field.slice(name.length + 1);
  }
  return kept;
}

export const valuesOf = ({ varsEx }: Pick<KeptValues, 'varsEx'>) => valuesIn(varsEx.split('|'));

/** What a device's copy had in common with the cloud's when they were last together: all, unless it says otherwise. */
export const sharedOf = ({ shared, time, varsEx }: KeptValues) =>
  valuesOf({ varsEx: shared || (time && varsEx) });

/** What a device's copy and the cloud's have in common. */
export function commonOf(device: KeptValues, cloud: KeptValues): Values {
  const isAhead = !device.shared && device.time > cloud.time;
  if (!isAhead && cloud.varsEx) return sharedOf(device);
  // It isn't noted what the newer copy has from the other: all that both have.
  const own = valuesOf(device);
  return new Map([...valuesOf(cloud)].filter(([place]) => own.get(place)));
}

/**
 * What two copies come to that have each gone on from what they had in common. Where both have changed a value the
 * larger one stands: endings are reached, and evenings counted, never the other way round.
 */
export function joined(mine: Values, theirs: Values, common: Values = new Map()): Map<number, number> {
  const join = (place: number) => {
    const [own, other, before] = [mine, theirs, common].map(values => values.get(place) || 0);
    if (own === before) return other;
    if (other === before) return own;
    return own && other ? Math.max(own, other) : own || other;
  };
  return new Map([...mine.keys(), ...theirs.keys()].map(place => [place, join(place)]));
}

/** An account's copy with what a guest's has beyond what he has handed over before. */
export function withValuesOf(account: string, guest: string): string {
  const [own, others] = [account, guest].map(keptValuesOf);
  const values = joined(valuesOf(own), valuesOf(others), valuesOf({ varsEx: others.shared }));
  return keptText(values, Number(others.time), others.platform, sharedOf(own));
}

/** A guest's copy, once an account has it, too. */
export function handedOver(guest: string): string {
  const copy = keptValuesOf(guest);
  return keptText(valuesOf(copy), Number(copy.time), copy.platform, valuesOf(copy));
}

export const isSame = (some: Values, others: Values) => textOf(some) === textOf(others);
