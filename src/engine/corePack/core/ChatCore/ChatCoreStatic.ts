import { ChatStaticData } from './ChatStaticData';

/** How far a message of the chat has come in. */
export class ChatCoreStatic {
  /** Its pictures are on their way. */
  static readonly STATUS_NONE = 0;
  /** It has its place; the next frame lets it come in. */
  static readonly STATUS_ANIM_INIT = 2;
  static readonly STATUS_ANIM_START = 3;
  /** A bubble has come in; the list may still scroll to it. */
  static readonly STATUS_ANIM_START2 = 4;
  /** A centre line stands, or a bubble: its text may still go on. */
  static readonly STATUS_ANIM_FINISH = 5;
  static readonly STATUS_ANIM_FINISH2 = 6;
  /** All of it is on show. */
  static readonly STATUS_TALK_FINISH = 7;

  static get W(): number {
    return ChatStaticData.W;
  }

  static get H(): number {
    return ChatStaticData.H;
  }
}
