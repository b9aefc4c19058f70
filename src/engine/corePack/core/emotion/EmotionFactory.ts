import { STATIC_RES } from '../../../resources/STATIC_RES';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { SuperTween } from '../../../root/SuperTween';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { atLeisure } from '../../../utils/leisure';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import { type BubbleModel, type BubblePlace, bubblePlaces } from './EmotionConfig';

/** The bubble of a line: its command, or what a save keeps of it. */
export interface BubbleRequest {
  /** The emoji's address; without one there is no bubble. */
  bubbleSrc?: string | null;
  /** Number of the frame, 0 to 3. */
  bubbleExpIndex?: number | string | null;
  /** How the emoji enters: 0 at once, 1 pops up, 2 drips, 3 flashes twice. */
  emoijAnimType?: number | string | null;
  /** Where the speaker stands. */
  status?: number | string | null;
  roleId?: number | string | null;
}

const SAME_BUBBLE = ['bubbleExpIndex', 'emoijAnimType', 'bubbleSrc', 'status', 'roleId'] as const;

/** A bubble grows from this part of its size. */
const SMALL = 0.1;
const GROWN = 1.2;

// Milliseconds
const FRAME_TIME = 300;
const ENTRY_TIME = 300;
const SETTLE_TIME = 100;

/** The comic bubble with an emoji in it that pops up beside a speaker. There is never more than one. */
export class EmotionFactory extends LSprite {
  private static _instance?: EmotionFactory;
  /** Worked out once, when the screen is known. */
  private static _places?: ReturnType<typeof bubblePlaces>;

  readonly kuangSrcArr = [1, 2, 3, 4].map(number =>
    STATIC_RES.get(`engine/气泡表情框/恶搞表情_框${number}_v1.png`),
  );
  /** Scale of the emoji, whose picture may be a smaller one on weak devices. */
  diffScale = 1;
  currentCmd: BubbleRequest | null = null;
  kuangSp: LSprite | null = null;
  emoijSp: LSprite | null = null;

  static get instance(): EmotionFactory {
    EmotionFactory._instance ??= new EmotionFactory();
    return EmotionFactory._instance;
  }

  constructor() {
    super();
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
    const frames = this.kuangSrcArr;
    atLeisure(() => loadAhead(frames));
  }

  /** Shows a bubble on a node. One that is there already stays as it is, unless a saved screen is rebuilt. */
  init(parent: LDisplayObject, request: BubbleRequest, model: BubbleModel, isRestore = false): void {
    if (!isRestore && this.checkIsLikeCurrentCmd(request)) return;
    this.clearEmoij();
    if (!request.bubbleSrc) return;
    parent.addChild(this);
    this.createEmoij(request, model);
    if (!NqCommon.isRealView) this.currentCmd = request;
  }

  /** Whether a request asks for the bubble that is on show. */
  checkIsLikeCurrentCmd(request?: BubbleRequest | null): boolean {
    const current = this.currentCmd;
    if (!current || !request) return false;
    // Numbers come as texts too.
    return SAME_BUBBLE.every(name => String(current[name] ?? '') === String(request[name] ?? ''));
  }

  setEmotionScale(scale: number): void {
    this.diffScale = scale;
  }

  clearEmoij(): void {
    if (!this.parent) return;
    this.parent.removeChild(this, false);
    this.parent = null;
    this.removeAllChild();
    this.kuangSp = null;
    this.emoijSp = null;
    this.currentCmd = null;
  }

  createEmoij(request: BubbleRequest, model: BubbleModel): void {
    const frame = new LSprite();
    const emoji = new LSprite();
    this.kuangSp = frame;
    this.emoijSp = emoji;
    this.addChild(frame);
    frame.addChild(emoji);
    frame.visible = false;
    emoji.visible = false;

    let loading = 2;
    const loaded = () => {
      if (--loading === 0) this.exeAnim(Number(request.status), Number(request.emoijAnimType), model);
    };
    frame.addEventListener(LSprite.LOAD_COMPLETE, loaded);
    emoji.addEventListener(LSprite.LOAD_COMPLETE, loaded);
    frame.src = this.kuangSrcArr[Number(request.bubbleExpIndex)];
    emoji.src = request.bubbleSrc;
    loadAhead([request.bubbleSrc!]);
  }

