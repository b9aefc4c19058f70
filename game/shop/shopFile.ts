import type { OByteReader } from '../data/OByteReader';
import { fileListFato, hasFileItem, ORead } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { Patience } from '../runtime/Patience';
import { DMall } from './DMall';
import { DNewMall } from './DNewMall';
import { setNewMallCount } from './purchaseRecords';

type Take = (reader: OByteReader) => unknown;

/** The first one that a work has counts. */
const FILES: readonly [path: string, take: Take][] = [
  ['data/mallnew.bin', reader => (rt.tv.gameNewMall = new DNewMall(reader))],
  ['data/mall.bin', reader => (rt.tv.gameMallBin = new DMall(reader))],
];

/** Opens the work's shop, if it has one. Nobody waits long for it: it opens whenever its file comes. */
export function fetchShop(done: () => void): void {
  const [path, take] = FILES.find(([name]) => hasFileItem(name)) ?? [];
  if (!path || !take) {
    done();
    return;
  }
  const patience = new Patience(done);
  ORead(fileListFato(path), reader => {
    if (reader) openShop(path, reader, take);
    patience.end();
  });
}

/** A work whose shop is broken is played without it. */
function openShop(path: string, reader: OByteReader, take: Take): void {
  try {
    take(reader);
    if (reader.isCutOff && !GloableData.getInstance().getItemCount()) throw new Error('it ends too early');
    // A load may have come before it.
    setNewMallCount();
  } catch (error) {
    host.SAL_log(`${path}: ${error}`);
    rt.tv.gameNewMall = rt.tv.gameMallBin = null;
  }
}
