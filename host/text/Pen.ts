/** A canvas context that letters are measured or drawn with. */
export class Pen {
  private _font = '';

  constructor(readonly context: CanvasRenderingContext2D) {}

  /** Setting a font costs more than a short text does, and the context's own field reads back in other words. */
  setFont(css: string): void {
    if (css === this._font) return;
    this._font = css;
    this.context.font = css;
  }

  static on(canvas: HTMLCanvasElement): Pen {
    const context = canvas.getContext('2d');
    if (!context) throw new Error('the canvas for texts has no 2D context');
    return new Pen(context);
  }
}
