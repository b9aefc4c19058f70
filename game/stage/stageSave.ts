import { StoryCode } from '../../codec/StoryCode';
import { DChatData } from '../data/DChatData';
import { DChatItem, PICTURE } from '../data/DChatItem';
import { OBitmap } from '../display/OBitmap';
import { hasFileItem } from '../runtime/files';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import type {
  DCanvas,
  NewBubble,
  NewChat,
  OldBubble,
  OldChat,
  SavedAnimation,
  SaveFrame,
} from '../saves/FrameInfo';
import { NO_PICTURE, picturesIn, type SavedPicture } from '../saves/savedPictures';
import { SFloatButton } from '../screens/SFloatButton';
import { hasOldChats } from './bubbleStyle';
import { CAnimation } from './CAnimation';
import { CChatLayer } from './CChatLayer';
import type { CMain, StageLayer } from './CMain';
import { boxTelling, loadMessages, speechOfStory } from './speechSave';

const SOLID = 255;
const PERCENT = 100;
/** 1.15 * 100 falls a hair short of 115: without it a picture would shrink from save to save. */
const HAIR = 1e-6;

const ANIMATION_FILE = '.oaf2';
const FLOATING_CONTROLS_SINCE = 104;
const PLAYS_ONCE = 0;

// Pictures and animations, written

export function savePic(stage: CMain): string {
  const fields = storyLayers(stage).flatMap((layer, depth) => {
    if (layer?.kind !== 'OBitmap' || !layer.url || isAnimationFile(layer.url)) return NO_PICTURE;
    const { x, y, alpha, scale_x, scale_y } = restingState(stage, layer, depth);
    const isVisible = layer.visible ? 1 : 0;
    const zoom = [inUnits(scale_x, PERCENT), inUnits(scale_y, PERCENT)];
    return [layer.url.replaceAll('\\', '/'), x, y, inUnits(alpha, SOLID), isVisible, ...zoom];
  });
  return fields.map(field => `${field}|`).join('');
}

/** One place for each of the story's layers, filled or not. */
function storyLayers({ GamePictrue, MAX_LAYER }: CMain): (StageLayer | undefined)[] {
  return Array.from({ length: MAX_LAYER }, (_, depth) => GamePictrue[depth]);
}

/** How a layer lies when nobody speaks: the speaker's is enlarged until the line ends. */
function restingState(stage: CMain, layer: StageLayer, depth: number) {
  const boxes = stage.conversation.all.flatMap(({ message }) => message);
  const speaking = boxes.find(box => box.isResave);
  const telling = speechOfStory(stage).message[boxTelling(rt.tv.storyList.currentStory)];
  return speaking?.oldPicArr[depth] ?? telling?.stateBefore(depth) ?? layer;
}

function inUnits(value: number, unit: number): number {
  return Math.trunc(value * unit + HAIR);
}

function isAnimationFile(path: string): boolean {
  return path.toLowerCase().includes(ANIMATION_FILE);
}

export function saveOAF2(stage: CMain): { OafDataList: SavedAnimation[] } {
  const OafDataList = storyLayers(stage).flatMap((layer, id) => {
    if (layer?.kind !== 'CAnimation' || !layer.path) return [];
    const { x, y, alpha: opacity, scale_x: zoom_x, scale_y: zoom_y } = restingState(stage, layer, id);
    const { path: oaf2Path, mirror, followName } = layer;
    const place = { x, y, opacity, zoom_x, zoom_y, mirror, id };
    return [{ oaf2Path, ...place, actionType: layer.getSaveType(), followName, errorPic: layer.instead }];
  });
  return { OafDataList };
}

export function saveMirror(stage: CMain): Record<string, boolean> {
  const mirrored = storyLayers(stage).flatMap((layer, depth) => (layer?.mirror ? [[depth, true]] : []));
  return Object.fromEntries(mirrored);
}

// Chats, written

