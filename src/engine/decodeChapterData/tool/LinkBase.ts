export type FrameType = 'KeyFrame' | 'CommonFrame';

/** Where a node stands in its chapter: what follows it, what its options are, and what a walk keeps of it. */
export class LinkBase {
  readonly sid: string;
  /** One list for each option of a branch; absent on every other node. */
  children?: LinkBase[][];
  /** At a key frame the walk keeps the whole screen, elsewhere only what the node itself adds. */
  frameType: FrameType = 'CommonFrame';
  /** A key frame that readers may be led back to. */
  isShow = false;
  isWhile = false;
  isBreak = false;
  /** The node from which the story came to this one. */
  selection: string | null = null;
  private _nextSid: string | null = null;

  constructor(sid: string) {
    this.sid = sid;
  }

  getChildAt(option: number): LinkBase[] {
    this.children ??= [];
    this.children[option] ??= [];
    return this.children[option];
  }

  /** The node that follows when no option is taken; none where the chapter ends. */
  get nextSid(): string | null {
    return this._nextSid;
  }

  /** The ends of a branch's options lead to the same node. */
  set nextSid(sid: string | null) {
    // A break leads out of its loop, wherever it stands.
    if (this.isBreak) return;
    this._nextSid = sid;
    if (!this.children) return;
    for (const option of this.children) {
      if (option.length > 0) option[option.length - 1].nextSid = sid;
    }
    if (!this.isWhile) return;
    leadBreaks(this.children, sid);
    this.resetWhileChild(this.children);
  }

  /** Nobody is led back into a loop: how often it had run wouldn't be known. */
  resetWhileChild(options: LinkBase[][]): void {
    for (const link of options.flat()) {
      link.isShow = false;
      if (link.children) this.resetWhileChild(link.children);
    }
  }

  /** Leads a break to the node that follows its loop. */
  leaveLoop(sid: string | null): void {
    this._nextSid = sid;
  }
}

/** The breaks of a loop inside belong to that one. */
function leadBreaks(options: LinkBase[][], sid: string | null): void {
  for (const link of options.flat()) {
    if (link.isBreak) link.leaveLoop(sid);
    else if (link.children && !link.isWhile) leadBreaks(link.children, sid);
  }
}
