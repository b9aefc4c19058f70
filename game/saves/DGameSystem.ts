import { DGameString } from './DGameString';
import { DGameVariables } from './DGameVariables';
import { saveFile } from './saveFile';
import { saveOther } from './saveOther';
import { saveReplay } from './saveReplay';

/** What a story remembers, and how the reader wants it told. */
export class DGameSystem {
  /** Lines go on by themselves. */
  autoRun = false;
  /** The story hurries on. */
  quickRun = false;
  readonly vars = new DGameVariables(0);
  /** Values that outlive a playthrough. */
  readonly varsEx = new DGameVariables(1);
  readonly string = new DGameString();
  /** The player fills the screen. */
  recorder = false;
  readonly replay = new saveReplay();
  readonly other = new saveOther();
  readonly rwFile = new saveFile();

  constructor() {
    this.varsEx.loadExData();
  }

  /** For a new playthrough. */
  clear(): void {
    this.quickRun = false;
    this.vars.clearData();
    this.string.clearData();
  }
}
