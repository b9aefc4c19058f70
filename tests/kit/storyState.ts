import type { WorkReader } from './WorkReader';

/** Where the reader is, and what he knows the story by: a load brings all of it back. */
export function readerState(reader: WorkReader) {
  const { engine, core } = reader;
  const { ReplayViewData, DataStore, AudioMgr } = engine;
  const { audioSrcList, currentAudio } = AudioMgr.getInstance().audioList[0];
  return {
    shown: reader.line() || reader.options().join(' | '),
    chapter: core.chapterId,
    node: core.currentSid,
    values: DataStore.instance.save(),
    way: JSON.parse(core.decodeCoreData?.getWay() ?? 'null'),
    loops: core.saveWhileStack(),
    // What plays, or comes as soon as the last one has faded.
    music: (audioSrcList.at(-1) ?? currentAudio)?.src,
    backlog: ReplayViewData.instance.replayList.map(({ text }) => text),
  };
}

/** The same with all that the player itself remembers of the story. */
export function storyState(reader: WorkReader) {
  const { NqCommon, GloablData } = reader.engine;
  return {
    ...readerState(reader),
    published: JSON.parse(JSON.stringify(GloablData.instance._wayKey)),
    snapshots: JSON.parse(JSON.stringify(GloablData.instance._allDataStore)),
    flags: [NqCommon.isPlayAnim, NqCommon.bAutoPlayStory, NqCommon.isShowSceneButton, NqCommon.readingFile],
  };
}
