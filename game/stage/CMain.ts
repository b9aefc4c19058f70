import type { DChatItem } from '../data/DChatItem';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { wantPicture } from '../runtime/awaitPictures';
import { FPS, rt } from '../runtime/globals';
import { type HostElement, host, type MaybeElement } from '../runtime/host';
import { int } from '../runtime/int';
import type { OColorVal } from '../runtime/OColorVal';
import { paths } from '../runtime/ResPaths';
import type { Wanted } from '../runtime/Wanted';
import type { DCanvas, DMusic, SavedAnimation, SaveFrame } from '../saves/FrameInfo';
import type { SFloatButton } from '../screens/SFloatButton';
import { CAdCountDown } from '../shop/CAdCountDown';
import { CAdverConfirm } from '../shop/CAdverConfirm';
import { hasOldChats } from './bubbleStyle';
import type { CAnimation } from './CAnimation';
import type { CButtonChoice } from './CButtonChoice';
import type { CChatLayer } from './CChatLayer';
import type { CMessage } from './CMessage';
import { Conversation } from './Conversation';
import type { CTextChoice } from './CTextChoice';
import { PictureView } from './PictureView';
import { StageMenu } from './StageMenu';
import { StageShake } from './StageShake';
import { saveMessages } from './speechSave';
import * as saving from './stageSave';

export type StageLayer = OBitmap | CAnimation | CChatLayer;

/** On the canvas; higher ones lie above lower ones. */
const FLASH_DEPTH = 4999;
const WEATHER_DEPTH = 6000;
/** Within the viewport, above the story's layers. */
const VIDEO_DEPTH = 100;

const FADE_FRAMES = 30;
const QUICK_FADE_MS = 10;
const SHORTEST_FLASH = 5;

/** The stage of the story: layers of pictures, animations and chats, and over them all that tells and asks. */
export class CMain {
  /** Layers below this one are the story's: they are saved, hurried on and faded out. */
  readonly MAX_LAYER = 50;
  /** Chats of older works lie on layers of their own, from here on. */
  readonly OLD_CHAT_START = 200;
  /** Holds the layers; it is what shakes. */
  readonly viewport = new OContainer(rt.gGameWidth, rt.gGameHeight);
  GamePictrue: (StageLayer | undefined)[] = [];
  /** All that was written in each chat, whether it's on show or not. */
  readonly chatData = new Map<number, DChatItem[]>();
  readonly largePicture = new PictureView();
  /** How lines are told: 0 in the message box. */
  isShowTextStyle = 0;
  readonly flashSprite: HostElement;
  readonly weather: HostElement;
  /** 0 is none. */
  weatherType = 0;
  readonly conversation: Conversation;
  /** Made when the story first shows one. */
  sFloatButton: SFloatButton | null = null;
  readonly adConfirm: CAdverConfirm;
  readonly adCD: CAdCountDown;
  private readonly _snow: Wanted;
  private readonly _menu: StageMenu;
  private readonly _shake = new StageShake(this.viewport);
  private _video: MaybeElement = null;

  constructor() {
    const { g, gGameWidth: width, gGameHeight: height } = rt;
    host.SAL_addElement(g, this.viewport.element);
    this.flashSprite = host.SALGraphic(0, [0, 0, width, height], host.SALColor(0, 0, 0, 0))!;
    host.SAL_setElementIndex(g, this.flashSprite, FLASH_DEPTH);
    this.weather = host.SALWeather(paths.snowPath);
    this._snow = wantPicture(paths.snowPath, () => this.startWeather(this.weatherType));
    host.SAL_setElementIndex(g, this.weather, WEATHER_DEPTH);
    this.conversation = new Conversation();
    this.adConfirm = new CAdverConfirm();
    this.adCD = new CAdCountDown();
    this._menu = new StageMenu();
  }

  /** One frame of the running story, after its step. */
  update(): void {
    this._menu.update();
    if (this.isShowTextStyle === 0) this.message[this.msgIndex].update();
    const isHurrying = this.isSpeedRead();
    for (const depth in this.GamePictrue) {
      const layer = this.GamePictrue[depth];
      if (isHurrying && Number(depth) < this.MAX_LAYER) layer?.stopToGoal();
      if (layer?.kind === 'CChatLayer') layer.updateContent();
    }
    this._shake.update();
  }

  /** The reader holds the screen or a key, or the story hurries by itself. */
  isSpeedRead(): boolean {
    return rt.onTouchLong || rt.tv.system.quickRun;
  }

  // What is told and asked just now

  get message(): readonly CMessage[] {
    return this.conversation.speech.message;
  }

  get msgIndex(): number {
    return this.conversation.speech.msgIndex;
  }

  set msgIndex(index: number) {
    this.conversation.speech.msgIndex = index;
  }

  get TextChoice(): CTextChoice {
    return this.conversation.speech.TextChoice;
  }

  get ButtonChoice(): CButtonChoice {
    return this.conversation.speech.ButtonChoice;
  }

  // Layers

  /** Puts something on a layer, in place of what lay there. */
  putLayer<T extends StageLayer>(depth: number, layer: T): T {
    this.removeLayer(depth);
    this.GamePictrue[depth] = layer;
    this.viewport.setChildIndex(layer, depth);
    return layer;
  }

  removeLayer(depth: number): void {
    this.GamePictrue[depth]?.dispose();
    delete this.GamePictrue[depth];
  }

  /** The still picture of a layer; anything else there gives way to an empty one. */
  pictureOn(depth: number): OBitmap {
    const layer = this.GamePictrue[depth];
    return layer?.kind === 'OBitmap' ? layer : this.putLayer(depth, new OBitmap());
  }

