import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { VarCompare } from '../cmdEvent/VarCompare';

/** The conditions of a choice's options while they're tested: what they ask for may come from a server. */
export class OptionTests {
  /** Each as `isTrueResult` takes it, in the order of the options. */
  readonly results: Promise<(string | undefined)[]>;
  private readonly _tests: readonly VarCompare[];

  constructor({ core, data }: ShowTextDiff) {
    this._tests = data.map(option => new VarCompare(option, core));
    this.results = Promise.all(this._tests.map(test => test.init(core?.buttonDataStore)));
  }

  /** Called once per frame. */
  update(): void {
    for (const test of this._tests) test.update();
  }
}
