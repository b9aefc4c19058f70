import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { ScriptCode } from '../../../corePack/createScript/ScriptCode';
import { type CommandList, ListViewDecode } from '../ListViewDecode';

/** Follows a picture book, whose pages stay. */
export class PictureBookViewDecode extends ListViewDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.BOOKCORE);
  }

  /** All that was ever said would go along; a save has what was said before the loop, and in its last round. */
  protected override keepsTalkInLoops(): boolean {
    return false;
  }

  /** Choices are made anew only in their own chapter. */
  protected override getExtendRenderData(talk: CommandList): CommandRecord[] {
    return talk.read().filter(command => command.code !== ScriptCode.SHOW_TEXT_DIFF);
  }

  protected override leftTalk(talk: CommandList): CommandRecord[] {
    return this.getExtendRenderData(talk);
  }
}