  /** Takes a video over the story's layers; it goes with the scene to which it belongs. */
  showVideo(video: HostElement): void {
    this._endVideo();
    this._video = video;
    host.SAL_setElementIndex(this.viewport.element, video, VIDEO_DEPTH);
  }

  /** Takes a video away at its end. One that has given way to another, or left with its scene, is over, too. */
  isVideoOver(video: MaybeElement): boolean {
    if (!video || video !== this._video) return true;
    if (!host.SAL_VideoFinish(video)) return false;
    this._endVideo();
    return true;
  }

  private _endVideo(): void {
    if (!this._video) return;
    host.SAL_destroyElement(this._video);
    this._video = null;
  }

  // Chats

  /** The layer on which a chat lies. */
  chatDepth(id: number | string): number {
    return int(id) + (hasOldChats() ? this.OLD_CHAT_START : 0);
  }

  chatOn(depth: number): CChatLayer | undefined {
    const layer = this.GamePictrue[depth];
    return layer?.kind === 'CChatLayer' ? layer : undefined;
  }

  addChatData(id: number | string, item: DChatItem): void {
    const chat = int(id);
    const items = this.chatData.get(chat);
    if (items) items.push(item);
    else this.chatData.set(chat, [item]);
  }

  clearChatData(id: number | string): void {
    this.chatData.delete(int(id));
  }

  /** The finger has left: no chat is dragged any more. */
  setChatSlideContainer(): void {
    for (const depth in this.GamePictrue) {
      const layer = this.GamePictrue[depth];
      if (layer?.kind === 'CChatLayer') layer.content.touchCancel();
    }
  }

  // Effects

  /** Frames; -1 shakes until it's stopped. */
  startShack(power: number, speed: number, duration: number): void {
    this._shake.start(power, speed, duration);
  }

  stopShack(): void {
    this._shake.stop();
  }

  startFlash(color: OColorVal, frames: number): void {
    host.SAL_setElementOpacity(this.flashSprite, 1);
    host.SAL_resetElement(this.flashSprite, color.getColor());
    const duration = (Math.max(frames, SHORTEST_FLASH) * 1000) / FPS;
    host.SAL_runAction(this.flashSprite, host.SALAction({ type: 'fadeTo', opacity: 0, duration }));
  }

  stopFlash(): void {
    host.SAL_stopElementAction(this.flashSprite);
    host.SAL_setElementOpacity(this.flashSprite, 0);
  }

  startWeather(type: number): void {
    this.weatherType = type;
    host.SAL_resetElement(this.weather, type);
  }

  // The menu

  get menuShow(): boolean {
    return this._menu.menuShow;
  }

  menuIsShow(show: boolean): void {
    this._menu.menuIsShow(show);
  }

  clickMenu(): void {
    this._menu.clickMenu();
  }

  // Its end

  /** Lets the scene fade away before the story goes on elsewhere. */
  fadeOut(frames?: number): void {
    const duration = ((frames || FADE_FRAMES) * 1000) / FPS;
    this._fadeLayers(duration);
    for (const choice of [this.TextChoice, this.ButtonChoice]) {
      choice.sp.fadeTo(0, duration, () => choice.closeChoice());
    }
  }

  SCUIJumpfadeOut(): void {
    this._fadeLayers(QUICK_FADE_MS);
    this.conversation.speech.closeChoices();
  }

  private _fadeLayers(duration: number): void {
    for (const layer of this.GamePictrue.slice(0, this.MAX_LAYER)) layer?.fadeTo(0, duration);
    this._endVideo();
    this.message[this.msgIndex].msgBoxFadeOut();
  }

  /** Empties the stage for another start. */
  clear(): void {
    this._removeLayers();
    this.chatData.clear();
    this.stopShack();
    this.stopFlash();
    this.conversation.clear();
    this.menuIsShow(false);
    rt.tv.adInfo.dropRequest();
    this.startWeather(0);
    // The next running story makes another one.
    host.SAL_destroyElement(rt.fastImg);
    rt.fastImg = null;
  }

  private _removeLayers(): void {
    for (const depth in this.GamePictrue) this.GamePictrue[depth]?.dispose();
    this.GamePictrue = [];
    this._endVideo();
  }

  dispose(): void {
    this._removeLayers();
    this._snow.end();
    this.viewport.dispose();
    host.SAL_destroyElement(this.flashSprite);
    host.SAL_destroyElement(this.weather);
    const parts = [this.conversation, this.sFloatButton, this._menu, this.adConfirm, this.adCD];
    for (const part of parts) part?.dispose();
    this.sFloatButton = null;
  }

  // Saves

  savePic(): string {
    return saving.savePic(this);
  }

  saveOAF2(): { OafDataList: SavedAnimation[] } {
    return saving.saveOAF2(this);
  }

  saveMirror(): Record<string, boolean> {
    return saving.saveMirror(this);
  }

  /** All that has been said and is still on show. */
  saveChat(canvas: DCanvas): void {
    saving.saveChat(this, canvas);
    saveMessages(this, canvas);
  }

  saveMusic(music: DMusic): void {
    rt.oaudio.saveData(music);
  }

  /** Everything but animations and music, which come after it. */
  loadCloudData(canvas: DCanvas): void {
    saving.loadStage(this, canvas);
  }

  loadOAF2(record: SaveFrame['OAF2']): void {
    saving.loadOAF2(this, record);
  }

  loadMusic(music: DMusic): void {
    rt.oaudio.stopAll();
    rt.oaudio.loadData(music);
  }
}
