/** A call that is made later, with what was known when it was planned. */
export class NextTask {
  private readonly _arguments: unknown[];

  constructor(
    private readonly _call: (...args: never[]) => void,
    private readonly _receiver: unknown,
    ...args: unknown[]
  ) {
    this._arguments = args;
  }

  run(): void {
    this._call.apply(this._receiver, this._arguments as never[]);
  }
}
