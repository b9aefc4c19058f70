import { ByteWriter } from './ByteWriter';
import { digestOf } from './digest';
import type { Game, GameFiles } from './Game';
import type { Story } from './Story';

/** A line that somebody has recorded; the line names it by its number, as `voice`. */
export interface Recording {
  voice: number;
  story: Story;
  name: string;
  content: string | Uint8Array;
}

/** What one person has recorded for a work, and for whom it speaks. */
export interface VoiceMod {
  id: string;
  version: string;
  speakers: readonly string[];
  recordings: readonly Recording[];
}

/** Recordings that belong together; the start of a player names them. */
export interface VoiceGroup {
  id: string;
  version: string;
  mods: readonly VoiceMod[];
}

interface Resource {
  name: string;
  content: string | Uint8Array;
  type: 'MP3' | 'BIN';
}

/** What is told where nobody speaks. */
export const NARRATOR = '旁白';

/** The voices of a work that are published apart from it, by their paths on the server of voices. */
export function voiceFiles(game: Game): GameFiles {
  const files: GameFiles = {};
  const { voices: group } = game;
  if (!group) return files;
  const list = group.mods.flatMap(mod => {
    const folder = `modbin/${mod.id}/online/${mod.version}`;
    const resources = resourcesOf(game, mod);
    for (const { content, type } of resources) {
      const digest = digestOf(content);
      const path =
        type === 'BIN' ? `${folder}/${digest}` : `audio/${game.guid}/${digest.slice(0, 2)}/${digest}.mp3`;
      files[path] = content;
    }
    const modUrl = `${folder}/mod.bin`;
    files[modUrl] = modFile(game, mod, resources);
    return mod.speakers.map(roleName => ({ roleName, wmodId: mod.id, modUrl }));
  });
  files[`groupbin/${group.id}/online/${group.version}/group.bin`] = JSON.stringify({ list });
  return files;
}

function resourcesOf(game: Game, mod: VoiceMod): Resource[] {
  const sounds = mod.recordings.map(({ name, content }): Resource => ({ name, content, type: 'MP3' }));
  const stories = [...new Set(mod.recordings.map(({ story }) => story))];
  const tables = stories.map(
    ({ id }): Resource => ({ name: `gamemod_${id}.bin`, content: storyTable(game, mod, id), type: 'BIN' }),
  );
  return [...sounds, ...tables];
}

const beginning = (letters: string, game: Game, mod: VoiceMod) =>
  new ByteWriter().mark(letters).text(mod.id, mod.version, game.index, game.version);

const modFile = (game: Game, mod: VoiceMod, resources: readonly Resource[]) =>
  beginning('WMODMB', game, mod).list(resources, (writer, { name, content, type }) =>
    writer.text(name, digestOf(content)).int(Buffer.byteLength(content)).text(type),
  ).content;

/** Players look recordings up by their numbers and names; what else stands here is for the authoring tool. */
function storyTable(game: Game, mod: VoiceMod, story: number): Uint8Array {
  const recordings = mod.recordings.filter(recording => recording.story.id === story);
  return beginning('WMODGB', game, mod).list(recordings, (writer, { voice, name, content }) =>
    writer.int(voice, 0, story, 0, 100, 0).text(name, digestOf(content), ''),
  ).content;
}
