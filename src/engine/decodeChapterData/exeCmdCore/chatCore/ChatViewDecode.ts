import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { isSilent, ShowText } from '../../cmd/ShowText';
import { ImageKind } from '../ImageCommands';
import type { ScreenState } from '../ScreenState';
import { TalkViewDecode } from '../TalkViewDecode';
import { ChatCoreTalkingData, type ChatTalkRecord } from './ChatCoreTalkingData';

/** More than anybody scrolls back. */
const MESSAGES_IN_LOOPS = 200;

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

  /** An endless loop would pile its messages up in every save: a load knows the last ones, by their nodes alone. */
  protected override keepRoundTalk(talk: ChatCoreTalkingData): ChatTalkRecord {
    const { talkList = [], ...over } = talk.getTalkData();
    const last = talkList.slice(-MESSAGES_IN_LOOPS).map(({ sid }) => ({ sid, isCurrent: false }));
    return { ...over, talkList: last };
  }

  /** The messages alone go on in the other chapter. */
  protected override getExtendRenderData(talk: ChatCoreTalkingData): ChatTalkRecord {
    return { talkList: talk.getTalkData().talkList };
  }

  /** Its place is forgotten with every command; all else that was done to the layer stays. */
  override change_bg(_command: CommandRecord, screen: ChatScreen): void {
    putBack(ImageKind.BACKGROUND, screen);
  }

  override change_fg(_command: CommandRecord, screen: ChatScreen): void {
    putBack(ImageKind.FOREGROUND, screen);
  }

  override show_text(command: CommandRecord, screen: ChatScreen): void {
    if (isSilent(command)) return;
    screen.talkingData.talk(new ShowText(command, CoreType.CHATCORE));
  }

  override show_text_middle(command: CommandRecord, screen: ChatScreen): void {
    screen.talkingData.talk(new ShowText(command, CoreType.CHATCORE));
  }
}

/** Moves a layer that has been changed to where it belongs. */
function putBack(type: number, { imgCmds }: ChatScreen): void {
  if (imgCmds.has(type))
    imgCmds.push({ code: ScriptCode.MOVE_IMAGE, argv: { type, targetX: 0, targetY: 0 } });
}
