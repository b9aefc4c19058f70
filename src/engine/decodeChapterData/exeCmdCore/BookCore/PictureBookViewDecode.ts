import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { type CommandList, ListViewDecode } from '../ListViewDecode';

/** As many entries as fill the highest screen, and some more. */
const SCREENFUL = 24;

/** Follows a picture book, whose pages stay. */
export class PictureBookViewDecode extends ListViewDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.BOOKCORE);
  }

  /** All that was ever said would be too much for a save. */
  protected override keepRoundTalk(talk: CommandList): CommandRecord[] {
    return talk
      .read()
      .slice(-SCREENFUL)
      .map(({ code, sid }) => ({ code, sid, argv: {} }));
  }

  /** The last rounds follow what was said before the loop. */
  protected override createRoundTalk(kept: CommandRecord[]): CommandList {
    const before = this.screen.talkingData.read();
    const isKnown = (count: number) =>
      count <= before.length &&
      kept.slice(0, count).every(({ sid }, at) => sid === before.at(at - count)!.sid);
    let known = kept.length;
    while (!isKnown(known)) known--;
    return this.createTalk([...before, ...kept.slice(known)]);
  }
}
