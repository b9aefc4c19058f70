import { lastingCommands, ROLE_KINDS } from '../../decodeChapterData/exeCmdCore/ImageCommands';
import { actAnew } from '../../root/actAnew';
import { across, down } from '../../root/designPixels';
import { LDisplayObject } from '../../root/LDisplayObject';
import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { Tween } from '../../root/Tween';
import { WindowStatic } from '../../root/WindowStatic';
import { scaleOf } from '../../utils/misc';
import type { AddImage } from '../core/cmdEvent/AddImage';
import type { DeleteImage } from '../core/cmdEvent/DeleteImage';
import type { GradualImage } from '../core/cmdEvent/GradualImage';
import type { ImageEvent } from '../core/cmdEvent/ImageEvent';
import type { MirrorImage } from '../core/cmdEvent/MirrorImage';
import type { MoveImage } from '../core/cmdEvent/MoveImage';
import type { RotateImage } from '../core/cmdEvent/RotateImage';
import type { ScaleImage } from '../core/cmdEvent/ScaleImage';
import { type ShakeRequest, ShakeTool } from '../core/Shake/ShakeTool';
import type { CommandRecord } from '../createScript/chapterScript';
import { copyOf } from '../data/storyValues';
import { PictureCourse } from './PictureCourse';
import { scalePicture } from './scalePicture';

/** The four groups of layers, by their highest number. */
const LAYERS_ABOVE_BACKGROUND = 10;
const LAYERS_ABOVE_ROLES = 20;
const LAYERS_ABOVE_FOREGROUND = 25;
const LAYERS = 30;

const NOWHERE = -1;

/** When there are more records than this, those that no longer show are forgotten. */
const MANY_RECORDS = 200;

// Kinds of shakes
const WHOLE_SCREEN = 1;
const LISTED = -1;

/**
 * The pictures that a story lays over its scene, on thirty numbered layers. They stand in four groups, which the
 * mode's view puts between its own parts. What was done to them is kept for saves. The static functions do the same
 * to pictures of the view itself.
 */
export class ImageLayer {
  // The notices that bring the commands, each with the command and the id of the layer it is for
  static readonly ADDIMAGE = 'addimage';
  static readonly DELETEIMAGE = 'deleteimage';
  static readonly MOVEIMAGE = 'moveimage';
  static readonly GRADUALIMAGE = 'gradualimage';
  static readonly SCALEIMAGE = 'scaleimage';
  static readonly ROTATEIMAGE = 'rotateimage';
  static readonly MIRRORIMAGE = 'mirrorimage';

  private static _uuid = 0;

  readonly id = ImageLayer._uuid++;
  /** Layers 1 to 10, above the background. */
  readonly bgTopContainer = new LDisplayObject();
  /** Layers 11 to 20, above the roles. */
  readonly roleTopContainer = new LDisplayObject();
  /** Layers 21 to 25, above the foreground. */
  readonly fgTopContainer = new LDisplayObject();
  /** Layers 26 to 30, above everything else of the mode. */
  readonly uiTopContainer = new LDisplayObject();
  private readonly _pictures = new Map<number, LSprite>();
  /** What is to be done to pictures that are still loading, from their first scale on. */
  private readonly _waiting = new WeakMap<LSprite, (() => void)[]>();
  private _records: CommandRecord[] = [];
  private _mostRecords = MANY_RECORDS;
  private _commonImages: LDisplayObject[] = [];
  private readonly _handlers: Record<string, (command: never, layerId: number) => void> = {
    [ImageLayer.ADDIMAGE]: (command: AddImage, id) => this.addImage(command, id),
    [ImageLayer.DELETEIMAGE]: (command: DeleteImage, id) => this.deleteImage(command, id),
    [ImageLayer.MOVEIMAGE]: (command: MoveImage, id) => this.moveImage(command, id),
    [ImageLayer.GRADUALIMAGE]: (command: GradualImage, id) => this.gradualImage(command, id),
    [ImageLayer.SCALEIMAGE]: (command: ScaleImage, id) => this.scaleImage(command, id),
    [ImageLayer.ROTATEIMAGE]: (command: RotateImage, id) => this.rotateImage(command, id),
    [ImageLayer.MIRRORIMAGE]: (command: MirrorImage, id) => this.mirrorImage(command, id),
  };

