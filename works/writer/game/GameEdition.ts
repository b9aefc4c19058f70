import { StoryCode } from '../../../codec/StoryCode';
import { areAlike, byLines, findFormer, warnOfMoved } from '../findFormer';
import type { Game } from './Game';
import type { Story } from './Story';

interface KnownPart {
  id: number;
  name: string;
  /** The last edition came without it. It may come back. */
  isLeftOut?: boolean;
}

interface KnownStory extends KnownPart {
  lines: readonly string[];
}

/** What readers know a game by: under these ids they have bought its goods, and are in one of its stories. */
export interface GameEdition {
  goods: readonly KnownPart[];
  stories: readonly KnownStory[];
  /** What stands in its galleries, which they know by its order. */
  pictures: readonly string[];
  music: readonly string[];
}

const ANOTHER = 'has another one in its place';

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
  const [pictures, music] = [game.pictures, game.music].map(entries => entries.map(({ name }) => name));
  warnOfMoved(game, 'picture', ANOTHER, pictures, former.pictures);
  warnOfMoved(game, 'piece', ANOTHER, music, former.music);
  return {
    goods: [...present, ...leftOut.map(({ id, name }) => ({ id, name, isLeftOut: true }))],
    stories: followStories(game, former.stories),
    pictures,
    music,
  };
}

function followStories({ stories }: Game, former: readonly KnownStory[] = []): KnownStory[] {
  const lines = new Map(stories.map(story => [story, linesOf(story)]));
  const rules = byLines<Story, KnownStory>((story, known) => areAlike(known.lines, lines.get(story)!));
  const { found, leftOut, newId } = findFormer(stories, former, ...rules);
  for (const story of stories) story.id = found.get(story)?.id ?? newId();
  const present = stories.map(story => ({ id: story.id, name: story.name, lines: lines.get(story)! }));
  return [...present, ...leftOut.map(known => ({ ...known, isLeftOut: true }))];
}

const TEXT = 2;

const linesOf = ({ events }: Story): string[] =>
  events.flatMap(({ code, argv }) => (code === StoryCode.LINE && argv[TEXT] ? [argv[TEXT]] : []));
