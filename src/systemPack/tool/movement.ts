import { Ease } from '../../engine/root/Ease';
import type { TweenProps } from '../../engine/root/TweenEvent';
import { TweenObjEvent } from '../../engine/root/TweenObjEvent';
import { UIBaseView } from '../middleWidget/UIBaseView';
import { SystemTween } from './SystemTween';
import { SystemTweenMgr } from './SystemTweenMgr';

/** A change of a widget that a script has started, which goes on by itself. */
export interface Movement {
  to: TweenProps;
  /** The same in the units of attributes: so it reaches the widget at last, and its saves. */
  attributes: TweenProps;
  /** Milliseconds. */
  duration: number;
  /** Starts fast and ends softly; otherwise it's as fast all the way. */
  isSoft?: boolean;
  /** Of one that comes back from a save: where it had begun, and how long ago. */
  from?: TweenProps;
  time?: number;
}

/** Changes properties at once, and notes them for saves: not all of them are attributes. */
export function put(widget: UIBaseView, properties: TweenProps): void {
  for (const change of Object.entries(properties)) {
    widget.setProperty(...change);
    widget.dispatch(UIBaseView.DEPEND_DATA_CHANGE, change);
  }
}

export function move(widget: UIBaseView, movement: Movement): void {
  const { to, attributes, duration, isSoft, from, time } = movement;
  const drop = () => SystemTween.removeTween(widget);
  widget.once('remove_from_stage', drop);
  Object.assign(widget, from);
  const tween = SystemTween.get(widget)
    .to(to, duration, isSoft ? Ease.cubicOut : Ease.normal)
    .call(() => {
      widget.removeEventListener('remove_from_stage', drop);
      widget.setAttributes(attributes);
    });
  tween.movement = movement;
  if (time) tween.update(time);
}

/** Those that are under way. */
export function movementsOf(widget: UIBaseView): Movement[] {
  return SystemTweenMgr.tweensOf(widget).flatMap(({ movement, eventArr: [step] }) => {
    const progress = step instanceof TweenObjEvent && step.progress;
    return movement && progress ? { ...movement, ...progress } : [];
  });
}
