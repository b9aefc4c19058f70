import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { ParseGameView } from './ParseGameView';

/** Milliseconds in which stories change, fades and all. */
const SLOW = 2500;

/**
 * Another core on its way to the stage: a start, a load or a chapter change. There is one at a time, and the story
 * stands still meanwhile. Once it's given up it makes no core and writes nothing any more.
 */
export class StoryChange {
  private static _current?: StoryChange;
  /** What takes back the questions of those that have failed. */
  private static _left: (() => void)[] = [];

  private _isGivenUp = false;
  private readonly _pause = ParseGameView.parseGameView();
  /** The network indicator tells of a story that takes its time. */
  private readonly _slowTimer = SALInterface.SAL_setTimeout(
    () => upper.networkMgr?.sendSlowNetWork(this._pause.id, 1),
    SLOW,
  );
  private readonly _undo: (() => void)[] = [];

  /** The change under way. */
  static get current(): StoryChange | undefined {
    return StoryChange._current;
  }

  /** Whoever wants another story now doesn't want the one any more that was still coming. */
  static begin(): StoryChange {
    StoryChange.giveUp();
    StoryChange._current = new StoryChange();
    return StoryChange._current;
  }

  /** What may stay until the reader wants another story. */
  static untilNext(takeBack: () => void): void {
    StoryChange._left.push(takeBack);
  }

  /** Gives up the change under way, if there is one. */
  static giveUp(): void {
    for (const takeBack of StoryChange._left.splice(0)) takeBack();
    const change = StoryChange._current;
    if (!change) return;
    change._isGivenUp = true;
    change.end();
    for (const undo of change._undo) undo();
  }

  /** What the change must wait for. Once it's given up, its next step never comes. */
  wait<T>(pending: PromiseLike<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      pending.then(
        value => {
          if (!this._isGivenUp) resolve(value);
        },
        reason => {
          if (!this._isGivenUp) reject(reason);
        },
      );
    });
  }

  /** What else is to be done when the change is given up. */
  whenGivenUp(undo: () => void): void {
    this._undo.push(undo);
  }

  /** The story goes on: with the new core, or with the old one when no new one can be had. */
  end(): void {
    ParseGameView.resumeGameView(this._pause);
    SALInterface.SAL_clearTimeout(this._slowTimer);
    upper.networkMgr?.sendSlowNetWork(this._pause.id, 0);
    if (StoryChange._current === this) StoryChange._current = undefined;
  }
}
