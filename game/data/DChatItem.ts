import { filled } from '../runtime/helpers';
import { int } from '../runtime/int';

export const TEXT = 1;
export const PICTURE = 2;
export const VOICE = 3;

/** One message of a chat, as the story sends it. Works of version 105 and later tell who sends it, older ones its look. */
export class DChatItem {
  /** The chat that it's sent to. */
  id: number | string = 0;
  /** 1 text, 2 picture, 3 voice. */
  type: number | string = 0;
  /** The text, or a file: of a picture the large one, if there are two. */
  content = '';
  /** The seconds of a voice. */
  size: number | string = 0;
  characterID: number | string = 0;
  /** What the message shows of a picture. */
  picPath = '';
  picHeight: number | string = 0;

  // Its look; newer works get it from the sender when it's shown

  /** 1 left, 2 in the middle, 3 right. */
  pos: number | string = 0;
  framePic = '';
  name = '';
  head = '';

  // For the authoring tool alone

  picWidth: number | string = 0;
  msg = '';
  eventID: number | string = 0;
  voicePic = '';

  /** Takes all fields anew; what is missing or empty is as in a fresh message. */
  Modify(source: Partial<DChatItem>): void {
    Object.assign(this, new DChatItem(), filled(source));
  }
}

export function typeOf({ type }: DChatItem): number {
  return int(type);
}
