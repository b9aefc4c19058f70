import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { Game } from '../../works/writer/game/Game';
import { OByteReader } from '../data/OByteReader';
import { DMall } from './DMall';
import { DNewMall } from './DNewMall';

let stage: Stage;

beforeEach(async () => {
  stage = await openStage();
});
afterEach(() => stage.close());

function fileOf(isOld: boolean): Uint8Array {
  const game = new Game('Inn', { font: null, shop: { isOld, seller: 'host.png' } });
  const coins = game.number();
  const oil = game.sells('灯油', {
    price: 7,
    text: '点亮',
    picture: 'oil.png',
    changes: [coins.add(5)],
    returns: true,
  });
  game.sells('Bag', { price: 9, brings: [oil], isOffSale: true });
  return game.files[isOld ? 'data/mall.bin' : 'data/mallnew.bin'] as Uint8Array;
}

it.each([
  ['the shop with pages', false, (reader: OByteReader) => new DNewMall(reader)],
  ['the old shop', true, (reader: OByteReader) => new DMall(reader)],
])('reads the file of %s to its last byte', (_name, isOld, read) => {
  const file = fileOf(isOld);
  const reader = new OByteReader(file);
  const shop = read(reader);
  expect(reader.cursor).toBe(file.length);
  expect(shop.getItemDataById('1')).toMatchObject({
    itemId: 1,
    itemName: '灯油',
    itemType: 2,
    itemPrice: 7,
    itemDesc: '点亮',
    isRepeat: true,
    itemStatus: 1,
    itemAttributes: [{ arrributeId: 0, operator: 1, varValue: 5 }],
  });
  expect(shop.getItemDataById(2)).toMatchObject({ itemType: 3, itemStatus: 2, itemAttribute: '1' });
  expect(['x', '', 3].map(id => shop.getItemDataById(id))).toEqual([undefined, undefined, undefined]);
  expect(shop.pictures).toEqual(
    expect.arrayContaining(['Graphics/UI/oil.png', 'Graphics/UI/plain-flower.svg']),
  );

  // Goods of which a part is missing aren't sold.
  const soldIn = (bytes: number) => {
    const cut = read(new OByteReader(file.slice(0, bytes)));
    return [1, 2].filter(id => cut.getItemDataById(id));
  };
  expect(soldIn(Buffer.from(file).indexOf('Bag'))).toEqual([1]);
  expect(soldIn(file.length - 4)).toEqual(isOld ? [1] : [1, 2]);
});
