import { StoryCode } from '../../../codec/StoryCode';
import { ByteWriter } from './ByteWriter';

/** A picture of "Graphics/Oafs/" within a frame. */
export interface AnimationPart {
  picture: string;
  x?: number;
  y?: number;
  /** Percent. */
  scale?: number;
  angle?: number;
  opacity?: number;
  mirror?: boolean;
  depth?: number;
}

/** Each frame is shown for a sixtieth of a second; `null` shows nothing. */
export type Frame = readonly AnimationPart[] | null;

export interface AnimationSettings {
  width: number;
  height: number;
  /** A picture of "Graphics/Oafs/" that stays behind all frames. */
  background?: string;
  actions: Readonly<Record<string, readonly Frame[]>>;
}

const MIRRORED = 2;
const SOLID = 255;

/** Moving pictures in a file of their own. */
export interface Animation {
  /** The command that shows it, and the file as it's named there, below "Graphics/". */
  readonly code: number;
  readonly file: string;
  readonly actionNames: readonly string[];
  /** What it's made of, in "Graphics/Oafs/". */
  readonly pictures: readonly string[];
  /** The file's own path. */
  readonly path: string;
  readonly content: Uint8Array;
}

/** An animation whose frames are made of several pictures, each placed, scaled, turned and faded. */
export class PartAnimation implements Animation {
  readonly code = StoryCode.ANIMATION;
  readonly file: string;
  readonly actionNames: readonly string[];

  constructor(
    readonly name: string,
    private readonly _settings: AnimationSettings,
  ) {
    this.file = `Oafs/${name}.oaf2`;
    this.actionNames = Object.keys(_settings.actions);
  }

  get pictures(): string[] {
    const { background, actions } = this._settings;
    const parts = Object.values(actions).flatMap(frames => frames.flatMap(frame => frame ?? []));
    return [...(background ? [background] : []), ...parts.map(({ picture }) => picture)];
  }

  get path(): string {
    return `Graphics/${this.file}`;
  }

  get content(): Uint8Array {
    const { width, height, background = '', actions } = this._settings;
    return (
      new ByteWriter()
        .mark('OAF2.0')
        // Pairs of a name and a value that describe the file.
        .int(0)
        .text(this.name)
        .int(width, height)
        .text(background)
        // Place, size, scale, angle, opacity and mirror of the background; then the place in the authoring tool.
        .int(0, 0, width, height, 100, 100, 0, SOLID, 0)
        .int(0, 0)
        .text('', '')
        .list(Object.entries(actions), (action, [name, frames]) =>
          action
            .text(name)
            .int(SOLID)
            .list(['Pictures'], (layer, title) => layer.text(title))
            .text('', '')
            .list(frames, (frame, parts) => frame.list(parts ?? [], writePart)),
        ).content
    );
  }
}

/** The picture's own size stands in the file for the authoring tool alone. */
const OWN_SIZE = 0;

function writePart(writer: ByteWriter, part: AnimationPart): void {
  const { picture, depth = 0, x = 0, y = 0, scale = 100, angle = 0, opacity = SOLID, mirror = false } = part;
  writer
    .text(picture)
    .int(depth, x, y, OWN_SIZE, OWN_SIZE, scale, scale, angle, opacity, mirror ? MIRRORED : 0)
    .text('', '', '');
}

/** A whole picture, and for how many sixtieths of a second it's shown. */
export type Still = readonly [picture: string, frames: number];

/** An animation of the first kind: whole pictures one after the other, which the file names by their digests. */
export class PictureAnimation implements Animation {
  readonly code = StoryCode.OLD_ANIMATION;
  readonly file: string;
  readonly actionNames: readonly string[];

  constructor(
    readonly name: string,
    private readonly _actions: Readonly<Record<string, readonly Still[]>>,
    /** The digest of a picture by its name in "Graphics/Oafs/". */
    private readonly _digestOf: (picture: string) => string,
    private readonly _background?: string,
  ) {
    this.file = `Oafs/${name}.oaf`;
    this.actionNames = Object.keys(_actions);
  }

  get pictures(): string[] {
    return [...new Set(Object.values(this._actions).flatMap(stills => stills.map(([name]) => name)))];
  }

  get path(): string {
    return `Graphics/${this.file}x`;
  }

  get content(): Uint8Array {
    const { pictures } = this;
    return new ByteWriter()
      .mark('OAF1.0')
      .int(0)
      .text(this.name)
      .text(this._background ? this._digestOf(this._background) : '')
      .list(Object.entries(this._actions), (action, [name, stills]) =>
        action
          .text(name)
          .list(stills, (still, [picture, time]) => still.int(time, pictures.indexOf(picture))),
      )
      .list(pictures, (writer, picture) => writer.text(this._digestOf(picture))).content;
  }
}
