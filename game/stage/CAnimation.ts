import type { DAnimation } from '../data/DAnimation';
import type { DoafData } from '../data/DoafData';
import { ODisplayObject } from '../display/ODisplayObject';
import { rt } from '../runtime/globals';
import { type HostElement, host } from '../runtime/host';

/** How an action plays: once, again and again, or while somebody speaks. */
const AGAIN = 1;
const SPEAKING = 2;

/** An action of the animation, and the speaker with whom it moves. */
interface PlayingAction {
  readonly element: HostElement;
  followName: string;
}

/** The keys under which an animation may be kept: the first one is that of the old format. */
export function animationKeys(path: string): [old: string, present: string] {
  const key = path.toLowerCase();
  return [`${key}x`, key];
}

/** A loaded animation, by its path in the work. */
export function animationAt(path: string): DAnimation | DoafData | undefined {
  const [old, present] = animationKeys(path);
  return rt.tv.oaf2Data.get(old) ?? rt.tv.oaf2Data.get(present);
}

/** A moving picture on a layer of the stage: some actions of an animation, each playing in its own way. */
export class CAnimation extends ODisplayObject {
  readonly kind = 'CAnimation';
  /** As the story names it; empty until something is shown. */
  path = '';
  followName = '';
  actionList: number[] = [];
  typeList: number[] = [];
  animationList: PlayingAction[] = [];

  constructor(width: number, height: number) {
    super();
    this.width = width;
    this.height = height;
    this.element = host.SALShowContainer(width, height);
  }

  /** Actions are texts: "number,way of playing". */
  loadData(path: string, actions: string[], followName: string, isRestore = false): void {
    const data = actions.length ? animationAt(path) : undefined;
    if (!data) return;
    this.path = path;
    const background = data.createBGSprite();
    if (background) host.SAL_addElement(this.element, background);
    this.buildAnimation(data, actions, followName, isRestore);
  }

  /** Takes up a new list of actions. Those that stay go on where they are. */
  buildAnimation(
    data: DAnimation | DoafData,
    actions: string[],
    followName: string,
    isRestore = false,
  ): void {
    this.followName = rt.utils.madeString(followName);
    const wanted = actions.map(text => text.split(',').map(part => Number.parseInt(part, 10)));
    this._keepOnly(wanted.map(([action]) => action));
    for (const [action, type] of wanted) {
      const at = this.actionList.indexOf(action);
      if (at < 0) this._add(data, action, type);
      else this._change(at, type);
      if (isRestore && type !== AGAIN) this._play(this.actionList.indexOf(action), false);
    }
    this.pauseFollowNameAnimation(this.followName);
  }

  private _keepOnly(actions: number[]): void {
    for (let at = this.actionList.length - 1; at >= 0; at--) {
      if (actions.includes(this.actionList[at])) continue;
      host.SAL_destroyElement(this.animationList[at].element);
      for (const list of [this.actionList, this.typeList, this.animationList]) list.splice(at, 1);
    }
  }

  private _add(data: DAnimation | DoafData, action: number, type: number): void {
    const { MaxWidth: width, MaxHeight: height } = data;
    const loop = type === SPEAKING ? AGAIN : type;
    const description = { width, height, loop, frames: data.getActionData(action) };
    const element = host.SALAnimation(JSON.stringify(description));
    host.SAL_setElementIndex(this.element, element, action);
    this.actionList.push(action);
    this.typeList.push(type);
    this.animationList.push({ element, followName: type === SPEAKING ? this.followName : '' });
  }

  private _change(at: number, type: number): void {
    this.animationList[at].followName = this.followName;
    if (this.typeList[at] === type) return;
    this.typeList[at] = type;
    host.SAL_resetElement(this.animationList[at].element, { playType: type });
    // It may have been waiting for its speaker.
    this._play(at, true);
  }

  private _play(at: number, isPlaying: boolean): void {
    host.SAL_setAnimationPlay(this.animationList[at].element, isPlaying);
  }

  pauseFollowNameAnimation(name: string): void {
    if (this.followName) for (const at of this._followers(name)) this._play(at, false);
  }

  runFollowNameAnimation(name: string): void {
    for (const at of this._followers(name)) this._play(at, true);
  }

  /** 0 lets the followers of a speaker end where they lead, 1 repeats them. */
  setAnimationType(name: string, type: number): void {
    for (const at of this._followers(name)) {
      host.SAL_resetElement(this.animationList[at].element, { playType: type });
    }
  }

  private _followers(name: string): number[] {
    return [...this.animationList.keys()].filter(
      at => this.typeList[at] === SPEAKING && this.animationList[at].followName === name,
    );
  }

  getSaveType(): { actType: number; actIndex: number }[] {
    return this.actionList.map((actIndex, at) => ({ actType: this.typeList[at], actIndex }));
  }

  override dispose(): void {
    super.dispose();
    this.actionList = [];
    this.typeList = [];
    this.animationList = [];
  }
}
