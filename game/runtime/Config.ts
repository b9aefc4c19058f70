/** The switches of a build. */
export class Config {
  /** Frames that a line stays while the reader hurries on; with 0 it ends like any other. */
  speedUpDelay = 3;
  /** The stage's button for adverts that bring flowers. */
  isGetFlowerAd = false;
  /** In pages and apps, where the platform's own shop keeps the reader's flowers. */
  isH5 = true;
  /** Two builds for mini-game hosts, with an exit button and payments of their own. */
  isWX = false;
  isTT = false;
}

export const Configuration = new Config();
