import { type Findings, listed } from './Findings';

/** A part of a story, as far as its ways go. Works of both players are looked at as these. */
export interface Step {
  /** How the author finds it: a line in quotes, or the word that stands there. */
  name: string;
  /** Where a loop stands in the author's file, as it's told before a mistake. */
  line?: string;
  /** The reader sees something new or has something to do, or the story rests. */
  takesTime?: boolean;
  /** Of these lists one is told. */
  branches?: readonly (readonly Step[])[];
  /** The list is told again and again: until it's left, or until it's enough. */
  loop?: 'endless' | 'limited';
  /** Leaves so many of the loops around it. */
  leaves?: number;
  /**
   * The numbers by which it's decided which list is told, whether the loop goes on, or whether the jump is made. Without
   * them that may be decided anew each time, or not at all.
   */
  asksFor?: readonly string[];
  /** The numbers that are others behind it. */
  changes?: readonly string[] | 'any';
  /** The chapters that may follow. */
  leadsTo?: readonly number[];
  /** The story never goes on behind it. */
  isLast?: boolean;
  /** Here the whole story may end. */
  isEnd?: boolean;
}

export interface StoryPart {
  id: number;
  name: string;
  steps: readonly Step[];
  /** Readers come here without a jump. */
  isEntrance?: boolean;
  /** At its end the story goes on where it was. */
  isDetour?: boolean;
}

/** How a list of steps may be left: at its end, and by leaving so many loops. */
interface Exits {
  goesOn: boolean;
  loops: ReadonlySet<number>;
}

const isDeep = (steps: readonly Step[], test: (step: Step) => unknown): boolean =>
  steps.some(step => test(step) || step.branches?.some(branch => isDeep(branch, test)));

const leadsSomewhere = ({ leadsTo = [], isEnd }: Step) => isEnd || leadsTo.length > 0;

/** All ways out of a loop with these steps, as the steps that decide whether it's taken, from the outermost on. */
const waysOut = (steps: readonly Step[], depth = 0): Step[][] =>
  steps.flatMap(step => {
    const { leaves = 0, branches = [], loop, asksFor } = step;
    if (leaves > depth) return [[]];
    // Whoever comes back from a detour is still in the loop.
    if (leadsSomewhere(step) && step.changes !== 'any') return [asksFor ? [step] : []];
    const inner = branches.flatMap(branch => waysOut(branch, depth + (loop ? 1 : 0)));
    return inner.map(deciding => [step, ...deciding]);
  });

/** Whether a loop has one way out alone, which is taken at once or never: nothing within the loop changes what decides. */
function isLeftAtOnceOrNever(loop: Step): boolean {
  const steps = loop.branches!.flat();
  const [deciding, ...others] = [...(loop.asksFor ? [[loop]] : []), ...waysOut(steps)];
  if (!deciding || deciding.length === 0 || others.length > 0) return false;
  const mayChange = (numbers: readonly string[]) =>
    isDeep(
      steps,
      ({ changes = [] }) => changes === 'any' || changes.some(number => numbers.includes(number)),
    );
  return deciding.every(step => {
    const { asksFor } = step;
    // What asks for nothing is told in any case.
    return asksFor && (asksFor.length > 0 || step === loop) && !mayChange(asksFor);
  });
}

/** The first line that is told there. */
const firstLineOf = (steps: readonly Step[]): string | undefined => {
  for (const { name, branches = [] } of steps) {
    const line = name.startsWith('"') ? name : firstLineOf(branches.flat());
    if (line) return line;
  }
  return undefined;
};

/** Follows all ways through a story, and tells of those that end in nothing. */
export class Ways {
  /** Parts whose last step can be passed. */
  private readonly _open = new Set<StoryPart>();
  /** Where parts lead, as far as that was asked: works may have thousands of them. */
  private readonly _next = new Map<StoryPart, readonly StoryPart[]>();

  constructor(
    private readonly _parts: readonly StoryPart[],
    private readonly _findings: Findings,
    /** Something may end the story wherever it is. */
    private readonly _mayEndAnywhere = false,
  ) {}

  follow(): void {
    for (const part of this._parts) if (this._exitsOf(part.steps, part.name, 0).goesOn) this._open.add(part);
    // What can't be read may have been meant to lead anywhere.
    if (!this._findings.mayWork) return;
    const reached = this._reached();
    this._findLost(reached);
    if (!this._mayEndAnywhere) this._findCircles(reached);
  }

