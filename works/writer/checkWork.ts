import { readFileSync } from 'node:fs';
import { EventCode } from '../../codec/EventCode';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import { Chapter } from './Chapter';
import { ChapterCheck, isOperation, JUMP, PAUSE, pauseOf, targetOf } from './ChapterCheck';
import { Findings } from './check/Findings';
import { filesIn, meantName, shownFolder, wrongName, wrongPicture, wrongSound } from './check/files';
import { KnownNumbers } from './check/KnownNumbers';
import { longWait } from './check/longWait';
import { lostTaps } from './check/lostTaps';
import { isForOneFile, notAPart } from './check/notAPart';
import { Spot } from './check/Spot';
import { Ways } from './check/ways';
import { sizeOf } from './pictures';
import type { Scene } from './Scene';
import { toSceneScript } from './sceneScript';
import { type Branch, type Part, singleParts } from './script';
import type { Work } from './Work';

/** Looks over a whole work before it's published: tells of what is odd, and ends with what can't work. */
export function checkWork(work: Work): void {
  const findings = new Findings(work.name);
  new WorkCheck(work, findings).run();
  findings.tell();
}

/** Letters of a name that players show. */
const LONGEST_NAME = 15;
/** Pixels. */
const LONGEST_SIDE = 4096;

const { CALL_FUNCTION: CALL, CLOSE_SCENE } = EventCode;
/** What leads out of a scene. */
const LEAVES: ReadonlySet<number> = new Set([CLOSE_SCENE, JUMP, EventCode.JUMP_STORY]);
/** What may bring a widget onto the screen: changes of its attributes, and ways. */
const MOVES: ReadonlySet<number> = new Set([EventCode.MODIFY_ATTRIBUTE, EventCode.MOVE]);

class WorkCheck {
  private readonly _numbers: KnownNumbers;

  constructor(
    private readonly _work: Work,
    private readonly _findings: Findings,
  ) {
    this._numbers = this._knownNumbers;
  }

  run(): void {
    const { chapters, roles, scenes, showcases } = this._work;
    if (chapters.every(({ type }) => type === 'ending' || type === 'child')) {
      this._findings.cantWork('It has no chapter to begin with. The first work.chapter(...) is the one.');
    }
    this._lookAtFiles();
    this._followWays();
    for (const each of [...scenes, ...showcases, ...this._work.routines]) this._lookAtScript(each);
    const isLeftByShowcase = showcases.some(({ parts }) => this._leaves(parts));
    for (const scene of isLeftByShowcase ? [] : scenes) this._lookForWayOut(scene);
    for (const { name, taps } of showcases) {
      if (taps.length === 0) continue;
      this._findings.cantWork(
        `What a tap on the showcase "${name}" does is told where it's placed: place(..., { tapped: [...] }).`,
      );
    }
    for (const { name } of roles) {
      const seen = name.slice(0, LONGEST_NAME);
      if (seen !== name) this._findings.isOdd(`of the name "${name}" readers see "${seen}".`);
    }
    for (const name of twice(showcases))
      this._findings.cantWork(`Two showcases are called "${name}". Give one of them another name.`);
    for (const name of twice(chapters))
      this._findings.isOdd(`two chapters are called "${name}", and readers can't tell them apart.`);
  }

  // Files

  private _lookAtFiles(): void {
    const { materials, material: folder, name } = this._work;
    if (materials.length === 0) return;
    const [[first]] = materials.map(({ files }) => files);
    if (!folder) {
      this._findings.cantWork(
        `It doesn't say where its pictures and sounds lie, such as ${first}: ` +
          `new Work('${name}', { material: new URL('./folder/', import.meta.url) }).`,
      );
      return;
    }
    const known = filesIn(folder);
    const shown = shownFolder(folder);
    if (!known) {
      this._findings.cantWork(`There is no folder ${shown}, where its pictures and sounds should lie.`);
      return;
    }
    for (const { isSound, files } of materials) {
      const kind = isSound ? 'sound' : 'picture';
      if (files.length === 0) this._findings.cantWork("A figure has no picture: work.figure('file.svg').");
      for (const file of files) {
        const misnamed = wrongName(file);
        const content = !misnamed && known.includes(file) ? readFileSync(new URL(file, folder)) : undefined;
        const wrongIn = isSound ? wrongSound : wrongPicture;
        const wrong = misnamed ?? (content && wrongIn(file, content));
        if (wrong) this._findings.cantWork(`The ${kind} ${file} in ${shown} ${wrong}.`);
        else if (!content) {
          const meant = meantName(file, known);
          this._findings.cantWork(
            `${name} has no ${kind} ${file} in ${shown}${meant ? `. Is it ${meant}?` : ''}`,
          );
        } else if (!isSound) this._lookAtSize(`${file} in ${shown}`, content);
      }
    }
  }

  private _lookAtSize(picture: string, content: Uint8Array): void {
    const { width, height } = sizeOf(content);
    if (Math.max(width, height) <= LONGEST_SIDE) return;
    this._findings.isOdd(
      `the picture ${picture} has ${width} × ${height} pixels, and many phones show none that is longer than ${LONGEST_SIDE}.`,
    );
  }

  // Chapters

