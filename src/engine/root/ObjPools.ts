import { Dictionary } from '../../lib/Dictionary';

type PooledClass = new () => object;

function disposeAll(objects: object[]): void {
  for (const object of objects) (object as { dispose?(): void }).dispose?.();
}

/** Free objects by type name, to be used again instead of made anew. */
export class ObjPools {
  private static _instance: ObjPools | null = null;

  private readonly _typePool = new Map<string, PooledClass>();
  private readonly _pool = new Dictionary<object[]>();

  static get instance(): ObjPools {
    ObjPools._instance ??= new ObjPools();
    return ObjPools._instance;
  }

  /** Says which class a type name stands for; the first one stays. */
  setPool(type: string, pooled: PooledClass): void {
    if (this._typePool.has(type)) return;
    this._typePool.set(type, pooled);
    if (!this._pool.getValue(type)) this._pool.insert(type, []);
  }

  /** The object that has been free longest, as it was put back, or a new one; absent for an unknown type. */
  getObj<T extends object>(type: string): T | undefined {
    const free = this._pool.getValue(type)?.shift();
    if (free) return free as T;
    const pooled = this._typePool.get(type);
    return pooled && (new pooled() as T);
  }

  putObj(type: string, object: object): void {
    const free = this._pool.getValue(type);
    if (free) free.push(object);
    else if (this._typePool.has(type)) this._pool.insert(type, [object]);
  }

  /** Disposes the free objects of a type, which can still be made anew. */
  clearPool(type: string): void {
    const free = this._pool.getValue(type);
    if (!free) return;
    this._pool.remove(type);
    disposeAll(free);
  }

  clearAllPool(): void {
    const all = this._pool.values.slice();
    this._pool.clear();
    for (const free of all) disposeAll(free);
  }
}
