/*
 * Sells goods in both kinds of shop, the one with pages and the one of old works, and follows what
 * was bought through the story, a screen and a save. `inShop`, `press` and `buy` know nothing of
 * the kind of shop, so the same steps serve both. The second test holds back one answer of the
 * server at a time and sees whether the reader still gets back to the story.
 */
import { expect, it } from 'vitest';
import { base64Encode } from '../../codec/base64';
import { Game } from '../../works/writer/game/Game';
import { backToStory, button, numberOf, open } from '../../works/writer/game/screens';
import { type GameReader, openGame } from '../kit/game/GameReader';

const device = { user: () => ({ uid: 7, isLogin: true, token: base64Encode('7:reader') }) };

/**
 * The scene is already there while it waits or its goods are loading, and a tap would come too
 * soon then. The end of the name covers both kinds of shop.
 */
const inShop = ({ rt }: GameReader) =>
  rt.tv.scene.kind.endsWith('Mall') && !rt.tv.scene.waits && !rt.sLoading!.loading;

const press = (reader: GameReader, name: string) => reader.tapPicture(`Graphics/Button/plain-${name}.svg`);

/** Buys the first goods on the page. */
async function buy(reader: GameReader): Promise<void> {
  await reader.until(() => inShop(reader));
  await press(reader, 'buy');
  await press(reader, 'confirm');
  await reader.until(() => reader.sees('购买成功'));
  await reader.tapText('确定');
  await press(reader, 'close');
}

it.each([
  ['with pages', false],
  ['of old works', true],
])(
  'the shop %s opens from the story and from a screen, and saves know what was used',
  async (_name, isOld) => {
    const game = new Game('Inn', { shop: { isOld } });
    const coins = game.number();
    const door = game.buttonStyle('door', 'plain-plus.svg');
    // The button that closes the list of saves serves the hall as well, so `press` with "close"
    // works in both.
    const { close } = game.look.saves;
    const hall = game.screen('Hall');
    hall.shows(
      numberOf(coins, { x: 9, y: 9 }),
      button(close, backToStory()),
      button(door.at(500, 300), open('shop')),
    );
    // One unit gives 5 coins for 3 flowers. Bought once from the story and once from the hall, it
    // makes 5 and then 10.
    game.sells('Oil', { price: 3, changes: [coins.add(5)], returns: true });
    game
      .story('Inn')
      .tells('Dusk.', open('shop'), `You have ${coins}.`, open(hall), `Now ${coins}.`, 'Dawn.', open('shop'));

    const reader = await openGame(game, { device });
    await press(reader, 'new');
    await reader.until(() => reader.line() === 'Dusk.');
    await reader.tap();
    await buy(reader);
    await reader.until(() => reader.line() === 'You have 5.');
    await reader.tap();
    await press(reader, 'plus');
    await buy(reader);
    // The old shop has always led to the story.
    if (!isOld) {
      await reader.until(() => reader.rt.tv.scene.kind === 'SCUI');
      // The shop's own button is still to be seen at first.
      await reader.stage.wait(500);
      await press(reader, 'close');
    }
    // The changes of the second purchase have to reach the story although it was made from a
    // screen.
    await reader.until(() => reader.line() === 'Now 10.');
    await reader.tap();
    await reader.until(() => reader.line() === 'Dawn.');

    // The save must also know that both units were used, or the shop would hand them out again.
    const later = await reader.reopen();
    await later.until(() => later.sees('继续观看'));
    await later.tapText('继续观看');
    await later.until(() => later.line() === 'Dawn.');
    await later.tap();
    await later.until(() => inShop(later));
    // Both units are used: another one costs its price.
    expect(later.stage.texts().filter(text => /^\d+ ?朵$/.test(text))).toEqual(
      isOld ? ['14 朵', '3 朵'] : ['14 朵', '3朵'],
    );
    later.close();
  },
);

it.each([
  ['what the reader owns', 'getUserHaveAllPropNum', true],
  ['his flowers', 'getMyAccountMoney', true],
  ['what the goods cost', 'get_goods_list', false],
])('a server that never tells %s holds up neither the shop nor the story', async (_what, service, stays) => {
  const game = new Game('Inn', { shop: {} });
  game.sells('Oil', { price: 3, returns: true });
  game.story('Inn').tells('Dusk.', open('shop'), 'Dawn.');
  // The answer is put off for so long that it never comes within the test.
  const answerDelay = (url: string) => (url.includes(service) ? 1e9 : 0);
  const reader = await openGame(game, { device, answerDelay });
  await press(reader, 'new');
  await reader.until(() => reader.line() === 'Dusk.');
  await reader.tap();
  // The goods are seen at first in each of the three cases; what differs is whether they stay.
  await reader.until(() => reader.sees('Oil'));
  await reader.until(() => !reader.rt.sLoading!.loading, 20_000);
  expect(reader.sees('Oil')).toBe(stays);
  // With goods on show, the reader closes the shop himself. Without their prices it tells him of
  // trouble with the network, and the story goes on without a tap on the close button.
  if (stays) await press(reader, 'close');
  else await reader.until(() => reader.sees('网络异常!'));
  await reader.until(() => reader.line() === 'Dawn.');
  reader.close();
});
