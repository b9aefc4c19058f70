import { animationKeys } from '../data/AnimationFiles';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host, type MaybeElement } from '../runtime/host';
import { int } from '../runtime/int';
import { paths } from '../runtime/ResPaths';
import { TroubleNotice } from '../runtime/TroubleNotice';
import { getNewMallCount, setNewMallCount } from '../shop/purchaseRecords';
import { hasOldChats } from '../stage/bubbleStyle';
import { type DLogic, SaveFrame } from './FrameInfo';

/** Told of a save that the cloud doesn't take, and says no more about. */
export const NOT_SAVED = '保存失败，请重试!';

const NOT_IN_WORK = '作品更新后已没有这一章，无法从这里继续。';

/** The slot that the player writes by itself. */
export const AUTO_SLOT = -100;

/** The picture of a slot on this device. */
interface SlotPicture {
  index: number;
  /** A data address. */
  picurl: string;
  name: string;
  date: number;
}

/** What the storage service asks of an upload; each answer serves one upload. */
interface UploadAnswer {
  msg?: string;
  data?: Record<'dir' | 'accessid' | 'signature' | 'token' | 'policy' | 'host' | 'cdn', string>;
}

/** A save as its text has it; nothing for a free slot or another text. */
export function frameIn(text: string | null | undefined): SaveFrame | undefined {
  try {
    const frame: unknown = JSON.parse(text || 'null');
    return isFrame(frame) ? frame : undefined;
  } catch {
    return undefined;
  }
}

/** Has what every save begins with. */
export function isFrame(frame: unknown): frame is SaveFrame {
  const { Header, Logic } = (frame ?? {}) as Partial<SaveFrame>;
  return Boolean(Header && Logic);
}

/** Puts the running game into saves and back, and keeps the pictures of their slots. */
export class OperationFrame {
  saveFileData: (SlotPicture | undefined)[] = [];

  /** Begins the key of the automatic save: whoever logs in later finds his own as he left it. */
  private _player = '';
  private readonly _placeNotice = new TroubleNotice('自动保存失败，下次可能无法从这里继续。');

  keyOf(slot: number | 'icon'): string {
    const { savekey } = GloableData.getInstance();
    if (slot !== AUTO_SLOT) return savekey + slot;
    const isGuest = this._player === `save${rt.guid}0`;
    if (!this._player || isGuest) this._player = savekey;
    return this._player + slot;
  }

  /** A game begins, or is loaded: it's that of the reader who wanted it. */
  beginGame(savekey = GloableData.getInstance().savekey): void {
    this._player = savekey;
  }

  // Saving

  /** Keeps the game in a slot; a save for the cloud is answered instead. */
  DeParseFrameInfo(slot: number, isCloud = false): SaveFrame | undefined {
    const isAuto = slot === AUTO_SLOT;
    try {
      const frame = this._frame();
      if (!isAuto) frame.Thumbnail = { base64: rt.gameCover, cloudImageUrl: '' };
      if (isCloud && !isAuto) return frame;
      this.setLocalCloudData(slot, frame);
      if (isAuto) this._placeNotice.note(true);
      else this._takePicture(slot);
    } catch (error) {
      if (isAuto) this._placeNotice.note(false);
      else rt.hintMessage.setHint('缓存已满，清理下本地的缓存吧！');
      host.SAL_log(`DeParseFrameInfo Error: ${error}`);
    }
    return undefined;
  }

  private _frame(): SaveFrame {
    const { tv, crotate } = rt;
    const { canvas, system, storyList, inter } = tv;
    const frame = new SaveFrame();
    Object.assign(frame.Header, {
      Platform: GloableData.getInstance().userData.platform,
      Name: tv.data.Headr.title,
      StoryName: inter.storyName,
      StoryID: inter.storyId,
      SaveTime: host.SAL_wallTime(),
    });
    rt.allDepth = 0;
    storyList.saveData();
    inter.saveData(frame.Logic);
    // What asks for the running story asks the top of the stack.
    storyList.loadData();
    const values: (number | string)[] = [];
    system.vars.saveData(values);
    frame.SystemDefine.Vars = `${values.join('|')}|`;
    frame.SystemDefine.varString = system.string.saveNewData();
    Object.assign(frame.Canvas, {
      FloatStatusNew: [...(canvas.sFloatButton?.isVisibilArray ?? [])],
      WeatherType: canvas.weatherType,
      Layers: canvas.savePic(),
      LayerMirrorInfo: canvas.saveMirror(),
      CuiIndex: tv.CUIFromIndex,
    });
    frame.OAF2 = canvas.saveOAF2();
    crotate.saveData(frame.Canvas.LayerRotateInfo);
    canvas.saveMusic(frame.Music);
    system.replay.saveData(frame.RePlay);
    canvas.saveChat(frame.Canvas);
    // While the shop's file is lost, what a load has brought waits for it.
    frame.PlayerBuyItem.items = this._hasShop() ? getNewMallCount() : tv.newMallBuyData;
    return frame;
  }