  /** Lets the frame grow out of its tip, and then the emoji enter. */
  exeAnim(status: number, animType: number, model: BubbleModel): void {
    EmotionFactory._places ??= bubblePlaces();
    const place = EmotionFactory._places[model]?.[status];
    const { kuangSp: frame, emoijSp: emoji } = this;
    if (!place || !frame || !emoji) return;
    const { BASE_RATIO_SCALE: ratio, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    frame.setAnchor(1, 1);
    emoji.setAnchor(0.5, 0.5);
    frame.scaleX = SMALL * place.scaleX * ratio;
    frame.scaleY = SMALL * place.scaleY * ratio;
    frame.visible = true;
    this.x = place.x;
    this.y = place.y;
    Tween.get(frame)
      .to({ scaleX: place.scaleX * ratio, scaleY: place.scaleY * ratio }, FRAME_TIME)
      .call(() => {
        emoji.scale = this.diffScale;
        emoji.x = frame.x - frame.width / 2 / SCREEN_WIDTH;
        emoji.y = frame.y - frame.height / 2 / SCREEN_HEIGHT;
        this.exeEmoijAnim(animType, place);
      });
  }

  exeEmoijAnim(type: number, place: BubblePlace): void {
    const emoji = this.emoijSp!;
    const x = place.scaleX * this.diffScale;
    const y = place.scaleY * this.diffScale;
    emoji.visible = true;
    if (type === 0) setScale(emoji, x, y);
    else if (type === 1) this._pop(emoji, x, y);
    else if (type === 2) this._drip(emoji, x, y);
    else if (type === 3) this._flashTwice(emoji, x, y);
  }

  /** The bubble moves with the text. */
  addShake([request]: ShakeRequest[]): void {
    const { TEXT, THIS_TEXT } = ShowShakeTargetEnum;
    if (request.targetArr.some(target => target === TEXT || target === THIS_TEXT)) {
      ShakeTool.getInstance().addTarget(this, request.sid);
    }
  }

  /** The next bubble makes a new factory. */
  override dispose(): void {
    if (this._isDispose) return;
    this.clearEmoij();
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    if (EmotionFactory._instance === this) EmotionFactory._instance = undefined;
    super.dispose();
  }

  private _pop(emoji: LSprite, x: number, y: number): void {
    const ratio = WindowStatic.BASE_RATIO_SCALE;
    setScale(emoji, SMALL * x * ratio, SMALL * y * ratio);
    SuperTween.get(emoji)
      .to({ scaleX: GROWN * x, scaleY: GROWN * y }, ENTRY_TIME)
      .to({ scaleX: x, scaleY: y }, SETTLE_TIME);
  }

  /** Runs down from the frame's upper edge, stretching, and a little further at the end. */
  private _drip(emoji: LSprite, x: number, y: number): void {
    const { height } = emoji;
    const frame = this.kuangSp!;
    const fall = (height * 0.1 * frame.scaleY * this.diffScale) / WindowStatic.SCREEN_HEIGHT;
    const top = -(frame.height - height * 0.2 * this.diffScale) / WindowStatic.SCREEN_HEIGHT;
    emoji.setAnchor(0.5, 0.3);
    emoji.y = top;
    setScale(emoji, x, SMALL * y);
    SuperTween.get(emoji)
      .to({ scaleY: GROWN * y }, ENTRY_TIME)
      .to({ y: top + fall, scaleY: y }, SETTLE_TIME);
  }

  private _flashTwice(emoji: LSprite, x: number, y: number): void {
    const ratio = WindowStatic.BASE_RATIO_SCALE;
    setScale(emoji, x * ratio, y * ratio);
    const tween = SuperTween.get(emoji);
    for (const alpha of [1, 0, 1, 0, 1]) tween.to({ alpha }, ENTRY_TIME);
  }
}

function setScale(node: LSprite, x: number, y: number): void {
  node.scaleX = x;
  node.scaleY = y;
}

function loadAhead(sources: readonly string[]): void {
  PublicWatch.instance.observe.notice('loadAssets', sources);
}
