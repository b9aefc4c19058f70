import { DMain } from '../data/DMain';
import { OByteReader } from '../data/OByteReader';
import { DWmodData, readVoices } from '../data/wmod';
import { BitmapFont } from '../display/BitmapFont';
import { IMain } from '../interpreter/IMain';
import { IStoryList } from '../interpreter/IStoryList';
import { fetchVoices } from '../interpreter/storyVoices';
import { awaitPictures } from '../runtime/awaitPictures';
import { Dictionary } from '../runtime/Dictionary';
import { fileListFato, hasFileItem, ORead } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { addEvent } from '../runtime/input';
import { Patience } from '../runtime/Patience';
import {
  type Allowance,
  refreshAddictionPreventionTime,
  updateAddictionPreventionTime,
} from '../runtime/playTime';
import { paths, setGameCoverURL } from '../runtime/ResPaths';
import { SILENCE, Wanted } from '../runtime/Wanted';
import { whenAll } from '../runtime/whenAll';
import { DGameSystem } from '../saves/DGameSystem';
import { DAdInfo } from '../shop/DAdInfo';
import { fetchShop } from '../shop/shopFile';
import { CMain } from '../stage/CMain';
import { fetchEffects } from './fetchEffects';
import { type fileData, fileData1, type ListedFile, readSplitMap } from './fileData';
import { ofScreen, ofStage } from './pictures';
import { SLoading } from './SLoading';
import { SVLoad } from './SVLoad';

type Step = () => void;

const SUCCESS = 200;
const FAILURES_TOLD = 5;
const FIRST_LETTERS = 'PELDAT';
const WHOLE_STORY = 'data/game.bin';
const BROKEN = '资源加载失败';

interface AdvertAnswer {
  status: number | string;
  data?: { ad?: { adurl?: string; imgurl?: string; mobile_img_url?: string } };
}

/** Which voice a role has, and where it lies. */
interface ListedVoice {
  roleName: string;
  wmodId: string;
  modUrl: string;
}

interface VoiceList {
  list?: ListedVoice[];
}

/**
 * What happens between the start call and the first screen, one step a frame. A step that asks for something names the
 * next one when it's answered.
 */
export class StartUp {
  /** How far it has come, 0 to 1. */
  progress = 0;
  isComplete = false;
  /** None while an answer is awaited. */
  private _next: Step | null = () => this._askBlockSwitch();
  private _isOver = false;

  /** One frame; false while the platform keeps the player closed. */
  update(): boolean {
    const step = this._next;
    if (!step) return true;
    if (step === this._identify && rt.isNeedPreventEnter) return false;
    this._next = null;
    step();
    return true;
  }

  dispose(): void {
    this._isOver = true;
    this._next = null;
  }

  /** For answers: they come to nothing once the player has been left. */
  private _while<T extends unknown[]>(answer: (...given: T) => void): (...given: T) => void {
    return (...given) => {
      if (!this._isOver) answer(...given);
    };
  }

  private _goOn(step: Step, progress = this.progress): void {
    this.progress = progress;
    this._next = step;
  }

  /** Asks for what the start can't do without, until it comes. After a few failures the reader is told. */
  private _insist<T>(
    ask: (answered: (found: T | undefined) => void) => void,
    what: string,
    take: (found: T) => void,
  ): void {
    let failures = 0;
    const request = (come: (found: T) => void, lost: Step) =>
      ask(found => {
        if (found !== undefined) {
          come(found);
          return;
        }
        host.SAL_log(`${what},尝试重新获取，第${++failures}次`);
        if (failures === FAILURES_TOLD) host.SAL_alert(`${what}!`);
        lost();
      });
    new Wanted<T>(request, take, { silence: SILENCE });
  }

  // Who and what

  private _askBlockSwitch(): void {
    const patience = new Patience(() => this._goOn(() => this._askAdvert()));
    if (!GloableData.getInstance().isMobile()) {
      patience.end();
      return;
    }
    rt.serverAjax.getBlockSwitch((status, answer) => {
      if (patience.isOver) return;
      if (status !== SUCCESS) host.SAL_log('get block switch error!');
      else if (answer) rt.isNeedPreventEnter = Boolean(answer.data?.status);
      else host.SAL_log('block data error!');
      patience.end();
    });
  }

  private _askAdvert(): void {
    let advert: AdvertAnswer | null = null;
    const patience = new Patience(() => {
      this._showAdvert(advert);
      this._goOn(this._identify);
    });
    const answered = (answer: AdvertAnswer) => {
      advert = answer;
      patience.end();
    };
    const shape = GloableData.getInstance().isScreenHorizontal() ? '' : '?vertical=1';
    rt.serverAjax.sendGetAjaxJSON(rt.webConfig.GAT_AD_List + shape, answered, () => patience.end());
  }

  private _showAdvert(answer: AdvertAnswer | null): void {
    const ad = Number(answer?.status) === 1 ? answer?.data?.ad : undefined;
    const picture = GloableData.getInstance().isMobile() ? ad?.mobile_img_url : ad?.imgurl;
    if (rt.isNeedPreventEnter) rt.splash?.blockViewShow(picture ?? '');
    else rt.splash?.loadAss(picture ?? '', ad?.adurl ?? '');
  }

