import type { LoadAssets } from '../loading/LoadAssets';
import type { SAddictionPrevention } from '../overlays/SAddictionPrevention';
import type { SBGM } from '../screens/SBGM';
import type { SCG } from '../screens/SCG';
import type { SCUI } from '../screens/SCUI';
import type { SMenu } from '../screens/SMenu';
import type { SReplay } from '../screens/SReplay';
import type { SSavefile } from '../screens/SSavefile';
import type { SStart } from '../screens/SStart';
import type { SSystem } from '../screens/SSystem';
import type { STitle } from '../screens/STitle';
import type { TempSCG } from '../screens/TempSCG';
import type { SGameMall } from '../shop/SGameMall';
import type { SGameNewMall } from '../shop/SGameNewMall';
import type { ShopScreen } from '../shop/ShopScreen';
import type { SGame } from './SGame';

/** What can stand in `rt.tv.scene`: the running story, or a screen that has taken its place. */
export interface Scene {
  /** The class name, by which others tell scenes apart without importing them. */
  readonly kind: string;
  /** True from the moment the screen waits for its pictures until the loader has called `init`. */
  waits?: boolean;
  /** Builds the screen once its pictures are there. */
  init?(): void;
  /** One frame, 60 a second. */
  update(): void;
  /** Somebody else reads: shows what is his. */
  readerChanged?(): void;
  /** Takes the screen away, and lets the scene follow that the reader expects behind it. */
  dispose(): void;
  /** Takes the screen away and leaves it to the caller which scene follows; screens without it have `dispose` alone. */
  release?(): void;
  /** Closes what has been opened over the screen; answers whether there was anything. */
  stepBack?(): boolean;
  /** Fades the screen out over a number of frames, and then leaves it if asked to. */
  fadeScene?(frames?: number, isExit?: boolean, breakButtonEvent?: boolean): void;
}

/** The classes of the scenes. They lead to one another in a ring, so each is made through this table. */
interface SceneClasses {
  LoadAssets: typeof LoadAssets;
  SAddictionPrevention: typeof SAddictionPrevention;
  SBGM: typeof SBGM;
  SCG: typeof SCG;
  SCUI: typeof SCUI;
  SGame: typeof SGame;
  SGameMall: typeof SGameMall;
  SGameNewMall: typeof SGameNewMall;
  SMenu: typeof SMenu;
  SReplay: typeof SReplay;
  SSavefile: typeof SSavefile;
  SStart: typeof SStart;
  SSystem: typeof SSystem;
  STitle: typeof STitle;
  TempSCG: typeof TempSCG;
}

/** Filled when the player is brought up. */
export const scenes = {} as SceneClasses;

/** The present scene, when it is one of the class named. */
export function sceneOf<K extends keyof SceneClasses>(
  scene: Scene | null | undefined,
  kind: K,
): InstanceType<SceneClasses[K]> | undefined {
  return scene?.kind === kind ? (scene as InstanceType<SceneClasses[K]>) : undefined;
}

/** The present scene, when it is one of the two shops. */
export function shopOf(scene: Scene | null | undefined): ShopScreen | undefined {
  return sceneOf(scene, 'SGameNewMall') ?? sceneOf(scene, 'SGameMall');
}

/** Takes a scene away for another that the caller puts in its place. */
export function leaveScene(scene: Scene): void {
  if (scene.release) scene.release();
  else scene.dispose();
}
