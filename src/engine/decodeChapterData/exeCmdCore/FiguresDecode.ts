import { HalfCoreTalkingData } from '../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import type { TalkViewRecord } from '../../corePack/core/HalfCoreView/talkRecords';
import { copyOf } from '../../corePack/data/storyValues';
import { TalkViewDecode } from './TalkViewDecode';

/** The half-body and phone modes: figures, a box, an illustration or narration, and a choice. */
export abstract class FiguresDecode extends TalkViewDecode<HalfCoreTalkingData> {
  protected override createTalk(kept?: TalkViewRecord): HalfCoreTalkingData {
    const talk = new HalfCoreTalkingData();
    if (kept) talk.restore(kept);
    return talk;
  }

  protected override keepTalk(talk: HalfCoreTalkingData): () => TalkViewRecord {
    const record = talk.getTalkData();
    // Views write into what they are given.
    return () => copyOf(record);
  }

  protected override getExtendRenderData(talk: HalfCoreTalkingData): TalkViewRecord {
    return talk.getExtendsData();
  }

  protected override takeTalk(carried: TalkViewRecord): void {
    this.screen.talkingData.restore(carried);
  }
}