  constructor() {
    const { observe } = PublicWatch.instance;
    for (const [name, handler] of Object.entries(this._handlers)) observe.watch(name, handler);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this._shake, this);
  }

  // Commands on the layers

  addImage(command: AddImage, layerId: number): void {
    if (!this._take(command, layerId)) return;
    const { layer } = command;
    const container = this.getContainer(layer);
    const place = this.convertLayer(layer);
    if (!container || place < 0) return;
    const former = container.childList.find(({ zIndex }) => zIndex === place);
    if (former) container.removeChild(former);
    const picture = new LSprite();
    container.addChild(picture);
    picture.zIndex = place;
    show(picture, command);
    this._pictures.set(Number(layer), picture);
  }

  deleteImage(command: DeleteImage, layerId: number): void {
    if (!this._take(command, layerId)) return;
    if (command.type === 'all') {
      for (const layer of [...this._pictures.keys()]) this._remove(layer);
      this._records = [];
    } else for (const { layer } of command.imageArr) this._remove(Number(layer));
  }

  moveImage(command: MoveImage, layerId: number): void {
    this._change(command, layerId, ImageLayer.move_sprite);
  }

  gradualImage(command: GradualImage, layerId: number): void {
    this._change(command, layerId, ImageLayer.gradualImageBySprite);
  }

  /** A picture that is still on its way, or got lost there, has no size yet: it's scaled as soon as it has come. */
  scaleImage(command: ScaleImage, layerId: number): void {
    this._change(command, layerId, scalePicture, true);
  }

  rotateImage(command: RotateImage, layerId: number): void {
    this._change(command, layerId, ImageLayer.rotate_image);
  }

  mirrorImage(command: MirrorImage, layerId: number): void {
    this._change(command, layerId, ImageLayer.mirror_image);
  }

  // The same for a picture of the view

  static move_sprite(picture: LSprite, command: MoveImage, clock = Tween): void {
    // First: it looks at the picture's course, too, and another one would begin there.
    const target = moveTarget(picture, command);
    PictureCourse.of(picture).lead('move', target, command.time, clock);
  }

  static gradualImageBySprite(picture: LSprite, command: GradualImage): void {
    const { startAlpha, targetAlpha, time, imageType } = command;
    if (startAlpha != null) picture.alpha = startAlpha;
    if (targetAlpha == null) return;
    // A role may still be walking, and would stop.
    if (ROLE_KINDS.includes(imageType)) picture.fadeTo(targetAlpha, time);
    else actAnew(picture, end => picture.fadeTo(targetAlpha, time, end));
  }

  static scale_image(picture: LSprite, command: ScaleImage): void {
    scalePicture(picture, command);
  }

  static rotate_image(picture: LSprite, command: RotateImage): void {
    const { startAngle, targetAngle, time } = command;
    const [x, y] = command.rotateCenter;
    picture.stopAllAction();
    if (startAngle != null) picture.rotate(startAngle, x, y);
    if (targetAngle != null) picture.rotateTo(targetAngle, x, y, time);
  }

  static mirror_image(picture: LSprite, { mirror }: MirrorImage): void {
    picture.mirror = mirror;
  }

  // Layers

  getContainer(layer?: number | string): LDisplayObject | null {
    const number = Number(layer);
    if (!(number >= 1 && number <= LAYERS)) return null;
    if (number <= LAYERS_ABOVE_BACKGROUND) return this.bgTopContainer;
    if (number <= LAYERS_ABOVE_ROLES) return this.roleTopContainer;
    return number <= LAYERS_ABOVE_FOREGROUND ? this.fgTopContainer : this.uiTopContainer;
  }

  /** The place of a layer within its group, from 0 on; -1 for a number that is no layer. */
  convertLayer(layer?: number | string): number {
    const number = Number(layer);
    if (!Number.isInteger(number) || number < 1 || number > LAYERS) return NOWHERE;
    const below = [LAYERS_ABOVE_FOREGROUND, LAYERS_ABOVE_ROLES, LAYERS_ABOVE_BACKGROUND, 0];
    return number - 1 - below.find(last => number > last)!;
  }

  /** The commands that made the pictures what they are, as the script has them. */
  get eventCmd(): CommandRecord[] {
    return copyOf(this._records);
  }

  addCommonImage(view: LDisplayObject): void {
    this._commonImages.push(view);
  }

  deleteCommonImage(view: LDisplayObject): void {
    this._commonImages = this._commonImages.filter(each => each !== view);
  }

  dispose(): void {
    const { observe } = PublicWatch.instance;
    for (const [name, handler] of Object.entries(this._handlers)) observe.removeWatch(name, handler);
    ShakeTool.getInstance().removeEventListener(ShakeTool.SHAKE_EVENT, this._shake, this);
    for (const container of this._containers()) container.dispose();
    this._pictures.clear();
    this._commonImages = [];
    this._records = [];
  }

  /** Settles a command that is for this layer and notes it. The story never waits for a picture. */
  private _take(command: ImageEvent, layerId: number): boolean {
    if (layerId !== this.id) return false;
    command.init();
    command.finish = true;
    this._records.push(command.data);
    // An endless loop would lengthen every save.
    if (this._records.length > this._mostRecords) {
      this._records = lastingCommands(this._records);
      this._mostRecords = Math.max(MANY_RECORDS, 2 * this._records.length);
    }
    return true;
  }

  private _change<C extends ImageEvent>(
    command: C,
    layerId: number,
    change: (picture: LSprite, command: C) => void,
    needsSize = false,
  ): void {
    if (!this._take(command, layerId)) return;
    const picture = this._pictures.get(Number(command.layer));
    if (!picture) return;
    if (needsSize && !picture.relayWdith) this._holdBack(picture);
    const waiting = this._waiting.get(picture);
    if (waiting) waiting.push(() => change(picture, command));
    else change(picture, command);
  }

  private _holdBack(picture: LSprite): void {
    if (this._waiting.has(picture)) return;
    const changes: (() => void)[] = [];
    this._waiting.set(picture, changes);
    picture.addEventListener(LSprite.LOAD_COMPLETE, () => {
      this._waiting.delete(picture);
      for (const change of changes.splice(0)) change();
    });
  }

  private _remove(layer: number): void {
    const picture = this._pictures.get(layer);
    if (!picture) return;
    this._pictures.delete(layer);
    this.getContainer(layer)!.removeChild(picture);
  }

  private _containers(): LDisplayObject[] {
    return [this.bgTopContainer, this.roleTopContainer, this.fgTopContainer, this.uiTopContainer];
  }

  /** A shake begins: it takes along what the story has named. */
  private _shake([{ sid, type, targetImgs }]: ShakeRequest[]): void {
    if (type === WHOLE_SCREEN) ShakeTool.getInstance().addTarget(this._containers(), sid);
    if (type !== LISTED) return;
    for (const layer of targetImgs ?? []) {
      const picture = this._pictures.get(Number(layer));
      if (picture) ShakeTool.getInstance().addTarget(picture, sid);
    }
  }
}

