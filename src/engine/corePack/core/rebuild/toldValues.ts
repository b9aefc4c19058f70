import type { TextValues } from '../../../utils/textCodes';
import { DataStore } from '../../data/DataStore';
import { textOf } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { Telling } from './readerPath';

/*
 * A line belongs to the moment in which it's told: it goes on showing the values that it took up then, whatever becomes of
 * them. So the reader's path notes them, and a screen that is built once more shows each line with its own.
 */

/** Whether a command is told once more, on a screen that is put back. */
const isToldAgain = ({ core, isRead }: BaseEvent) => isRead || (core?.isRestoring ?? false);

/** The values for the texts of a command. */
export function valuesFor(command: BaseEvent, isAgain = isToldAgain(command)): TextValues | null {
  const { core, sid } = command;
  if (!core) return null;
  if (isAgain) return valuesAgain(core, sid);
  if (core.buttonDataStore) return core.buttonDataStore;
  const values: Telling['values'] = {};
  return new TakenValues(values, () => core.decodeCoreData?.tell(sid, values));
}

/**
 * The values with which a node was told, on a screen that is built once more. Where they aren't known, as in older saves,
 * those count that the core shows.
 */
export function valuesAgain(
  { toldBefore, buttonDataStore }: BaseCore,
  sid?: string | null,
): TextValues | null {
  const values = toldBefore?.next(sid ?? '');
  return values ? new TakenValues(values) : (buttonDataStore ?? null);
}

/** Call it before a screen is built once more, with what is known of it. */
export function recallValues(core: BaseCore, screen: unknown): void {
  core.toldBefore = new ToldBefore(core.decodeCoreData?.told ?? [], screen);
}

/** Of some tellings those that are still on a screen. */
export function stillShown(told: readonly Telling[], screen: unknown): Telling[] {
  const counts = countsOn(screen);
  const isShown = ({ sid }: Telling) => {
    const count = counts.get(sid) ?? 0;
    counts.set(sid, count - 1);
    return count > 0;
  };
  return [...told].reverse().filter(isShown).reverse();
}

/** The tellings on a screen: a node that stands there twice had its last two. */
export class ToldBefore {
  private readonly _values = new Map<string, Telling['values'][]>();
  /** How often each node is still to come. */
  private readonly _left: Map<string, number>;

  constructor(told: readonly Telling[], screen: unknown) {
    this._left = countsOn(screen);
    for (const { sid, values } of told) {
      const known = this._values.get(sid);
      if (known) known.push(values);
      else this._values.set(sid, [values]);
    }
  }

  /** The values of a node that is shown again; its nodes are asked for from the oldest on. */
  next(sid: string): Telling['values'] | undefined {
    const left = this._left.get(sid) ?? 1;
    if (left > 1) this._left.set(sid, left - 1);
    return this._values.get(sid)?.at(-left);
  }
}

/** Values of the story, each as it was when it was first asked for. */
class TakenValues implements TextValues {
  constructor(
    private readonly _values: Telling['values'],
    private readonly _onFirst?: () => void,
  ) {}

  getValue(kind: Parameters<TextValues['getValue']>[0], key: number): string | number {
    return this._take(`${kind}-${key}`, () => DataStore.instance.getValue(kind, key));
  }

  getVal(path: string): string | number {
    return this._take(path, () => DataStore.instance.getVal(path));
  }

  private _take(name: string, read: () => unknown): string | number {
    const { _values: values } = this;
    if (!Object.hasOwn(values, name)) {
      const isFirst = Object.keys(values).length === 0;
      const value = read();
      values[name] = typeof value === 'number' ? value : textOf(value);
      if (isFirst) this._onFirst?.();
    }
    return values[name];
  }
}

/** How often each node stands on a screen, in the form in which the decoder of any mode keeps it. */
function countsOn(screen: unknown): Map<string, number> {
  const counts = new Map<string, number>();
  for (const sid of nodesOn(screen)) counts.set(sid, (counts.get(sid) ?? 0) + 1);
  return counts;
}

/** A part of the screen is a node or names one, or has parts itself. */
function nodesOn(part: unknown): string[] {
  if (typeof part === 'string') return [part];
  const { sid } = (part ?? {}) as { sid?: string };
  return sid ? [sid] : Object.values(part ?? {}).flatMap(nodesOn);
}
