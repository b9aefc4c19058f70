import type { FileEntry } from '../../src/engine/corePack/file/fileItems';
import { type CloseUp, type CloseUps, closeUpOf } from './closeUps';
import { needText } from './needText';

/** What a file is used for. The key of a file begins with it: that's how readers know where to look the key up. */
export type MaterialKind = PictureKind | SoundKind;
export type PictureKind = 'bgImg' | 'fgImg' | 'roleImg' | 'cg' | 'bubbleExp';
export type SoundKind = 'bgMusic' | 'bgEffect' | 'bgVoice';

export type Picture = Material<PictureKind>;
export type Sound = Material<SoundKind>;

const SOUNDS: ReadonlySet<MaterialKind> = new Set<SoundKind>(['bgMusic', 'bgEffect', 'bgVoice']);
const ROLE_SIZES = ['f', 's', 'm', 'l', 'xl'];

/** A picture or sound of a work. A role's picture has one file for each mood. */
export class Material<Kind extends MaterialKind = MaterialKind> {
  readonly isSound: boolean;
  closeUps: CloseUps = {};

  constructor(
    readonly key: string,
    readonly kind: Kind,
    /** File names in the work's own folder. */
    readonly files: readonly string[],
  ) {
    this.isSound = SOUNDS.has(kind);
    for (const file of files) needText(file);
  }

  /** Says what is to be seen of a drawn figure where the whole is too large. All moods stand alike. */
  seenCloser(closeUps: CloseUps): this {
    this.closeUps = closeUps;
    return this;
  }

  /** How the work's file map names it; `folder` is where the work is published. */
  entry(folder: string): FileEntry {
    // Players add the width behind the whole name of a bubble themselves.
    const paths = this.files.map(
      file => folder + (this.kind === 'bubbleExp' ? file : this.publishedName(file)),
    );
    if (this.isSound) return { audio_name: this.files[0], audio_url: paths[0] };
    if (this.kind !== 'roleImg') return { image_info_url: paths[0] };
    const details = ROLE_SIZES.flatMap(size => {
      const closeUp = closeUpOf[size];
      const isCut = closeUp && this.closeUps[closeUp];
      return this.files.map((file, mood) => [
        `${size}_0_${mood}`,
        isCut ? folder + this.publishedName(closeUpName(file, closeUp)) : paths[mood],
      ]);
    });
    return { image_info_url: paths[0], details: Object.fromEntries(details) };
  }

  /** The name of a file as it's published; players put the width that they want in place of 1080. */
  publishedName(file: string, width = 1080): string {
    if (this.isSound) return file;
    const dot = this.kind === 'bubbleExp' ? file.length : file.lastIndexOf('.');
    return `${file.slice(0, dot)}_${width}${file.slice(dot)}`;
  }
}

export const closeUpName = (file: string, closeUp: CloseUp) => `${closeUp}-${file}`;
