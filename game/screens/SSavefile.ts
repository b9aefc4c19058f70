import { BitmapFont } from '../display/BitmapFont';
import type { ONButton } from '../display/ONButton';
import type { OText } from '../display/OText';
import { hasFileItem } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { limitPanel } from '../runtime/playTime';
import { paths } from '../runtime/ResPaths';
import { type Scene, scenes } from '../runtime/scenes';
import { TroubleNotice } from '../runtime/TroubleNotice';
import { SILENCE, Wanted } from '../runtime/Wanted';
import type { SaveFrame } from '../saves/FrameInfo';
import { AUTO_SLOT, executeTTSaveCallback, frameIn, isFrame, NOT_SAVED } from '../saves/OperationFrame';
import { type CloudAnswer, NO_NETWORK } from '../services/CloudProxy';
import { SaveFileGuide } from './SaveFileGuide';
import { SAVE_FONT, type SaveItem, saveText } from './SaveItem';
import { SaveSlots } from './SaveSlots';
import { SaveTabs } from './SaveTabs';
import { NO_SCREEN, picturesOf, SystemScreen } from './SystemScreen';

const LEVEL = 6000;
const STORE_IS_FULL = '缓存已满，清理下本地的缓存吧！';

const data = () => GloableData.getInstance();

/**
 * Saves the story, or goes on with a save. The slots, counted from 0, show either what lies on the device or what lies
 * in the cloud; both keep them under numbers from 1.
 */
export class SSavefile extends SystemScreen {
  readonly kind = 'SSavefile';
  /** The reader's saves in the cloud by their numbers; empty until they've come. */
  cloudData: Record<string, SaveFrame> = {};
  private _slots: SaveSlots | undefined;
  private _tabs: SaveTabs | undefined;
  private _pageNumber: OText | undefined;
  private _guide: SaveFileGuide | undefined;
  /** Whose saves are on show. */
  private _reader = '';
  /** The cloud's saves, until they come or the reader wants something else. */
  private _awaited: Wanted<CloudAnswer> | undefined;
  /** The save that the reader wants to go on from. */
  private _chosen: SaveFrame | undefined;
  private _isLoaded = false;
  /** Whether the story's menu buttons were to be seen. */
  private _hadMenu = false;

  constructor(
    private readonly _isFromTitle: boolean,
    private readonly _isSave: boolean,
    fps = 0,
  ) {
    super(LEVEL, fps);
    const build = () => {
      if (!this._isGone) rt.gLoadAssets?.prepare(this, 'SSavefile');
    };
    if (hasFileItem(SAVE_FONT)) BitmapFont.getInstance().initBitmapFontObj(SAVE_FONT, false, build);
    else build();
  }

  init(): void {
    const { canvas, data: work } = rt.tv;
    const look = work.System.SaveData;
    this._hadMenu = canvas.menuShow;
    canvas.menuIsShow(false);
    this._addGround(look.backimage, this._isFromTitle);
    this._fadeIn();
    rt.operationFrame.loadShot();
    const pictures = picturesOf(look.backButton.index);
    if (!pictures) host.SAL_log('SSavefile:img is null');
    const onTap = rt.timerPublish ? undefined : (slot: number) => this.cmdClick(slot);
    this._slots = new SaveSlots(look, pictures, (slot, item) => this._fill(slot, item), onTap);
    this.addChild(this._slots.area);
    if (look.turnPageSwitch === 1) this._addPageControls(this._slots);
    this._addButton(look.closeButton, () => this.dispose());
    if (!rt.localProjectPath) {
      if (rt.firstSave) data().isCloud = data().userData.isLogin;
      this._tabs = new SaveTabs(
        () => this.clickLocal(),
        () => this.clickCloud(),
      );
      this.addChild(this._tabs);
      this._tabs.choose(data().isCloud);
      this._explainTabs();
    }
    rt.firstSave = false;
    this._showPage();
  }