  private _hasShop(): boolean {
    return Boolean(rt.tv.gameNewMall ?? rt.tv.gameMallBin);
  }

  setLocalCloudData(slot: number, frame: SaveFrame): void {
    host.SAL_setStorage(this.keyOf(slot), JSON.stringify(frame));
  }

  getLocalCloudData(slot: number, callback: (text: string) => void): void {
    host.SAL_getStorage(this.keyOf(slot), text => callback(text ?? ''));
  }

  // Loading

  /** Whether the work still has the story in which a save was made. Else nothing comes of it but a word to the reader. */
  isInWork({ Logic }: SaveFrame): boolean {
    const hasStory = rt.tv.data.hasStory(int(Logic.StoryId));
    if (!hasStory) rt.hintMessage.setHint(NOT_IN_WORK);
    return hasStory;
  }

  /**
   * Brings a saved game back; `done` runs in any case, with as much of it as there is. Only when it isn't wanted any
   * more once its stories have come, nothing happens.
   */
  ParseFrameInfo(frame: SaveFrame, done: () => void, isWanted = () => true): void {
    const { tv } = rt;
    const { savekey } = GloableData.getInstance();
    const stories = storiesIn(frame.Logic);
    /** The player may have been left, or the story goes on elsewhere. */
    const isAwaited = () => rt.tv === tv && isWanted();
    const restore = () => {
      if (!isAwaited()) return;
      try {
        this._restore(frame, savekey);
      } catch (error) {
        host.SAL_log(`ParseFrameInfo Error: ${error}`);
      }
      done();
    };
    const fetchPictures = () => {
      if (rt.gLoadAssets && isAwaited()) rt.gLoadAssets.fetchSaved(frame, restore);
      else restore();
    };
    tv.data.getStoryList(stories, () => tv.data.animations.load(animationsIn(frame), fetchPictures));
  }

  private _restore(frame: SaveFrame, savekey: string): void {
    this.beginGame(savekey);
    const { inter, storyList, system, canvas } = rt.tv;
    system.quickRun = false;
    inter.loadCloudData(frame.Logic);
    storyList.loadData();
    const { Vars, String: list, varString } = frame.SystemDefine;
    system.vars.loadData(Vars.split('|'));
    if (varString)
      system.string.loadNewData(typeof varString === 'string' ? JSON.parse(varString) : varString);
    else if (list) system.string.loadData(list.split('|'));
    system.replay.loadData(frame.RePlay, !frame.Canvas?.Messages);
    canvas.loadCloudData(frame.Canvas);
    canvas.loadOAF2(frame.OAF2);
    canvas.loadMusic(frame.Music);
    rt.tv.newMallBuyData = (!rt.localProjectPath && frame.PlayerBuyItem?.items) || [];
    if (!this._hasShop()) return;
    GloableData.getInstance().clearMallBuyCount();
    setNewMallCount();
  }

  // Pictures of the slots

  /** Stories may save to slots that no screen shows. */
  private _takePicture(slot: number): void {
    if (slot < 1 || slot > rt.tv.data.System.SaveData.max) return;
    // Another reader's may be here, or none yet.
    this.loadShot();
    this.saveFileData[slot - 1] = { index: slot, picurl: this.getCaptureSaveFile(), name: '', date: -1 };
    try {
      this.saveShot();
    } catch (error) {
      // The save itself is kept: its slot shows the cover.
      host.SAL_log(`can't keep the picture of slot ${slot}: ${error}`);
    }
  }

