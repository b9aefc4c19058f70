import type { HostApi } from '../../host/HostApi';
import { BiweeklyData } from '../../src/engine/corePack/data/BiweeklyData';
import { DataStore, type ValuesFile } from '../../src/engine/corePack/data/DataStore';
import type { StoryValue } from '../../src/engine/corePack/data/storyValues';
import { CultivateData } from '../../src/engine/corePack/file/CultivateData';
import { type FakeHost, fakeHost } from './fakeHost';

export interface FreshStore {
  host: FakeHost;
  store: DataStore;
}

/** A constant library of rows with named fields, as work files wrap them. */
export function constants(...rows: Record<string, StoryValue>[]) {
  const wrap = (row: Record<string, StoryValue>) =>
    Object.fromEntries(Object.entries(row).map(([name, data]) => [name, { data }]));
  return { data: rows.map((row, at) => ({ ID: at, data: wrap(row) })) };
}

/** The store of a story that just began, on a host with empty storage. */
export function freshStore(
  file: ValuesFile = {},
  library = constants(),
  host: Partial<HostApi> = {},
): FreshStore {
  const fake = fakeHost({
    SAL_setVisibleChangeListener: () => {},
    SAL_getStorage: (_key, callback) => callback(null),
    SAL_setStorage: () => true,
    SAL_setTimeout: () => 1,
    ...host,
  });
  BiweeklyData.instance.dispose();
  DataStore.instance.dispose();
  CultivateData.instance.initData({ constant_lib: [library] });
  DataStore.instance.init(file);
  return { host: fake, store: DataStore.instance };
}
