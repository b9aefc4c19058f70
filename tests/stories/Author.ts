/*
 * Makes up whole stories from a seed, as pieces of source text with lists of further phrases
 * between them. write chooses the chapters and their settings, _passage fills each with moments,
 * and _part picks a line, a detour or a structure that calls _passage again one level deeper.
 * Every choice is drawn from the one sequence of Chance, so adding, dropping or reordering a draw
 * changes the stories that known seeds stand for.
 */
import { Chance } from './Chance';
import { condition, everywhere, happenings, requirements, shownValue } from './everywhere';
import { modes, type StoryMode } from './modes';
import type { Phrase, Story, StoryChapter } from './Story';
import { systemScenes } from './systemScenes';

/** How many moments a chapter and a list in it have, and how deep lists lie within lists. */
const MOST_MOMENTS = 5;
const MOST_INSIDE = 3;
const DEEPEST = 2;
const PLACES = ['harbour', 'wood', 'hill'] as const;
const DETOURS = ['cave', 'well', 'attic'] as const;

const MORE_OPTIONS = ['3)', '4)', '5)', '6)', '7)', '8)'];

/** Of the work's own. */
const SCENES = ['booth', 'chart'] as const;

/** Writes stories; the same one for the same seed. */
export class Author extends Chance {
  /** All chapters are told in one of these modes. */
  constructor(
    seed: number,
    private readonly _modes: readonly StoryMode[] = modes,
  ) {
    super(seed);
  }

  /** What somebody says or reads aloud: now and then with a value of the story in it. */
  newLine(): string {
    // The plus belongs to the written source, where it joins the text and the value when the story
    // is built.
    const text = this.newText();
    return this.once(3) ? `${text} + ${shownValue(this)}` : text;
  }

  write(): Story {
    const places = PLACES.slice(0, 1 + this.below(PLACES.length));
    const detours = DETOURS.slice(0, this.below(DETOURS.length + 1));
    const chapters = [...places, ...detours].map((name, at): StoryChapter => {
      const isDetour = at >= places.length;
      // Only the last place can become an ending, and only if it isn't also the first, so the work
      // always has a chapter to begin with.
      const kind = isDetour
        ? 'child'
        : at > 0 && at === places.length - 1 && this.once(3)
          ? 'ending'
          : 'chapter';
      const mode = this.oneOf(this._modes);
      const settings = [`mode: '${mode.name}'`, ...mode.settings(this)].join(', ');
      // A detour may lead into the next one, never back.
      const parts = this._passage(mode, isDetour ? detours.slice(at - places.length + 1) : detours);
      // Places lead only to later ones, and a detour names no next chapter.
      const next = isDetour ? [] : places.slice(at + 1);
      return {
        name,
        declaration: `work.${kind}('${name}', { ${settings} })`,
        parts: [...parts, ...this._wayOn(next)],
      };
    });
    if (this.once(4)) chapters.push(this._automaticEnding());
    // Takes the cast of all modes, even if the constructor was given only some. Where names
    // coincide, the later source wins.
    const cast = Object.assign({}, everywhere, ...modes.map(mode => mode.cast), systemScenes(this));
    const isWide = this.once(6);
    const pictureDelay = this.once(4) ? 300 : 0;
    return {
      seed: this.seed,
      cast,
      requirements,
      chapters,
      isWide,
      pictureDelay,
      losesPictures: this.once(6),
    };
  }

  private _automaticEnding(): StoryChapter {
    const mode = this.oneOf(this._modes);
    const settings = [
      `mode: '${mode.name}'`,
      ...mode.settings(this),
      `comesWhen: coins.above(${3 + this.below(4)})`,
    ];
    return {
      name: 'shore',
      declaration: `work.ending('shore', { ${settings.join(', ')} })`,
      parts: this._passage(mode, []),
      comesByItself: true,
    };
  }

  private _wayOn(next: readonly string[]): Phrase[] {
    if (next.length === 0) return [];
    if (next.length > 1 && this.once(2)) return [[`offerChapters([${next.join(', ')}])`]];
    return [[`goTo(${next[0]})`]];
  }

  private _passage(mode: StoryMode, detours: readonly string[], depth = 0): Phrase[] {
    const count = 1 + this.below(depth === 0 ? MOST_MOMENTS : MOST_INSIDE);
    return Array.from({ length: count }, () => this._part(mode, detours, depth)).flat();
  }

  private _part(mode: StoryMode, detours: readonly string[], depth: number): Phrase[] {
    // Both are functions so that a passage is only written where a case asks for it. Written at
    // once, each part would begin another before the depth is checked, without end.
    const inside = () => this._passage(mode, detours, depth + 1);
    const maybe = () => (this.once(2) ? inside() : []);
    const beside = Array.from({ length: this.below(3) }, () =>
      this.oneOf(this.once(3) ? happenings : mode.beside)(this),
    );
    const line = this.once(10) ? [`openScene(${this.oneOf(SCENES)})`] : this.oneOf(mode.lines)(this);
    if (detours.length > 0 && this.once(6)) return [...beside, line, this._detour(detours)];
    // This is where nesting stops: at DEEPEST a part is a plain line, whatever else might be
    // drawn.
    if (depth >= DEEPEST || !this.once(3)) return [...beside, line];
    switch (this.below(8)) {
      case 0:
      case 1:
        return [this._choice(inside, maybe)];
      case 2:
        return [[`when(${condition(this)}, `, inside(), ', ', maybe(), ')']];
      case 3:
        return [[`repeat(${1 + this.below(3)}, `, inside(), ')']];
      case 4:
        return [
          ["waitFor({ type: 'tap', leadsTo: ", inside(), " }, { type: 'hold', leadsTo: ", inside(), ' })'],
        ];
      case 5:
        return [['advert(', inside(), ', ', maybe(), ')']];
      case 6:
        // The count goes up first thing in the body, so steps runs 0, 1, 2 and the body is told
        // twice. A loop of this kind inside it leaves steps at 2 as well, which ends the outer one
        // too.
        return [['steps.set(0)'], ['repeatWhile(steps.below(2), ', [['steps.add(1)'], ...inside()], ')']];
      default:
        // leaveLoop closes the list, so the loop is left at the end of its first round.
        return [['repeatForever(', [...inside(), ['leaveLoop()']], ')']];
    }
  }

  /** Two options; now and then more than some modes have room for. */
  private _choice(inside: () => Phrase[], maybe: () => Phrase[]): Phrase {
    // The brackets make a computed key in the written source, so that the option's title contains
    // the value of coins.
    const first = this.once(3) ? "['A' + coins]" : 'A';
    const more = this.once(4) ? MORE_OPTIONS.slice(0, 1 + this.below(MORE_OPTIONS.length)) : [];
    const others = more.flatMap(title => [`, '${title}': `, this.once(4) ? maybe() : []]);
    return [`choice({ ${first}: `, inside(), ', B: ', maybe(), ...others, ' })'];
  }

  private _detour(detours: readonly string[]): Phrase {
    const settings = this.once(2) ? ', { keepsScreen: true }' : '';
    const [first, ...others] = detours;
    if (this.once(2)) return [`goTo(${this.oneOf(detours)}${settings})`];
    // Only the first detour depends on a condition; those behind it are there for when it doesn't
    // hold. With a single detour the list may offer nothing to go to.
    const list = [`onlyIf(${condition(this)}, ${first})`, ...others];
    return [`goTo([${list.join(', ')}]${settings})`];
  }
}
