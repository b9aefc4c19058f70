import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import type { LinkBase } from '../../tool/LinkBase';
import type { FrameRecord } from '../FrameRecord';
import { type CommandList, ListViewDecode } from '../ListViewDecode';
import type { ScreenState } from '../ScreenState';

/**
 * Follows an article, a page that is read as a whole: all its frames share one list, which holds whatever the
 * walk has met, backgrounds and jumps included.
 */
export class ArticleDecode extends ListViewDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.ARTICLE_CORE);
  }

  protected override keepTalk(talk: CommandList): () => CommandRecord[] {
    return () => talk.read();
  }

  override change_bg(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
    super.change_bg(command, screen);
  }

  override switch_chapter(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }

  override switch_chapter_list(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }

  /** The page shows jumps and role cards as entries. */
  protected override passesOver(): boolean {
    return false;
  }

  /** Only the ends of the page are key frames, and the last one is where readers may be led back to. */
  protected override markLink(link: LinkBase): void {
    if (link.sid === this.firstId) return;
    link.isShow = !link.nextSid;
    link.frameType = link.isShow ? 'KeyFrame' : 'CommonFrame';
  }

  protected override isOpenJump(): boolean {
    return false;
  }

  /** The page shows a loop's body once. */
  override beginRound(): void {}

  protected override waitsAtRoundEnds(): boolean {
    return false;
  }

  /** The list has the backgrounds; music belongs to no place on the page. */
  protected override makeFrame(sid: string): FrameRecord {
    const frame = super.makeFrame(sid);
    frame.bg = undefined;
    frame.fg = undefined;
    frame.bgm = undefined;
    frame.isShow = false;
    return frame;
  }

  protected override replayed(): string[] {
    return [];
  }

  /** An article begins with its own page and leaves nothing of another chapter's screen. */
  override refreshRenderData(): void {}
}
