import { StoryCode } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import { DWmodStory, readVoices } from '../data/wmod';
import { ORead } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { awaitAll } from '../runtime/Patience';

/** The argument by which a line names its recording. */
const VOICE = 18;
const FULL_VOLUME = 100;
/** The role of lines that nobody speaks. */
export const NARRATOR = '旁白';

interface SpokenStory {
  ID: number;
  events: readonly StoryEvent[];
}

/** Fetches the recorded voices of a story, and says when the story may begin: it doesn't wait long for them. */
export function fetchVoices(story: SpokenStory, ready: () => void): void {
  const data = GloableData.getInstance();
  const files = data.wmodUseType === 'group' && story.ID > 0 ? voiceFiles(story) : new Map<string, string>();
  const fetch = ([role, address]: [role: string, address: string], done: () => void) =>
    ORead(address, reader => {
      const voices = readVoices(DWmodStory, reader);
      if (voices) data.wmodStoryGroup.set(`${story.ID}|${role}`, voices);
      done();
    });
  awaitAll(files, fetch, ready);
}

/** Addresses by role. */
function voiceFiles({ ID, events }: SpokenStory): Map<string, string> {
  const { wmodGroup, wmodList } = GloableData.getInstance();
  const files = new Map<string, string>();
  for (const { Code, Argv } of events) {
    if (Code !== StoryCode.LINE) continue;
    const role = Argv[0] || NARRATOR;
    const mod = wmodList.get(wmodGroup?.get(role));
    const file = mod?.resList.get(`gamemod_${ID}.bin`);
    if (file) files.set(role, file.getUrl());
  }
  return files;
}

/** Plays the recording of a story's line, if the line has one and its role has a voice. */
export function playVoiceOf(line: readonly string[], storyId: number): void {
  const data = GloableData.getInstance();
  if (!line[VOICE] || data.wmodUseType !== 'group' || !data.wmodGroup) return;
  data.wmodPlayUrl = '';
  const role = line[0] || NARRATOR;
  const event = data.wmodStoryGroup.get(`${storyId}|${role}`)?.eventList?.get(line[VOICE]);
  const mod = data.wmodList.get(data.wmodGroup.get(role));
  const file = event && mod?.resList.get(event.name.toLowerCase());
  if (!mod || !file) return;
  if (!file.isUpDone) rt.countServer.submitAllFlow(file.fileSize, 1, data.groupID, mod.id);
  file.isUpDone = 1;
  data.wmodPlayUrl = file.getUrl();
  rt.oaudio.playVoice(data.wmodPlayUrl, FULL_VOLUME);
}
