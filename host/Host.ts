import { accountApi } from './api/accountApi';
import { deviceApi } from './api/deviceApi';
import { sceneApi } from './api/sceneApi';
import { serviceApi } from './api/serviceApi';
import { soundApi } from './api/soundApi';
import { textApi } from './api/textApi';
import { timeApi } from './api/timeApi';
import { touchApi } from './api/touchApi';
import { videoApi } from './api/videoApi';
import type { HostApi } from './HostApi';
import type { Machine } from './Machine';
import type { CanvasElement } from './scene/CanvasElement';
import { Painter } from './scene/Painter';
import { PictureStore } from './scene/PictureStore';
import { GlyphStore } from './text/GlyphStore';
import { ActionRunner } from './time/ActionRunner';
import { TouchDispatcher } from './touch/TouchDispatcher';
import { WheelDrag } from './touch/WheelDrag';

/** One running host: the parts that its functions share, and the functions themselves. */
export class Host {
  readonly pictures: PictureStore;
  /** What texts are drawn from; each renderer has it in its `prerender` runner. */
  readonly glyphs: GlyphStore;
  readonly painter: Painter;
  readonly touches = new TouchDispatcher();
  readonly wheel = new WheelDrag();
  readonly canvases: CanvasElement[] = [];
  /** Elements that go on by themselves, one step for each frame. */
  readonly moving = new Set<{ step(): void }>();
  readonly api: HostApi;
  private readonly _stopFrames: () => void;

  /** A host that can draw at once. One made by `new` begins to draw a few turns later; nothing else differs. */
  static async create(machine: Machine, actions?: ActionRunner): Promise<Host> {
    const host = new Host(machine, actions);
    await host.painter.ready;
    return host;
  }

  constructor(
    readonly machine: Machine,
    readonly actions = new ActionRunner(),
  ) {
    this.pictures = new PictureStore(machine);
    this.glyphs = new GlyphStore(machine);
    this.painter = new Painter(machine, this.glyphs);
    this.api = {
      ...sceneApi(this),
      ...textApi(this),
      ...touchApi(this),
      ...timeApi(this),
      ...soundApi(this),
      ...videoApi(this),
      ...serviceApi(this),
      ...deviceApi(this),
      ...accountApi(this),
    };
    this._stopFrames = machine.clock.onFrame(() => this._frame());
  }

  /** Puts the functions on the global object, where the players look for them. */
  install(target: object = globalThis): void {
    Object.assign(target, this.api);
  }

  /** Ends the frames and frees the canvases. */
  dispose(): void {
    this._stopFrames();
    for (const canvas of [...this.canvases]) canvas.destroy();
    this.painter.destroy();
  }

  /** Actions and the wheel move first, so that a player sees this frame's positions; then each canvas calls it and draws. */
  private _frame(): void {
    const now = this.machine.clock.now();
    this.actions.step(now);
    this.wheel.step(now);
    for (const canvas of [...this.canvases]) canvas.frame(now);
  }
}
