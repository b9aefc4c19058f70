import type { SceneKey } from './sceneKeys';

/** Shows variables, and reads them again when one has changed. */
export interface Viewer {
  reread(): void;
}

const NOBODY: readonly Viewer[] = [];

/** Who shows which variables. A change that nobody shows costs a look into a table. */
export class Audience {
  /** By each variable, and by all that holds it. */
  private readonly _viewers = new Map<string, Set<Viewer>>();
  /** Those who show a list as a whole: they hear of its elements, too. */
  private readonly _ofWholes = new Map<string, Set<Viewer>>();

  join(viewer: Viewer, { places }: SceneKey, isOfWhole = false): void {
    for (const place of places) seat(this._viewers, place, viewer);
    if (isOfWhole) seat(this._ofWholes, places[places.length - 1], viewer);
  }

  leave(viewer: Viewer, { places }: SceneKey): void {
    for (const place of places) {
      unseat(this._viewers, place, viewer);
      unseat(this._ofWholes, place, viewer);
    }
  }

  /** Those who show what has changed, something in it, or the list around it. */
  of({ places }: SceneKey): readonly Viewer[] {
    const last = places.length - 1;
    let found = this._viewers.get(places[last]);
    if (this._ofWholes.size > 0) {
      for (let at = 0; at < last; at++) {
        const around = this._ofWholes.get(places[at]);
        if (around) found = new Set([...around, ...(found ?? [])]);
      }
    }
    return found ? [...found] : NOBODY;
  }
}

function seat(table: Map<string, Set<Viewer>>, place: string, viewer: Viewer): void {
  const seated = table.get(place);
  if (seated) seated.add(viewer);
  else table.set(place, new Set([viewer]));
}

function unseat(table: Map<string, Set<Viewer>>, place: string, viewer: Viewer): void {
  const seated = table.get(place);
  if (seated?.delete(viewer) && seated.size === 0) table.delete(place);
}
