import { CoreType } from '../../../config/CoreType';
import type { CorePath } from '../../../corePack/core/rebuild/readerPath';
import type { CommandRecord, NodeEntry } from '../../../corePack/createScript/chapterScript';
import { GrowingList } from '../../tool/GrowingList';
import type { LinkBase } from '../../tool/LinkBase';
import { ADecodeViewBase } from '../ADecodeViewBase';
import type { FrameRecord } from '../FrameRecord';
import type { RenderRecord } from '../RenderRecord';
import { Scenery } from '../Scenery';
import { ScreenState } from '../ScreenState';

/** What stands on a page, oldest first: the nodes as often as they were told, and their commands. */
interface ArticlePage {
  nodes: GrowingList<string>;
  commands: GrowingList<CommandRecord>;
}

type ArticleScreen = ScreenState<ArticlePage>;

/**
 * Follows an article, a page that is read as a whole: all its frames share one list, which holds whatever the
 * walk has met, backgrounds and jumps included. What of that stood on the page at a node is told by `nodesTo`.
 */
export class ArticleDecode extends ADecodeViewBase<ArticlePage> {
  private readonly _nodesAt = new Map<string, () => string[]>();

  constructor(chapterId: string) {
    super(chapterId, CoreType.ARTICLE_CORE);
  }

  /** The nodes on the page when the reader came to this one, which is the last; none where his path doesn't lead. */
  nodesTo(sid: string): string[] {
    return this._nodesAt.get(sid)?.() ?? [];
  }

  override restore(sid: string, way?: CorePath | null): RenderRecord | null {
    const record = super.restore(sid, way);
    const { talkingData } = this.screen;
    // Backgrounds stand on the page.
    const scenery = { ...new Scenery(this.screen), bg: undefined };
    return record && { ...record, ...scenery, renderData: talkingData.commands.read() };
  }

  override exe(node: NodeEntry, screen: ArticleScreen = this.screen): void {
    screen.talkingData.nodes.push(node.s_id);
    super.exe(node, screen);
  }

  protected override createTalk(kept?: CommandRecord[]): ArticlePage {
    return { nodes: new GrowingList(), commands: new GrowingList(kept) };
  }

  protected override keepTalk({ commands }: ArticlePage): () => CommandRecord[] {
    return () => commands.read();
  }

  protected override getExtendRenderData({ commands }: ArticlePage): CommandRecord[] {
    return commands.read();
  }

  /** Saves know the page by its nodes. */
  protected override keepRoundTalk({ nodes }: ArticlePage): string[] {
    return nodes.read();
  }

  protected override createRoundTalk(kept: string[]): ArticlePage {
    const page = this.createTalk();
    const alone = new ScreenState(page);
    for (const sid of kept) {
      const node = this.sids.getValue(sid);
      if (node) this.exe(node, alone);
    }
    return page;
  }

  override show_text(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override show_text_diff(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override show_cg(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override show_aside(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override change_bg(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override switch_chapter(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
  }

  override switch_chapter_list(command: CommandRecord, screen: ArticleScreen): void {
    screen.talkingData.commands.push(command);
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

  /** Jumps wait until the reader leaves the page. */
  protected override isOpenJump(): boolean {
    return false;
  }

  /** The list has the backgrounds; all other scenery belongs to no place on the page. */
  protected override makeFrame(sid: string): FrameRecord {
    this._nodesAt.set(sid, this.screen.talkingData.nodes.mark());
    const frame = super.makeFrame(sid);
    return Object.assign(frame, new Scenery(), { isShow: false });
  }

  protected override talkFrom(_keyFrame: FrameRecord, sid: string): ArticlePage {
    return this.createRoundTalk(this.nodesTo(sid));
  }

  protected override replayed(): string[] {
    return [];
  }

  /** An article begins with its own page and leaves nothing of another chapter's screen. */
  override refreshRenderData(): void {}
}
