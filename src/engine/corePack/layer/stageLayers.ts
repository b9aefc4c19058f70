import type { LDisplayObject } from '../../root/LDisplayObject';
import type { GestureEntry, WaitOperate } from '../core/cmdEvent/WaitOperate';
import type { SceneButtonSettings } from '../customUI/SceneButton';

/** The buttons, the menu and the value bar around the story. */
export interface ReadingHud extends LDisplayObject {
  initMenu(): void;
  showMenuView(): void;
  readonly isShowMenu: boolean;
  /** Whether the menu is open, which stops the story. */
  updateStatus(): boolean;
  initProgress(): void;
  isShowSceneButton(shown: boolean): void;
  initSceneButton(data?: SceneButtonSettings | null): void;
  clearSceneButtonData(): void;
}

/** Shows which gesture the story waits for, and waits for it. */
export interface GestureWait extends LDisplayObject {
  startRun(): void;
  showTips(gestures: GestureEntry[]): void;
  setCondition(command: WaitOperate): void;
  clearGifs(): void;
  stopRun(): void;
}

/** The layers that other parts of the player add to the stage. Bring-up fills this; one that's absent is left out. */
export const stageLayers: {
  waitOperator?: () => GestureWait;
  /** Covers the stage until the work's files are there. */
  loadingView?: () => LDisplayObject;
  customUIView?: () => ReadingHud;
} = {};
