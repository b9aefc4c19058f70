/** The switches of a build. */
export class Config {
  /** Frames that a line stays while the reader hurries on; with 0 it ends like any other. */
  speedUpDelay = 3;
  /** In pages and apps, where the platform's own shop keeps the reader's flowers. */
  isH5 = true;
  /** In a mini-game host, with an exit button. */
  isWX = false;
}

export const Configuration = new Config();
