import { ScriptCode } from '../../../codec/ScriptCode';
import type {
  ChildPlot,
  CorePath,
  Drawing,
  Telling,
  WayChapter,
  WayChoice,
} from '../corePack/core/rebuild/readerPath';
import type { StoreForm } from '../corePack/data/BaseDataStore';

/** Stands in the path for the jump that left a chapter. */
export const JUMP_CHAPTER = 'jumpChapter';

/** What the path says of a branch; nothing where the reader himself chooses. */
export function diffTypeOf(code: number): string | undefined {
  if (code === ScriptCode.SHOW_TEXT_DIFF) return undefined;
  return code === ScriptCode.WHILE_EVENT ? 'while' : 'compareIf';
}

/**
 * Where a chapter stands in the reader's path, and with that whose child it is. A chapter that was jumped to is the last
 * entry; a child chapter stands in the record of the chapter from which the reader entered it.
 */
export class PathPlace {
  private constructor(
    private readonly _entry: WayChapter,
    /** The chapter from which this one was entered; none for a chapter by itself. */
    readonly parent: PathPlace | null = null,
    /** The record of that. */
    readonly plot: ChildPlot | null = null,
  ) {}

  /** The chapter that was jumped to last; none right after a jump. */
  static top(way?: CorePath | null): PathPlace | null {
    const entry = way?.at(-1);
    return entry ? new PathPlace(entry) : null;
  }

  /** The place of the chapter that is read; none when the path doesn't lead into it. */
  static of(way: CorePath | null | undefined, chapterId: string): PathPlace | null {
    let found: PathPlace | null = null;
    for (let place = PathPlace.top(way); place; place = place._openChild) {
      if (place.chapterId === String(chapterId)) found = place;
    }
    return found;
  }

  /** Saves may have it as a number. */
  get chapterId(): string {
    return String(this._record.chapterId);
  }

  /** The chapters around this one, the nearest first. */
  get ancestors(): PathPlace[] {
    return this.parent ? [this.parent, ...this.parent.ancestors] : [];
  }

  /** What the reader has chosen here, in order. */
  get choices(): WayChoice[] {
    return (this.plot ? this.plot.way : this._entry.value) ?? [];
  }

  set choices(choices: WayChoice[]) {
    if (this.plot) this.plot.way = choices;
    else this._entry.value = choices;
  }

  /** The child chapters that were entered from here, in order. */
  get children(): PathPlace[] {
    return this._plots.map(plot => new PathPlace(this._entry, this, plot));
  }

  /** An entry that says nothing of its chapter. */
  get isEmpty(): boolean {
    const { parent, choices, _plots: plots, told, drawn, knownBefore } = this;
    return !parent && !knownBefore && [choices, plots, told, drawn].every(({ length }) => length === 0);
  }

  /** The tellings here and in the child chapters that have played on the same screen; those of one node in their order. */
  get told(): Telling[] {
    const before = this.choices.flatMap(({ round }) => round?.told ?? []);
    const linked = this.children.filter(({ plot }) => plot!.isIndependent);
    return [...before, ...(this._record.told ?? []), ...linked.flatMap(child => child.told)];
  }

  /** The chapter on whose screen this one plays, maybe its own. */
  get screenOwner(): PathPlace {
    return this.parent && this.plot!.isIndependent ? this.parent.screenOwner : this;
  }

  tell(sid: string, values: Telling['values']): void {
    this._record.told ??= [];
    this._record.told.push({ sid, values, choicesBefore: this.choices.length });
  }

  /** How pictures were changed here. */
  get drawn(): readonly Drawing[] {
    return this._record.drawn ?? [];
  }

  draw(drawing: Omit<Drawing, 'choicesBefore'>): void {
    const { sid, at } = drawing;
    const others = this.drawn.filter(each => each.sid !== sid || each.at !== at);
    this._record.drawn = [...others, { ...drawing, choicesBefore: this.choices.length }];
  }

  /** What the story knew when the reader came here. */
  get knownBefore(): StoreForm | undefined {
    return this._record.knownBefore;
  }

  set knownBefore(values: StoreForm | undefined) {
    this._record.knownBefore = values;
  }

  /** The child chapters that have played on this one's screen: what they told may still be there. */
  get linked(): string[] {
    const before = this.choices.flatMap(({ round }) => round?.linked ?? []);
    const entered = this.children.flatMap(child => [
      ...(child.plot!.isIndependent ? [child.chapterId] : []),
      ...child.linked,
    ]);
    return [...new Set([...before, ...entered])];
  }

  /** The child chapter that was entered at a node. */
  childAt(jumpSid: string): PathPlace | null {
    return this.children.find(({ plot }) => plot!.parentCurSid === jumpSid) ?? null;
  }

