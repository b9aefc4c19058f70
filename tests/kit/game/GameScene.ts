/**
 * The stage of the older player with the pictures of a work, on which a test plays events:
 *
 *   const scene = await GameScene.open(game);
 *   await scene.play(new Layer(1).show('Background/bay.svg'), flash(0.5));
 *   scene.stage.picture('bay.png');
 *
 * The reader's taps count: `scene.stage.tap(480, 500)` reads on. Screens of the work's own open over the story, those
 * of the player are up to the test.
 */
import { vi } from 'vitest';
import { DMain } from '../../../game/data/DMain';
import { OByteReader } from '../../../game/data/OByteReader';
import { BitmapFont } from '../../../game/display/BitmapFont';
import { IEventMaker } from '../../../game/interpreter/IEventMaker';
import { LoadAssets } from '../../../game/loading/LoadAssets';
import { rt } from '../../../game/runtime/globals';
import { higher } from '../../../game/runtime/higher';
import { host } from '../../../game/runtime/host';
import { addEvent, endTouchFrame, stopSpeedRead, TOUCH_LEVEL } from '../../../game/runtime/input';
import { OAudio } from '../../../game/runtime/OAudio';
import { type Scene, scenes } from '../../../game/runtime/scenes';
import { DGameSystem } from '../../../game/saves/DGameSystem';
import { OperationFrame } from '../../../game/saves/OperationFrame';
import { SCUI } from '../../../game/screens/SCUI';
import { Account } from '../../../game/services/Account';
import { DAdInfo } from '../../../game/shop/DAdInfo';
import { CHintMessage } from '../../../game/stage/CHintMessage';
import { CMain } from '../../../game/stage/CMain';
import { CRotate } from '../../../game/stage/CRotate';
import { digestOf } from '../../../works/writer/game/digest';
import type { Game } from '../../../works/writer/game/Game';
import type { GamePart } from '../../../works/writer/game/script';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { bareGame } from './bareGame';
import { tapText } from './GameReader';
import { eventsOf, play } from './gameStory';

/** The running story, without its end. */
class Story implements Scene {
  readonly kind = 'SGame';

  constructor() {
    rt.tv.CUIFromIndex = -1;
  }

  update(): void {
    if (rt.tv.storyList.isFree()) rt.tv.inter.update();
    rt.tv.canvas.update();
  }

  dispose(): void {}
}

export class GameScene {
  private constructor(readonly stage: Stage) {}

  static async open(game: Game, { files, ...options }: StageOptions = {}): Promise<GameScene> {
    const own = Object.entries(game.files).map(([path, content]) => [path.toLowerCase(), content] as const);
    // Animations of the old format name their pictures by digests.
    const digests = own.map(([, content]) => [digestOf(content), content] as const);
    const { width, height } = game;
    const served = { ...files, ...Object.fromEntries(own), ...Object.fromEntries(digests) };
    const stage = await openStage({ width, height, ...options, files: served });
    bareGame(stage, { files: own.map(([path]) => path), rt: { isNew: false } });
    const reader = new OByteReader(served['data/game.bin'] as Uint8Array);
    reader.read(6); // signature
    rt.tv.data = new DMain(reader);
    Object.assign(scenes, { SCUI, SGame: Story });
    rt.tv.scene = new Story();
    const cloudProxy = { downSaveExData() {}, upSaveExData() {} };
    Object.assign(rt, { cloudProxy, crotate: new CRotate(), operationFrame: new OperationFrame() });
    Object.assign(rt, { account: new Account() });
    Object.assign(rt, { oaudio: new OAudio(), hintMessage: new CHintMessage() });
    rt.tv.system = new DGameSystem();
    rt.tv.adInfo = new DAdInfo();
    rt.gLoadAssets = Object.assign(new LoadAssets(), { _startUp: { isComplete: true } });
    Object.assign(rt.countServer, { upEffectiveClick() {} });
    Object.assign(rt, { serverTime: -1, serverAjax: { submitWebLog: vi.fn() } });
    higher.stopSpeedRead = stopSpeedRead;
    play([]);
    const scene = new GameScene(stage);
    let isThere = false;
    rt.tv.data.getStory(1, () => {
      isThere = true;
    });
    await stage.until(() => isThere);
    isThere = false;
    BitmapFont.getInstance().init(() => {
      isThere = true;
    });
    await stage.until(() => isThere);
    rt.tv.canvas = new CMain();
    rt.eventContainer = host.SALContainer(width, height);
    host.SAL_setElementSize(rt.eventContainer, width, height);
    host.SAL_setElementBlockTouch(rt.eventContainer, false);
    host.SAL_setElementIndex(rt.g, rt.eventContainer, TOUCH_LEVEL);
    addEvent();
    host.SAL_globalUpdate(rt.g, () => scene._frame());
    return scene;
  }

  private _frame(): void {
    if (rt.gLoadAssets?.bloadAssets) rt.gLoadAssets.update();
    else rt.tv.scene.update();
    if (rt.hintMessage.message) rt.hintMessage.update();
    rt.tv.canvas.sFloatButton?.update();
    endTouchFrame();
  }

  /** Starts events in place of those that still run. */
  start(...parts: GamePart[]): void {
    rt.tv.inter.loadEvent(eventsOf(...parts));
  }

  /** Runs events until the last one is done. */
  async play(...parts: GamePart[]): Promise<void> {
    this.start(...parts);
    await this.stage.until(() => rt.tv.inter.isFinish());
  }

  /** Takes an option once he has seen it. */
  choose = (title: string): Promise<void> => tapText(this.stage, title);

  close(): void {
    IEventMaker.clear();
    this.stage.close();
  }
}
