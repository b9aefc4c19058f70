import type { WorkReader } from './WorkReader';

/** Where the reader is, and all that the story remembers. */
export function storyState(reader: WorkReader) {
  const { engine, core } = reader;
  const { NqCommon, ReplayViewData, DataStore, GloablData, AudioMgr } = engine;
  const { audioSrcList, currentAudio } = AudioMgr.getInstance().audioList[0];
  return {
    shown: reader.line() || reader.options().join(' | '),
    chapter: core.chapterId,
    node: core.currentSid,
    values: DataStore.instance.save(),
    way: JSON.parse(core.decodeCoreData?.getWay() ?? 'null'),
    published: JSON.parse(JSON.stringify(GloablData.instance._wayKey)),
    snapshots: JSON.parse(JSON.stringify(GloablData.instance._allDataStore)),
    loops: core.saveWhileStack(),
    music: (audioSrcList.at(-1) ?? currentAudio)?.src,
    backlog: ReplayViewData.instance.replayList.map(({ text }) => text),
    flags: [NqCommon.isPlayAnim, NqCommon.bAutoPlayStory, NqCommon.isShowSceneButton, NqCommon.readingFile],
  };
}
