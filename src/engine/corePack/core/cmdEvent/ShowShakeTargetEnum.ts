/** The parts of the scene that a shake can take along. */
export const ShowShakeTargetEnum = {
  BACKGROUND: 0,
  FOREGROUND: 1,
  TEXT: 2,
  BUST_ROLE: 3,
  LEFT_ROLE: 4,
  MID_ROLE: 5,
  RIGHT_ROLE: 6,
  /** The main character's portrait. */
  KUANG: 7,
  /** No view answers it. */
  DIFF_TEXT: 8,
  /** The text alone, without the picture of an illustration. */
  THIS_TEXT: 9,
  /** The picture of an illustration. */
  CG: 10,
} as const;
