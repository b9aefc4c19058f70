import { ScriptCode } from '../../../../codec/ScriptCode';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { ImageKind } from './ImageCommands';
import { joinedBackground } from './joinedBackground';

/**
 * What commands bring to stay, until the next one of their kind: all that lasts has its entry here, and in `PARTS`. Saves
 * know it by these names.
 */
export class Scenery {
  bg?: CommandRecord | null;
  fg?: CommandRecord | null;
  /** The last music command of each track. */
  bgm?: CommandRecord[];

  /** The scenery alone of what may hold more; none where nothing is given. */
  constructor(from: Scenery = {}) {
    for (const name of NAMES) put(this, name, from[name]);
  }
}

type Name = keyof Scenery;

interface Part<T> {
  /** The command that brings it. */
  code: number;
  /** What is there once another one has run. Earlier moments keep what was there, so that is never written into. */
  after(last: T, next: CommandRecord): T;
  /** The kind of image commands that change it, and end with it. */
  changedBy?: number;
  /** It's heard, not seen. */
  isSound?: boolean;
}

const PARTS: { readonly [N in Name]: Part<Scenery[N]> } = {
  bg: { code: ScriptCode.CHANGE_BG, after: joinedBackground, changedBy: ImageKind.BACKGROUND },
  fg: { code: ScriptCode.CHANGE_FG, after: (_last, next) => next, changedBy: ImageKind.FOREGROUND },
  bgm: { code: ScriptCode.PLAY_BGM_VL, after: withTrack, isSound: true },
};

const NAMES = Object.keys(PARTS) as Name[];

/** Whether a command brings scenery. */
export const isScenery = (code: number) => NAMES.some(name => PARTS[name].code === code);

/** Changes the scenery as a command does. */
export function changeScenery(scenery: Scenery, command: CommandRecord): void {
  for (const name of NAMES) if (PARTS[name].code === command.code) run(scenery, name, command);
}

/** The commands that bring scenery back. */
export function sceneryCommands(scenery: Scenery, isSilent = false): CommandRecord[] {
  const shown = NAMES.filter(name => !(isSilent && PARTS[name].isSound));
  // A track that nothing was played on has no command.
  return shown.flatMap(name => scenery[name] ?? []).filter(Boolean);
}

/** The kinds of image commands that end when other scenery takes the place of this one. */
export function endedChanges(scenery: Scenery, next: Scenery): number[] {
  return NAMES.flatMap(name => (scenery[name] === next[name] ? [] : (PARTS[name].changedBy ?? [])));
}

function put<N extends Name>(scenery: Scenery, name: N, value: Scenery[N]): void {
  scenery[name] = value;
}

function run<N extends Name>(scenery: Scenery, name: N, command: CommandRecord): void {
  scenery[name] = PARTS[name].after(scenery[name], command);
}

function withTrack(last: CommandRecord[] = [], next: CommandRecord): CommandRecord[] {
  const music = [...last];
  music[next.argv?.track_id ?? 0] = next;
  return music;
}
