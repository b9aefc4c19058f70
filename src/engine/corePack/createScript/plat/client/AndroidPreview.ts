import type { Deliver } from '../../IGamePrivewData';
import { AppPreview } from './AppPreview';

/** The Android app answers within the call. */
export class AndroidPreview extends AppPreview {
  protected fetchFromApp<T>(fileName: string, callBack: Deliver<T>, ask: () => void): void {
    const file = parse(windowInfo.pel_box!.getPreviewData(fileName));
    if (file) callBack(file as T);
    else ask();
  }
}

/** What can't be read counts as missing. */
function parse(text?: string | null): unknown {
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}
