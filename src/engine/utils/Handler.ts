// biome-ignore lint/suspicious/noExplicitAny: each callback has arguments of its own
export type Callback = (...args: any[]) => unknown;

/** A callback with its receiver and, if wanted, an argument of its own. */
export class Handler {
  constructor(
    public caller: unknown,
    public callBack: Callback | null,
    public args?: unknown,
    public once = false,
  ) {}

  /** Hands over the run's arguments first, then the stored ones, each as one value and only where present. */
  run(runArgs?: unknown): unknown {
    if (!this.callBack) return undefined;
    const values = [runArgs, this.args].filter(value => value != null);
    const result = this.callBack.apply(this.caller, values);
    if (this.once) this.clear();
    return result;
  }

  clear(): void {
    this.caller = null;
    this.callBack = null;
    this.args = undefined;
  }
}
