import { filled } from '../runtime/helpers';

/** A chat on the stage, as the story opens it; lengths in pixels. */
export class DChatData {
  id: number | string = 0;
  /** "1" opens it. */
  turn: number | string = 0;
  /** "0" forgets what was said in it. */
  keep: number | string = 0;
  startX: number | string = 0;
  startY: number | string = 0;
  width: number | string = 0;
  height: number | string = 0;
  /** Margins around the messages. */
  areaUp: number | string = 0;
  areaDown: number | string = 0;
  areaLeft: number | string = 0;
  areaRight: number | string = 0;
  /** 0 to 1. */
  opacity = 0;

  // For the authoring tool alone: chats open in their own size

  areaID: number | string = 0;
  zoomX: number | string = 1;
  zoomY: number | string = 1;
  msg = '';

  /** Takes all fields anew; what is missing or empty is as in a fresh record. */
  Modify(source: Partial<DChatData>): void {
    Object.assign(this, new DChatData(), filled(source));
  }
}
