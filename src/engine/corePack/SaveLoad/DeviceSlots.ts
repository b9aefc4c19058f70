import { storedText } from '../../sal/hostStorage';
import { SALInterface } from '../../sal/SALInterface';
import { ProjectMgr } from '../data/ProjectMgr';
import { contentOf, type SlotContent, type SlotStore } from './SlotStore';

/** The slot file of a packaged work, in the host's storage. */
export class DeviceSlots implements SlotStore {
  private readonly _key = ProjectMgr.keyOf('save');

  async read(): Promise<SlotContent | null> {
    return contentOf(await storedText(this._key));
  }

  async write(text: string): Promise<void> {
    if (!SALInterface.SAL_setStorage(this._key, text)) throw new Error('the storage is full');
  }
}
