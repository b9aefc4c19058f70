/** Takes debug output and drops it. */
export function Debug(..._values: unknown[]): void {}
