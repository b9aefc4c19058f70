import {
  GloablData,
  type ReadPage,
  type SnapshotList,
  type VariableSnapshot,
} from '../../../decodeChapterData/GloablData';
import { JUMP_CHAPTER, PathPlace } from '../../../decodeChapterData/PathPlace';
import { mergedSteps, type PathStep, wayBefore } from '../../../decodeChapterData/pathSteps';
import { upper } from '../../../upper';
import { findLastIndex } from '../../../utils/lists';
import type { CorePath, WayChoice } from '../../core/rebuild/readerPath';
import { idsOf } from '../../createScript/chapterNodes';
import type { StoreForm } from '../../data/BaseDataStore';
import { mendPath } from '../../SaveLoad/mendPath';
import type { StoredRecord } from '../../SaveLoad/SaveRecord';

const MOST_CHOICES = 10;

/** A choice that the reader has made, with the path and the values as they were when it was offered. */
export interface ChoicePoint extends StoredRecord {
  dataStore: StoreForm;
  way: string;
  allDataStore: SnapshotList;
  /** The last line of the backlog, by its number. */
  told?: number;
  /** The article in which or behind which the reader chose; absent in older saves. */
  page?: ReadPage;
}

/** The last choices of a path whose values are still known, the newest first. */
export function choicePoints(way: CorePath, snapshots: SnapshotList): ChoicePoint[] {
  const steps = mergedSteps(way);
  const points: ChoicePoint[] = [];
  for (let at = steps.length - 1; at >= 0 && points.length < MOST_CHOICES; at--) {
    const step = steps[at];
    if (!isChoice(step)) continue;
    const known = snapshotsTo(step, way, snapshots);
    const values = known?.at(-1)?.at(-1)?.value;
    if (!known || !values) continue;
    const script = GloablData.instance.getChapterDetialByChapterId(step.chapterId);
    // Its author may have taken it away since, with its chapter or alone.
    const isThere = script
      ? idsOf(script).includes(String(step.sid))
      : upper.chapterInfoList?.getChapterInfo(step.chapterId);
    if (!isThere) continue;
    const before = wayBefore(way, at);
    if (script) mendPath(before, script, step.sid);
    points.push(pointOf(step, before, known, values));
  }
  return points;
}

/** The chapters with choices or child chapters, as far back as a path can lead anybody: they have to be at hand. */
export function chaptersAround(way: CorePath, { length }: SnapshotList): string[] {
  const needed = ({ chapterId, choices, children }: PathPlace): string[] => [
    ...(children.length > 0 || choices.some(isChoice) ? [chapterId] : []),
    ...children.flatMap(needed),
  ];
  const near = length > 0 ? way.slice(-length) : [];
  return near.flatMap(entry => (entry ? needed(PathPlace.top([entry])!) : []));
}

function pointOf(
  { sid, chapterId }: PathStep,
  way: CorePath,
  allDataStore: SnapshotList,
  values: VariableSnapshot,
): ChoicePoint {
  return {
    chapterId,
    curSid: sid,
    way: JSON.stringify(way),
    dataStore: values as StoreForm,
    allDataStore,
    whileStack: values.whileStack ?? [],
    told: values.told,
    page: values.page,
    pastChoices: values.pastChoices,
    bgm: values.bgm,
    version: 1,
  };
}

/** Conditions and loops are steps as well, and so is the way out of a chapter. */
const isChoice = ({ sid, diffType, selectIndex }: WayChoice) =>
  sid !== JUMP_CHAPTER && !diffType && selectIndex !== -1;

/** The snapshots up to that of a step. Those of the first chapters may be missing: the lists end together with the path. */
function snapshotsTo({ sid, entry }: PathStep, way: CorePath, snapshots: SnapshotList): SnapshotList | null {
  const lists = snapshots.slice(0, Math.max(snapshots.length - (way.length - 1 - entry), 0));
  const own = lists.pop() ?? [];
  const at = findLastIndex(own, each => each.sid === sid && each.isDiff);
  return at < 0 ? null : [...lists, own.slice(0, at + 1)];
}
