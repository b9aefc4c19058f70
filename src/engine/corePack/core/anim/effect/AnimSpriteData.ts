/** One style of tap effects: a sheet of frames, in rows, and how fast they follow. Sizes in the sheet's pixels. */
export interface AnimSpriteData {
  src: string;
  /** Frames in a row. */
  column: number;
  w: number;
  h: number;
  imageNum: number;
  /** Between neighbouring frames. */
  space: number;
  /** Frames per second. */
  frame_rate: number;
}
