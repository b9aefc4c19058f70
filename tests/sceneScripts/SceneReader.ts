import type { SystemPackageData } from '../../src/engine/corePack/file/systemDocument';
import { SystemInterface } from '../../src/engine/corePack/SystemInterface';
import { SALInterface as engine } from '../../src/engine/sal/SALInterface';
import { NPromise } from '../../src/engine/utils/NPromise';
import { Counter } from '../../src/systemPack/eventManager/Counter';
import systemPack from '../../src/systemPack/index';
import { SysMainManager } from '../../src/systemPack/mainManager/SysMainManager';
import { OrderBook } from '../../src/systemPack/purchase/OrderBook';
import { SALInterface } from '../../src/systemPack/sal/SALInterface';
import { coloredPicture } from '../kit/coloredPicture';
import { openStage, type Stage } from '../kit/Stage';
import { SLOW_PICTURE } from './ScriptAuthor';

/** The reading platform, and its page of the work. */
const PLATFORM = 0;
const WORK_PAGE = 1;
/** Event lists of the first scene, which the reader taps one right after the other. */
const TAPS = ['tap0', 'tap1'];
/** Frames that the platform takes to answer, that an advert lasts, and that a dialog is read. */
const ANSWER = 5;
const ADVERT = 8;
const DIALOG = 7;
/** When nothing has changed for so many frames, nothing will. */
const STILL = 60;
const RICH = 1e9;
const MOST_FRAMES = 3000;

/** What a device keeps of a story with open scenes. */
export interface Kept {
  story: string;
  scenes: string;
  isTapped: boolean;
  orders?: unknown[];
}

type Reply = (answer: object) => void;

interface Message {
  key: string;
  index: string;
  value: unknown;
}

/** Reads the scenes of a work, with a story of their own beside them, and a platform that takes its time. */
export class SceneReader {
  private _stage!: Stage;
  private _story: Record<string, unknown> = {};
  private _isTapped = false;
  /** How many of the work's only goods the reader has. */
  private _owned = 0;
  private _late: { frames: number; act: () => void }[] = [];

  static async open(data: SystemPackageData): Promise<SceneReader> {
    const reader = new SceneReader();
    const files = { [SLOW_PICTURE]: coloredPicture('#c33', 20, 20) };
    reader._stage = await openStage({
      width: 270,
      height: 480,
      drawsOnDemand: true,
      files,
      pictureDelay: 70,
    });
    const canvas = engine.SAL_getCanvas('stage', true, windowInfo.width, windowInfo.height);
    const layer = engine.SALContainer();
    engine.SAL_addElement(canvas, layer);
    SALInterface.init(engine);
    const answer = (message: unknown, reply?: Reply) => reader._answer(message as Message, reply);
    systemPack.init_system(data, canvas, () => {}, layer, answer, WORK_PAGE, PLATFORM);
    reader._showAdverts();
    SysMainManager.instance.buyTipView.showBuySuccessTip = onTap => reader._later(DIALOG, () => onTap?.());
    return reader;
  }

  close(): void {
    systemPack.dispose();
    SystemInterface.instance.dispose();
    this._stage.close();
  }

  /** Begins the work, or goes on from a save. */
  begin(kept?: Kept, onClosed?: () => void): void {
    SysMainManager.instance.reset();
    this._late = [];
    // Another page knows of no order but those in the save.
    Object.assign(OrderBook, { _instance: undefined });
    this._isTapped = kept?.isTapped ?? false;
    this._story = JSON.parse(kept?.story ?? '{}');
    if (kept?.orders) systemPack.restoreOrders(kept.orders);
    systemPack.handOutGoods();
    if (!kept) systemPack.show_scene(0, 0, [], [], onClosed);
    else for (const scene of JSON.parse(kept.scenes)) systemPack.restore(scene, onClosed);
  }

  /** Nothing when no scene is open. */
  keep(): Kept | undefined {
    const scenes = systemPack.save();
    const { _isTapped: isTapped, _story: story } = this;
    const orders = systemPack.saveOrders(false);
    return scenes && { isTapped, orders, story: JSON.stringify(story), scenes: JSON.stringify(scenes) };
  }

  async frames(count = 1): Promise<void> {
    for (let passed = 0; passed < count; passed++) {
      this._tap();
      for (const each of this._late) each.frames--;
      const due = this._late.filter(({ frames }) => frames <= 0);
      this._late = this._late.filter(({ frames }) => frames > 0);
      for (const { act } of due) act();
      // The step guard counts on from frame to frame: after a load it would hold up another script than without one.
      Counter.instance.unLock();
      if (systemPack.isActive()) systemPack.update();
      await this._stage.frames();
    }
  }

  /** Reads on until nothing happens any more, and answers what the scripts have left in the story. */
  async readOn(eachFrame: () => void = () => {}): Promise<string> {
    let [last, still] = ['', 0];
    for (let frame = 0; still < STILL; frame++) {
      if (frame > MOST_FRAMES) throw new Error('the scripts never end');
      eachFrame();
      await this.frames();
      const now = this._notes;
      still = now === last ? still + 1 : 0;
      last = now;
    }
    return last;
  }

  private get _notes(): string {
    const story = Object.entries(this._story).map(([key, value]) => `${key}: ${JSON.stringify(value)}`);
    const open = SysMainManager.instance.updateModel.map(({ code }) => code);
    return [...story.sort(), `open: ${open}`].join('\n');
  }

  /** As soon as there is something to tap. */
  private _tap(): void {
    const [scene] = SysMainManager.instance.updateModel;
    if (this._isTapped || !scene?.view.visible || scene.isRebuilding || scene.isStopAllEvent) return;
    this._isTapped = true;
    for (const tap of TAPS) scene.addClickStackEvents(tap);
  }

  private _answer({ key, index, value }: Message, reply?: Reply): unknown {
    if (reply) {
      if (key === 'buyGoods') this._owned++;
      this._later(ANSWER, () => reply(this._serve(key)));
      return undefined;
    }
    if (key === 'get') return this._story[index] ?? '';
    if (key === 'internet') return new NPromise(known => this._later(ANSWER, () => known(1)));
    if (key !== 'set') return undefined;
    this._story[index] = value;
    systemPack.dipatchChangeRootData(index, value);
    return undefined;
  }

  /** What the shop says. */
  private _serve(request: string): object {
    if (request === 'getUserHavePropNum') return { status: 1, data: [{ using_num: this._owned }] };
    return { status: 1, data: { coin_count: RICH } };
  }

  /** Each is watched to its end. */
  private _showAdverts(): void {
    const app = SystemInterface.instance;
    const listeners = new Set<() => void>();
    Object.defineProperty(app, 'device', { value: 'app' });
    app.watchNqCommonMsg = (type, listener) => {
      if (type === 'watchAdSuccess') listeners.add(listener);
    };
    app.removeNqCommonMsg = (_type, listener) => void listeners.delete(listener);
    app.NqCommonwatchAd = () =>
      this._later(ADVERT, () => {
        for (const listener of [...listeners]) listener();
      });
  }

  private _later(frames: number, act: () => void): void {
    this._late.push({ frames, act });
  }
}
