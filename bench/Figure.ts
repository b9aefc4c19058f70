/** One figure of the benchmark: measured side by side with something known, in one run. */
export interface Figure {
  name: string;
  value: number;
  /** The most that it may be. */
  bound: number;
  /** Only where the figure isn't a ratio. */
  unit?: string;
}

export function describe({ name, value, bound, unit = '' }: Figure): string {
  const verdict = value <= bound ? 'holds' : 'falls short';
  return `${name}: ${value.toFixed(2)}${unit} (at most ${bound}${unit}) ${verdict}`;
}

/** The middle of the quicker half: what else the machine had to do shows in the slower one. */
export function typical(times: number[]): number {
  return [...times].sort((a, b) => a - b)[Math.floor(times.length / 4)];
}

/** The middle of ratios whose two sides were measured one right after the other. */
export function median(ratios: number[]): number {
  return [...ratios].sort((a, b) => a - b)[Math.floor(ratios.length / 2)];
}
