import type { ExButtonViewMgr } from '../../src/engine/corePack/core/ExButton/ExButtonViewMgr';
import { JUMP_CHAPTER } from '../../src/engine/decodeChapterData/PathPlace';
import type { WorkReader } from '../kit/WorkReader';

/** Until figures, bands and cameras have come to rest, and pictures count as slow, in milliseconds. */
const REST = 1700;

/**
 * Pixels at the edge of a curve, which the host may draw a little differently when it keeps a picture of it. The ring of the
 * value bar's button has the most.
 */
const UNSEEN = 8;

/** What a reader has before him when nothing moves, and all that the story remembers of him. */
export interface Stop {
  readonly place: string;
  readonly progress: string;
  /** Compared part by part; the names are for people. */
  readonly state: Record<string, unknown>;
  readonly options: readonly string[];
  /** The lines of the backlog. */
  readonly told: readonly string[];
  /** Nothing is drawn where a picture isn't asked for. */
  readonly picture?: Buffer;
}

/** What can be chosen now. */
export const optionsOf = (reader: WorkReader): string[] => (reader.isBarInTheWay ? [] : reader.options());

/** Where a reader is: the node, the rounds of its loops, and whether he has to decide. */
export function placeOf(reader: WorkReader): string {
  const { core } = reader;
  return core ? `${core.currentSid} ${JSON.stringify(core.saveWhileStack())} ${optionsOf(reader)}` : '';
}

/**
 * The same, how much he has read, and the values, by which rounds without a text differ: no two stops of a reading have it
 * in common.
 */
export function progressOf(reader: WorkReader): string {
  const { DataStore, ReplayViewData } = reader.engine;
  const values = JSON.stringify(DataStore.instance.save().dataVar);
  const read = ReplayViewData.instance.replayList.length;
  return `${placeOf(reader)} ${read} ${values} ${scenesOf(reader)} ${reader.isBarInTheWay}`;
}

/** How far a reader is, whether the value bar is before him or not. */
export const withoutBar = (progress: string) => progress.slice(0, progress.lastIndexOf(' '));

/** The work's own screens, the latest last. */
const scenesOf = ({ engine }: WorkReader) =>
  engine.SysMainManager.instance.updateModel.map(({ code }) => code).join();

const toldTo = ({ engine }: WorkReader) =>
  engine.ReplayViewData.instance.replayList.map(({ text }) => text ?? '');

function stateOf(reader: WorkReader): Record<string, unknown> {
  const { engine, core } = reader;
  const { audioSrcList, currentAudio } = engine.AudioMgr.getInstance().audioList[0];
  return {
    text: reader.line() || reader.options().join(' | '),
    chapter: core.chapterId,
    node: core.currentSid,
    scenes: scenesOf(reader),
    isBarInTheWay: reader.isBarInTheWay,
    values: engine.DataStore.instance.save(),
    path: pathOf(core),
    backlog: toldTo(reader).join(' '),
    // What plays, or comes as soon as the last one has faded.
    music: (audioSrcList.at(-1) ?? currentAudio)?.src,
  };
}

/** What a path knows of its screens. */
const FOR_THE_SCREEN: ReadonlySet<string> = new Set(['round', 'told', 'pastChoices', 'knownBefore']);

/**
 * The reader's choices on the way. A question that is asked once more may still know its last answer, and a chapter
 * without any may have no entry. From which node an ending takes him away by itself depends on how fast he reads.
 */
function pathOf({ decodeCoreData, currentSid }: WorkReader['core']): unknown {
  const counts = (part: { sid?: string; value?: unknown[]; childPlot?: unknown[] } | null) =>
    part?.sid !== currentSid && part?.sid !== JUMP_CHAPTER && (part?.value?.length !== 0 || part.childPlot);
  return JSON.parse(decodeCoreData?.getWay() ?? 'null', (name, part) => {
    // The screens with which rounds began, and the values that lines were told with, are seen in the picture. What pages keep
    // for their choices is seen when these are made anew, and what a chat began with when its earlier messages are pulled:
    // chapters to which nobody can go back forget it.
    if (FOR_THE_SCREEN.has(name)) return undefined;
    const list = Array.isArray(part) ? part.filter(counts) : part;
    // Where something was taken back, an empty list may be left.
    return list?.length === 0 && name !== 'value' ? undefined : (list ?? undefined);
  });
}

