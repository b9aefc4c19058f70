type Log = Record<string, unknown>;

const KEPT = ['error', 'warn'];

/**
 * A host that brings a console of its own gets a quiet engine: only errors and warnings are written. The host may
 * open the log with `__$openConsole` and close it again with `__$closeConsole`.
 */
export function quietLog(): void {
  const own = windowInfo.console as Log | undefined;
  if (!own) return;
  silence(own);
  const scope = globalThis as unknown as Log;
  const log = console as unknown as Log;
  const whole = { ...log };
  const close = () => silence(log, KEPT);
  scope.cloneConsole = whole;
  scope.__$closeConsole = close;
  scope.__$openConsole = () => Object.assign(log, whole);
  close();
}

function silence(log: Log, except: string[] = []): void {
  for (const [name, write] of Object.entries(log)) {
    if (typeof write === 'function' && !except.includes(name)) log[name] = () => {};
  }
}
