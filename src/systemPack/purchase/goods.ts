import type { ConstantRow } from '../../engine/corePack/file/systemDocument';
import { followed } from '../eventManager/event/values/scriptValues';
import type { DataManager } from '../systemData/DataManager';
import { Tools } from '../tool/Tools';

const Kind = { VALUES: 2, GIFT_BAG: 3 } as const;
const ON_SALE = 1;
const KEPT = 'root.plus_int';

/** What buying does to a variable. */
export interface Effect {
  /** The variable's key. */
  str1: string;
  /** 0 adds, 1 subtracts, 2 multiplies, 3 divides, 4 sets, 6 takes the remainder. */
  int1: number;
  int2: number;
}

/** What the reader's variables gain by a purchase. */
export interface Gains {
  effects: Effect[];
  times: number;
}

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

/** The ids of what is in a gift bag; none for other goods. */
export function contentsOf(goods: object): unknown[] {
  return isOf(goods, Kind.GIFT_BAG) ? listIn(goods, 'list1') : [];
}

/** Those of the goods with these ids that are on sale, in their order; one that is listed twice comes twice. */
export function onSale(ids: unknown[], store: DataManager): [id: unknown, goods: object][] {
  return goodsTable(store)
    .filter(({ data }) => Number(fieldOf(data, 'int3')) === ON_SALE)
    .flatMap(({ ID, data }) => {
      const listed = ids.filter(id => String(id) === String(ID));
      return listed.map((id): [unknown, object] => [id, data]);
    });
}

/** Each unit has its effects. A bag has once those of what is in it, however many are bought. */
export function gainsOf(goods: object, count: number, store: DataManager): Gains {
  if (isOf(goods, Kind.GIFT_BAG)) return { effects: effectsIn(contentsOf(goods), store), times: 1 };
  return { effects: effectsOf(goods), times: count };
}

export function effectsIn(bag: unknown[], store: DataManager): Effect[] {
  return onSale(bag, store).flatMap(([, goods]) => effectsOf(goods));
}

/** What a save's values lack by them: those that are kept across replays are in no save, and have theirs for good. */
export function gainsOfSaves({ effects, times }: Gains): Gains {
  return { effects: effects.filter(({ str1 }) => !str1.startsWith(KEPT)), times };
}

export function changeBy({ effects, times }: Gains, store: DataManager): void {
  for (let unit = 0; unit < times; unit++) for (const effect of effects) change(effect, store);
}

function change({ str1, int1, int2 }: Effect, store: DataManager): void {
  try {
    store.setValue(str1, changed(Number(store.getValue(str1)), Number(int1), Number(int2)));
  } catch (error) {
    // The reader has paid for the others, too.
    console.error(`bought goods can't change "${str1}": ${error}`);
  }
}

/** The goods of the scene that asks: the first table of its constants. */
function goodsTable(store: DataManager): ConstantRow[] {
  const rows = store.getValue('this.constant_lib-0');
  return Array.isArray(rows) ? rows : [];
}

function isOf(goods: object, kind: number): boolean {
  return Number(fieldOf(goods, 'int1')) === kind;
}

function effectsOf(goods: object): Effect[] {
  return isOf(goods, Kind.VALUES) ? (listIn(goods, 'list2') as Effect[]) : [];
}

/** A list that goods hold as its JSON text. */
function listIn(goods: object, field: string): unknown[] {
  const list = Tools.readJson<unknown>(fieldOf(goods, field), []);
  return Array.isArray(list) ? list : [];
}

function changed(value: number, operation: number, operand: number): number {
  switch (operation) {
    case 0:
      return value + operand;
    case 1:
      return value - operand;
    case 2:
      return value * operand;
    case 3:
      return value / operand;
    case 4:
      return operand;
    case 6:
      return value % operand;
    default:
      return value;
  }
}
