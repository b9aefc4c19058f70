/*
 * Puts chosen actions of an animation into one container, each as a host element of its own.
 * loadData begins at once when the data is there; otherwise it keeps the request in _late, shows a
 * substitute picture, and _arrive begins when the file has come. Both ways lead through _begin to
 * buildAnimation, which also takes later changes of the list. Actions of the type SPEAKING are
 * then started and paused by the name of their speaker.
 */
import { animationAt } from '../data/AnimationFiles';
import type { DAnimation } from '../data/DAnimation';
import type { DoafData } from '../data/DoafData';
import { OBitmap } from '../display/OBitmap';
import { ODisplayObject } from '../display/ODisplayObject';
import { wantPicture } from '../runtime/awaitPictures';
import { rt } from '../runtime/globals';
import { type HostElement, host } from '../runtime/host';
import { int } from '../runtime/int';
import type { Wanted } from '../runtime/Wanted';
import { whenAll } from '../runtime/whenAll';

/** How an action plays: once, again and again, or while somebody speaks. */
const AGAIN = 1;
const SPEAKING = 2;

/** An action of the animation, and the speaker with whom it moves. */
interface PlayingAction {
  element: HostElement;
  /**
   * _change sets it whatever the type is, so a name alone doesn't make an action a follower;
   * _followers checks the type too.
   */
  followName: string;
  /**
   * Kept so that _renew can bring a remade element back into the same state.
   */
  isPlaying: boolean;
}

/** A moving picture on a layer of the stage: some actions of an animation, each playing in its own way. */
export class CAnimation extends ODisplayObject {
  readonly kind = 'CAnimation';
  /** As the story names it; empty until something is shown. */
  path = '';
  followName = '';
  /**
   * This list, typeList and animationList run in step: one index means the same action in all
   * three, so entries are added and removed together.
   */
  actionList: number[] = [];
  typeList: number[] = [];
  animationList: PlayingAction[] = [];
  private _data: DAnimation | DoafData | undefined;
  /** What it's to play when its file has come, and the picture that stands there until then. */
  private _late: { actions: readonly string[]; isRestore: boolean; picture: OBitmap } | undefined;
  private readonly _lost = new Set<Wanted>();

  constructor(width: number, height: number) {
    super();
    this.width = width;
    this.height = height;
    this.element = host.SALShowContainer(width, height);
  }

  /** Nothing for an animation that can't be had: the work lacks it, or its file is broken. */
  static of(path: string): CAnimation | undefined {
    const data = animationAt(path);
    if (data) return new CAnimation(data.MaxWidth, data.MaxHeight);
    // A file that's still on its way gives an animation of the game's size, which _arrive replaces
    // by the real one.
    const isComing = rt.tv.data.animations.isComing(path);
    return isComing ? new CAnimation(rt.gGameWidth, rt.gGameHeight) : undefined;
  }

  /** Actions are texts: "number,way of playing". */
  loadData(path: string, actions: string[], followName: string, isRestore = false, instead = ''): void {
    const data = animationAt(path);
    if (!actions.length || !(data ?? rt.tv.data.animations.isComing(path))) return;
    // Set before _wait, which waits for this path; _arrive looks the data up by it.
    this.path = path;
    if (data) this._begin(data, actions, followName, isRestore);
    else this._wait(actions, followName, isRestore, instead);
  }

  private _begin(
    data: DAnimation | DoafData,
    actions: readonly string[],
    followName: string,
    isRestore: boolean,
  ): void {
    this._data = data;
    this._addBackground(data);
    this.buildAnimation(actions, followName, isRestore);
  }

  private _wait(actions: readonly string[], followName: string, isRestore: boolean, instead: string): void {
    // _arrive goes on with this field, so a speaker that buildAnimation sets in the meantime is
    // the one that counts.
    this.followName = rt.utils.madeString(followName);
    const picture = new OBitmap(instead);
    host.SAL_addElement(this.element, picture.element);
    this._late = { actions, isRestore, picture };
    rt.tv.data.animations.await(this.path, () => this._arrive());
  }

  private _arrive(): void {
    const data = animationAt(this.path);
    // After leave there's no _late any more. When the file has brought no data, the substitute
    // picture stays.
    if (!this._late || !data) return;
    const { actions, isRestore, picture } = this._late;
    // From here on getSaveType answers from the lists and no longer from the request.
    this._late = undefined;
    picture.dispose();
    this.setSize(data.MaxWidth, data.MaxHeight);
    this._turnAgain();
    this._begin(data, actions, this.followName, isRestore);
  }

  /** The picture that stands there while the animation's file is missing. */
  get instead(): string {
    return this._late?.picture.url ?? '';
  }

  private _addBackground(data: DAnimation | DoafData): void {
    // When its picture was lost, this waits for it, then destroys this very sprite and makes
    // another from the same data.
    const background = data.createBGSprite(() =>
      this._want([data.bgpath], () => {
        host.SAL_destroyElement(background);
        this._addBackground(data);
      }),
    );
    if (background) host.SAL_addElement(this.element, background);
  }

