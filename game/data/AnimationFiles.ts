import { hasFileItem } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { awaitAll } from '../runtime/Patience';
import { ComingFiles } from './ComingFiles';
import { DAnimation } from './DAnimation';
import { DoafData } from './DoafData';
import type { OByteReader } from './OByteReader';

/** Ends the paths of animations in the old format. */
const OLD_FORMAT = 'x';

/** The keys under which an animation may be kept: the first one is that of the old format. */
export function animationKeys(path: string): [old: string, present: string] {
  const key = path.toLowerCase();
  return [key + OLD_FORMAT, key];
}

/** A loaded animation, by its path in the work. */
export function animationAt(path: string): DAnimation | DoafData | undefined {
  const [old, present] = animationKeys(path);
  return rt.tv.oaf2Data.get(old) ?? rt.tv.oaf2Data.get(present);
}

/** Fetches the work's animations when a story or a screen first needs them. */
export class AnimationFiles {
  private readonly _coming = new ComingFiles();
  private readonly _broken = new Set<string>();
  /** Nobody waits for these any more. */
  private readonly _late = new Set<string>();

  /** Calls back when they're there, and after some seconds in any case: nothing waits long for an animation. */
  load(keys: readonly string[], done: () => void): void {
    const missing = keys.filter(key => this._isMissing(key) && !this._late.has(key));
    const goOn = () => {
      for (const key of missing) this._late.add(key);
      done();
    };
    awaitAll(missing, (key, come) => this._fetch(key, come), goOn);
  }

  /** Whether an animation that isn't there may still come. */
  isComing(path: string): boolean {
    return animationKeys(path).some(key => this._isMissing(key));
  }

  /** Calls back as soon as an animation is there. */
  await(path: string, come: () => void): void {
    for (const key of animationKeys(path)) {
      if (this._isMissing(key)) this._fetch(key, () => rt.tv.oaf2Data.has(key) && come());
    }
  }

  private _isMissing(key: string): boolean {
    return !rt.tv.oaf2Data.has(key) && !this._broken.has(key) && hasFileItem(key);
  }

  private _fetch(key: string, told: () => void): void {
    const take = (reader: OByteReader) => {
      const animation = animationIn(reader, key.endsWith(OLD_FORMAT));
      if (animation) rt.tv.oaf2Data.set(key, animation);
      else this._broken.add(key);
    };
    this._coming.fetch(key, take, told);
  }
}

/** Nothing when the file is broken. */
function animationIn(reader: OByteReader, isOld: boolean): DAnimation | DoafData | undefined {
  try {
    const animation = isOld ? new DoafData(reader) : new DAnimation(reader);
    return animation.load && !reader.isCutOff ? animation : undefined;
  } catch (error) {
    host.SAL_log(String(error));
    return undefined;
  }
}