  private _followWays(): void {
    const { chapters, roles, scenes, routines } = this._work;
    const entrances = new Set<string | undefined>(roles.map(({ entry }) => entry.role_story?.chapter_id));
    for (const { parts } of [...scenes, ...routines]) {
      for (const { code, argv } of this._commandsIn(parts))
        if (code === JUMP) entrances.add(targetOf(argv.data[0]));
    }
    for (const { settings } of chapters) {
      for (const earlier of settings.earlier ?? []) if (earlier instanceof Chapter) entrances.add(earlier.id);
    }
    const parts = chapters.map(chapter => {
      const { id, name, type, settings } = chapter;
      const isEntrance = type === 'start' || entrances.has(id) || settings.comesWhen !== undefined;
      const { steps } = new ChapterCheck(this._work, chapter, this._findings, this._numbers);
      return { id: Number(id), name, steps, isEntrance, isDetour: type === 'child' };
    });
    const mayEndAnywhere = chapters.some(({ settings }) => settings.comesWhen);
    new Ways(parts, this._findings, mayEndAnywhere).follow();
  }

  private get _knownNumbers(): KnownNumbers {
    const { chapters, scenes, showcases, routines, goods } = this._work;
    const told = [...chapters, ...scenes, ...showcases, ...routines].flatMap(({ parts }) => parts);
    const commands = this._commandsIn(told);
    const isElsewhere = (field: string) => field === 'sequence_list' || field === 'conditions';
    const places = [
      ...commands.map(({ argv }) => argv),
      ...[...scenes, ...showcases].map(({ attributes }) => attributes),
      ...goods.map(({ record }) => record),
      ...[...scenes, ...showcases, ...routines].flatMap(({ inputs }) => inputs.map(({ path }) => path)),
    ];
    const written = JSON.stringify(places, (field, value) => (isElsewhere(field) ? undefined : value));
    return new KnownNumbers(this._work, commands, written);
  }

  // Screens

  private _lookAtScript(script: { name: string; parts: Part }): void {
    const { name, parts } = script;
    const spot = new Spot(name).from(script);
    for (const command of this._commandsIn(parts)) {
      const long = command.code === PAUSE && longWait(pauseOf(command));
      if (long)
        this._findings.isOdd(`${spot.at(command.argv).line}in the screen "${name}" pause(...) ${long}.`);
    }
    for (const part of singleParts(parts)) {
      if (!part || !['string', 'object'].includes(typeof part) || isForOneFile(part)) {
        this._findings.cantWork(`${spot.line}In the screen "${name}" ${notAPart(part)}.`);
        continue;
      }
      try {
        toSceneScript(part, () => '');
      } catch (error) {
        const [command] = this._commandsIn(part);
        const { line } = spot.at(command?.argv);
        this._findings.cantWork(`${line}In the screen "${name}" ${(error as Error).message}.`);
      }
    }
  }

  private _lookForWayOut(scene: Scene): void {
    const { name, parts, taps, widgets } = scene;
    const stay = `${new Spot(name).at(scene).line}Nobody gets out of the screen "${name}"`;
    const mayHappen = ({ conditions = [] }: Branch) =>
      !this._numbers.neverSo((conditions as unknown[]).filter(isOperation));
    const waysOut = this._waysOut(parts, mayHappen).length;
    const isMoved = this._commandsIn(parts).some(({ code }) => MOVES.has(code));
    if (this._leaves(parts)) {
      if (waysOut === 0)
        this._findings.cantWork(`${stay}: the condition under which something leads out never holds.`);
      else if (!isMoved && this._waysOut(lostTaps(widgets), mayHappen).length === waysOut)
        this._findings.cantWork(`${stay}: what leads out of it is hidden, or lies beside it.`);
    } else if (taps.length === 0)
      this._findings.isOdd(`only a tap anywhere closes the screen "${name}": it has no closeScene().`);
    else this._findings.cantWork(`${stay}: something in it has to do closeScene() or goTo(...).`);
  }

  private _leaves = (parts: Part): boolean => this._waysOut(parts).length > 0;

  private _waysOut = (parts: Part, mayHappen?: (branch: Branch) => boolean): CommandRecord[] =>
    this._commandsIn(parts, mayHappen).filter(({ code, argv }) => {
      if (code !== CALL) return LEAVES.has(code);
      const called = this._work.routines.find(({ index }) => index === argv.functionIndex);
      return called && this._commandsIn(called.parts, mayHappen).some(({ code }) => code === CLOSE_SCENE);
    });

  /** All commands, or those that may ever come. */
  private _commandsIn = (parts: Part, mayHappen = (_branch: Branch) => true): CommandRecord[] =>
    singleParts(parts).flatMap(part => {
      if (!part || typeof part !== 'object') return [];
      const command = 'cmd_event' in part ? part.cmd_event : part;
      const branches: Branch[] = Array.isArray(command.argv?.data) ? command.argv.data : [];
      const told = branches.filter(mayHappen).map(({ sequence_list }) => sequence_list ?? []);
      return [command, ...this._commandsIn(told, mayHappen)];
    });
}

/** The names that several have. */
function twice(named: readonly { name: string }[]): Set<string> {
  const names = named.map(({ name }) => name);
  return new Set(names.filter((name, at) => names.indexOf(name) !== at));
}
