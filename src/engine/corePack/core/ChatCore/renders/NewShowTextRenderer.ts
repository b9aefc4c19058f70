import type { HostAction } from '../../../../../../host/HostApi';
import { LSprite } from '../../../../root/LSprite';
import { LText } from '../../../../root/LText';
import { TextGround } from '../../../../root/TextGround';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import { SALInterface } from '../../../../sal/SALInterface';
import { get_scale } from '../../../../utils/misc';
import { CustomItem } from '../../../customUI/CustomItem';
import { ProjectMgr } from '../../../data/ProjectMgr';
import { ChapterInfoList } from '../../../file/ChapterInfoList';
import { RoleList } from '../../../file/RoleList';
import type { BaseCore } from '../../BaseCore';
import type { ShowText } from '../../cmdEvent/ShowText';
import { listOfStyle, ofSide, ofStyle } from '../byPageStyle';
import { ChatCoreStatic } from '../ChatCoreStatic';
import { ChatStaticData } from '../ChatStaticData';
import type { EntryTimes } from '../chatLook';
import { ChatEntry, type EntryOptions } from './ChatEntry';

/** How messages come in: `chat_style` of their chapter. */
const FROM_SIDE = 1;
const FROM_BELOW = 2;

/** Design pixels from the resting place: where the way in begins, and where its first step ends. */
const FAR = 100;
const NEAR_SIDE = 20;
const NEAR_BELOW = 40;

/** The page style without sounds. */
const SILENT_PAGE = 1;
/** From this version of the data on, a line says on which side it stands. */
const SIDED_DATA = 9;
const MAIN_ROLE = 0;
const RIGHT_STATUS = 2;

/** A photo is stretched whole. */
const WHOLE = [1, 1, 1, 1];
/** How much closer to the edge names stand in the wide layout, as a fraction of the screen. */
const WIDE_NAME_SHIFT = 0.01;

/** Milliseconds after which a message comes without its speaker's face, which follows. */
const PATIENCE = 3000;

/** Width of the edge around names, in design pixels. */
const NAME_EDGE = 6;

/** A message of a role: others write on the left, the main character on the right. */
export class NewShowTextRenderer extends ChatEntry {
  override readonly isCentred = false;
  private readonly _isRight: boolean;
  private readonly head = new LSprite();
  private readonly nameTxt = new LText();
  /** A picture that is sent, with the text or without. */
  private readonly moodSprite: LSprite | null = null;
  private readonly bubble: TextGround;
  private readonly _line: ShowText;
  private readonly _patience: number;

  constructor(data: ShowText, core: BaseCore, options?: EntryOptions) {
    super(data, core, options);
    this._line = data;
    this._isRight = isOnRight(data);
    this.bubble = new TextGround(() => this._colour);
    this.head.addEventListener(LSprite.LOAD_COMPLETE, () => showSquare(this.head, this._faceSide));
    const goOn = this._addPart(this.head);
    this._patience = SALInterface.SAL_setTimeout(goOn, PATIENCE);
    this.addChild(this.nameTxt);
    this.nameTxt.visible = false;
    if (data.pic_express_id) {
      this.moodSprite = new LSprite();
      // It hears of the picture before the layout does, which isn't ready then, unless it has gone on without.
      this.moodSprite.addEventListener(LSprite.LOAD_COMPLETE, this._takeLatePicture, this);
      this._addPart(this.moodSprite);
    }
    this._addPart(this.bubble);
    this.addChild(this.bubbleMsg);
    this._playSound();
  }

  override updateView(): void {
    const { src, src_right } = this._look.left_right.talk_text;
    const line = this._line;
    if (this.moodSprite) this.moodSprite.src = line.expressPic;
    this._cutFromAtlas(this.bubble, ofStyle(this._isRight ? src_right : src, this._chatStyle));
    this.head.src = line.imageId ? line.getSrc(line.imageId) : '';
  }

  override dispose(): void {
    SALInterface.SAL_clearTimeout(this._patience);
    super.dispose();
  }

  override update(): void {
    super.update();
    if (this.current_talk_stauts !== ChatCoreStatic.STATUS_ANIM_START2 || !this.isScrollFinish) return;
    this.isScrollFinish = false;
    this.current_talk_stauts = this._standing;
  }

  protected override get _standing(): number {
    return ChatCoreStatic.STATUS_ANIM_FINISH2;
  }

