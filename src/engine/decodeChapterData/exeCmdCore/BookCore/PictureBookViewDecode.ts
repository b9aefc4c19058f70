import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { type CommandList, ListViewDecode } from '../ListViewDecode';
import type { ScreenState } from '../ScreenState';

/** As many entries as fill the highest screen, and some more. */
const SCREENFUL = 24;

/** What stands on the page, with the chapter that has told it: a linked one may look different. */
export type BookRecord = CommandRecord & { chapterId?: string };

/** Follows a picture book, whose pages stay. */
export class PictureBookViewDecode extends ListViewDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.BOOKCORE);
  }

  override show_text(command: CommandRecord, screen: ScreenState<CommandList>): void {
    const line: BookRecord = { ...command, chapterId: this.chapterId };
    screen.talkingData.push(line);
  }

  /** All that was ever said would be too much for a save. The nodes of child chapters aren't at hand later. */
  protected override keepRoundTalk(talk: CommandList): CommandRecord[] {
    return talk
      .read()
      .slice(-SCREENFUL)
      .map((command: BookRecord) => {
        const { code, sid, argv, chapterId } = command;
        const kept = this.links.getValue(sid) ? { code, sid, argv: {}, chapterId } : command;
        if (code !== ScriptCode.SHOW_TEXT_DIFF) return kept;
        const selectIndex = argv.selectIndex ?? this.chosenAt(sid!);
        return { ...kept, argv: { ...kept.argv, selectIndex } };
      });
  }

  /** The last rounds follow what was said before the loop. */
  protected override createRoundTalk(kept: CommandRecord[]): CommandList {
    const before = this.screen.talkingData.read();
    const isKnown = (count: number) =>
      count <= before.length &&
      kept.slice(0, count).every(({ sid }, at) => sid === before[before.length - count + at].sid);
    let known = kept.length;
    while (!isKnown(known)) known--;
    return this.createTalk([...before.slice(0, before.length - known), ...kept]);
  }
}
