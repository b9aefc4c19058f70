import { PathPlace } from '../../decodeChapterData/PathPlace';
import type { StoredRecord } from './SaveRecord';

/** The chapters that a load needs: that of the save, and those into which it leads back. */
export function chaptersOf({ chapterId, way }: StoredRecord): string[] {
  try {
    const around = PathPlace.of(JSON.parse(way ?? 'null'), chapterId)?.ancestors ?? [];
    return [chapterId, ...around.map(place => place.chapterId)];
  } catch {
    // The load says what is wrong with the path.
    return [chapterId];
  }
}
