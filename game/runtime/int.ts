/** The whole number that a field of a file, a save or an answer begins with; NaN when it begins with none. */
export const int = (field: unknown): number => Number.parseInt(String(field), 10);
