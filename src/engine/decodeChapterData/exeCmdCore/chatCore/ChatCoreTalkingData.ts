import { LINE_CODES, ScriptCode } from '../../../../../codec/ScriptCode';
import { BaseDataStatus } from '../../../corePack/core/HalfCoreView/BaseDataStatus';
import type { ChoiceRecord, TalkCommand, TalkLine } from '../../../corePack/core/HalfCoreView/talkRecords';
import type { ScreenPart } from '../../../corePack/core/takenOff';
import { copyOf } from '../../../corePack/data/storyValues';
import { GrowingList } from '../../tool/GrowingList';

/** A message of the chat; never changed once it's in the list. */
export interface ChatLine {
  isCurrent: boolean;
  sid?: string | null;
  roleId?: string | null;
  imageBeanId?: string | null;
  moodId?: number | null;
  status?: number | null;
  text?: string | null;
  name?: string | null;
  rolePic?: string | null;
}

/** An illustration or narration over the chat. */
export interface ChatOverlay {
  isCurrent: boolean;
  text?: string | null;
  sid?: string | null;
  cgSrc?: string | null;
}

export interface ChatTalkRecord {
  talkList?: ChatLine[];
  cg?: ChatOverlay | null;
  aside?: ChatOverlay | null;
  diff?: ChoiceRecord | null;
}

/** What a chat shows: all its messages, with an illustration, a narration and a choice. */
export class ChatCoreTalkingData {
  private _talklist = new GrowingList<ChatLine>();
  private readonly _cg = new BaseDataStatus<ChatOverlay>();
  private readonly _aside = new BaseDataStatus<ChatOverlay>();
  private readonly _diff = new BaseDataStatus<ChoiceRecord>();

  talk(command: TalkCommand): void {
    if (LINE_CODES.has(command.code)) this.showText(command);
    else if (command.code === ScriptCode.SHOW_CG) this._showOver(this._cg, command);
    else if (command.code === ScriptCode.SHOW_ASIDE) this._showOver(this._aside, command);
    else if (command.code === ScriptCode.SHOW_TEXT_DIFF) {
      this._diff.setData({ sid: command.sid, isCurrent: true });
    }
  }

  showText(line: TalkLine): void {
    this._talklist.push({
      isCurrent: true,
      sid: line.sid,
      roleId: line.roleId,
      imageBeanId: line.imageId,
      moodId: line.moodId,
      status: line.status,
      text: line.text,
      name: line.roleImageName,
      rolePic: line.rolePic,
    });
  }

  takeOff(parts: ReadonlySet<ScreenPart>): void {
    if (parts.has('illustration')) this._cg.clear();
    if (parts.has('narration')) this._aside.clear();
    if (parts.has('choice')) this._diff.clear();
  }

  setData({ talkList, cg, aside, diff }: ChatTalkRecord): void {
    this.refreshTalkData(talkList);
    this._cg.setData(cg);
    this._aside.setData(aside);
    this._diff.setData(diff);
  }

  refreshTalkData(talkList: ChatLine[] = []): void {
    this._talklist = new GrowingList(talkList);
  }

  getTalkData(): ChatTalkRecord {
    return this.mark()();
  }

  /** Answers what the chat shows now, whenever it's asked, without a copy of the messages until then. */
  mark(): () => ChatTalkRecord {
    const talkList = this._talklist.mark();
    const rest = { cg: this._cg.getData(), aside: this._aside.getData(), diff: this._diff.getData() };
    return () => ({ talkList: talkList(), ...copyOf(rest) });
  }

  private _showOver(overlay: BaseDataStatus<ChatOverlay>, { text, sid, cgPic }: TalkCommand): void {
    overlay.setData({ isCurrent: true, text, sid, cgSrc: cgPic });
  }
}
