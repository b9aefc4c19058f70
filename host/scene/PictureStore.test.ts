import '../node/navigator';
import { expect, it } from 'vitest';
import { environment } from '../../src/engine/config/environment';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { ask, newPlatform } from '../../tests/kit/testPlatform';
import type { PictureSource } from '../Machine';
import { FileNetwork } from '../node/FileNetwork';
import { NodeMachine } from '../node/NodeMachine';
import { PictureStore } from './PictureStore';

/** 100 million bytes each: no more than two of them may lie idle. */
const large = () => ({ width: 5000, height: 5000, close: () => {} }) as unknown as PictureSource;

const storeWith = (network: FileNetwork) =>
  new PictureStore(Object.assign(new NodeMachine(), { network, decodePicture: async () => large() }));

it('has every picture when those who wait for it are told, however many come at once', async () => {
  const urls = ['a', 'b', 'c', 'd'];
  const network = new FileNetwork(Object.fromEntries(urls.map(url => [url, url])));
  const store = storeWith(network);
  const held = await Promise.all(
    urls.map(url => store.load(url).then(texture => store.peek(url) === texture)),
  );
  expect(held).toEqual([true, true, true, true]);
  // Later the oldest make room.
  await Promise.resolve();
  expect(urls.filter(url => store.peek(url))).toEqual(['c', 'd']);
});

it('an order at the address of a picture is not an order', async () => {
  const platform = newPlatform();
  const network = new FileNetwork({}, request => ask(platform, request));
  const store = storeWith(network);
  await expect(store.load(`${HTTPURL.BUY_GOODS}?gindex=1&goods_id=1&buy_num=1`)).rejects.toThrow('403');
  expect(await store.load(environment.looks.workCode)).toBeDefined();
  expect(network.requests.every(({ anonymous }) => anonymous)).toBe(true);
});
