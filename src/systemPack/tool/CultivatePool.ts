interface Pooled<A extends unknown[]> {
  /** Takes what the constructor takes. */
  reset(...args: A): void;
}

type PooledClass<T, A extends unknown[]> = new (...args: A) => T;

const MOST_OF_A_CLASS = 30;

/** Keeps what was disposed for the next one of its class; classes are told apart by their names. */
export class CultivatePool {
  private static _instance?: CultivatePool;
  readonly length = MOST_OF_A_CLASS;
  private readonly _pools = new Map<string, object[]>();

  static get instance(): CultivatePool {
    CultivatePool._instance ??= new CultivatePool();
    return CultivatePool._instance;
  }

  get<A extends unknown[], T extends Pooled<A>>(Class: PooledClass<T, A>, ...args: A): T {
    const kept = this._pools.get(Class.name)?.pop() as T | undefined;
    if (!kept) return new Class(...args);
    kept.reset(...args);
    return kept;
  }

  add(object: object): void {
    const { name } = object.constructor;
    const pool = this._pools.get(name);
    if (!pool) this._pools.set(name, [object]);
    else if (pool.length < this.length) pool.push(object);
  }

  reset(): void {
    this._pools.clear();
  }
}
