import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { ShowText } from '../../cmd/ShowText';
import type { ScreenState } from '../ScreenState';
import { TalkViewDecode } from '../TalkViewDecode';
import { ChatCoreTalkingData, type ChatTalkRecord } from './ChatCoreTalkingData';

type ChatScreen = ScreenState<ChatCoreTalkingData>;

/** Follows a chat. */
export class ChatViewDecode extends TalkViewDecode<ChatCoreTalkingData> {
  constructor(chapterId: string) {
    super(chapterId, CoreType.CHATCORE);
  }

  protected override createTalk(kept?: ChatTalkRecord): ChatCoreTalkingData {
    const talk = new ChatCoreTalkingData();
    if (kept) talk.setData(kept);
    return talk;
  }

  protected override keepTalk(talk: ChatCoreTalkingData): () => ChatTalkRecord {
    return talk.mark();
  }

  /** All that was ever said would go along; a save has what was said before the loop, and in its last round. */
  protected override keepsTalkInLoops(): boolean {
    return false;
  }

  /** The messages alone go on in the other chapter. */
  protected override getExtendRenderData(talk: ChatCoreTalkingData): ChatTalkRecord {
    return { talkList: talk.getTalkData().talkList };
  }

  override show_text(command: CommandRecord, screen: ChatScreen): void {
    screen.talkingData.talk(new ShowText(command, CoreType.CHATCORE));
  }

  override show_text_middle(command: CommandRecord, screen: ChatScreen): void {
    screen.talkingData.talk(new ShowText(command, CoreType.CHATCORE));
  }
}
