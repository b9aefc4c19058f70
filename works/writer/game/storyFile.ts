import { ByteWriter } from './ByteWriter';
import { digestOf } from './digest';
import type { Game, GameFiles } from './Game';
import { SINCE, writeSystem } from './systemRecord';

const FIRST_LETTERS = 'PELDAT';

/** Players pass over digests and lengths in the header. */
const UNCHECKED = 0;

/** The story of a work: one file, or one for what all stories need and one for each of them. */
export function storyFiles(game: Game): GameFiles {
  if (!game.isSplit) return { 'data/game.bin': wholeFile(game) };
  const { typesetter } = game;
  const stories = game.stories.map(story => [
    `game${story.id}.bin`,
    new ByteWriter().record(record => story.write(record, typesetter)).content,
  ]);
  return { 'game00.bin': mainFile(game), ...Object.fromEntries(stories) };
}

function wholeFile(game: Game): Uint8Array {
  const { typesetter } = game;
  const writer = beginning(game).int(UNCHECKED).text(game.name);
  writer.records(game.stories, (record, story) => story.write(record, typesetter));
  return ending(writer, game);
}

const mainFile = (game: Game) => ending(beginning(game), game);

function beginning(game: Game): ByteWriter {
  const { format, width, height, guid, name, version, contacts } = game;
  const writer = new ByteWriter()
    .mark(FIRST_LETTERS)
    .int(format, width, height, width, height)
    .text(guid, name)
    .int(version, UNCHECKED, UNCHECKED);
  writeSystem(writer, game);
  if (format < SINCE.contacts) return writer;
  // The second list is for the authoring tool alone.
  return writer.records(contacts, (record, contact) => contact.write(record)).list([], () => {});
}

function ending(writer: ByteWriter, { format, floating, typesetter }: Game): Uint8Array {
  if (format >= SINCE.floating) writer.list(floating, (each, control) => control.write(each, typesetter));
  return writer.content;
}

const SPLIT_MAP = 'Game_mini.bin';

/** The list of a split story's files, under its own name; it's empty where the story is in one piece. */
export function splitMap(game: Game): GameFiles {
  const files = (game.isSplit ? Object.entries(storyFiles(game)) : []) as [string, Uint8Array][];
  const map = new ByteWriter().list(files, (writer, [name, content]) =>
    writer.text(name).int(content.length).text(digestOf(content)),
  );
  return { [SPLIT_MAP]: map.content };
}
