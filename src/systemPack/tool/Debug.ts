/** A place to look into scripts while working on the package; it prints nothing. */
export function Debug(..._values: unknown[]): void {}