  private readonly _identify = (): void => {
    this.progress = 0.1;
    if (rt.localProjectPath) this._goOn(() => this._fetchStory());
    else if (rt.guid) this._goOn(() => this._askAllowance());
    else {
      this._insist<{ guid: string; cur_version: string }>(
        answered => rt.serverAjax.getGUIDInfo((_, answer) => answered(answer?.data?.game || undefined)),
        BROKEN,
        ({ guid, cur_version }) => {
          rt.guid = guid;
          rt.ver = String(rt.timerPublish ? rt.publishVersion : cur_version);
          rt.account.refreshGameInfo();
          host.SAL_log(`当前版本号为：${rt.ver}`);
          this._goOn(() => this._askAllowance());
        },
      );
    }
  };

  /** It's heeded whenever it comes; the start doesn't wait long for it. */
  private _askAllowance(): void {
    this.progress = 0.15;
    const patience = new Patience(() => this._goOn(() => this._fetchFileList()));
    this._insist<Allowance | null>(
      answered =>
        refreshAddictionPreventionTime(
          (_, answer) => answered(answer?.data),
          () => answered(null),
        ),
      '获取防沉迷剩余游戏时间失败',
      allowance => {
        if (allowance) updateAddictionPreventionTime(allowance);
        patience.end();
      },
    );
  }

  // The work's files

  private _fetchFileList(): void {
    this.progress = 0.2;
    // They come while the work's files are asked for one after another.
    host.SAL_preload(rt.g, this._commonPictures(), () => {}, 1);
    setGameCoverURL();
    this._insist<ListedFile[]>(
      answered =>
        rt.serverAjax.getMapBin((_, answer) =>
          answered(Array.isArray(answer?.data) ? answer.data : undefined),
        ),
      '获取mapBin失败',
      files => {
        for (const entry of files) this._list(new fileData1(entry));
        this._goOn(() => this._fetchSplitMap());
      },
    );
  }

  private _list(file: fileData1): void {
    if (rt.quality === '31') file.initSize();
    rt.fileList.set(file.fileName, file);
    if (!rt.md5Map.has(file.md5)) rt.md5Map.set(file.md5, file);
  }

  /** A work without one has its story in one piece. */
  private _fetchSplitMap(): void {
    this.progress = 0.3;
    const path = `web/${rt.guid}/${rt.ver}/Game_mini.bin`;
    const address = `${rt.webConfig.M_RESOURCE_SERVER_URL}${path}?v=${host.SAL_wallTime()}`;
    this._insist<fileData[] | null>(
      answered =>
        host.SAL_request(address, 'get', 'arraybuffer', (status, data?: ArrayBuffer) => {
          const files = status === SUCCESS && data ? readSplitMap(new OByteReader(data)) : undefined;
          answered(files ?? (hasFileItem(WHOLE_STORY) ? null : undefined));
        }),
      BROKEN,
      files => {
        for (const file of files ?? []) rt.fileList.set(file.fileName, file);
        if (files) rt.game_bin_path = path;
        this._goOn(() => this._fetchStory());
      },
    );
    this._askReviewedPictures();
  }

  /** Nothing waits for them. */
  private _askReviewedPictures(): void {
    rt.serverAjax.getInvestigateImage(
      this._while((status, answer) => {
        if (status !== SUCCESS || !Array.isArray(answer?.data)) return;
        rt.investigateImageList.push(...answer.data.map(entry => String(entry.at(-1))));
      }),
    );
  }

  private _fetchStory(): void {
    this.progress = 0.4;
    rt.isNew = rt.game_bin_path !== -1;
    ORead(
      fileListFato(rt.isNew ? 'game00.bin' : WHOLE_STORY),
      this._while(reader => {
        if (reader && this._takeStory(reader)) this._takeAdverts();
        else host.SAL_alert(`${BROKEN}!`);
      }),
    );
  }

  /** False for a file that is no story. */
  private _takeStory(reader: OByteReader): boolean {
    const { tv } = rt;
    try {
      if (reader.convertToString(reader.read(FIRST_LETTERS.length)) !== FIRST_LETTERS) return false;
      tv.data = new DMain(reader);
      if (reader.isCutOff) return false;
    } catch (error) {
      host.SAL_log(String(error));
      return false;
    }
    tv.storyList = new IStoryList();
    tv.inter = new IMain();
    tv.system = new DGameSystem();
    tv.adInfo = new DAdInfo();
    tv.storyList.addStory(tv.inter);
    return true;
  }

  private _takeAdverts(): void {
    host.SALlocalStorage.getItem(
      'adInfo',
      this._while((text?: string | null) => {
        if (text) rt.tv.adInfo.loadADInfo(text);
        this._goOn(() => this._fetchFont());
      }),
    );
  }

