/** What is said on the bus of the ending pages. */
export const EndingStatic = {
  /** With an `EndingRequest`. */
  OPEN_VIEW: 'openView',
  /** The reader leaves the ending. */
  CLOSE_ALL: 'closeAll',
  /** With the number of pages that go; without one, the top page goes. */
  BACK_VIEW: 'backView',
  HIDE: 'hide',

  ViewType: {
    /** What the reader has reached. */
    EndingMainView: 1001,
    /** The way back to a choice, which the menu shows. */
    StoreBackView: 1002,
    /** The card for sharing an ending. */
    ShareView: 1003,
  },
} as const;