  private _addPageControls(slots: SaveSlots): void {
    const { previousPageBtn, nextPageBtn, pageNumberTextPos, max } = rt.tv.data.System.SaveData;
    const turn = (by: number) => {
      const page = slots.page + by;
      if (!slots.isShown || page < 1 || page > slots.pageCount) return;
      slots.page = page;
      this._draw();
    };
    const buttons = [
      this._addButton(nextPageBtn, () => turn(1)),
      this._addButton(previousPageBtn, () => turn(-1)),
    ];
    if (slots.pageSize > max) for (const button of buttons as ONButton[]) button?.setVisible(false);
    this._pageNumber = saveText('');
    this.addChild(this._pageNumber);
    this._pageNumber.setPosition(pageNumberTextPos?.x ?? 0, pageNumberTextPos?.y ?? 0);
  }

  /** Once for each reader and work. */
  private _explainTabs(): void {
    const key = `saveGuide${rt.guid}${data().userData.uid}`;
    host.SAL_getStorage(key, seen => {
      if (seen === '1') return;
      // What can't be had counts as fetched, too: nobody waits for it each time.
      const isNew = (picture: string) => !host.SAL_checkSRCPreloaded(rt.g, picture);
      const shown = (guide: SaveFileGuide) => this._takeGuide(guide, key);
      rt.gLoadAssets?.customPreload([paths.saveGuideCloud, paths.saveGuideLocal].filter(isNew), () =>
        SaveFileGuide.show(() => !this._isGone, shown),
      );
    });
  }

  private _takeGuide(guide: SaveFileGuide, key: string): void {
    this._guide = guide;
    try {
      host.SAL_setStorage(key, '1');
    } catch {
      rt.hintMessage.setHint(STORE_IS_FULL);
    }
  }

  // The two places of saves

  private _showPage(): void {
    if (data().isCloud) this.clickCloud();
    else this.clickLocal();
  }

  /** Until he chooses, a reader who is logged in sees the cloud. */
  readerChanged(): void {
    this.cloudData = {};
    const { isLogin } = data().userData;
    if (rt.firstSave) data().isCloud = isLogin;
    if (!isLogin) data().isCloud = false;
    this._showPage();
  }

  clickLocal(): void {
    this._awaited?.end();
    data().isCloud = false;
    this._draw();
  }

  /** Needs a reader who is logged in, and the network. */
  clickCloud(): void {
    this._awaited?.end();
    if (!this._slots) return;
    if (!data().isLoginStatus()) rt.hintMessage.setHint('未登录不能使用云存档。');
    else if (Object.keys(this.cloudData).length) this._showCloud();
    else {
      if (this._reader !== data().savekey) this._slots.clear();
      this._awaitCloud();
    }
  }

  /**
   * The reader hears once that the network is missing, or what the cloud has against him. The saves come when that is
   * over; until then there are no slots: free ones would have him save over what he can't see.
   */
  private _awaitCloud(): void {
    const notice = new TroubleNotice(NO_NETWORK);
    const { offline } = rt;
    if (offline) notice.note(false);
    this._awaited = new Wanted<CloudAnswer>(
      (come, lost) =>
        this._askCloud(come, message => {
          notice.note(false, message);
          lost();
        }),
      ({ data: saves }) => {
        this.cloudData = framesIn(saves);
        this._showCloud();
      },
      { isLost: offline, silence: SILENCE },
    );
  }

  /** Of some readers the app knows no more than a token: whose saves are to come has to be known first. */
  private _askCloud(come: (answer: CloudAnswer) => void, lost: (message?: string) => void): void {
    const answered = (answer: CloudAnswer) => {
      if (Number(answer.status) === 1) come(answer);
      else lost(answer.msg);
    };
    const ask = () => rt.cloudProxy.downSaveData(answered, () => lost());
    if (data().reader.isKnown) ask();
    else rt.countServer.getUidByToken(ask, () => lost());
  }

  private _showCloud(): void {
    data().isCloud = true;
    this._draw();
  }

  /** Draws all slots of the page anew, for the reader who is there now. */
  private _draw(): void {
    const slots = this._slots;
    if (!slots) return;
    this._reader = data().savekey;
    this._tabs?.choose(data().isCloud);
    slots.draw();
    this._pageNumber?.setText(`${slots.pageCount && slots.page} / ${slots.pageCount}`);
  }

  private _fill(slot: number, item: SaveItem): void {
    const { rwFile } = rt.tv.system;
    if (data().isCloud) {
      const header = rwFile.loadHeadCloudData(this.cloudData[slot + 1]);
      if (header) item.show(header);
      return;
    }
    rwFile.loadHeadData(slot + 1, header => {
      if (!this._isGone && this._slots?.has(slot, item)) item.show(header);
    });
  }

