/** Moves, fades, zooms and turns elements over time, on the host's clock. */
export class ActionRunner {
  /** Brings every running action to this moment. */
  step(_now: number): void {
    throw new Error('not built yet');
  }
}
