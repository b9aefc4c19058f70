/** Empties every own field of an object that is done for, so that nothing it held is kept alive through it. */
export function releashProp(record: object): void {
  const fields = record as Record<string, unknown>;
  for (const name of Object.keys(fields)) fields[name] = null;
}