/** Chats that are closed are written, too: they may be opened again with all that was said in them. */
export function saveChat(stage: CMain, saved: DCanvas): void {
  const chats = new Set(stage.chatData.keys());
  for (const depth in stage.GamePictrue) {
    if (stage.chatOn(Number(depth))) chats.add(Number(depth) - stage.chatDepth(0));
  }
  for (const id of chats) {
    const chat = stage.chatOn(stage.chatDepth(id));
    const bubbles = bubblesOf(stage, id);
    if (hasOldChats()) saved.chatInfo[id - 1] = oldChat(id, chat, bubbles);
    else saved.chatNewInfo[id] = newChat(chat, bubbles);
  }
}

/** Without the one that is just being sent: the story sends it again after a load. */
function bubblesOf(stage: CMain, id: number): DChatItem[] {
  const bubbles = stage.chatData.get(id) ?? [];
  const event = rt.tv.storyList.currentStory?.getCurEvent();
  const isSending = event?.Code === StoryCode.CHAT_MESSAGE && int(event.Argv[0]) === id;
  return isSending ? bubbles.slice(0, -1) : bubbles;
}

function oldChat(level: number, chat: CChatLayer | undefined, bubbles: DChatItem[]): OldChat {
  const { x = 0, y = 0, width = 0, height = 0, visible = false } = chat ?? {};
  const data = bubbles.map(({ pos, framePic, type, name, head, content, size }) => ({
    layout: pos,
    bottomPath: framePic,
    type,
    name,
    facePath: head,
    message: content,
    size,
  }));
  return { level, x, y, width, height, visible, data };
}

function newChat(chat: CChatLayer | undefined, bubbles: DChatItem[]): NewChat {
  const { x = 0, y = 0, width = 0, height = 0, visible = false } = chat ?? {};
  const { alpha = 1, scale_x = 1, scale_y = 1, border } = chat ?? {};
  const { left = 0, right = 0, top = 0, bottom = 0 } = border ?? {};
  return {
    width,
    height,
    opacity: inUnits(alpha, SOLID),
    spaceLeft: left,
    spaceRight: right,
    spaceTop: top,
    spaceBottom: bottom,
    visible,
    x,
    y,
    zoomX: inUnits(scale_x, PERCENT),
    zoomY: inUnits(scale_y, PERCENT),
    data: bubbles.map(newBubble),
  };
}

function newBubble({
  characterID: characterIndex,
  type,
  content,
  picPath,
  picHeight,
  size,
}: DChatItem): NewBubble {
  return Number(type) === PICTURE
    ? { characterIndex, type, largePic: content, message: picPath, size: picHeight }
    : { characterIndex, type, largePic: '', message: content, size };
}

// The stage, read

export function loadStage(stage: CMain, saved: DCanvas): void {
  stage.clear();
  loadFloatingControls(stage, saved.FloatStatusNew);
  stage.startWeather(int(saved.WeatherType) || 0);
  for (const picture of picturesIn(saved)) showPicture(stage, picture);
  loadChats(stage, saved);
  loadMessages(stage, saved);
  rt.crotate.loadData(saved.LayerRotateInfo);
}

function loadFloatingControls(stage: CMain, shown: DCanvas['FloatStatusNew'] = []): void {
  if (rt.tv.DataVer < FLOATING_CONTROLS_SINCE) return;
  stage.sFloatButton ??= new SFloatButton();
  const controls = stage.sFloatButton;
  controls.clear();
  shown.forEach((isShown, group) => {
    controls.showButtonByIndex(group, Number(isShown) === 1);
  });
}

function showPicture(stage: CMain, { id, path, X, Y, Opacity, ZoomX, ZoomY, Mirror }: SavedPicture): void {
  const depth = int(id);
  const isStory = depth >= 0 && depth < stage.MAX_LAYER;
  if (!isStory || !hasFileItem(path) || isAnimationFile(path)) return;
  const picture = stage.putLayer(depth, new OBitmap(path));
  picture.setPosition(int(X), int(Y));
  picture.setAlpha(int(Opacity) / SOLID);
  picture.setScale(int(ZoomX) / PERCENT, int(ZoomY) / PERCENT);
  picture.setMirror(int(Mirror) !== 0);
}

