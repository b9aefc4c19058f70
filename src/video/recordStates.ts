/** The state of the present film. */
export const VideoRecordStatusEnum = {
  RECORDING: 0,
  /** No film is open. */
  RECORDEND: 1,
  /** Paused. */
  RECORDSTOP: 2,
} as const;
export type VideoRecordStatusEnum = (typeof VideoRecordStatusEnum)[keyof typeof VideoRecordStatusEnum];

/** What is recorded. */
export const VideoRecordMode = {
  RECORDALL: 0,
  RECORD_ONE_NODE: 1,
  RECORD_BEFORE_NODE: 2,
} as const;
export type VideoRecordMode = (typeof VideoRecordMode)[keyof typeof VideoRecordMode];
