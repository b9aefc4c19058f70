/** Where the story goes after a node. A link passes what it's told on to the links that end its options. */
export class LinkBase {
  readonly s_id: string;
  /** The link of the branch or loop in one of whose options this node stands. */
  parent: LinkBase | null;
  /** The links of each option, in order; for a loop, of its body. */
  child: LinkBase[][] = [];
  /** 1 on the last link of its list. */
  isLast: 0 | 1 = 0;
  isWhile = false;
  isBreak = false;
  /** Whether a loop's body ends here, so that the story goes back to its start or leaves the loop. */
  endsWhile = false;
  private _nextSid: string | null = null;
  private _whileSid: string | null = null;
  private _isWhileChild = false;

  constructor(sid: string, parent: LinkBase | null = null) {
    this.s_id = sid;
    this.parent = parent;
  }

  /** The node that follows; none where the story has nowhere to go. */
  get next_s_id(): string | null {
    return this._nextSid;
  }

  set next_s_id(sid: string | null) {
    // A break leads out of its loop, wherever it stands.
    if (this.isBreak) return;
    this._nextSid = sid;
    if (this.isWhile) {
      this.resetBreakEvent(this.child);
      this.resetWhileSid();
      return;
    }
    for (const option of this.child) {
      if (option.length > 0) option[option.length - 1].next_s_id = sid;
    }
  }

  /** On the links that end a loop's body: the node that follows the loop, if there is one. */
  get whileSid(): string | null {
    return this._whileSid;
  }

  set whileSid(sid: string | null) {
    this._whileSid = sid;
    this.endsWhile = true;
    for (const option of this.child) {
      if (option.length > 0) option[option.length - 1].whileSid = sid;
    }
  }

  /** Whether the node stands inside a loop, at any depth. */
  get isWhileChild(): boolean {
    return this._isWhileChild;
  }

  set isWhileChild(inside: boolean) {
    // What stands below was marked together with this link.
    if (this._isWhileChild === inside) return;
    this._isWhileChild = inside;
    for (const option of this.child) for (const link of option) link.isWhileChild = inside;
  }

  /** Leads the end of a loop's body back to its first node. */
  resetWhileChileNext(): void {
    for (const body of this.child) {
      if (body.length > 0) body[body.length - 1].next_s_id = body[0].s_id;
    }
  }

  /** Marks a loop's body and tells its end where the loop is left to. */
  resetWhileSid(): void {
    for (const body of this.child) {
      for (const link of body) link.isWhileChild = true;
      if (body.length > 0) body[body.length - 1].whileSid = this._nextSid;
    }
  }

  /** Gives the breaks among these links this loop's next node; breaks of a loop inside belong to that one. */
  resetBreakEvent(lists: LinkBase[][]): void {
    for (const list of lists) {
      for (const link of list) {
        if (link.isBreak) link.resetBreakNextSid(this._nextSid);
        else if (!link.isWhile) this.resetBreakEvent(link.child);
      }
    }
  }

  resetBreakNextSid(sid: string | null): void {
    this._nextSid = sid;
  }
}
