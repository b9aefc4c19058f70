import type { SystemPackageData } from '../../src/engine/corePack/file/systemDocument';
import type { Author } from '../stories/Author';
import { type Kept, SceneReader } from './SceneReader';

/** The reader may leave once more before all scenes are there again: after so many frames at most. */
const MOST_IN_BETWEEN = 4;
/** In which scenes show whether they have come back. */
const A_WHILE = 100;
const DAMAGES = [undefined, null, 'x', -7, {}, [null]];

/**
 * Reads the scenes of a work, keeps every frame, and tries some of these saves. Each of its methods answers the first
 * failure, for people to read.
 */
export class ScriptCheck {
  constructor(
    private readonly _data: SystemPackageData,
    private readonly _chance: Author,
  ) {}

  /** A save of any frame leads to the same end as reading on. */
  tryLoads = (times: number) =>
    this._try(times, async (reader, kept, expected) => {
      const at = this._chance.below(kept.length);
      const between = this._chance.below(MOST_IN_BETWEEN);
      reader.begin(kept[at]);
      await reader.frames(between);
      const next = reader.keep();
      if (next) reader.begin(next);
      const changes = difference(await reader.readOn(), expected);
      return changes && `saved in frame ${at}, and ${between} frames after the load\n${changes}`;
    });

  /** Whatever is wrong with a save, scenes come back or count as closed, and later ones are whole. */
  tryDamage = (times: number) =>
    this._try(times, async (reader, kept, expected) => {
      const { scenes, ...rest } = this._chance.oneOf(kept);
      const broken = JSON.parse(scenes);
      const what = this._damage(broken);
      let isClosed = false;
      reader.begin({ ...rest, scenes: JSON.stringify(broken) }, () => {
        isClosed = true;
      });
      await reader.frames(A_WHILE);
      if (!isClosed && !reader.keep()) return `${what}: the story waits for ever`;
      reader.begin();
      const changes = difference(await reader.readOn(), expected);
      return changes && `${what}: breaks later scenes\n${changes}`;
    });

  private async _try(
    times: number,
    attempt: (reader: SceneReader, kept: Kept[], expected: string) => Promise<string | undefined>,
  ): Promise<string | undefined> {
    const reader = await SceneReader.open(this._data);
    try {
      const kept: Kept[] = [];
      reader.begin();
      const expected = await reader.readOn(() => kept.push(...[reader.keep() ?? []].flat()));
      for (let time = 0; time < times; time++) {
        const failure = await attempt(reader, kept, expected);
        if (failure) return failure;
      }
      return undefined;
    } catch (error) {
      return (error as Error).stack;
    } finally {
      reader.close();
    }
  }

  /** Spoils one member, wherever it is. */
  private _damage(record: object): string {
    const [name, value] = this._chance.oneOf(Object.entries(record));
    const isRecord = typeof value === 'object' && value !== null && Object.keys(value).length > 0;
    if (isRecord && !this._chance.once(4)) return `${name}.${this._damage(value)}`;
    const damage = this._chance.oneOf(DAMAGES);
    Object.assign(record, { [name]: damage });
    return `${name} = ${JSON.stringify(damage)}`;
  }
}

function difference(found: string, expected: string): string | undefined {
  const [one, other] = [found, expected].map(text => text.split('\n'));
  const lines = [
    ...one.filter(line => !other.includes(line)).map(line => `found    ${line}`),
    ...other.filter(line => !one.includes(line)).map(line => `expected ${line}`),
  ];
  return lines.length > 0 ? lines.join('\n') : undefined;
}
