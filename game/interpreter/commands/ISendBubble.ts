import { DChatItem, TEXT } from '../../data/DChatItem';
import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { int } from '../../runtime/int';
import { hasOldChats } from '../../stage/bubbleStyle';
import type { CChatLayer } from '../../stage/CChatLayer';
import { tellPage } from '../tellPage';
import { EventCommand } from './EventCommand';

/** Frames until the next event while the story hurries, and while it goes on by itself. */
const HURRIED = 10;
const UNHURRIED = 60;

/** Sends a message into a chat, and waits until it's read. One that is closed keeps it for later. */
export class ISendBubble extends EventCommand {
  private _frames = HURRIED;
  /** The chat, as long as the message is on its way into it. */
  private _loadsFor: CChatLayer | undefined;
  private _isOver = false;

  init(): boolean {
    const { canvas, system, storyList } = rt.tv;
    storyList.speak(this.main);
    if (system.autoRun && !canvas.isSpeedRead()) this._frames = UNHURRIED;
    system.replay.expectMessage(storyList.hasTurn(this.main));
    const item = this._item();
    canvas.addChatData(item.id, item);
    const chat = canvas.chatOn(this._depth);
    if (chat) this._send(chat, item);
    else host.SAL_log('shot bubble failed');
    return true;
  }

  private get _depth(): number {
    return rt.tv.canvas.chatDepth(this.data.Argv[0]);
  }

  private _item(): DChatItem {
    const [id, pos, framePic, type, name, head, content, size, , , , characterID, picPath] = this.data.Argv;
    const item = new DChatItem();
    // Values that a text names stay as they are now, also when the chat is opened again.
    const isText = int(type) === TEXT;
    const message = { id, type, content: isText ? rt.utils.madeString(content) : content, size };
    if (hasOldChats()) item.Modify({ ...message, pos, framePic, name, head });
    else item.Modify({ ...message, characterID, picPath });
    return item;
  }

  private _send(chat: CChatLayer, item: DChatItem): void {
    this._loadsFor = chat;
    chat.preLoadItem(item, () => {
      this._loadsFor = undefined;
      chat.addChatItem(item, !hasOldChats());
      if (this._isAwaited) rt.tv.system.rwFile.autoSave(this.data);
    });
  }

  update(): void {
    this._frames--;
  }

  /** A chat that was closed meanwhile holds nobody up. */
  override finish(): boolean {
    if (this._isOver) return true;
    const layer = rt.tv.canvas.GamePictrue[this._depth];
    if (layer && (layer === this._loadsFor || !this._isRead)) return false;
    // The tap was for the message, not for the line behind it.
    if (layer) rt.onTouchClick = false;
    this._isOver = true;
    if (this._int(3) === TEXT) tellPage(this.data.Argv[6]);
    return true;
  }

  private get _isRead(): boolean {
    const { canvas, system } = rt.tv;
    return canvas.isSpeedRead() || system.autoRun ? this._frames <= 0 : rt.onTouchClick;
  }
}