  protected override get _afterEntry(): number {
    return ChatCoreStatic.STATUS_ANIM_START2;
  }

  protected override get _entryTimes(): EntryTimes {
    const { mode1, mode2, mode3 } = this._look.animation;
    return [mode1, mode2, mode3][this._entryStyle];
  }

  protected override _prepareEntry(): void {
    if (this._entryStyle === FROM_SIDE) this.x = acrossScreen(this._isRight ? FAR : -FAR);
    else if (this._entryStyle === FROM_BELOW) this.y = this._restingY + downScreen(FAR);
  }

  /** Both moves take as long as the first fade. */
  protected override _entrySteps([time]: readonly [number, number]): [HostAction[], HostAction[]] {
    const y = this._restingY;
    const moveTo = (x: number, toY: number) => [this.getMoveToAct(x, toY, time)];
    if (this._entryStyle === FROM_SIDE) return [moveTo(acrossScreen(NEAR_SIDE), y), moveTo(0, y)];
    if (this._entryStyle === FROM_BELOW) return [moveTo(0, y + downScreen(NEAR_BELOW)), moveTo(0, y)];
    return [[], []];
  }

  protected override _layOut(): void {
    const { face, talk_name } = this._look.left_right;
    const { BASE_RATIO_SCALE: scale, SPECIAL_SCALE: wide } = WindowStatic;
    const { W, H } = ChatCoreStatic;
    const { head, nameTxt, bubble, bubbleMsg: text, moodSprite: picture } = this;
    const side = this._faceSide;
    this._layOutName();
    if (picture) this._fitPicture(picture);
    const hasText = Boolean(this._text);
    if (hasText || !picture) this._fitBubble();

    const { talk_text } = this._look.left_right;
    const [up, , left, right] = this._textInsets;
    const headX = (face.x * scale) / W;
    const headY = (face.y * scale) / H;
    const nameX = this._nameX;
    const nameY = (ofStyle(talk_name.y, this._chatStyle) * scale) / H;
    const inset = this._isRight ? left - right : 0;
    const bubbleX = ((ofStyle(talk_text.x, this._chatStyle) + inset) * scale * wide) / W;
    const bubbleY = (ofStyle(talk_text.y, this._chatStyle) * scale * wide) / H;
    const bubbleWidth = bubble.curWidth / W;

    head.x = this._isRight ? 1 - side / W - headX : headX;
    head.y = headY;
    nameTxt.x = this._isRight ? 1 - nameX - nameTxt.width / W : nameX;
    nameTxt.y = nameY;
    bubble.x = this._isRight ? 1 - bubbleWidth - bubbleX : bubbleX;
    bubble.y = bubbleY;
    text.x = bubble.x + (left * wide) / W;
    text.y = bubbleY + (up * wide) / H;
    if (picture)
      picture.y = nameY + (this._text.trim() ? bubbleY + bubble.curHeight / H : headY + nameTxt.height / H);
    const isSilent = text.needHide || !this._line.filterSpecialText.trim();
    for (const part of [head, nameTxt, picture]) if (part) part.visible = true;
    for (const part of [bubble, text]) part.visible = !isSilent;
  }

  private get _entryStyle(): number {
    const info = ChapterInfoList.instance.getChapterInfo(this.data.core.chapterId);
    const style = Math.trunc(Number(info?.expression?.chat_style));
    return style === FROM_SIDE || style === FROM_BELOW ? style : 0;
  }

  /** In screen pixels. */
  private get _faceSide(): number {
    const { BASE_RATIO_SCALE, SPECIAL_SCALE } = WindowStatic;
    return Math.floor(this._look.left_right.face.face_wh * BASE_RATIO_SCALE * SPECIAL_SCALE);
  }

  /** How far names and pictures stand from the edge, as a fraction of the screen's width. */
  private get _nameX(): number {
    const { BASE_RATIO_SCALE, SPECIAL_SCALE } = WindowStatic;
    const x = (this._look.left_right.talk_name.x * BASE_RATIO_SCALE * SPECIAL_SCALE) / ChatCoreStatic.W;
    return x - (NqCommon.isSpecialShowShowUI ? WIDE_NAME_SHIFT : 0);
  }

  private get _side(): 'left' | 'right' {
    return this._isRight ? 'right' : 'left';
  }