  /** The scene, in the size that the screen of saves shows it. */
  getCaptureSaveFile(): string {
    const { canvas, data } = rt.tv;
    // Works may number their layers as high as they like; chats of older ones lie above the story's.
    const layers = Object.entries(canvas.GamePictrue)
      .filter(([index]) => Number(index) < canvas.MAX_LAYER || hasOldChats())
      .map(([, layer]) => layer);
    const lines = canvas.message.map(box => box.view);
    const shown = [...layers, ...lines, canvas.ButtonChoice.sp, canvas.TextChoice.sp, canvas.sFloatButton];
    const elements: MaybeElement[] = shown.flatMap(each => each?.element ?? []);
    const scaled = (length: number) => Math.floor((length * data.System.SaveData.zoom) / 100);
    return host.SAL_getCapture([...elements, canvas.weather], scaled(rt.gGameWidth), scaled(rt.gGameHeight));
  }

  /** Another reader, or another work, may have no pictures yet. */
  loadShot(): void {
    host.SAL_getStorage(this.keyOf('icon'), text => {
      const stored = picturesIn(text);
      const missing = Math.max(0, rt.tv.data.System.SaveData.max - stored.length);
      const free = Array.from({ length: missing }, (_, index) => ({ index, picurl: '', name: '', date: -1 }));
      this.saveFileData = [...stored, ...free];
    });
  }

  /** Throws when the store is full. */
  saveShot(): void {
    host.SAL_setStorage(this.keyOf('icon'), encodeURIComponent(JSON.stringify(this.saveFileData)));
  }

  /** Puts a picture into the cloud and calls back with its address; a failure is told to the reader instead. */
  getossKey(picture: string, slot: number, callback: (frame: OperationFrame, address: string) => void): void {
    const token = encodeURIComponent(GloableData.getInstance().userData.token);
    rt.serverAjax.sendGetAjaxJSON<UploadAnswer>(
      `${rt.webConfig.GET_OSS_TEMP_TOKEN}?token=${token}&gindex=${rt.gIndex}`,
      ({ data, msg }) => {
        if (data) this._upload(picture, `pic_${slot}.jpeg`, data, address => callback(this, address));
        else rt.hintMessage.setHint(msg || NOT_SAVED);
      },
      () => rt.hintMessage.setHint(NOT_SAVED),
    );
  }

  private _upload(
    picture: string,
    name: string,
    { dir, accessid, signature, token, policy, host: server, cdn }: Required<UploadAnswer>['data'],
    done: (address: string) => void,
  ): void {
    const key = `${dir}/${name}`;
    const form = {
      OSSAccessKeyId: accessid,
      signature,
      'security-token': token,
      'x-oss-security-token': token,
      name,
      key,
      policy,
      success_action_status: '200',
    };
    host.SAL_uploadImage(`${paths.PROTOCOL}//${server}`, form, picture, () =>
      done(`${paths.PROTOCOL || 'http:'}//${cdn}/${key}`),
    );
  }
}

/** The ids of the stories of a stack, the main one first. */
function storiesIn(logic: DLogic): number[] {
  const ids: number[] = [];
  for (let level: DLogic | '' = logic; level; level = Number(level.IsHaveSub) ? level.SubStory : '') {
    const id = int(level.StoryId);
    if (Number.isNaN(id)) break;
    ids.push(id);
  }
  return ids;
}

/** Animations that earlier stories may have brought onto the stage. */
function animationsIn({ OAF2 }: SaveFrame): string[] {
  const list = OAF2 ? OAF2.OafDataList : [];
  return Array.isArray(list) ? list.flatMap(saved => animationKeys(String(saved?.oaf2Path))) : [];
}

/** None in a text that is no such list: the slots show the cover. */
function picturesIn(text: string | null | undefined): SlotPicture[] {
  try {
    const stored: unknown = JSON.parse(decodeURIComponent(text || '[]'));
    return Array.isArray(stored) ? stored : [];
  } catch {
    return [];
  }
}

/** A page may want to know of saves. */
declare global {
  var showSaveCallback: ((info: { isSave: boolean; before: boolean; isCloud: boolean }) => void) | undefined;
}

/** Tells the page that a slot was chosen, and again once the save or load is done. */
export function executeTTSaveCallback(info: { isSave: boolean; before: boolean; isCloud: boolean }): void {
  try {
    globalThis.showSaveCallback?.(info);
  } catch (error) {
    host.SAL_log(String(error));
  }
}