  /** Takes up a new list of actions. Those that stay go on where they are. */
  buildAnimation(actions: readonly string[], followName: string, isRestore = false): void {
    this.followName = rt.utils.madeString(followName);
    // While the file is on its way only the request is replaced; the lists stay empty until _begin
    // comes back here with the data.
    if (this._late) Object.assign(this._late, { actions, isRestore });
    if (!this._data) return;
    const wanted = actions.map(fieldsOf);
    this._keepOnly(wanted.map(([action]) => action));
    for (const [action, type] of wanted) {
      // Places in the lists needn't be those in the request: with [0, 1] playing and "2,1" and
      // "1,2" wanted, action 1 stays and is at 0, and action 2 is added at 1.
      const at = this.actionList.indexOf(action);
      if (at < 0) this._add(action, type);
      else this._change(at, type);
      // After a load only actions that repeat go on by themselves.
      if (isRestore && type !== AGAIN) this._play(this.actionList.indexOf(action), false);
    }
    // Comes last, because _add and _change set actions going, followers too; those have to stand
    // until runFollowNameAnimation names their speaker.
    this.pauseFollowNameAnimation(this.followName);
  }

  private _keepOnly(actions: number[]): void {
    // Goes backwards, since each splice moves the later entries down by one.
    for (let at = this.actionList.length - 1; at >= 0; at--) {
      if (actions.includes(this.actionList[at])) continue;
      host.SAL_destroyElement(this.animationList[at].element);
      for (const list of [this.actionList, this.typeList, this.animationList]) list.splice(at, 1);
    }
  }

  private _add(action: number, type: number): void {
    this.actionList.push(action);
    this.typeList.push(type);
    const followName = type === SPEAKING ? this.followName : '';
    this.animationList.push({ element: this._makeElement(action, type), followName, isPlaying: true });
  }

  private _makeElement(action: number, type: number): HostElement {
    const { MaxWidth: width, MaxHeight: height } = this._data!;
    // An action with a speaker repeats for as long as it's allowed to play; the pausing is done
    // from outside.
    const loop = type === SPEAKING ? AGAIN : type;
    const frames = this._data!.getActionData(action);
    // An action without data, and frames without parts, add no pictures here.
    const pictures = frames?.flatMap(parts => parts?.map(part => part.picPath) ?? []) ?? [];
    const renew = () => this._want(pictures, () => this._renew(element));
    const element = host.SALAnimation(JSON.stringify({ width, height, loop, frames }), null, renew);
    // The action's number is its index in the container, so the order of the request doesn't
    // matter for it.
    host.SAL_setElementIndex(this.element, element, action);
    return element;
  }

  /** Some of its pictures had got lost. */
  private _renew(element: HostElement): void {
    const at = this.animationList.findIndex(playing => playing.element === element);
    // The action may have been dropped, or the animation left, while its pictures were coming.
    if (at < 0) return;
    host.SAL_destroyElement(element);
    this.animationList[at].element = this._makeElement(this.actionList[at], this.typeList[at]);
    // The new element would play even if the old one was waiting for its speaker.
    this._play(at, this.animationList[at].isPlaying);
  }

  private _want(pictures: readonly string[], come: () => void): void {
    const want = (picture: string, told: () => void) => this._lost.add(wantPicture(picture, told, true));
    whenAll(pictures.filter(Boolean), want, come);
  }

  private _change(at: number, type: number): void {
    // Also when the type stays the same, since the speaker may be another one now.
    this.animationList[at].followName = this.followName;
    // Without a change of type the element isn't touched and goes on from its present frame.
    if (this.typeList[at] === type) return;
    this.typeList[at] = type;
    host.SAL_resetElement(this.animationList[at].element, { playType: type });
    // It may have been waiting for its speaker.
    this._play(at, true);
  }

  private _play(at: number, isPlaying: boolean): void {
    this.animationList[at].isPlaying = isPlaying;
    host.SAL_setAnimationPlay(this.animationList[at].element, isPlaying);
  }

  /**
   * Without a speaker of its own the animation pauses nobody: "2,2" with an empty name just plays
   * on.
   */
  pauseFollowNameAnimation(name: string): void {
    if (this.followName) for (const at of this._followers(name)) this._play(at, false);
  }

  runFollowNameAnimation(name: string): void {
    for (const at of this._followers(name)) this._play(at, true);
  }

  /** 0 lets the followers of a speaker end where they lead, 1 repeats them. */
  setAnimationType(name: string, type: number): void {
    // typeList keeps SPEAKING, so that they're still found as followers and saved as such.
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
    if (!this._late) return this.actionList.map((actIndex, at) => ({ actType: this.typeList[at], actIndex }));
    // A save made before the file has come holds what was asked for, not the empty lists.
    return this._late.actions.map(fieldsOf).map(([actIndex, actType]) => ({ actType, actIndex }));
  }

  override leave(): void {
    super.leave();
    for (const wanted of this._lost) wanted.end();
    this._late?.picture.leave();
    this._late = undefined;
    // With the lists empty, a picture that still comes finds no element in _renew.
    this.actionList = [];
    this.typeList = [];
    this.animationList = [];
  }
}

/** "2,1" */
const fieldsOf = (action: string) => action.split(',').map(int);
