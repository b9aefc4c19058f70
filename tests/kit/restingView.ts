import { AnimationElement } from '../../host/scene/AnimationElement';
import type { GameReader } from './game/GameReader';

/** How an animation plays. */
const AGAIN = 1;

/** What a reader of the older player has before him when nothing moves: it's the same each time he comes there. */
export function restingView({ stage, rt }: GameReader): Buffer {
  const { weather, TextChoice, viewport } = rt.tv.canvas;
  const { x, y } = viewport;
  // A screen may have opened in the middle of a shake, which moves the scene by chance.
  viewport.setPosition(0, 0);
  // Snow falls by chance, time runs, and what repeats itself may have begun later.
  stage.host.api.SAL_setElementVisible(weather, false);
  TextChoice.updateTimeBar(1, 1);
  for (const moving of stage.host.moving) if (moving instanceof AnimationElement) beginAnew(moving);
  const view = Buffer.from(stage.pixels());
  stage.host.api.SAL_setElementVisible(weather, true);
  viewport.setPosition(x, y);
  return view;
}

function beginAnew(animation: AnimationElement): void {
  const parts = animation as unknown as { _playType: number; _at: number; _show(): void };
  if (parts._playType !== AGAIN) return;
  parts._at = 0;
  parts._show();
}
