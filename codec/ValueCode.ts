/** The numbers by which chapters and scenes name changes of a value. */
export const ChangeCode = { ADD: 0, TAKE: 1, TIMES: 2, DIVIDE: 3, SET: 4, REMAINDER: 10 } as const;

/** The numbers by which their conditions name comparisons. */
export const ComparisonCode = {
  ABOVE: 5,
  AT_LEAST: 6,
  BELOW: 7,
  AT_MOST: 8,
  IS: 9,
  BOTH: 11,
  EITHER: 12,
  IS_NOT: 13,
} as const;

export type Change = (typeof ChangeCode)[keyof typeof ChangeCode];
export type Comparison = (typeof ComparisonCode)[keyof typeof ComparisonCode];
