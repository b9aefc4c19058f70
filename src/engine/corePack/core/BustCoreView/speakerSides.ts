/** Where a bust speaker stands. */
export const Side = { LEFT: 0, RIGHT: 1 } as const;
export type Side = (typeof Side)[keyof typeof Side];

/** Lines say 0 for the left side; whatever else they say is the right one. */
export const sideOf = ({ status }: { status?: number | null }): Side =>
  Number(status ?? 0) === 0 ? Side.LEFT : Side.RIGHT;