  private get _colour() {
    return ofSide(this._look.left_right.talk_text.font_color, this._side, this._chatStyle);
  }

  /** Room between the bubble's edges and its text in screen pixels: above, below, left, right. */
  private get _textInsets(): number[] {
    const { talk_text_area } = this._look.left_right.talk_text;
    const insets = ofSide(talk_text_area, this._side, this._chatStyle);
    return insets.map(inset => inset * WindowStatic.BASE_RATIO_SCALE);
  }

  private _addPart(part: LSprite): () => void {
    part.visible = false;
    this.addChild(part);
    return this._awaitPicture(part);
  }

  private _layOutName(): void {
    const { font_size, font_color, edge_color, max_width, max_height } = this._look.left_right.talk_name;
    const { BASE_RATIO_SCALE: scale, SPECIAL_SCALE: wide } = WindowStatic;
    const name = this.nameTxt;
    name.textColor = typeof font_color === 'string' ? font_color : [...font_color];
    name.textSize = font_size * scale * wide;
    if (edge_color) name.setOutLine(NAME_EDGE * scale * wide, edge_color);
    name.text = this._line.roleImageName;
    name.width = max_width * scale * wide;
    name.height = max_height * wide;
    name.setAmit();
  }

  private _takeLatePicture(): void {
    if (!this.isReady) return;
    this._fitPicture(this.moodSprite!);
    this._measureAnew();
  }

  /** Shrinks a picture that is too wide, and puts it on its side. */
  private _fitPicture(picture: LSprite): void {
    const natural = picture.relayWdith * get_scale();
    const width = Math.min(natural, Math.floor(this._look.mood_max_height * WindowStatic.BASE_RATIO_SCALE));
    const height = natural ? (picture.relayHeight * get_scale() * width) / natural : 0;
    picture.sizeGrid(WHOLE, width, height);
    const x = this._nameX;
    picture.x = this._isRight ? 1 - Math.floor(width) / ChatCoreStatic.W - x : x;
  }

  /** The bubble grows with its text; its corners keep their size. */
  private _fitBubble(): void {
    const { talk_text } = this._look.left_right;
    const { BASE_RATIO_SCALE: scale, SPECIAL_SCALE: wide } = WindowStatic;
    const { bubble, bubbleMsg: text, _chatStyle: style } = this;
    text.maxWidth = ofStyle(talk_text.max_width, style) * scale * wide;
    text.textColor = this._colour;
    text.fontSize = ofStyle(talk_text.font_size, style) * scale * wide;
    if (talk_text.line_height) text.lineHeight = ofStyle(talk_text.line_height, style);
    this._drawText();
    const [up, down, left, right] = this._textInsets;
    const width = text.textWidth + (left + right) * wide;
    const height = Math.min(
      text.textHeight + (up + down) * wide,
      talk_text.max_height ?? Number.POSITIVE_INFINITY,
    );
    bubble.scale = scale;
    bubble.sizeGrid(listOfStyle(talk_text.size_grid_group, style), width / scale, height / scale);
  }

  private _playSound(): void {
    const isMuted = this.atOnce || this.data.config?.mute || NqCommon.isBackStoreView || NqCommon.isQuickSkip;
    if (isMuted || this._chatStyle === SILENT_PAGE) return;
    const { se_send, se_get } = this._look;
    CustomItem.PlaySysBtnSe({ click_se: this._isRight ? se_send : se_get });
  }
}

/** Shows a speaker's picture as a square; of one that isn't, the upper middle. */
function showSquare(picture: LSprite, side: number): void {
  const { relayWdith: width, relayHeight: height } = picture;
  const own = Math.min(width, height);
  if (width !== height && own > 0) picture.clip((width - own) / 2, 0, own, own);
  picture.sizeGrid(WHOLE, side, side);
}

function isOnRight({ status, roleId = '' }: ShowText): boolean {
  if ((ProjectMgr.dataVer ?? 0) >= SIDED_DATA) return status !== 0;
  return status === RIGHT_STATUS || RoleList.instance.getRole(roleId).role_type === MAIN_ROLE;
}

/** Ways in fractions of the screen. */
function acrossScreen(pixels: number): number {
  return (pixels * ChatStaticData.SCALE_X) / ChatStaticData.W;
}

function downScreen(pixels: number): number {
  return (pixels * ChatStaticData.SCALE_Y) / ChatStaticData.H;
}
