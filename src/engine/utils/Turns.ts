type Step = (next: () => void) => void;

/** Steps that don't overlap: each begins when the one before has called its `next`, which may take a while. */
export class Turns {
  private readonly _steps: Step[] = [];

  take(step: Step): void {
    if (this._steps.push(step) === 1) this._begin();
  }

  private _begin(): void {
    this._steps[0]?.(() => {
      this._steps.shift();
      this._begin();
    });
  }
}
