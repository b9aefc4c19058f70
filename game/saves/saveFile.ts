import { TEXT_CHOICES } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { paths } from '../runtime/ResPaths';
import type { SaveFrame } from './FrameInfo';
import { AUTO_SLOT, frameIn } from './OperationFrame';

/** What a slot shows: date, story, picture, and the time in milliseconds. */
export type SlotHeader = [date: string, story: string, picture: string, time: number];

/** The slots of saves, for commands and for the screen that shows them. */
export class saveFile {
  /**
   * Commands ask for it before something happens that a reader may want to come back to. While he hurries on, only
   * choices among texts are saved: there he has to stop.
   */
  autoSave(event: StoryEvent): void {
    if (rt.tv.canvas.isSpeedRead() && !TEXT_CHOICES.includes(event.Code)) return;
    rt.operationFrame.DeParseFrameInfo(AUTO_SLOT, false);
  }

  /** A free slot isn't answered. */
  loadHeadData(slot: number, callback: (header: SlotHeader) => void): void {
    rt.operationFrame.getLocalCloudData(slot, text => {
      const header = this.loadHeadCloudData(frameIn(text), slot);
      if (header) callback(header);
    });
  }

  /** Without a slot the picture is the save's own, never one that's kept on the device. */
  loadHeadCloudData(frame: SaveFrame | undefined, slot?: number): SlotHeader | undefined {
    if (!frame) return undefined;
    const time = int(frame.Header.SaveTime);
    return [dateOf(time), frame.Header.StoryName, this._pictureOf(frame, slot), time];
  }

  private _pictureOf({ Thumbnail, Header }: SaveFrame, slot?: number): string {
    if (!Thumbnail) return rt.gameCover;
    const { cloudImageUrl, base64 = '' } = Thumbnail;
    if (cloudImageUrl) {
      const address = String(cloudImageUrl).replace(/^.*?(?=\/\/)/, '');
      return `${paths.PROTOCOL}${address}?v${Header.SaveTime}`;
    }
    const taken = slot === undefined ? undefined : rt.operationFrame.saveFileData[slot - 1];
    return taken?.picurl || base64;
  }
}

/** 2024/03/05 09:07 */
function dateOf(time: number): string {
  const date = new Date(time);
  const two = (part: number) => String(part).padStart(2, '0');
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('/');
  return `${day} ${two(date.getHours())}:${two(date.getMinutes())}`;
}
