import type { SceneAsset } from '../corePack/core/cmdEvent/BaseEvent';
import { ObjPools } from '../root/ObjPools';
import { ResMgr } from './ResMgr';
import { ResourceType, sceneKey } from './Resource';

const POOL = 'ResInfo';

/** One step's hold on one resource. */
export class ResInfo {
  type: ResourceType = ResourceType.TEXTURE;
  value: string | SceneAsset = '';

  /** A free record, used again where there is one. */
  static take(): ResInfo {
    ObjPools.instance.setPool(POOL, ResInfo);
    return ObjPools.instance.getObj<ResInfo>(POOL)!;
  }

  /** Takes hold of a resource. */
  setResInfo(type: ResourceType, value: string | SceneAsset): void {
    this.type = type;
    this.value = value;
    ResMgr.instance.setRes(this._key, type);
  }

  /** Lets go of the resource; the record is free again. */
  clear(): void {
    ResMgr.instance.clearRes(this._key);
    this.value = '';
    this.type = ResourceType.TEXTURE;
    ObjPools.instance.putObj(POOL, this);
  }

  private get _key(): string {
    return typeof this.value === 'object' ? sceneKey(this.value.id) : this.value;
  }
}