  private _exitsOf(steps: readonly Step[], where: string, depth: number): Exits {
    const loops = new Set<number>();
    for (const [at, step] of steps.entries()) {
      const exits = this._exitsOfStep(step, where, depth);
      for (const count of exits.loops) loops.add(count);
      if (exits.goesOn) continue;
      const next = steps[at + 1];
      if (next) {
        this._findings.isOdd(
          `in "${where}" nobody ever reads what stands behind ${step.name}, from ${next.name} on. ` +
            'Put it before that, or into a chapter of its own.',
        );
      }
      return { goesOn: false, loops };
    }
    return { goesOn: true, loops };
  }

  private _exitsOfStep(step: Step, where: string, depth: number): Exits {
    const { leaves, branches, loop, isLast = false } = step;
    if (leaves !== undefined) {
      if (leaves > depth)
        this._findings.cantWork(
          `In "${where}" leaveLoop() stands outside of a loop. Take it away, or put it into one.`,
        );
      return { goesOn: leaves > depth, loops: new Set([leaves]) };
    }
    if (!branches) return { goesOn: !isLast, loops: new Set() };
    const ways = branches.map(branch => this._exitsOf(branch, where, depth + (loop ? 1 : 0)));
    const loops = new Set(ways.flatMap(way => [...way.loops]));
    if (!loop) return { goesOn: ways.some(({ goesOn }) => goesOn), loops };
    if (isLeftAtOnceOrNever(step)) this._findStuck(step, where);
    const outer = new Set([...loops].map(count => count - 1).filter(count => count > 0));
    if (loop === 'limited') return { goesOn: true, loops: outer };
    if (loops.size === 0 && !isDeep(branches.flat(), leadsSomewhere)) this._findEndless(step, where);
    return { goesOn: loops.has(1), loops: outer };
  }

  private _findEndless({ line = '', branches = [] }: Step, where: string): void {
    if (!isDeep(branches.flat(), ({ takesTime }) => takesTime)) {
      this._findings.cantWork(
        `${line}In "${where}" the story stands still for good: ` +
          'in repeatForever(...) there is no line, no leaveLoop() and no goTo.',
      );
    } else if (!this._mayEndAnywhere) {
      this._findings.isOdd(
        `${line}in "${where}" nobody gets out of repeatForever(...): it needs a leaveLoop() or a goTo somewhere.`,
      );
    }
  }

  private _findStuck({ line = '', branches = [] }: Step, where: string): void {
    const first = firstLineOf(branches.flat());
    const told =
      `${line}"${where}" has a loop${first ? ` around ${first}` : ''} that never ends: ` +
      'nothing within it changes what its condition asks for.';
    if (!isDeep(branches.flat(), ({ takesTime }) => takesTime)) this._findings.cantWork(told);
    else if (!this._mayEndAnywhere) this._findings.isOdd(told);
  }

  private _leadsTo(part: StoryPart): readonly StoryPart[] {
    const known = this._next.get(part);
    if (known) return known;
    const ids = new Set<number>();
    isDeep(part.steps, ({ leadsTo = [] }) => {
      for (const id of leadsTo) ids.add(id);
    });
    const next = this._parts.filter(({ id }) => ids.has(id));
    this._next.set(part, next);
    return next;
  }

  private _reached(): Set<StoryPart> {
    const reached = new Set(this._parts.filter(({ isEntrance }) => isEntrance));
    for (const part of reached) for (const next of this._leadsTo(part)) reached.add(next);
    return reached;
  }

  private _findLost(reached: ReadonlySet<StoryPart>): void {
    const lost = this._parts.filter(part => !reached.has(part));
    for (const part of lost) {
      const others = lost.filter(other => other !== part && this._leadsTo(other).includes(part));
      this._findings.isOdd(
        others.length > 0
          ? `nobody ever comes to "${part.name}": only ${listed(others.map(({ name }) => name))} leads there, where nobody comes either.`
          : `nobody ever comes to "${part.name}": it needs a goTo somewhere that leads there.`,
      );
    }
  }

  /** Chapters that lead to each other alone. */
  private _findCircles(reached: ReadonlySet<StoryPart>): void {
    const mayEnd = new Set(
      this._parts.filter(
        part => (this._open.has(part) && !part.isDetour) || isDeep(part.steps, ({ isEnd }) => isEnd),
      ),
    );
    for (let size = -1; size !== mayEnd.size; ) {
      size = mayEnd.size;
      for (const part of this._parts)
        if (this._leadsTo(part).some(next => mayEnd.has(next))) mayEnd.add(part);
    }
    const circle = [...reached].filter(part => !part.isDetour && !mayEnd.has(part));
    // What leads into an endless loop has been told of there.
    if (circle.length === 0 || !circle.every(part => this._leadsTo(part).length > 0)) return;
    this._findings.isOdd(
      `whoever comes to ${listed(circle.map(({ name }) => name))} never comes to an end: no way leads out of there.`,
    );
  }
}
