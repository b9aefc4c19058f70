import { expect, it } from 'vitest';
import { openGame } from '../../tests/kit/game/GameReader';
import { digestOf } from '../../works/writer/game/digest';
import { visit } from '../../works/writer/game/flow';
import { Game } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';

it('a story has its own voices again when the one that it has called is over', async () => {
  const game = new Game('Voices', { look: { title: { isSkipped: true } } });
  const evening = game.story('Evening');
  const tale = game.story('Tale').tells(says('Keeper', 'Once.', { voice: 1 }));
  evening.tells(visit(tale), says('Keeper', 'Good night.', { voice: 1 }));
  const recordings = [evening, tale].map(story => ({
    voice: 1,
    story,
    name: `${story.id}.mp3`,
    content: story.name,
  }));
  game.voices = {
    id: 'v',
    version: '1',
    mods: [{ id: 'm', version: '1', speakers: ['Keeper'], recordings }],
  };
  const reader = await openGame(game);
  const speaks = (text: string) =>
    reader.stage.machine.sound.playing.some(({ url }) => url.includes(digestOf(text)));
  await reader.until(() => reader.line() === 'Once.');
  expect(speaks('Tale')).toBe(true);
  await reader.tap();
  await reader.until(() => reader.line() === 'Good night.');
  expect(speaks('Evening')).toBe(true);
  reader.close();
});
