/** What a chapter is to its work. */
export const ChapterTypeEnum = {
  /** The work starts with it. */
  INIT: 0,
  NORMAL: 1,
  ENDING: 2,
  /** Entered from another chapter, which goes on when it ends. */
  CHILD: 3,
} as const;
