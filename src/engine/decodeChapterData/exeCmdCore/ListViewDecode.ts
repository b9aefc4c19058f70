/*
 * Keeps the talk of a mode as one growing list: the speech handlers append to it, and the other
 * methods start it, mark it for key frames or read it out for a jump.
 */
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { GrowingList } from '../tool/GrowingList';
import { ADecodeViewBase } from './ADecodeViewBase';
import type { ScreenState } from './ScreenState';

export type CommandList = GrowingList<CommandRecord>;

/** A mode whose screen is a list of commands, oldest first; its view looks each up again by node and code. */
export abstract class ListViewDecode extends ADecodeViewBase<CommandList> {
  /**
   * ScreenRunner calls this while its own fields are being set up, before those of a subclass
   * exist, so it must not rely on them.
   */
  protected override createTalk(kept?: CommandRecord[]): CommandList {
    return new GrowingList(kept);
  }

  /**
   * Hands over the mark uncalled, so the list is read only when a frame asks for it.
   */
  protected override keepTalk(talk: CommandList): () => CommandRecord[] {
    return talk.mark();
  }

  protected override getExtendRenderData(talk: CommandList): CommandRecord[] {
    return talk.read();
  }

  /**
   * `exe` has set the command's `sid` before it gets here, which the view's lookup by node needs.
   */
  override show_text(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }

  override show_text_diff(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }

  override show_cg(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }

  override show_aside(command: CommandRecord, screen: ScreenState<CommandList>): void {
    screen.talkingData.push(command);
  }
}
