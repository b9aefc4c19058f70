import { ScriptCode, TELLING_CODES } from '../../codec/ScriptCode';
import type { Operation } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { GestureEntry } from '../../src/engine/corePack/core/cmdEvent/WaitOperate';
import type { CommandArguments, CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import { Chapter, type EndingSettings, MODES } from './Chapter';
import type { Findings } from './check/Findings';
import type { KnownNumbers } from './check/KnownNumbers';
import { longWait } from './check/longWait';
import { isForOneFile, NO_TEXT, notAPart } from './check/notAPart';
import { quoted, Spot } from './check/Spot';
import { SpeechRoom } from './check/speechRoom';
import type { Step } from './check/ways';
import { Conditional, GESTURES } from './flow';
import { Material } from './Material';
import { Role } from './Role';
import { Scene } from './Scene';
import { type Branch, narration, type Part, singleParts } from './script';
import type { NumberValue } from './values';
import type { Work } from './Work';
import { Widget } from './widgets';

const CHOICE = ScriptCode.SHOW_TEXT_DIFF;
export const JUMP = ScriptCode.SWITCH_CHAPTER_LIST;
const WHEN = ScriptCode.COMPARE_IF;
const LOOP = ScriptCode.WHILE_EVENT;
const LEAVE = ScriptCode.BREAK_EVENT;
const SPEECH = ScriptCode.SHOW_TEXT;
const CHANGE = ScriptCode.SET_VAR;
const NOTE = ScriptCode.COMMENT;
const GESTURE = ScriptCode.WAIT_OPERATE;
export const PAUSE = ScriptCode.WAIT_EVENT;
const ADVERT = ScriptCode.WATCH_AD;
const OPEN_SCENE = ScriptCode.SHOW_SCENE;
/** Kinds of loops. */
const ENDLESS = 0;
const WHILE = 2;
/** The kind of operands that are written down as numbers. */
const FIXED = 5;

/** Besides lines and choices: performances, pauses, gestures, logins and screens. */
const TAKES_TIME: ReadonlySet<number> = new Set([
  ScriptCode.SIMPLE_SHOW,
  ScriptCode.EX_SPRITE,
  PAUSE,
  GESTURE,
  ADVERT,
  ScriptCode.Addiction,
  OPEN_SCENE,
]);

/** What shows or plays something: the author's word, the field that names the file, and its kind. */
const SHOWING: Record<number, readonly [word: string, field: string, kind: 'picture' | 'sound'] | undefined> =
  {
    [ScriptCode.SHOW_CG]: ['illustration', 'cg_id', 'picture'],
    [ScriptCode.CHANGE_BG]: ['background', 'res_id', 'picture'],
    [ScriptCode.CHANGE_FG]: ['foreground', 'res_id', 'picture'],
    [ScriptCode.PLAY_BGM_VL]: ['music', 'res_id', 'sound'],
    [ScriptCode.PLAY_SE_VL]: ['sound', 'res_id', 'sound'],
    [ScriptCode.PLAY_VOICE_VL]: ['voice', 'res_id', 'sound'],
  };

const OF_ENDINGS = ['kind', 'needs', 'comesWhen', 'synopsis'] satisfies (keyof EndingSettings)[];

interface GestureRecord {
  operateType?: string;
  operatePara: { clickTime: number; sildeDir?: number; scalePara?: number };
  operateArea: GestureEntry['operateArea'];
}

interface JumpBranch extends Branch {
  conditions: unknown[];
}

/** Looks at a chapter, line for line, and finds the ways through it. */
export class ChapterCheck {
  readonly steps: Step[];
  private readonly _room: SpeechRoom;
  private _spot: Spot;

  constructor(
    private readonly _work: Work,
    private readonly _chapter: Chapter,
    private readonly _findings: Findings,
    private readonly _numbers: KnownNumbers,
  ) {
    const { name, parts, settings } = _chapter;
    this._room = new SpeechRoom(settings.mode ?? 'scene');
    this._spot = new Spot(name).at(_chapter);
    this._lookAtSettings();
    this._spot = new Spot(name).from(parts);
    this.steps = this._stepsOf(parts);
    if (parts.length === 0) _findings.isOdd(`"${name}" has nothing to tell: tells(...) is missing.`);
  }

  private _lookAtSettings(): void {
    const { name, isEnding, settings } = this._chapter;
    const { mode = 'scene', background, music } = settings;
    if (!(mode in MODES)) {
      this._findings.cantWork(
        `${this._spot.line}"${name}" can't be a "${mode}". Modes are ${Object.keys(MODES).join(', ')}.`,
      );
    }
    for (const setting of isEnding ? [] : OF_ENDINGS.filter(each => each in settings)) {
      this._findings.cantWork(
        `${this._spot.line}"${name}" is no ending, and only endings have "${setting}". ` +
          'Other chapters are led to under conditions: goTo(onlyIf(..., chapter)).',
      );
    }
    for (const conditions of [settings.needs, settings.comesWhen]) {
      if (conditions) this._lookAtConditions([conditions].flat());
    }
    if (background)
      this._expect(background, 'picture', () => `${this._spot.line}The background of "${name}"`);
    if (music) this._expect(music, 'sound', () => `${this._spot.line}The music of "${name}"`);
  }

  private _expect(material: Material, kind: 'picture' | 'sound', what: () => string): void {
    if (!(material instanceof Material)) {
      const word = kind === 'picture' ? 'background' : 'music';
      this._findings.cantWork(`${what()} is only a name: work.${word}('${material}') makes a ${kind} of it.`);
    } else if (material.isSound !== (kind === 'sound')) {
      this._findings.cantWork(`${what()} is ${material.files[0]}, which is no ${kind}.`);
    }
  }

  private _stepsOf(parts: Part): Step[] {
    return singleParts(parts).flatMap(part => {
      const single = part && typeof part === 'object' ? part : undefined;
      const command = single && 'cmd_event' in single ? single.cmd_event : single;
      this._spot = this._spot.at(command?.argv);
      if (typeof part === 'string') return [this._line(narration(part))];
      if (command?.argv && !isForOneFile(command)) return this._stepOf(command);
      this._findings.cantWork(`${this._spot} ${strange(part)}.`);
      return [];
    });
  }

  private _line(line: CommandRecord): Step {
    const { text } = line.argv;
    this._lookAtText(text);
    if (this._room.isTooSmallFor(line)) {
      this._findings.isOdd(
        `${this._spot.line}in "${this._chapter.name}" ${quoted(text)} is longer than its box: readers see only its end.`,
      );
    }
    this._spot = this._spot.behind(text);
    return { name: quoted(text), takesTime: true };
  }

  private _lookAtText(text: string): void {
    if (text.includes(NO_TEXT)) {
      this._findings.isOdd(
        `${this._spot} a text has something in it that is none. Of somebody who speaks, his name is: \${keeper.name}.`,
      );
    }
    this._tellUnset(this._numbers.unsetIn(text));
  }

  private _tellUnset(numbers: readonly NumberValue[]): void {
    for (const { name } of numbers)
      this._findings.isOdd(
        `nothing ever changes the number "${name}", which stands in "${this._chapter.name}".`,
      );
  }

  private _stepOf(command: CommandRecord): Step[] {
    const { code, cmd_key: name, argv } = command;
    this._lookAtMaterial(code, argv);
    if (code === SPEECH) this._lookAtMood(argv);
    if (code === CHANGE) this._lookAtNumbers(argv.data);
    if (code === OPEN_SCENE) this._lookAtScene(argv);
    if (code === PAUSE) this._lookAtWait('pause(...)', pauseOf(command));
    if (TELLING_CODES.has(code)) return [this._line(command)];
    const branches: Branch[] = argv.data;
    const takesTime = TAKES_TIME.has(code);
    switch (code) {
      case NOTE:
        return [];
      case LEAVE:
        return [{ name: 'leaveLoop()', leaves: 1 }];
      case JUMP:
        return [this._jump(argv)];
      case CHOICE:
        if (branches.length === 0) this._findings.cantWork(`${this._spot} choice({}) has no options.`);
        if (branches.some(({ title }) => !String(title).trim()))
          this._findings.isOdd(`${this._spot} an option of choice(...) has no title.`);
        return [{ name: 'choice(...)', takesTime: true, branches: this._offered(branches) }];
      case GESTURE:
        this._lookAtGestures(argv);
        return [{ name: 'waitFor(...)', takesTime, branches: this._told(branches) }];
      case WHEN:
        return [
          {
            name: 'when(...)',
            asksFor: this._askedBy(branches[0].conditions),
            branches: this._told(branches),
          },
        ];
      case ADVERT:
        return [{ name: 'advert(...)', takesTime, branches: this._told(branches) }];
      case LOOP: {
        const [{ conditionType }] = argv.data;
        const loop = conditionType === ENDLESS ? 'endless' : 'limited';
        const asksFor = conditionType === WHILE ? this._askedBy(branches[0].conditions) : undefined;
        const { line } = this._spot;
        return [{ name: 'the loop', line, loop, asksFor, branches: this._told(branches) }];
      }
      default: {
        const word = SHOWING[code] ? `${SHOWING[code][0]}(...)` : name!;
        return [{ name: word, takesTime, changes: this._numbers.changedBy(command) }];
      }
    }
  }

  private _askedBy = (conditions: unknown) =>
    this._numbers.askedBy((conditions as unknown[]).filter(isOperation));

  /** Where each option has its condition, there may be none, and the story goes on. */
  private _offered(options: readonly Branch[]): Step[][] {
    const told = this._told(options);
    return options.every(({ conditions }) => (conditions as unknown[]).length > 0) ? [...told, []] : told;
  }

  /** Lists of which one is told. Each begins behind the same line. */
  private _told(branches: readonly Branch[]): Step[][] {
    const spot = this._spot;
    return branches.map(({ title, conditions = [], sequence_list }) => {
      this._spot = spot.at(conditions as unknown[]);
      this._lookAtConditions(conditions as unknown[]);
      this._lookAtText(String(title ?? ''));
      this._spot = spot.behind(String(title ?? ''));
      const steps = this._stepsOf(sequence_list);
      this._spot = spot;
      return steps;
    });
  }

  private _jump({ data, is_free_select }: CommandArguments): Step {
    const branches: JumpBranch[] = data;
    const targets = branches.map(branch => {
      this._lookAtConditions(branch.conditions);
      const id = targetOf(branch);
      const chapter = this._work.chapters.find(each => each.id === id);
      const conditions = [branch.conditions, chapter?.settings.needs ?? []].flat();
      const isSure = conditions.length === 0;
      return { id: Number(id), conditions, isSure, comesBack: chapter?.type === 'child' };
    });
    const [only, ...others] = targets;
    const word = is_free_select ? 'offerChapters' : 'goTo';
    if (targets.length === 0) this._findings.cantWork(`${this._spot} ${word}([]) leads nowhere.`);
    if (targets.some(({ id }) => Number.isNaN(id))) {
      this._findings.cantWork(
        `${this._spot} ${word}(...) leads to something that is no chapter. Its name alone doesn't lead there: goTo(light).`,
      );
    }
    const firstSure = targets.findIndex(({ isSure }) => isSure);
    const possible = is_free_select ? targets : targets.slice(0, firstSure + 1);
    return {
      name: `${word}(${branches.map(({ title }) => title).join(', ')})`,
      takesTime: true,
      leadsTo: targets.map(({ id }) => id),
      // Several conditions may be made for each other.
      asksFor: others.length === 0 && only && !only.isSure ? this._askedBy(only.conditions) : undefined,
      changes: targets.some(({ comesBack }) => comesBack) ? 'any' : undefined,
      isLast: firstSure >= 0 && !possible.some(({ comesBack }) => comesBack),
    };
  }

  private _lookAtConditions(conditions: readonly unknown[]): void {
    for (const condition of conditions) {
      if (isOperation(condition)) this._lookAtNumbers(condition);
      else {
        this._findings.cantWork(
          `${this._spot} a condition is none. Numbers are compared by words: coins.atLeast(2), coins.is(0).`,
        );
      }
    }
    const known = conditions.filter(isOperation);
    const unset = this._numbers.unsetAmong(known);
    this._tellUnset(unset);
    const never = this._numbers.neverSo(known);
    if (never && !unset.includes(never))
      this._findings.isOdd(`${this._spot} a condition never holds: "${never.name}" is never like that.`);
  }

  private _lookAtNumbers({ var_operated }: Operation): void {
    const { c_type, c_value } = var_operated ?? {};
    if (c_type === undefined || (c_type === FIXED && !Number.isFinite(c_value))) {
      this._findings.cantWork(
        `${this._spot} a number is changed by, or compared with, something that is none.`,
      );
    } else if (c_type === FIXED && !Number.isInteger(c_value)) {
      this._findings.isOdd(`${this._spot} stands ${c_value}, but the numbers of a story are whole.`);
    }
  }

  private _lookAtMood({ role_id, image_id, mood_id }: CommandArguments): void {
    const moods = this._work.materials.find(({ key }) => key === image_id)?.files.length;
    if (!moods || (mood_id >= 0 && mood_id < moods)) return;
    const { name } = this._work.roles.find(({ id }) => id === role_id)!;
    this._findings.cantWork(
      `${this._spot} "${name}" has no picture for mood ${mood_id}: they count from 0, and his figure(...) has ${moods}.`,
    );
  }

  private _lookAtScene({ sceneCode, paramsInKeys, paramsOutKeys }: CommandArguments): void {
    const scene = this._work.scenes.find(({ code }) => code === sceneCode);
    if (!scene) return;
    const { name, inputs, results } = scene;
    const [given, wanted] = [paramsInKeys.length, paramsOutKeys.length];
    if (given !== inputs.length) {
      this._findings.isOdd(
        `${this._spot} openScene(...) hands over ${given} values, and the screen "${name}" takes ${inputs.length}.`,
      );
    }
    if (wanted > results.length) {
      this._findings.isOdd(
        `${this._spot} openScene(...) wants ${wanted} values back, and the screen "${name}" gives ${results.length}.`,
      );
    }
  }

  private _lookAtWait(what: string, seconds: number): void {
    const long = longWait(seconds);
    if (long) this._findings.isOdd(`${this._spot} ${what} ${long}.`);
  }

  private _lookAtGestures({ data }: CommandArguments): void {
    const gestures: GestureRecord[] = data;
    if (gestures.length === 0) this._findings.cantWork(`${this._spot} waitFor() has nothing to wait for.`);
    const isStuck = !gestures.some(isWithinReach);
    for (const gesture of gestures) {
      const { operateType, operatePara } = gesture;
      if (!isWithinReach(gesture)) {
        const tell = isStuck ? this._findings.cantWork : this._findings.isOdd;
        tell(
          `${this._spot} no finger gets into the area of waitFor(...): its sides are fractions of the screen, from 0 to 1.`,
        );
      }
      if (!operateType) {
        this._findings.cantWork(
          `${this._spot} waitFor(...) has a gesture that nobody knows. There are ${Object.keys(GESTURES).join(', ')}.`,
        );
      }
      if (operateType === GESTURES.hold) this._lookAtWait('a hold', operatePara.clickTime);
      const isSwipe = operateType === GESTURES.swipe && operatePara.sildeDir === undefined;
      const isPinch = operateType === GESTURES.pinch && operatePara.scalePara === undefined;
      if (isSwipe)
        this._findings.cantWork(`${this._spot} a swipe needs its way: to: 'left', 'right', 'up' or 'down'.`);
      if (isPinch) this._findings.cantWork(`${this._spot} a pinch needs its way: to: 'together' or 'apart'.`);
    }
  }

  private _lookAtMaterial(code: number, argv: CommandArguments): void {
    const [word, field, kind] = SHOWING[code] ?? [];
    if (!word || !field || !kind || argv.status === 0) return;
    const material = this._work.materials.find(({ key }) => key === argv[field]);
    if (!material) {
      this._findings.cantWork(
        `${this._spot} ${word}(...) gets no ${kind} of this work. Name it first: const it = work.${word}('file'); then ${word}(it).`,
      );
    } else this._expect(material, kind, () => `${this._spot} what ${word}(...) gets`);
  }
}

export const isOperation = (thing: unknown): thing is Operation =>
  !!thing && typeof thing === 'object' && 'var_operate' in thing;

/** Whether there's a place on the screen where the gesture counts. */
const isWithinReach = ({ operateArea: { left, top, right, bottom } }: GestureRecord) =>
  Math.max(left, 0) < Math.min(right, 1) && Math.max(top, 0) < Math.min(bottom, 1);

/** The seconds that a pause has written down; 0 for others. */
export function pauseOf({ argv }: CommandRecord): number {
  const { c_type, c_value } = argv.time.var_operated ?? {};
  return c_type === FIXED ? Number(c_value) : 0;
}

/** The chapter to which a jump leads, by its id. */
export const targetOf = ({ sequence_list }: Branch): string =>
  (singleParts(sequence_list)[0] as CommandRecord | undefined)?.argv.id;

/** The same as `notAPart`, for what works of this kind are made of. */
function strange(part: unknown): string {
  if (part instanceof Chapter) return `the chapter "${part.name}" stands by itself: goTo leads there`;
  if (part instanceof Scene) return `the screen "${part.name}" stands by itself: openScene(...) opens it`;
  if (part instanceof Material)
    return `${part.files[0]} stands by itself: background(...) or sound(...) uses it`;
  if (part instanceof Widget) return 'a widget stands by itself: it belongs on a screen, scene.shows(...)';
  if (part instanceof Role) return `"${part.name}" stands by himself: says(...) lets him speak`;
  if (part instanceof Conditional)
    return 'onlyIf(...) stands by itself: it belongs to options and to goTo. when(...) tells something under a condition';
  if (isOperation(part)) return 'a condition stands by itself: it belongs into when(...) or onlyIf(...)';
  return notAPart(part);
}
