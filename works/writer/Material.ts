import type { FileEntry } from '../../src/engine/corePack/file/fileItems';

/** What a file is used for. The key of a file begins with it: that's how readers know where to look the key up. */
export type MaterialKind =
  'bgImg' | 'fgImg' | 'roleImg' | 'cg' | 'bgMusic' | 'bgEffect' | 'bgVoice' | 'bubbleExp';

const SOUNDS: ReadonlySet<MaterialKind> = new Set(['bgMusic', 'bgEffect', 'bgVoice']);
const ROLE_SIZES = ['f', 's', 'm', 'l', 'xl'];

/** A picture or sound of a work. A role's picture has one file for each mood. */
export class Material {
  readonly isSound: boolean;

  constructor(
    readonly key: string,
    readonly kind: MaterialKind,
    /** File names in the work's own folder. */
    readonly files: readonly string[],
  ) {
    this.isSound = SOUNDS.has(kind);
  }

  /** How the work's file map names it; `folder` is where the work is published. */
  entry(folder: string): FileEntry {
    // Players add the width behind the whole name of a bubble themselves.
    const paths = this.files.map(
      file => folder + (this.kind === 'bubbleExp' ? file : this.publishedName(file)),
    );
    if (this.isSound) return { audio_name: this.files[0], audio_url: paths[0] };
    if (this.kind !== 'roleImg') return { image_info_url: paths[0] };
    const details = ROLE_SIZES.flatMap(size => paths.map((path, mood) => [`${size}_0_${mood}`, path]));
    return { image_info_url: paths[0], details: Object.fromEntries(details) };
  }

  /** The name of a file as it's published; players put the width that they want in place of 1080. */
  publishedName(file: string, width = 1080): string {
    if (this.isSound) return file;
    const dot = this.kind === 'bubbleExp' ? file.length : file.lastIndexOf('.');
    return `${file.slice(0, dot)}_${width}${file.slice(dot)}`;
  }
}
