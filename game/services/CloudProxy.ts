import { base64Encode } from '../../codec/base64';
import { MD5 } from '../../codec/md5';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import type { SaveFrame } from '../saves/FrameInfo';
import { services } from './addresses';
import type { Fields } from './ServerAjax';

export interface CloudAnswer {
  /** 1 when all went well. */
  status: number;
  data?: string;
  /** Tells the reader what went wrong. */
  msg?: string;
}

type Answered = (answer: CloudAnswer) => void;

export const NO_NETWORK = '网络异常!';

/** This player among those that share the cloud. */
const CLIENT_TYPE = 7;

const readerNow = () => GloableData.getInstance().userData.uid;
const digest = (text: string) => MD5(text, 32);

/** Saves in the cloud. Each request proves that it comes from a player, and is valid for its own moment. */
export class CloudProxy {
  /** Saves by their slots, of the reader who has made them. */
  upSaveCloudData(data: Record<string, SaveFrame>, callback: Answered, uid = readerNow()): void {
    this._ask(rt.webConfig.CLOUD_SAVE, { content: JSON.stringify(data), uid }, callback, tellOfNetwork);
  }

  downSaveData(callback: Answered, failed = tellOfNetwork): void {
    this._ask(rt.webConfig.CLOUD_LOAD, {}, callback, failed);
  }

  /** Values that outlive a playthrough. */
  upSaveExData(type: string, varsEx: string, callback?: Answered): void {
    this._ask(rt.webConfig.CLOUD_SAVE_EX, { varsEx, varsType: type }, callback);
  }

  downSaveExData(type: string, callback: Answered, failed?: () => void): void {
    this._ask(rt.webConfig.CLOUD_LOAD_EX, { varsType: type }, callback, failed);
  }

  private _ask(address: string, fields: Fields, callback?: Answered, failed?: () => void): void {
    const now = Math.ceil(host.SAL_wallTime() / 1000);
    const sign = digest(`client_type=${CLIENT_TYPE}&ts=${now}${services.signingText}`);
    const common = {
      guid: rt.guid,
      gindex: rt.gIndex,
      uid: readerNow(),
      newClient_type: CLIENT_TYPE,
      auth: accessToken(now),
      newTs: now,
      newSign: sign,
    };
    const url = `${address}?ts=${now}&sign=${sign}&client_type=${CLIENT_TYPE}`;
    rt.serverAjax.sendPostJSON(url, callback, failed, { ...common, ...fields });
  }
}

function accessToken(now: number): string {
  const r = digest(String(now)).slice(1, 4);
  const encoded = base64Encode(JSON.stringify({ r })).replaceAll('+', '-').replaceAll('/', '_');
  return encodeURIComponent(encoded);
}

function tellOfNetwork(): void {
  rt.hintMessage?.setHint(NO_NETWORK);
}
