import { pause } from '../writer/flow';
import type { Picture, Sound } from '../writer/Material';
import { closeScene, type Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import { group, label, picture, type Widget } from '../writer/widgets';

/** More than any screen shows of a scene, also one that is wider than high. */
export const ALL = { x: -2000, y: -200, w: 5100, h: 2850 };

/** What all apps have in common. */
export interface AppFrame {
  /** The sound of a tap. */
  tap: Sound;
  /** The arrow that leads back; without one the app closes by what is done in it. */
  back?: Picture;
}

export interface AppLook {
  title: string;
  /** "#rrggbb" behind it. */
  ground: string;
}

/** The page of an app, which lies over the home screen. */
export class AppScreen {
  /** Shows it. */
  readonly comes: Part[];
  /** Closes it. */
  readonly goes: Part[];

  constructor(scene: Scene, { back, tap }: AppFrame, { title, ground }: AppLook, ...content: Widget[]) {
    const arrow = back && group({ x: 35, y: 75, w: 150, h: 150 }, picture(back, { x: 15, y: 15 }));
    const page = group(
      { w: 1100, h: 2400, opacity: 0 },
      group({ ...ALL, color: ground }),
      label(title, { x: 200, y: 112, w: 700, size: 56, align: 'center' }),
      ...content,
      ...(arrow ? [arrow] : []),
    );
    this.comes = [page.fadeTo(1, 180), page.zoomTo(1, 300, { from: 0.9 })];
    this.goes = [page.fadeTo(0, 180), page.zoomTo(0.9, 180), pause(0.18), closeScene()];
    arrow?.whenTapped(sound(tap), ...this.goes);
    scene.shows(page);
  }
}
