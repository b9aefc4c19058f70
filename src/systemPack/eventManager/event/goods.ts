import type { DataManager } from '../../systemData/DataManager';
import { followed } from './scriptValues';

/** The goods that a variable holds or refers to; absent when it has none. */
export function goodsAt(store: DataManager, key: string): object | undefined {
  const goods = followed(store, store.getValue(key));
  return typeof goods === 'object' && goods && 'id' in goods ? goods : undefined;
}

/** Goods come from tables that carry each value in a member of its field. */
export function fieldOf(goods: object, name: string): unknown {
  const field = (goods as Record<string, { data?: unknown } | undefined>)[name];
  return field?.data ?? field;
}
