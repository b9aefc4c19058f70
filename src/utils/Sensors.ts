import { baseDecode } from '../../codec/base64';
import { MD5 } from '../../codec/md5';
import { wallTime } from '../engine/sal/wallTime';
import { analyticsSdk, loadAnalyticsSdk } from './analyticsSdk';

/** How long one step of a work's start took. */
export interface LoadingStep {
  event_no: number;
  is_cache: number;
  /** Milliseconds. */
  event_duration: number;
  file_size: number;
  is_local_load: number;
  is_new_start: number;
}

export interface TermEvent {
  term_name: string;
  /** 0: just unlocked, 1: opened by the reader. */
  is_open: number;
  /** Milliseconds. */
  event_duration: number;
}

const STEPS = [
  'get_workinfo',
  'get_ui_config',
  'get_filemap',
  'get_role_list',
  'get_values',
  'get_chapterInfo',
  'get_window_ui_map',
  'get_play_ui',
  'get_ending_ui',
  'get_sys_ui',
  'get_chapter_data_by_id',
];

/** Number of the event that sums up a start. */
const WHOLE_START = 1000;

/**
 * The engine's one way to the analytics service. Beside what it sends of terms, it can time the steps of a start for
 * whoever wants to measure them: no step is handed over by itself.
 */
export class Sensors {
  private static _instance: Sensors | null = null;

  /** The latest record of each loading step; the empty text until there is one. */
  sensorQuenen = new Map<string, LoadingStep | ''>(STEPS.map(step => [step, '']));
  /** Marks the events of one loading run. */
  readonly one_id: string;
  /** When the latest loading run began, in milliseconds since 1970. */
  startTime = 0;
  private _allowed = true;
  private _uid = '';
  private _gindex = '';
  private _gname = '';

  static get instance(): Sensors {
    Sensors._instance ??= new Sensors();
    return Sensors._instance;
  }

  constructor() {
    this.init();
    this.one_id = MD5(String(wallTime()), 16);
  }

  init(): void {
    loadAnalyticsSdk();
    analyticsSdk()?.quick('autoTrack');
  }

  /** Whether loading steps are recorded. */
  set allowed(allowed: boolean) {
    this._allowed = allowed;
  }

  set gindex(workIndex: string) {
    this._gindex = workIndex;
  }

  set gname(workName: string) {
    this._gname = workName;
  }

  /** Takes the login token; only the user id in it is kept. */
  set uid(token: string | null | undefined) {
    this._uid = token ? baseDecode(token).split(':')[0] : '';
    if (!this._uid) return;
    analyticsSdk()?.logout();
    analyticsSdk()?.login(this._uid);
  }

  /** Tells that a reader has unlocked or read an entry of the glossary. */
  uploadTerm({ term_name, is_open, event_duration }: TermEvent): void {
    const { _gindex: gindex, _gname: gname } = this;
    this._send('item_event', { gindex, gname, item_title: term_name, is_open, event_duration });
  }

  track(key: string, step?: LoadingStep | null): void {
    if (step && this._allowed) this.sensorQuenen.set(key, step);
  }

  /** Sends the loading steps, and the time that has passed since the start. */
  runSensors(startTime: number): void {
    const run = { loading_oneid: this.one_id, load_gindex: this._gindex, load_gname: this._gname };
    for (const [name, step] of this.sensorQuenen) this._send(name, { ...(step || {}), ...run });
    const event_duration = wallTime() - startTime;
    this._send('loading_event_time', { event_no: WHOLE_START, ...run, event_duration });
  }

  startSensor(): void {
    this.startTime = wallTime();
  }

  /** Forgets the loading steps unsent. */
  runAllLoadTime(_startTime?: number): void {
    this.clearSensor();
  }

  /** Whether a loading step still has no record. */
  checkCouldUpload(): boolean {
    return [...this.sensorQuenen.values()].includes('');
  }

  clearSensor(): void {
    this.sensorQuenen = new Map();
  }

  private _send(event: string, properties: object): void {
    analyticsSdk()?.track(event, properties, () => {});
  }
}