function show(picture: LSprite, command: AddImage): void {
  picture.src = command.src;
  picture.alpha = command.alpha;
  picture.mirror = command.mirror;
  picture.scale = WindowStatic.BASE_RATIO_SCALE;
  picture.myScaleX = command.scaleX;
  picture.myScaleY = command.scaleY;
  picture.x = across(command.x);
  picture.y = down(command.y);
  // Smaller sets of pictures show as large as the full one.
  const enlarged = scaleOf(command.src);
  picture.setSpriteScale(enlarged, enlarged);
  if (command.clipArr.length !== 4) return;
  const [x, y, width, height] = command.clipArr.map(length => length / enlarged);
  picture.clip(x, y, width, height);
}

/** Puts the picture where the move begins and answers where it ends, as fractions of the screen. */
function moveTarget(picture: LSprite, command: MoveImage): { x: number; y: number } {
  const { startX, startY, targetX, targetY } = command;
  const course = PictureCourse.of(picture);
  if (startX != null) course.lead('move', { x: across(startX) }, 0);
  if (startY != null) course.lead('move', { y: down(startY) }, 0);
  const { x, y } = course.end;
  if (command.type === 1) return { x: x + across(targetX ?? 0), y: y + down(targetY ?? 0) };
  return { x: targetX == null ? x : across(targetX), y: targetY == null ? y : down(targetY) };
}
