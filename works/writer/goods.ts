import { EventCode } from '../../codec/EventCode';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import type { ConstantRow } from '../../src/engine/corePack/file/systemDocument';
import { sceneEvent } from './sceneScript';
import { type Amount, type ListValue, type NumberValue, operandOf, type Place } from './values';

/** The platform counts in hundredths of a flower. */
const FLOWER = 100;
const OWNED = 1;
const WITH_VALUES = 2;
const BAG = 3;
const ON_SALE = 1;
const ADD = 0;

export interface GoodsSettings {
  /** Flowers. */
  price: number;
  /** What a bag brings; one of each for every time that it's named. */
  brings?: readonly Goods[];
  /** What numbers of the story gain with each; it's theirs also when the scene closes before the platform answers. */
  adds?: readonly (readonly [value: NumberValue, amount: number])[];
}

/** Something that readers buy for flowers, in scenes of the work. The platform remembers who owns it. */
export class Goods implements Place {
  readonly path: string;

  constructor(
    private readonly _row: number,
    readonly id: string,
    private readonly _settings: GoodsSettings,
  ) {
    this.path = `this.constant_lib-0-${_row}`;
  }

  /** `result` becomes 1 once it's bought, 0 when that has failed, and -1 when the reader doesn't want it after all. */
  buy = (result: NumberValue, count: Amount = 1): CommandRecord =>
    sceneEvent(EventCode.BUY_GOODS, 'buy_goods', {
      good_info: this.path,
      good_num: operandOf(count),
      ret: result.path,
    });

  get record(): ConstantRow {
    const { price, brings, adds } = this._settings;
    const gains = adds?.map(([{ path }, amount]) => ({ str1: path, int1: ADD, int2: amount }));
    const withoutBag = gains ? WITH_VALUES : OWNED;
    return {
      ID: this._row,
      data: {
        id: { data: this.id },
        int1: { data: brings ? BAG : withoutBag },
        int2: { data: price * FLOWER },
        int3: { data: ON_SALE },
        list1: { data: JSON.stringify((brings ?? []).map(({ _row }) => _row)) },
        list2: { data: JSON.stringify(gains ?? []) },
      },
    };
  }
}

/** Lists all that the reader has bought in this work. */
export const ownedGoods = (list: ListValue): CommandRecord =>
  sceneEvent(EventCode.QUERY_GOODS_INFO, 'query_goods_info', { goods_info: list.path });
