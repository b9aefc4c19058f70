import type { Point } from '../../../root/LDisplayObject';
import { PublicWatch } from '../../../root/PublicWatch';
import type { BaseCore } from '../BaseCore';
import { ExButtonViewMgr } from './ExButtonViewMgr';

interface Heard {
  /** Options begin to come in; with their height in screen pixels, the top margin added. */
  begin?(height: number): void;
  /** At every frame while they come in; with their places in fractions of the screen, from the first one on. */
  move?(places: readonly Point[]): void;
  /** They leave; with the time that it takes in milliseconds. */
  leave?(time: number): void;
}

/** What a scene hears of the options of its own core: while chapters change, another core may show some, too. */
export class OptionsWatch {
  private readonly _watchers: readonly (readonly [name: string, listener: (...notice: never[]) => void])[];

  constructor(core: BaseCore | null | undefined, heard: Heard) {
    const own = (listener: (argument: never) => void) => (argument: never, sender: BaseCore) => {
      if (sender === core) listener(argument);
    };
    this._watchers = [
      [ExButtonViewMgr.EX_BUTTON_MOVE_ANIMATION_START, own(height => heard.begin?.(height))],
      [ExButtonViewMgr.EX_BUTTON_MOVE_ANIMATION, own(places => heard.move?.(places))],
      [ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, own(time => heard.leave?.(time))],
    ];
    for (const [name, listener] of this._watchers) PublicWatch.instance.observe.watch(name, listener);
  }

  end(): void {
    for (const [name, listener] of this._watchers) PublicWatch.instance.observe.removeWatch(name, listener);
  }
}
