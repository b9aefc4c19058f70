import { pause, repeatWhile, when } from '../writer/game/flow';
import type { Game } from '../writer/game/Game';
import { backToStory, button, open, pictureOf, refresh, textOf } from '../writer/game/screens';
import type { GamePart } from '../writer/game/script';
import type { NumberValue } from '../writer/game/values';

const DISHES = ['scallion', 'egg', 'chili', 'vinegar', 'greens'] as const;
type Dish = (typeof DISHES)[number] | 'garlic';

const BOWL = { x: 410, y: 136 };
const NOTHING = 'on-nothing.webp';

/** Where dishes stand: two columns along the right edge. */
const placeOf = (at: number) => ({ x: 870 + (at % 2) * 178, y: 38 + Math.floor(at / 2) * 176 });

/** Where the reader makes a bowl: an order, what grandmother has noted, and six dishes. */
export function counter(game: Game) {
  const order = game.text();
  const note = game.text();
  /** Sweet garlic is there for those who have bought a jar. */
  const hasGarlic = game.number();
  const isServed = game.number();
  /** Whoever taps on without looking would send out a bowl that he hasn't seen. */
  const isSeen = game.number();
  const screen = game.screen('counter');
  const dishes: Dish[] = [...DISHES, 'garlic'];

  const parts = dishes.map((name, at) => {
    const isIn = game.number();
    const picture = game.text();
    const style = game.number();
    const [free, used] = ['', '-used'].map(state =>
      game.buttonStyle(name + state, `dish-${name}${state}.webp`),
    );
    const out = [isIn.set(0), picture.set(NOTHING), style.set(free.index + 1)];
    const into = [isIn.set(1), picture.set(`on-${name}.webp`), style.set(used.index + 1)];
    const dish = {
      ...button(free.at(placeOf(at).x, placeOf(at).y), when(isIn.is(0), into, out), refresh()),
      namedStyle: style,
    };
    return { name, isIn, out, dish, topping: pictureOf(picture, BOWL), style };
  });
  const garlic = parts[parts.length - 1];
  const serve = game.buttonStyle('serve', 'serve.webp', 'serve-pressed.webp');

  const menu = game.buttonStyle('menu', 'menu.webp', 'menu-pressed.webp');

  screen
    .startsWith(isSeen.set(0))
    .goesOnWith(pause(0.7), isSeen.set(1))
    .shows(
      pictureOf('board.webp', { x: 0, y: 0 }),
      ...parts.map(({ topping }) => topping),
      textOf(order, { x: 62, y: 112 }),
      textOf(note, { x: 66, y: 386 }, [255, 224, 163]),
      ...parts.map(({ dish }) => dish),
      button(serve.at(916, 588), when(isSeen.is(1), [isServed.set(1), backToStory(0.3)])),
      button(menu.at(1186, 4), open('menu', 0.2)),
    );

  /** Opens with what somebody has ordered. */
  const make = (ordered: string, noted: string): GamePart => [
    order.set(ordered),
    note.set(noted),
    parts.map(({ out }) => out),
    when(hasGarlic.is(0), garlic.style.set(0)),
    isServed.set(0),
    // The menu and a load lead back to the story: the bowl is still to be made.
    repeatWhile(isServed.is(0), open(screen, 0.3)),
  ];
  const has = Object.fromEntries(parts.map(({ name, isIn }) => [name, isIn])) as Record<Dish, NumberValue>;
  return { make, has, hasGarlic };
}
