import { DChatData } from '../../data/DChatData';
import { rt } from '../../runtime/globals';
import { hasOldChats } from '../../stage/bubbleStyle';
import { CChatLayer } from '../../stage/CChatLayer';
import { EventCommand } from './EventCommand';

const ON = '1';
const FORGET = '0';
const SOLID = 255;

/** Opens a chat, or closes it; what was said in it may be kept for the next time. */
export class IBubbleMode extends EventCommand {
  init(): boolean {
    const { canvas } = rt.tv;
    const record = this._record();
    const depth = canvas.chatDepth(record.id);
    if (!(depth >= 0)) return true;
    if (String(record.keep) === FORGET) canvas.clearChatData(record.id);
    canvas.removeLayer(depth);
    if (record.turn !== ON) return true;
    const chat = canvas.putLayer(depth, new CChatLayer(record));
    chat.addChatItemList(canvas.chatData.get(this._int(0)) ?? []);
    return true;
  }

  private _record(): DChatData {
    const [id, turn, keep, startX, startY, width, height, msg, ...area] = this.data.Argv;
    const record = new DChatData();
    const place = { id, turn, keep, startX, startY, width, height };
    if (hasOldChats()) {
      record.Modify({ ...place, opacity: 1 });
    } else {
      const [areaUp, areaDown, areaLeft, areaRight, areaID, zoomX, zoomY, opacity] = area;
      const margins = { areaUp, areaDown, areaLeft, areaRight };
      record.Modify({ ...place, ...margins, msg, areaID, zoomX, zoomY, opacity: Number(opacity) / SOLID });
    }
    return record;
  }
}
