const FRAMES = 60;

/** A number on its way to another one, which it reaches after about a second. */
export class ProgressAnimVo {
  currentNum = 0;
  step = 0;

  constructor(
    readonly startNum = 0,
    readonly endNum = 0,
  ) {
    this.init();
  }

  get isEnd(): boolean {
    return this.currentNum === this.endNum;
  }

  init(): void {
    this.currentNum = this.startNum;
    this.step = (this.endNum - this.startNum) / FRAMES;
  }

  /** One frame on; answers the whole number to show. */
  getNextNum(): number {
    const { step, endNum } = this;
    const next = this.currentNum + step;
    this.currentNum = step > 0 ? Math.min(next, endNum) : Math.max(next, endNum);
    return Math.ceil(this.currentNum);
  }
}
