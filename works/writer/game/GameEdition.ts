import { findFormer } from '../findFormer';
import type { Game } from './Game';

interface KnownGoods {
  id: number;
  name: string;
  /** The last edition didn't sell them. They may come back. */
  isLeftOut?: boolean;
}

/** What readers know a game by: under these ids they have bought its goods. */
export interface GameEdition {
  goods: readonly KnownGoods[];
}

/** Has a game go on from its last edition, and answers the one that it is itself. */
export function followGameEdition(game: Game, former: Partial<GameEdition> = {}): GameEdition {
  const { found, leftOut, newId } = findFormer(game.goods, former.goods ?? []);
  for (const goods of game.goods) goods.id = found.get(goods)?.id ?? newId();
  for (const { name } of leftOut.filter(({ isLeftOut }) => !isLeftOut)) {
    console.warn(
      `"${game.name}" doesn't sell "${name}" any more. Who has bought it has it again once it's sold under this name.`,
    );
  }
  const present = game.goods.map(({ id, name }) => ({ id, name }));
  return { goods: [...present, ...leftOut.map(({ id, name }) => ({ id, name, isLeftOut: true }))] };
}
