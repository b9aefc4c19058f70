import { pause } from '../writer/flow';
import type { Material } from '../writer/Material';
import { closeScene, type Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import { group, label, picture, type Widget } from '../writer/widgets';

/** More than any screen shows of a scene. */
export const ALL = { x: -400, y: -200, w: 1900, h: 2850 };

/** What all apps have in common: the arrow, and the sound of a tap. */
export interface AppFrame {
  back: Material;
  tap: Material;
}

/** An app over the home screen: it comes up, and the arrow leads back. Answers what shows it. */
export function appScreen(
  scene: Scene,
  { back, tap }: AppFrame,
  { title, ground }: { title: string; ground: string },
  ...content: Widget[]
): Part[] {
  const arrow = group({ x: 50, y: 90, w: 120, h: 120 }, picture(back));
  const page = group(
    { w: 1100, h: 2400, opacity: 0 },
    group({ ...ALL, color: ground }),
    label(title, { x: 200, y: 112, w: 700, size: 56, align: 'center' }),
    ...content,
    arrow,
  );
  arrow.whenTapped(sound(tap), page.fadeTo(0, 180), page.zoomTo(0.9, 180), pause(0.18), closeScene());
  scene.shows(page);
  return [page.fadeTo(1, 180), page.zoomTo(1, 300, { from: 0.9 })];
}