  private _fetchFont(): void {
    this.progress = 0.5;
    BitmapFont.getInstance().init(this._while(() => this._goOn(() => this._fetchShop())));
  }

  private _fetchShop(): void {
    this.progress = 0.6;
    fetchShop(this._while(() => this._goOn(() => this._loadStagePictures())));
  }

  // Pictures that everything needs

  private _preload(pictures: string[], from: number, to: number, done: Step): void {
    this.progress = from;
    const reported = (part: number) => {
      this.progress = from + part * (to - from);
      if (part === 1) this._goOn(done);
    };
    awaitPictures(pictures, reported, 1);
  }

  private _loadStagePictures(): void {
    // The title follows the splash at once.
    const pictures = [...ofStage(), ...ofScreen('STitle')].flatMap(path => fileListFato(path) || []);
    const { SEClick, SEMove } = rt.tv.data.System;
    fetchEffects([SEClick, SEMove].map(({ FileName }) => `Audio/SE/${FileName}`));
    this._preload(pictures, 0.7, 0.88, () => this._loadCommonPictures());
  }

  /** The player's own ones, the same for every work. */
  private _commonPictures(): string[] {
    const data = GloableData.getInstance();
    if (data.isMobile() || !data.isScreenHorizontal() || rt.isM) {
      paths.logoPath = paths.logoPathAndroid;
      paths.logoPathFocus = paths.logoPathFocusAndroid;
      paths.menuPath = paths.menuPathAndroid;
      paths.menuPathFocus = paths.menuPathFocusAndroid;
    }
    const reviewed = paths.investigateReplace[rt.gGameWidth];
    return [
      paths.chatHeadBaseMap,
      ...[paths.menuPath, paths.menuPathFocus, paths.logoPath, paths.logoPathFocus],
      ...[paths.autoSaveMaskPath, paths.autoSaveBgPath, paths.autoSaveJxPath, paths.autoSaveKsPath],
      ...[paths.localSave, paths.localSaveFocus, paths.cloudSave, paths.cloudSaveFocus],
      paths.adCountDownBG,
      ...(reviewed ? [reviewed] : []),
      ...paths.srcLists,
      paths.ROTATE_LOADING_URL,
      ...[paths.addictionPreventionTitleBgPath, paths.addictionPreventionContentBgPath],
      ...[paths.hpErrorIcon, paths.SHOP_LOCK_BG, paths.SHOP_LOCK_CLOSE, paths.LOGO_URL],
    ];
  }

  private _loadCommonPictures(): void {
    this._preload(this._commonPictures(), 0.88, 0.98, () => {
      rt.sVLoadImg = new SVLoad();
      rt.tv.canvas = new CMain();
      addEvent();
      this._goOn(() => this._fetchVoices());
    });
  }

  /** The list of recorded voices; the voices themselves come while the story plays. */
  private _fetchVoices(): void {
    const data = GloableData.getInstance();
    const goOn = this._while(() => this._goOn(() => this._finish()));
    if (rt.groupid === (data.groupID ?? '')) {
      goOn();
      return;
    }
    // Another work was played before: its voices aren't this one's.
    data.groupID = '';
    data.wmodUseType = rt.groupid ? 'group' : '';
    data.wmodGroup = new Dictionary<string>();
    data.wmodStoryGroup.clear();
    if (rt.groupid) this._fetchVoiceList(goOn);
    else goOn();
  }

  private _fetchVoiceList(done: Step): void {
    const address = `${paths.WMOD_RES_SERVER_URL}groupbin/${rt.groupid}/online/${rt.groupVer}/group.bin`;
    const patience = new Patience(done);
    const ask = (come: (answer: VoiceList) => void, lost: Step) =>
      rt.serverAjax.sendGetAjaxJSON(address, come, lost);
    new Wanted<VoiceList>(ask, ({ list }) => {
      if (Array.isArray(list)) takeVoices(list);
      patience.end();
    });
  }

  private _finish(): void {
    this.progress = 1;
    rt.sLoading = new SLoading();
    this.isComplete = true;
  }
}

/** They stay for the next start, which asks again when some are missing. */
function takeVoices(list: readonly ListedVoice[]): void {
  const data = GloableData.getInstance();
  const group = rt.groupid;
  for (const { roleName, wmodId } of list) data.wmodGroup?.set(roleName, wmodId);
  const files = list.map(({ modUrl }) => paths.WMOD_RES_SERVER_URL + modUrl);
  const fetch = (file: string, done: Step) =>
    ORead(file, reader => {
      takeVoice(reader);
      done();
    });
  whenAll(files, fetch, () => {
    data.groupID = group;
  });
}

function takeVoice(reader: OByteReader | null): void {
  const voice = readVoices(DWmodData, reader);
  if (!reader || !voice?.id) return;
  GloableData.getInstance().wmodList.set(voice.id, voice);
  rt.countServer.submitAllFlow(reader.length, 1, rt.groupid, voice.id);
  // The story may have begun without it.
  const { storyId, story } = rt.tv.storyList.currentStory;
  fetchVoices({ ID: storyId, events: story }, () => {});
}
