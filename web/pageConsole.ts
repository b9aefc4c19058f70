/** How the engine reports a start that failed: by a line of the host's log, which has no levels. */
const FAILED_START = /^error \d/;

/** Milliseconds in which a line isn't said again: what is asked for until it comes fails with the same words. */
const REPEAT = 60_000;
/** Lines that are remembered. */
const MOST_LINES = 200;

/** When each line was said last. */
const said = new Map<string, number>();
const browserConsole = console;
const note = (...values: unknown[]): void => browserConsole.debug(...values);

/** Takes the lines of the host's log: notes for engineers, which browsers show when asked for. */
export function logLine(line: string): void {
  if (!isNews(line)) return;
  if (FAILED_START.test(line)) browserConsole.error(line);
  else note(line);
}

/** Gives the engine the browser's console in place of its own, which knows no levels either. */
export function installPageConsole(): void {
  globalThis.console = Object.assign(Object.create(browserConsole), { log: note, info: note });
}

function isNews(line: string): boolean {
  const now = Date.now();
  if (now - (said.get(line) ?? 0) < REPEAT) return false;
  if (said.size >= MOST_LINES) said.clear();
  said.set(line, now);
  return true;
}
