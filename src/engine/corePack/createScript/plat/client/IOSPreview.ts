import { postToIos } from '../../../../../preview/postToIos';
import type { Deliver } from '../../IGamePrivewData';
import { AppPreview } from './AppPreview';

interface AppReply {
  structureName: string;
  /** The file itself; absent or empty when the app has none. */
  structureContent?: object | null;
}

/** The iOS app answers later, through a function on `windowInfo` that is named after the file. */
export class IOSPreview extends AppPreview {
  protected fetchFromApp<T>(fileName: string, callBack: Deliver<T>, ask: () => void): void {
    const replyName = `${fileName.replace('.bin', '')}_callBack`;
    const reply = ({ structureContent }: AppReply) => {
      if (!structureContent || Object.keys(structureContent).length === 0) {
        // The function stays: the app may still send the file.
        ask();
        return;
      }
      if (windowInfo[replyName] === reply) delete windowInfo[replyName];
      callBack(structureContent as T);
    };
    windowInfo[replyName] = reply;
    try {
      postToIos('getPreviewData', { structureName: fileName }, replyName);
    } catch {
      reply({ structureName: fileName });
    }
  }
}