const hasCard = ({ engine }: WorkReader) => engine.RolesCardView.instance.childList.length > 0;

export async function rest(reader: WorkReader, isSeen = true): Promise<Stop> {
  const isSlow = () => reader.networkSign.restartBtn.visible;
  let shown: unknown;
  let wasSlow = false;
  do {
    await reader.untilWaiting();
    shown = reader.core.current_cmd;
    await reader.stage.wait(REST);
    wasSlow = isSlow();
    await reader.until(() => !isSlow() && !reader.engine.CoreMgr.instance.stageFall!.visible);
    // An illustration without a text goes by itself, and so do a card and a node that only has side commands.
  } while (!reader.isWaiting || reader.core.current_cmd !== shown || hasCard(reader) || wasSlow);
  // The hints of a gesture and of more options never rest.
  reader.engine.CoreMgr.instance._WaitOperator!.alpha = 0;
  const { diffButtonMgr } = reader.core.cmdMgr.viewMgr as { diffButtonMgr?: Partial<ExButtonViewMgr> };
  if (diffButtonMgr?.scrollHint) diffButtonMgr.scrollHint.arrow.visible = false;
  return {
    place: placeOf(reader),
    progress: progressOf(reader),
    state: stateOf(reader),
    options: optionsOf(reader),
    told: toldTo(reader),
    picture: isSeen ? reader.stage.pixels() : undefined,
  };
}

/** What differs, in words: "values.coins: 3, not 4". */
export function differences(found: Stop, expected: Stop): string[] {
  const texts = changedState(found, expected);
  const pixels = found.picture && expected.picture ? changedPixels(found.picture, expected.picture) : 0;
  return pixels > UNSEEN ? [...texts, `picture: ${pixels} pixels`] : texts;
}

/**
 * A stop as if an ending that comes by itself had taken the reader away where it took the other one. The story only looks for
 * those in the frame after a value has changed: in fast-forward the next line may have begun by then, or a child chapter be
 * over.
 */
export function asTakenAway(found: Stop, { told, state }: Stop): Stop {
  const begun = found.told.findIndex((line, at) => line !== told[at]);
  const others = found.told.filter((_, at) => at !== begun);
  const isOneMore = found.told.length === told.length + 1 && others.every((line, at) => line === told[at]);
  const isSameWay = wayAlone(found.state.path) === wayAlone(state.path);
  return {
    ...found,
    state: {
      ...found.state,
      backlog: isOneMore ? state.backlog : found.state.backlog,
      path: isSameWay ? state.path : found.state.path,
    },
  };
}

/** A path without what it says of child chapters that are over. */
const wayAlone = (path: unknown): string =>
  JSON.stringify(path, (name, part) => (name === 'isOver' ? undefined : part));

export const changedState = (found: Stop, expected: Stop) => compare(found.state, expected.state, '');

function compare(found: unknown, expected: unknown, name: string): string[] {
  if (!isRecord(found) || !isRecord(expected)) {
    const isSame = Object.is(found, expected);
    return isSame ? [] : [`${name}: ${JSON.stringify(found)}, not ${JSON.stringify(expected)}`];
  }
  const keys = new Set([...Object.keys(found), ...Object.keys(expected)]);
  return [...keys].flatMap(key => compare(found[key], expected[key], name ? `${name}.${key}` : key));
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

function changedPixels(one: Buffer, other: Buffer): number {
  if (one.equals(other)) return 0;
  const starts = Array.from({ length: one.length / 4 }, (_, pixel) => pixel * 4);
  return starts.filter(at => one.readUInt32LE(at) !== other.readUInt32LE(at)).length;
}
