import type { ODisplayObject } from '../display/ODisplayObject';
import { rt } from '../runtime/globals';
import type { StageLayer } from './CMain';

/** How a picture lies while nobody speaks. */
export type PictureState = Pick<ODisplayObject, 'x' | 'y' | 'scale_x' | 'scale_y' | 'alpha'>;

/** Layers on which people stand. */
const FIRST = 3;
const LAST = 21;

const NEARER = 1.15;
const STEP_MS = 5;

/** The speaker of a line steps forward, and back when it ends. */
export class SpeakerStep {
  /** What the end of the line sets back, by layer. */
  before: (PictureState | undefined)[] = [];
  isForward = false;
  /** A speaker whom nothing sets back, for he stands where people don't. */
  enlarged: { depth: number; before: PictureState } | undefined;
  private _people: (StageLayer | undefined)[] = [];
  private _speaker: { layer: StageLayer; depth: number; forward: PictureState } | undefined;

  forward(depth: number): void {
    const { GamePictrue } = rt.tv.canvas;
    this.isForward = true;
    this._people = GamePictrue.slice(0, LAST + 1);
    this.before = this._people.map((layer, at) => (layer && at >= FIRST ? stateOf(layer) : undefined));
    const layer = GamePictrue[depth];
    if (!layer) return;
    if (!this.before[depth]) this.enlarged = { depth, before: stateOf(layer) };
    const { x, y, width, height } = layer;
    const growth = (NEARER - 1) / 2;
    layer.setAlpha(1);
    layer.scaleTo(NEARER, NEARER, STEP_MS);
    layer.moveTo(x - width * growth, y - height * growth, STEP_MS);
    this._speaker = { layer, depth, forward: stateOf(layer) };
  }

  /** Sets back everybody who is still there. */
  back(): void {
    for (const depth of this._people.keys()) this._setBack(depth);
    this.forget();
  }

  /** The story has left the line: only a speaker whom nothing has moved since steps back. */
  leave(): void {
    if (!this.isForward) return;
    const { layer, depth, forward } = this._speaker ?? {};
    if (layer && forward && isAt(layer, forward)) this._setBack(depth ?? 0);
    this.forget();
  }

  private _setBack(depth: number): void {
    const state = this.before[depth];
    const layer = rt.tv.canvas.GamePictrue[depth];
    if (!state || !layer || layer !== this._people[depth]) return;
    layer.setPosition(state.x, state.y);
    layer.setScale(state.scale_x, state.scale_y);
    layer.setAlpha(state.alpha);
  }

  forget(): void {
    this.isForward = false;
    this.before = [];
    this._people = [];
    this._speaker = undefined;
  }
}

function stateOf({ x, y, scale_x, scale_y, alpha }: StageLayer): PictureState {
  return { x, y, scale_x, scale_y, alpha };
}

function isAt(layer: StageLayer, { x, y, scale_x, scale_y, alpha }: PictureState): boolean {
  const { scale_x: across, scale_y: down } = layer;
  return layer.x === x && layer.y === y && across === scale_x && down === scale_y && layer.alpha === alpha;
}