  /** What was chosen at a node of a chapter that was entered from here. */
  childChoiceAt(sid: string): WayChoice | undefined {
    for (const child of this.children) {
      const choice = child.choices.find(each => each.sid === sid) ?? child.childChoiceAt(sid);
      if (choice) return choice;
    }
    return undefined;
  }

  /** The last child chapter is the one that is read. Entered once more, it begins without its earlier choices. */
  enter(plot: Pick<ChildPlot, 'parentCurSid' | 'isIndependent' | 'chapterId'>): void {
    for (const child of this.children) child._forgetPage();
    const others = this._plots.filter(({ parentCurSid }) => parentCurSid !== plot.parentCurSid);
    this._plots = [...others, { way: null, ...plot, choicesBefore: this.choices.length, isOver: false }];
  }

  /** Takes back the choices after the first ones, and what was told, drawn and entered after them. */
  goBackTo(count: number): void {
    const isBefore = ({ choicesBefore = 0 }: Pick<ChildPlot, 'choicesBefore'>) => choicesBefore <= count;
    this.choices = this.choices.slice(0, count);
    const told = this._record.told?.filter(isBefore);
    this._record.told = told?.length ? told : undefined;
    if (this._record.drawn) this._record.drawn = this.drawn.filter(isBefore);
    if (this._plots.length > 0) this._plots = this._plots.filter(isBefore);
  }

  /** The reader, who was in another place, comes back from here to the same pages. */
  keepPages(left: PathPlace | null): void {
    const pages = [left, ...(left?.ancestors ?? [])].flatMap(place => place?.plot ?? []);
    for (const { plot } of [this, ...this.ancestors]) {
      const page = pages.find(({ parentCurSid }) => parentCurSid === plot?.parentCurSid);
      if (plot && page) plot.pastChoices = page.pastChoices;
    }
  }

  /** Keeps the way alone: the chapter's screen isn't needed any more. */
  forgetScreen(): void {
    delete this._record.told;
    delete this._record.drawn;
    delete this._record.knownBefore;
    for (const choice of this.choices) delete choice.round;
    delete this.plot?.pastChoices;
    for (const child of this.children) child.forgetScreen();
  }

  /** The reader stands here again, after so many choices: all that came later is taken back, around this chapter too. */
  returnTo(count: number): void {
    this.goBackTo(count);
    const { parent, plot } = this;
    if (!parent || !plot) return;
    plot.isOver = false;
    parent._plots = parent._plots.slice(0, parent._plots.indexOf(plot) + 1);
    parent.returnTo(plot.choicesBefore ?? parent.choices.length);
  }

  /** The reader stands here again as he did before these nodes, the last ones of his way through this chapter. */
  goBackBefore(nodes: ReadonlySet<string>): void {
    const at = this.choices.findIndex(({ sid }) => sid === JUMP_CHAPTER || nodes.has(sid));
    if (at >= 0) this.returnTo(at);
    const isBefore = ({ sid }: { sid: string }) => !nodes.has(sid);
    const told = this._record.told?.filter(isBefore);
    this._record.told = told?.length ? told : undefined;
    if (this._record.drawn) this._record.drawn = this.drawn.filter(isBefore);
    const plots = this._plots.filter(({ parentCurSid }) => !nodes.has(parentCurSid));
    if (plots.length < this._plots.length) this._plots = plots;
  }

  /** Takes back what was chosen last, if that was at this node, and where it has led. */
  forgetNode(sid: string): void {
    const choices = this.choices.filter(choice => choice.sid !== JUMP_CHAPTER);
    if (choices.at(-1)?.sid === sid) choices.pop();
    if (choices.length < this.choices.length) this.choices = choices;
    const plots = this._plots.filter(({ parentCurSid }) => parentCurSid !== sid);
    if (plots.length < this._plots.length) this._plots = plots;
  }

  /** Nobody is led back into the chapter any more. */
  private _forgetPage(): void {
    delete this.plot!.pastChoices;
    for (const child of this.children) child._forgetPage();
  }

  private get _record(): ChildPlot | WayChapter {
    return this.plot ?? this._entry;
  }

  private get _plots(): ChildPlot[] {
    return this._record.childPlot ?? [];
  }

  private set _plots(plots: ChildPlot[]) {
    this._record.childPlot = plots.length > 0 ? plots : undefined;
  }

  /** Where it isn't known which child chapters are over, the chapter that is asked for tells. */
  private get _openChild(): PathPlace | null {
    const last = this.children.at(-1);
    return last && !last.plot!.isOver ? last : null;
  }
}
