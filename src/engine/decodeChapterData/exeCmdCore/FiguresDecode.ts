import { HalfCoreTalkingData } from '../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import type { TalkViewRecord } from '../../corePack/core/HalfCoreView/talkRecords';
import { copyOf } from '../../corePack/data/storyValues';
import { upper } from '../../upper';
import { ScreenState } from './ScreenState';
import { TalkViewDecode } from './TalkViewDecode';

/** The half-body and phone modes: figures, a box, an illustration or narration, and a choice. */
export abstract class FiguresDecode extends TalkViewDecode<HalfCoreTalkingData> {
  protected override createTalk(kept?: TalkViewRecord): HalfCoreTalkingData {
    const talk = new HalfCoreTalkingData();
    if (kept) talk.restore(kept);
    return talk;
  }

  /** The pictures may have moved with a new version of the work; the lines know where they are now. */
  protected override createRoundTalk(kept: TalkViewRecord): HalfCoreTalkingData {
    const talk = copyOf(kept);
    for (const place of ['left', 'right', 'center', 'box'] as const) {
      const speaker = talk[place];
      const line = speaker && this.sids.getValue(speaker.sid)?.cmd_event;
      if (!line) continue;
      const alone = new ScreenState(this.createTalk());
      this.show_text?.(line, alone);
      const { left, right, center, box } = alone.talkingData.getExtendsData();
      speaker.rolePic = (left ?? right ?? center ?? box)?.rolePic ?? speaker.rolePic;
    }
    const illustration = talk.cg && this.sids.getValue(talk.cg.sid)?.cmd_event;
    if (illustration) talk.cg!.cgSrc = upper.fileMap?.getSrc(illustration.argv?.cg_id);
    return this.createTalk(talk);
  }

  protected override keepTalk(talk: HalfCoreTalkingData): () => TalkViewRecord {
    const record = talk.getTalkData();
    // Views write into what they are given.
    return () => copyOf(record);
  }

  protected override getExtendRenderData(talk: HalfCoreTalkingData): TalkViewRecord {
    return talk.getExtendsData();
  }
}
