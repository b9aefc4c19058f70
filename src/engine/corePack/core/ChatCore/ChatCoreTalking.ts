import { CoreType } from '../../../config/CoreType';
import {
  ChatCoreTalkingData,
  type ChatTalkRecord,
} from '../../../decodeChapterData/exeCmdCore/chatCore/ChatCoreTalkingData';
import type { TalkCommand } from '../HalfCoreView/talkRecords';
import { type Comer, type ScreenPart, TELLERS, takenOff } from '../takenOff';

const COMERS: Record<number, Comer | undefined> = TELLERS;

/** A node by its id. */
export interface ShownNode {
  sid: string;
}

/** What a chat shows, by the nodes that have brought it: all messages, and what lies over them. */
export interface ChatTalkingRecord {
  curSid: string | null;
  talkList: ShownNode[];
  cg: ShownNode | null;
  aside: ShownNode | null;
  diff: ShownNode | null;
}

/** Keeps in mind what the chat shows. Messages pulled in from earlier chapters don't count. */
export class ChatCoreTalking {
  private readonly _talk = new ChatCoreTalkingData();
  private _curSid: string | null = null;

  /** A command comes on show, and takes off what makes room for it. */
  show(command: TalkCommand): void {
    this._curSid = command.sid ?? null;
    const comer = COMERS[command.code];
    if (comer) this.takeOff(takenOff(CoreType.CHATCORE, comer, { hasText: Boolean(command.text?.trim()) }));
    this._talk.talk(command);
  }

  takeOff(parts: ReadonlySet<ScreenPart>): void {
    this._talk.takeOff(parts);
  }

  clear_diff(): void {
    this.takeOff(takenOff(CoreType.CHATCORE, 'clear_diff'));
  }

  getData(): ChatTalkingRecord {
    const { talkList = [], cg, aside, diff } = this._talk.getTalkData();
    return {
      curSid: this._curSid,
      talkList: talkList.flatMap(line => nodeOf(line) ?? []),
      cg: nodeOf(cg),
      aside: nodeOf(aside),
      diff: nodeOf(diff),
    };
  }

  setData({ curSid, talkList, cg, aside, diff }: ChatTalkingRecord): void {
    this._curSid = curSid;
    const shown = (node: ShownNode | null) => node && { sid: node.sid, isCurrent: false };
    const record = { talkList: talkList.map(line => shown(line)!), cg: shown(cg), aside: shown(aside) };
    this._talk.setData({ ...record, diff: shown(diff) } satisfies ChatTalkRecord);
  }
}

function nodeOf(shown?: { sid?: string | null } | null): ShownNode | null {
  return shown?.sid ? { sid: shown.sid } : null;
}
