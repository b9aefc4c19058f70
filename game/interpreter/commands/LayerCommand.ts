import { rt } from '../../runtime/globals';
import type { StageLayer } from '../../stage/CMain';
import { EventCommand } from './EventCommand';

/** How an event wants a layer to lie. */
interface LayerLook {
  x: number;
  y: number;
  /** Factors. */
  scaleX: number;
  scaleY: number;
  /** 0 to 1. */
  alpha: number;
  mirror: boolean;
}

/** A command on the layer of the stage that its first argument numbers. */
export abstract class LayerCommand extends EventCommand {
  /** Numbers that no layer can have are passed over. */
  init(): void {
    const depth = this._int(0);
    if (depth >= 0) this._begin(depth);
  }

  protected abstract _begin(depth: number): void;

  protected get _look(): LayerLook {
    const { Argv } = this.data;
    const isNamed = Argv[2] === '1';
    const place = (at: number) => (isNamed ? rt.tv.system.vars.getVar(Argv[at]) : this._int(at));
    const part = (at: number, whole: number) => Number.parseFloat(Argv[at]) / whole;
    return {
      x: place(3),
      y: place(4),
      scaleX: part(5, 100),
      scaleY: part(6, 100),
      alpha: part(7, 255),
      mirror: Argv[8] === '1',
    };
  }

  protected _apply(layer: StageLayer): void {
    const { x, y, scaleX, scaleY, alpha, mirror } = this._look;
    layer.setMirror(mirror);
    layer.setPosition(x, y);
    layer.setAlpha(alpha);
    layer.setScale(scaleX, scaleY);
  }

  /** What it shows, which the story may name by one of its strings. */
  protected get _path(): string {
    const { Argv } = this.data;
    if (Argv[11] !== '1') return `Graphics/${Argv[1]}`;
    return `Graphics/Other/${rt.utils.madeString(rt.tv.system.string.getVar(Argv[12]))}`;
  }
}
