import { CoreType } from '../../config/CoreType';
import type { SnapshotEntry, SnapshotList } from '../../decodeChapterData/GloablData';
import { PathPlace } from '../../decodeChapterData/PathPlace';
import { findLastIndex } from '../../utils/lists';
import { PastStates } from '../../utils/PastStates';
import type { CorePath } from '../core/rebuild/readerPath';
import { idsOf } from '../createScript/chapterNodes';
import type { ChapterDetail } from '../createScript/chapterScript';
import { tellChapterAnew } from '../leavePlace';
import { pastChoicesAt } from './pastChoicesAt';
import type { StoredRecord } from './SaveRecord';

/**
 * Authors take lines away on which somebody stands. He goes on from the last moment that his save knows and the chapter
 * still has; without one the chapter begins anew. The path ends there, too.
 */
export function nearestPlace(record: StoredRecord, path: CorePath, detail: ChapterDetail): StoredRecord {
  const nodes = idsOf(detail);
  // Saves may have numbers for them.
  const isThere = (sid: string) => nodes.includes(String(sid));
  const { allDataStore = [], playBackArr = [] } = record;
  const snapshots: SnapshotList = typeof allDataStore === 'string' ? JSON.parse(allDataStore) : allDataStore;
  const known = snapshots.at(-1) ?? [];
  if (isThere(record.curSid) || known.length === 0) return record;
  // An article is told as a whole: only its choices know which jumps are still ahead.
  const isArticle = Number(detail.chapter_expression.s_id) === CoreType.ARTICLE_CORE;
  const at = findLastIndex(known, ({ sid, isDiff }) => isThere(sid) && (isDiff || !isArticle));
  if (at < 0) tellChapterAnew();
  const place = PathPlace.of(path, detail.chapter_id);
  const moments = at < 0 ? [beginning(nodes[0], known, !place?.parent)] : known.slice(0, at + 1);
  const { sid, value } = moments.at(-1)!;
  const selectIndex = endAt(place, sid, nodes);
  const { chapterId, way, oldStartId, lockedTerm, childData, orders } = record;
  return {
    chapterId,
    way,
    oldStartId,
    lockedTerm,
    childData,
    orders,
    version: 1,
    curSid: sid,
    selectIndex,
    // He has been through it.
    sceneAfter: 1,
    allDataStore: [...snapshots.slice(0, -1), moments],
    whileStack: value.whileStack,
    bgm: value.bgm,
    jumps: value.page?.jumps,
    pastChoices: pastChoicesAt(value, record.pastChoices),
    playBackArr: playBackArr.filter(({ number = 0 }) => number <= (value.told ?? number)),
  };
}

/**
 * The values are the earliest that are known of the chapter. Those of a child chapter stand among its parent's, whose last
 * choice is earlier still.
 */
function beginning(sid: string, known: readonly SnapshotEntry[], isByItself: boolean): SnapshotEntry {
  const own = isByItself ? known : known.filter(({ isDiff }) => !isDiff);
  const { value } = [...own].sort((one, other) => toldBy(one) - toldBy(other))[0] ?? known[0];
  // The page of a picture book knows how it was at its first choice.
  const first = new PastStates(value.pastChoices).first(1).last?.values ?? value;
  return { sid, value: { ...first, whileStack: [], bgm: undefined, pastChoices: [] } };
}

const toldBy = ({ value }: SnapshotEntry) => value.told ?? 0;

/** Ends a path at a node. Answers what was chosen there. */
function endAt(place: PathPlace | null, sid: string, nodes: readonly string[]): number {
  if (!place) return -1;
  const at = nodes.indexOf(sid);
  const chosen = place.choices.find(choice => choice.sid === sid)?.selectIndex ?? -1;
  const before = new Set(nodes.slice(0, at));
  place.returnTo(findLastIndex(place.choices, choice => before.has(choice.sid)) + 1);
  place.goBackBefore(new Set(nodes.slice(at + 1)));
  return Number(chosen);
}
