/** A command of a story at work; the interpreter drives each of them alike. */
export interface Command {
  /** Runs once. True ends the step: `finish` is first asked in the next frame. */
  // biome-ignore lint/suspicious/noConfusingVoidType: most commands have nothing to answer
  init(): boolean | void;
  /** Whether the story may go on; may be asked twice in one frame. */
  finish(): boolean;
  /** One frame of waiting. */
  update?(): void;
  /** What it waits for has come, or won't: the next event may begin. */
  skip?(): void;
}
