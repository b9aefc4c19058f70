/** How the engine reports a start that failed: by a line of the host's log, which has no levels. */
const FAILED_START = /^error \d/;

const browserConsole = console;
const note = (...values: unknown[]): void => browserConsole.debug(...values);

/** Takes the lines of the host's log: notes for engineers, which browsers show when asked for. */
export function logLine(line: string): void {
  if (FAILED_START.test(line)) browserConsole.error(line);
  else note(line);
}

/** Gives the engine the browser's console in place of its own, which knows no levels either. */
export function installPageConsole(): void {
  globalThis.console = Object.assign(Object.create(browserConsole), { log: note, info: note });
}