  // Saving and loading

  cmdClick(slot: number): void {
    if (this._isGone) return;
    // He stays with the page that he sees.
    this._awaited?.end();
    if (this._reader !== data().savekey) {
      // Somebody else has come: these saves aren't his.
      this.cloudData = {};
      this._showPage();
      return;
    }
    this._tellPage(true);
    if (this._isSave) this.cmdSave(slot);
    else this.cmdLoad(slot);
  }

  private _tellPage(before: boolean, isCloud = data().isCloud): void {
    executeTTSaveCallback({ isSave: this._isSave, before, isCloud });
  }

  cmdSave(slot: number): void {
    if (data().isCloud) {
      this._saveToCloud(slot);
      return;
    }
    rt.operationFrame.DeParseFrameInfo(slot + 1, false);
    this._slots?.redraw(slot);
    this._tellPage(false);
  }

  /** The picture goes first. The save stays that of whoever made it, also when he has gone meanwhile. */
  private _saveToCloud(slot: number): void {
    const { operationFrame, tv, guid } = rt;
    const { savekey, userData } = data();
    const isSame = () => rt.tv === tv && data().savekey === savekey;
    const frame = operationFrame.DeParseFrameInfo(slot + 1, true);
    if (!frame) return;
    operationFrame.getossKey(operationFrame.getCaptureSaveFile(), slot, (_, address) => {
      if (rt.guid !== guid) return; // another work is played
      frame.Thumbnail.cloudImageUrl = address;
      const saved = (answer: CloudAnswer) => {
        if (isSame()) this._savedToCloud(slot, frame, answer);
      };
      rt.cloudProxy.upSaveCloudData({ [slot + 1]: frame }, saved, userData.uid);
      if (isSame()) this._tellPage(false, true);
    });
  }

  private _savedToCloud(slot: number, frame: SaveFrame, { status, msg }: CloudAnswer): void {
    if (Number(status) !== 1) {
      rt.hintMessage.setHint(msg || NOT_SAVED);
      return;
    }
    rt.hintMessage.setHint('保存成功');
    this.cloudData[slot + 1] = frame;
    if (!this._isGone && data().isCloud) this._slots?.redraw(slot);
  }

  cmdLoad(slot: number): void {
    if (data().isCloud) {
      const frame = this.cloudData[slot + 1];
      if (frame) this._restore(frame);
      this._tellPage(false);
      return;
    }
    rt.operationFrame.getLocalCloudData(slot + 1, text => {
      const frame = frameIn(text);
      if (!frame || this._isGone) return;
      this._restore(frame);
      this._tellPage(false);
    });
  }

  /** The screen stays until the save stands. Its story may come late: whoever takes another one, or leaves, gives it up. */
  private _restore(frame: SaveFrame): void {
    if (!rt.operationFrame.isInWork(frame)) return;
    this._chosen = frame;
    const restored = () => {
      rt.tv.CUIFromIndex = NO_SCREEN;
      this._isLoaded = true;
      this.dispose();
      rt.operationFrame.DeParseFrameInfo(AUTO_SLOT, false);
    };
    rt.operationFrame.ParseFrameInfo(frame, restored, () => !this._isGone && this._chosen === frame);
  }

  // Its end

  /** Nothing is seen of a fade. */
  override fadeScene(): void {
    this.dispose();
  }

  override release(): void {
    if (this._isGone) return;
    this._awaited?.end();
    this._guide?.dispose();
    if (this._slots) rt.tv.canvas.menuIsShow(this._hadMenu);
    super.release();
  }

  protected override _behind(): Scene {
    if (this._isFromTitle) return this._isLoaded ? new scenes.SGame() : new scenes.STitle(false);
    return rt.addictionPreventionFlag ? limitPanel(true) : super._behind();
  }
}

/** What can be read of the cloud's answer. */
function framesIn(text: string | undefined): Record<string, SaveFrame> {
  try {
    const stored = Object.entries(JSON.parse(text || '{}') ?? {});
    return Object.fromEntries(stored.filter((entry): entry is [string, SaveFrame] => isFrame(entry[1])));
  } catch {
    return {};
  }
}
