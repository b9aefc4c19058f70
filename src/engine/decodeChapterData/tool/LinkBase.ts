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
  /** The loop of which a round ends when the story goes on from here to `nextSid`. */
  endsRoundOf: string | null = null;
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

  /** Marks the links with which a round of this loop ends. */
  markRoundEnds(): void {
    for (const body of this.children ?? []) endRound(body.at(-1), this.sid);
  }

  /** Leads a break to the node that follows its loop. */
  leaveLoop(sid: string | null): void {
    this._nextSid = sid;
  }
}

function leadBreaks(options: LinkBase[][], sid: string | null): void {
  for (const link of breaksOf(options)) link.leaveLoop(sid);
}

/** The breaks of a loop inside belong to that one. */
function breaksOf(options: LinkBase[][]): LinkBase[] {
  return options.flat().flatMap(link => {
    if (link.isBreak) return link;
    return link.children && !link.isWhile ? breaksOf(link.children) : [];
  });
}

/** A loop at the end of the body ends the round when it's left, by a break too. */
function endRound(last: LinkBase | undefined, loopSid: string): void {
  if (!last || last.isBreak) return;
  last.endsRoundOf = loopSid;
  if (last.isWhile) for (const link of breaksOf(last.children ?? [])) link.endsRoundOf = loopSid;
  else for (const option of last.children ?? []) endRound(option.at(-1), loopSid);
}
