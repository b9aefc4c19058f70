import { fileListFato } from '../runtime/files';
import { type AnimationPart, type HostElement, host } from '../runtime/host';
import { type AnimationFrames, skipDescription, unchanged } from './animationFrames';
import type { OByteReader } from './OByteReader';

/** Files count mirrored sides the other way round. */
const HOST_MIRROR: Record<number, number | undefined> = { 1: 2, 2: 1 };

/** An animation that is put together from many small pictures, frame by frame. */
export class DAnimation {
  readonly load = true;
  readonly OfaName: string;
  /** Pixels. */
  readonly MaxWidth: number;
  readonly MaxHeight: number;
  /** Address of the background; empty without one. */
  readonly bgpath: string;
  /** Every picture that some action shows, once. */
  readonly picList: string[];
  private readonly _background: Background;
  private readonly _actions: AnimationPart[][][];

  constructor(reader: OByteReader) {
    reader.read(6); // signature
    skipDescription(reader);
    this.OfaName = reader.readString();
    this.MaxWidth = reader.readInt32();
    this.MaxHeight = reader.readInt32();
    this.bgpath = addressOf(reader.readString());
    this._background = readBackground(reader);
    reader.readInt32(); // where the author's tool shows it
    reader.readInt32();
    reader.readString();
    reader.readString();
    this._actions = reader.readList(readAction);
    this.picList = [...new Set(this._actions.flat(2).map(part => part.picPath))];
  }

  /** One entry for each display frame; nothing for an action that there isn't. */
  getActionData(action: number): AnimationFrames | undefined {
    const addresses = new Map<string, string>();
    const address = (name: string) => {
      const known = addresses.get(name) ?? addressOf(name);
      addresses.set(name, known);
      return known;
    };
    return this._actions[action]?.map(parts =>
      parts.length ? parts.map(part => ({ ...part, picPath: address(part.picPath) })) : null,
    );
  }

  createBGSprite(onLost?: () => void): HostElement | null {
    if (!this.bgpath) return null;
    const { x, y, width, height, zoomX, zoomY, rotate, opacity, mirror } = this._background;
    const sprite = host.SALSprite(this.bgpath, null, onLost);
    host.SAL_setPosition(sprite, x, y);
    host.SAL_setElementSize(sprite, width, height);
    host.SAL_setElementScale(sprite, zoomX, zoomY);
    host.SAL_setElementMirrorType(sprite, mirror);
    host.SAL_setElementOpacity(sprite, opacity);
    host.SAL_setRotate(sprite, rotate, 0, 0);
    return sprite;
  }
}

type Background = ReturnType<typeof readBackground>;

function readBackground(reader: OByteReader) {
  return {
    x: reader.readInt32(),
    y: reader.readInt32(),
    width: reader.readInt32(),
    height: reader.readInt32(),
    zoomX: reader.readInt32() / 100,
    zoomY: reader.readInt32() / 100,
    rotate: reader.readInt32(),
    opacity: reader.readInt32() / 255,
    mirror: reader.readInt32(),
  };
}

function readAction(reader: OByteReader): AnimationPart[][] {
  reader.readString(); // name
  reader.readInt32(); // supports opacity
  reader.readList(each => each.readString()); // layers
  reader.readString();
  reader.readString();
  return reader.readList(frame => frame.readList(readPart));
}

function readPart(reader: OByteReader): AnimationPart {
  const part: AnimationPart = {
    ...unchanged,
    picPath: reader.readString(),
    depth: reader.readInt32(),
    posX: reader.readInt32(),
    posY: reader.readInt32(),
  };
  reader.readInt32(); // size, which is the picture's own
  reader.readInt32();
  part.zoomX = reader.readInt32() / 100;
  part.zoomY = reader.readInt32() / 100;
  part.rotate = reader.readInt32();
  part.opacity = reader.readInt32() / 255;
  const mirror = reader.readInt32();
  part.mirrorType = HOST_MIRROR[mirror] ?? mirror;
  for (let reserved = 0; reserved < 3; reserved++) reader.readString();
  return part;
}

function addressOf(name: string): string {
  return name && fileListFato(`Graphics/Oafs/${name}`);
}