function loadChats(stage: CMain, { chatInfo = {}, chatNewInfo = {} }: DCanvas): void {
  if (hasOldChats()) {
    for (const [member, chat] of Object.entries(chatInfo)) loadOldChat(stage, Number(member) + 1, chat);
  } else {
    for (const [member, chat] of Object.entries(chatNewInfo)) loadNewChat(stage, Number(member), chat);
  }
}

function loadOldChat(stage: CMain, id: number, saved: OldChat): void {
  const { x: startX, y: startY, width, height, data, visible } = saved;
  const layer = visible ? openChat(stage, { id, startX, startY, width, height, opacity: 1 }) : undefined;
  fillChat(stage, id, layer, data, (bubble: OldBubble) => ({
    pos: bubble.layout,
    framePic: bubble.bottomPath,
    type: bubble.type,
    name: bubble.name,
    head: bubble.facePath,
    content: bubble.message,
    size: bubble.size,
  }));
}

function loadNewChat(stage: CMain, id: number, saved: NewChat): void {
  const { x: startX, y: startY, width, height, opacity, zoomX, zoomY } = saved;
  const { spaceLeft: areaLeft, spaceRight: areaRight, spaceTop: areaUp, spaceBottom: areaDown } = saved;
  const place = { id, startX, startY, width, height, areaLeft, areaRight, areaUp, areaDown };
  const layer = saved.visible ? openChat(stage, { ...place, opacity: opacity / SOLID }) : undefined;
  // Chats open in their own size; only a movement changes it.
  layer?.setScale(zoomX / PERCENT, zoomY / PERCENT);
  fillChat(stage, id, layer, saved.data, ({ characterIndex, type, largePic, message, size }: NewBubble) => {
    const who = { characterID: characterIndex, type };
    const isPicture = Number(type) === PICTURE;
    return isPicture ? { ...who, content: largePic, picPath: message } : { ...who, content: message, size };
  });
}

function openChat(stage: CMain, place: Partial<DChatData> & { id: number }): CChatLayer {
  const record = new DChatData();
  record.Modify(place);
  return stage.putLayer(stage.chatDepth(place.id), new CChatLayer(record));
}

function fillChat<Bubble>(
  stage: CMain,
  id: number,
  layer: CChatLayer | undefined,
  bubbles: readonly Bubble[] = [],
  read: (bubble: Bubble) => Partial<DChatItem>,
): void {
  const items = bubbles.map(bubble => {
    const item = new DChatItem();
    item.Modify({ id, ...read(bubble) });
    stage.addChatData(id, item);
    return item;
  });
  layer?.addChatItemList(items, true);
}

// Animations, read

export function loadOAF2(stage: CMain, record: SaveFrame['OAF2']): void {
  const animations = record ? record.OafDataList : [];
  for (const saved of animations) if (saved) showAnimation(stage, saved);
}

/** Actions that play once are over. */
function showAnimation(stage: CMain, saved: SavedAnimation): void {
  const { id, oaf2Path: path, followName, errorPic } = saved;
  if (!(id >= 0)) return;
  stage.removeLayer(id);
  const actions = (saved.actionType ?? []).filter(({ actType }) => actType !== PLAYS_ONCE);
  const animation = actions.length ? CAnimation.of(path) : undefined;
  if (!animation) return;
  stage.putLayer(id, animation);
  animation.setPosition(int(saved.x), int(saved.y));
  animation.setScale(saved.zoom_x, saved.zoom_y);
  animation.setAlpha(saved.opacity);
  const texts = actions.map(({ actIndex, actType }) => `${actIndex},${actType}`);
  animation.loadData(path, texts, followName, true, errorPic);
  animation.setMirror(saved.mirror);
  rt.crotate.turnLayer(id);
}
