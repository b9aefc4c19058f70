import type { stopSpeedRead } from './input';
import type { backToMainMenu, exitGame } from './start';

/** Functions of higher files that lower ones call; filled when the player is brought up. Imports types only. */
export interface Higher {
  backToMainMenu: typeof backToMainMenu;
  exitGame: typeof exitGame;
  stopSpeedRead: typeof stopSpeedRead;
}

export const higher = {} as Higher;
