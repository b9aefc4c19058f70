import { rt } from '../runtime/globals';
import { type HostElement, host } from '../runtime/host';
import { convertMD5ToCDNPath } from '../runtime/ResPaths';
import { type AnimationFrames, skipDescription, unchanged } from './animationFrames';
import type { OByteReader } from './OByteReader';

const MOST_DESCRIPTIONS = 500;
const DIGEST_LENGTH = 32;
/** Display frames of ten minutes: nobody waits for what comes later. */
const LONGEST = 36_000;

/** A picture, and the display frames for which it shows. */
type Shown = readonly [frames: number, picture: number];

/** An animation of the old format: whole pictures one after another, named by their digests. */
export class DoafData {
  /** False when the file is none of this kind. */
  readonly load: boolean = false;
  /** It fills the screen. */
  readonly MaxWidth = rt.gGameWidth;
  readonly MaxHeight = rt.gGameHeight;
  readonly OfaName: string = '';
  readonly bg: string = '';
  readonly imageList: string[] = [];
  private readonly _parts: Shown[][] = [];

  constructor(reader: OByteReader) {
    reader.read(6); // signature
    if (skipDescription(reader) > MOST_DESCRIPTIONS) return;
    this.OfaName = reader.readString();
    this.bg = reader.readString();
    if (this.bg && this.bg.length !== DIGEST_LENGTH) return;
    this._parts = reader.readList(part => {
      part.readString(); // name
      return part.readList(pair => [pair.readInt32(), pair.readInt32()] as const);
    });
    this.imageList = reader.readList(each => each.readString());
    this.load = true;
  }

  /** One entry for each display frame; nothing for an action that there isn't. */
  getActionData(action: number): AnimationFrames | undefined {
    const part = this._parts[action];
    if (!part?.length || !this.imageList.length) return undefined;
    const shown: AnimationFrames = [];
    for (const [frames, picture] of part) {
      const digest = this.imageList[picture];
      if (!digest) continue;
      const parts = [{ ...unchanged, picPath: convertMD5ToCDNPath(digest) }];
      const end = Math.min(shown.length + frames, LONGEST);
      while (shown.length < end) shown.push(parts);
    }
    return shown;
  }

  /** Address of the background; empty without one. */
  get bgpath(): string {
    return this.bg && convertMD5ToCDNPath(this.bg);
  }

  createBGSprite(onLost?: () => void): HostElement | null {
    return this.bg ? host.SALSprite(this.bgpath, null, onLost) : null;
  }
}
