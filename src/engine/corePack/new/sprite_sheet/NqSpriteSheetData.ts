/** Where a small picture lies in its sheet, and in the box that it had before its empty edges were cut off. */
export interface SheetFrame {
  x: number;
  y: number;
  w: number;
  h: number;
  offX: number;
  offY: number;
  sourceW: number;
  sourceH: number;
}

export interface FrameTable {
  /** The picture's file name. */
  file?: string;
  frames: Record<string, SheetFrame | undefined>;
}

/** One picture that holds many small ones, each under a name. */
export class NqSpriteSheetData {
  /** 1 once the frame table is there. */
  status = 0;
  data: FrameTable = { frames: {} };

  constructor(
    readonly name: string,
    readonly src: string,
  ) {}

  init(table: FrameTable): void {
    this.data = table;
  }

  getSheetInfo(frameName: string): SheetFrame | null {
    return this.data.frames[frameName] ?? null;
  }
}
