/** What the player is run for. */
export const NqModel = {
  /** Ordinary reading. */
  NORMAL: 1000,
  /** Every branch is played by itself while a recorder takes it down. */
  RECORD: 1001,
} as const;

export type NqModel = (typeof NqModel)[keyof typeof NqModel];
