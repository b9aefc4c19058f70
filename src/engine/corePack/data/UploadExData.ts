import { base64Encode } from '../../../../codec/base64';
import { ToolMgr } from '../../../preview/ToolMgr';
import { HTTPURL } from '../../config/HTTPURL';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { createId } from '../../utils/codec';
import { request } from '../../utils/request';
import { filterVTX } from '../../utils/textCodes';
import type { ShowTextDiff } from '../core/cmdEvent/ShowTextDiff';
import { ProjectMgr } from './ProjectMgr';
import { UserMgr } from './UserMgr';

/** The reader's key stands in the encoded report after this many characters. */
const KEY_PLACE = 10;

/** What the report service gets; the order of the members is that of the signed text. */
interface ReadingRecord {
  readWordsNum: number;
  /** Milliseconds. */
  readTime: number;
  /** Names this run of the player. */
  uniqueId: string;
  gindex: string;
  gname: string;
  platform: number;
  platType: number;
  channelType?: string;
  app_ver: string;
}

interface ChoiceRecord {
  version?: number | string;
  chapterId: string;
  chapterName: string;
  /** The line before the choice. */
  optionDesc: string;
  title?: string;
  sId: string;
  iId?: string;
  gindex: string;
  gname: string;
  /** Milliseconds from the moment when the options had come in. */
  hesitate_time?: number;
  platform: number;
}

/** What the app answers when it's asked for its ids. */
interface DeviceAndUser {
  deviceId?: string;
  userId?: string;
}

/**
 * Counts what the reader reads, and reports it and the reader's choices. In a stand-alone package the app around it
 * hears of both. The editor's live preview counts and reports nothing.
 */
export class UploadExData {
  private static _instance?: UploadExData;
  // Times in milliseconds, words in characters; these four hold the totals of the run
  readTime = 0;
  readWordNum = 0;
  quickReadTime = 0;
  quickReadNum = 0;
  // And these two what has been read since the last report
  readPassageTime = 0;
  readWordPassageNumber = 0;

  readonly plat = ToolMgr.GetPlat();
  readonly id = createId();
  private readonly _channel = ToolMgr.GetPlatTypeAndChannelType();

  static get instance(): UploadExData {
    UploadExData._instance ??= new UploadExData();
    return UploadExData._instance;
  }

  plusReadTime(time = 0): void {
    if (NqCommon.isRealPreview) return;
    this.readTime += time;
    this.readPassageTime += time;
  }

  /** Counts the characters of a shown line. */
  plusAddReadWord(text: string): void {
    if (NqCommon.isRealPreview) return;
    const { length } = text.includes('#') ? filterVTX(text) : text;
    if (NqCommon.isQuickSkip) this.quickReadNum += length;
    else this.readWordNum += length;
    this.readWordPassageNumber += length;
  }

  /** Reports the reading of this run, or the fast-forwards of this run with the flag 1. */
  uploadReadInfo(readTime = this.readTime, readWordsNum = this.readWordNum, speedflag = 0): void {
    if (NqCommon.isRealPreview) return;
    const record = this._readingRecord(readTime, readWordsNum);
    SALInterface.SAL_log('上报阅读数据', record);
    const form = { readTimeJson: sign(JSON.stringify(record)), speedflag, token: UserMgr.token };
    if (ProjectMgr.isAlone) this._tellReading(readTime);
    this.readWordPassageNumber = 0;
    this.readPassageTime = 0;
    if (ProjectMgr.isAlone) sendFromApp(form);
    else request(HTTPURL.UPLOAD_REDN_TIME_WORD, 'post', 'json', null, form);
  }

  /** A fast-forward of this length has ended. */
  uploadQuickInfo(duration: number): void {
    if (NqCommon.isRealPreview) return;
    this.readPassageTime += duration;
    this.quickReadTime += duration;
    this.uploadReadInfo(this.quickReadTime, this.quickReadNum, 1);
  }

  /** Reports the option that the reader took; a choice of chapters isn't reported. */
  uploadExButtonInfo(choice: ShowTextDiff, hesitateTime?: number): void {
    if (NqCommon.isRealPreview || choice.isSwitchChapter) return;
    const record = this._choiceRecord(choice, hesitateTime);
    if (ProjectMgr.isAlone) tellChoice(record);
    const form = { optionJson: JSON.stringify(record), token: UserMgr.token };
    request(HTTPURL.UPLOAD_REDN_EX_OPTION, 'post', 'json', null, form);
  }

  private _readingRecord(readTime: number, readWordsNum: number): ReadingRecord {
    const [platType, channelType] = this._channel;
    return {
      readWordsNum,
      readTime,
      uniqueId: this.id,
      gindex: ProjectMgr.wIndex,
      gname: ProjectMgr.projectName,
      platform: this.plat,
      platType,
      channelType,
      app_ver: ToolMgr.APP_VERSION,
    };
  }

  private _choiceRecord(choice: ShowTextDiff, hesitate_time?: number): ChoiceRecord {
    const { chapterId } = choice.core;
    const option = choice.data[choice.selectIndex];
    const { name, word } = upper.replayViewData.lastNameWord ?? { name: '', word: '' };
    return {
      version: ProjectMgr.wVer,
      chapterId,
      chapterName: upper.chapterInfoList?.getChapterInfo(chapterId)?.chapter_name ?? '',
      optionDesc: name ? `${name}:${word}` : word,
      title: option?.title,
      sId: choice.sid,
      iId: option?.i_id,
      gindex: ProjectMgr.wIndex,
      gname: ProjectMgr.projectName,
      hesitate_time,
      platform: this.plat,
    };
  }

  private _tellReading(run_time: number): void {
    tellApp({
      event_name: 'run_time_event',
      run_time,
      run_time_s_i: Math.floor(this.readPassageTime / 1000),
      read_words: this.readWordPassageNumber,
      p_id: ProjectMgr.wIndex,
      p_name: ProjectMgr.projectName,
    });
  }
}

/** The report as the service reads it: encoded, with the reader's key inside. */
function sign(text: string): string {
  const encoded = base64Encode(text);
  return encodeURIComponent(encoded.slice(0, KEY_PLACE) + UserMgr.privateKey + encoded.slice(KEY_PLACE));
}

/** Outside the platform the report goes out with the ids that only the app knows. */
function sendFromApp(form: Record<string, unknown>): void {
  SALInterface.SAL_sendMessage(
    JSON.stringify({ type: 'getDeviceAndUser' }),
    (_status, answer?: DeviceAndUser | null) => {
      const fields = { ...form, equipmentId: answer?.deviceId, independentUid: answer?.userId };
      const query = Object.entries(fields)
        .filter(([, value]) => value !== undefined)
        .map(([name, value]) => `${name}=${value}&`);
      const url = `${HTTPURL.UPLOAD_REDN_TIME_WORD}?${query.join('')}`;
      request(url, 'post', 'json', null, undefined, null, false, false);
    },
  );
}

function tellChoice(record: ChoiceRecord): void {
  tellApp({
    event_name: 'option',
    c_id: record.chapterId,
    c_name: record.chapterName,
    o_name: record.optionDesc,
    s_id: record.sId,
    o_id: record.iId,
    p_id: record.gindex,
    p_name: record.gname,
    hesitate_time: record.hesitate_time,
  });
}

function tellApp(data: Record<string, unknown>): void {
  SALInterface.SAL_sendMessage(JSON.stringify({ type: 'nqum', data }));
}
