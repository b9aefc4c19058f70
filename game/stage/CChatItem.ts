/*
 * Builds one message of a chat as display objects: a text, picture or voice, with name and face
 * beside it unless it stands in the middle. init takes down what it built before, works out style
 * and boxes, builds anew and answers the height, from which the chat places the next message. It
 * can therefore be called again whenever the messages have to be laid out afresh. The other
 * methods read the style, boxes and slide that init has stored, so they need an init that found
 * both style and layout.
 */
import { type DChatItem, PICTURE, typeOf, VOICE } from '../data/DChatItem';
import { OBitmap } from '../display/OBitmap';
import type { ODisplayObject } from '../display/ODisplayObject';
import { OShowContainer } from '../display/OShowContainer';
import type { OSlideContainer } from '../display/OSlideContainer';
import { fileListFato } from '../runtime/files';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';
import { scenes } from '../runtime/scenes';
import { withoutColours } from '../runtime/textMarks';
import { flowText, getFlowTextLength, makeContent } from './bubbleContent';
import { enter } from './bubbleEntrance';
import { type BubbleBoxes, getContextInfo, type Size } from './bubbleLayout';
import { type BubbleStyle, faceWidthOf, MIDDLE, roomBetweenFaces, styleOf } from './bubbleStyle';

const NAME_COLOUR = '#656161';
const CUT_OFF = '...';
const VOLUME = 80;

/** A message on show in a chat, with the face and the name of who sends it. */
export class CChatItem {
  /**
   * Null before init, after dispose, and when init found no style or no layout.
   */
  bubbleViewport: OShowContainer | null = null;
  charactorData!: BubbleStyle;
  info!: BubbleBoxes;
  oSlide!: OSlideContainer;
  /** Where it begins in the chat. */
  top = 0;

  /** A picture that comes late wants other room than was kept for it. */
  constructor(
    readonly chatItem: DChatItem,
    private readonly _onGrown: () => void,
  ) {}

  /** Shows the message from a height of the chat on, and answers the room that it takes. New ones come in and are logged. */
  init(y: number, slide: OSlideContainer, addReplay = true): number {
    // Has to come before oSlide is replaced, since the old bubble is removed from the slide that
    // it was added to. Without it a second init would leave two bubbles.
    this._takeAway();
    this.top = y;
    const { chatItem } = this;
    const style = styleOf(chatItem, slide.width);
    // A message without a style takes no room, and the next one begins at the same height.
    if (!style) return 0;
    const { layoutType: pos, bgPath: framePic, name, facePath: head, bubbleOffY } = style;
    // Writes into the caller's own record, not into a copy, before makeContent gets it.
    Object.assign(chatItem, { pos, framePic, name, head });
    const { element, region } = makeContent(chatItem, style, slide, this._onGrown);
    const info = getContextInfo(y + bubbleOffY, {
      style,
      width: slide.width,
      region,
      name: measureName(style, slide.width),
      isFramed: typeOf(chatItem) !== PICTURE,
    });
    if (!info) {
      // The content is in no container yet, so nothing else would dispose of it.
      element.dispose();
      return 0;
    }
    this.charactorData = style;
    this.info = info;
    this.oSlide = slide;
    this._build(element, addReplay);
    if (addReplay) this._log();
    // The offset above the bubble counts as room: from y 100 with an offset of 10 the layout
    // starts at 110, and a viewport 60 high gives 70, so the next message begins at 170.
    return info.viewport.H + bubbleOffY;
  }

  private _build(content: ODisplayObject, isNew: boolean): void {
    const { charactorData: style, info, oSlide } = this;
    const bubble = new OShowContainer(info.viewport.W, info.viewport.H);
    bubble.setPosition(info.viewport.X, info.viewport.Y);
    this.bubbleViewport = bubble;
    if (style.layoutType !== MIDDLE) {
      this._addName(bubble);
      if (style.facePath) this._addFace(bubble);
    }
    const framed = this._frame(content);
    bubble.addChild(framed);
    oSlide.addChild(bubble);
    // A message that's only laid out anew or shown again doesn't enter a second time and makes no
    // sound.
    if (!isNew) return;
    enter(bubble, framed, style.sendActionType, style.layoutType);
    // Despite its name, cgPath holds the file of a sound.
    if (style.cgPath) rt.oaudio.playSE(fileListFato(`Audio/se/${style.cgPath}`), VOLUME);
  }

  private _addName(bubble: OShowContainer): void {
    const { charactorData: style, info, oSlide } = this;
    const { nameFontSize: size } = style;
    // The name is cut to its room first; flowText then gets the width of the game, so that the
    // narrower room doesn't break it into lines.
    const text = getName(style, roomBetweenFaces(style, oSlide.width));
    const name = flowText(text, { size, width: rt.gGameWidth, colour: NAME_COLOUR });
    name.setPosition(info.name.X, info.name.Y);
    bubble.addChild(name);
  }

  /** The face keeps its proportions, in the middle of a ground that fills its box. */
  private _addFace(bubble: OShowContainer): void {
    const { facePath, faceWidth, faceHeight, uiIndex } = this.charactorData;
    const { X, Y } = this.info.head;
    const ground = new OBitmap(paths.chatHeadBaseMap);
    ground.setSize(faceWidth, faceHeight);
    ground.setPosition(X, Y);
    bubble.addChild(ground);
    const face = new OBitmap(`Graphics/face/${facePath}`);
    const place = () => {
      const { width, height } = face;
      // The smaller ratio fits both sides: a picture of 200 by 100 in a box of 80 by 80 gets 0.4,
      // is 80 by 40 and moves down by 20. A width of 0, before the picture is there, gives the
      // scale 0 instead of a division by it.
      const scale = width && Math.min(faceWidth / width, faceHeight / height);
      face.setScale(scale, scale);
      face.setPosition(X + (faceWidth - scale * width) / 2, Y + (faceHeight - scale * height) / 2);
    };
    // Placed again when the picture has come, because only then is its size known; the call below
    // serves one that's there already.
    face.successCB = place;
    place();
    bubble.addChild(face);
    // The strict comparison also rules out an index without an entry, so such a face gets no tap.
    if (uiIndex && rt.tv.data.System.Cuis?.[Number(uiIndex)]?.isEmpty === false) {
      this._onTap(face, () => {
        rt.tv.scene = new scenes.SCUI(Number(uiIndex));
      });
    }
  }

  private _frame(content: ODisplayObject): OShowContainer {
    const { charactorData: style, info, chatItem } = this;
    const { X, Y, W, H } = info.content;
    const framed = new OShowContainer(W, H);
    framed.setPosition(X, Y);
    const type = typeOf(chatItem);
    // Has to agree with isFramed in init, by which the boxes were worked out.
    if (type !== PICTURE) {
      const frame = new OBitmap(`Graphics/UI/${style.bgPath}`);
      frame.setSizeGrid([style.bgLeftW, style.bgRightW, style.bgTopH, style.bgBottomH], W, H);
      framed.addChild(frame);
    }
    // makeContent may have given the content an offset of its own, which is kept: x 4 in a text
    // box at 10 becomes 14. It doesn't add up, as each init makes new content.
    content.setPosition(info.text.X + content.x, info.text.Y + content.y);
    framed.addChild(content);
    if (type === VOICE) this._onTap(framed, () => this._speak());
    if (type === PICTURE && chatItem.content) this._onTap(framed, () => this._enlarge());
    return framed;
  }

  /** A tap on a part of the message isn't one on the story; the end of a drag is no tap at all. */
  private _onTap(part: ODisplayObject, act: () => void): void {
    part.addEvent('click', () => {
      // Leaves before stopEvent, so the end of a drag doesn't touch the shared flag.
      if (this.oSlide.hasMoved) return;
      this.stopEvent();
      act();
    });
  }

  stopEvent(): void {
    rt.onTouchClick = false;
  }

  private _speak(): void {
    rt.oaudio.playVoice(fileListFato(`Audio/Voice/${this.chatItem.content}`), VOLUME);
  }

  private _enlarge(): void {
    rt.tv.canvas.largePicture.open(`Graphics/chat/${this.chatItem.content}`, this);
  }

  /** Pictures and voices stand there by their file names. */
  private _log(): void {
    // Slashes are taken out, not only the folders: "cats/one.png" is logged as "catsone.png".
    const text = withoutColours(rt.utils.madeString(this.chatItem.content).replaceAll('/', ''));
    rt.tv.system.replay.addMessage(this.charactorData.name, text, ' ');
  }

  dispose(): void {
    // Passes the item that _enlarge opened the picture with. init doesn't do this, so a new layout
    // leaves an enlarged picture open.
    rt.tv.canvas.largePicture.close(this);
    this._takeAway();
  }

  private _takeAway(): void {
    if (!this.bubbleViewport) return;
    this.oSlide.removeChild(this.bubbleViewport);
    this.bubbleViewport.dispose();
    this.bubbleViewport = null;
  }
}

/** The height is that of one line, also without a name. */
function measureName(style: BubbleStyle, chatWidth: number): Size {
  const { name, nameFontSize, spaceFaceAndName } = style;
  // What the chat's width leaves beside the face and the gap; a wider name is measured within this
  // room.
  const room = chatWidth - faceWidthOf(style) - spaceFaceAndName;
  const { height } = getFlowTextLength('', nameFontSize, room);
  return { width: name ? getFlowTextLength(name, nameFontSize, room).width : 0, height };
}

/** Names that are too long lose their end. */
function getName({ name, nameFontSize }: BubbleStyle, room: number): string {
  // Measured at the width of the game, since within the narrower room the text could wrap and
  // never seem too wide.
  const isTooWide = (text: string) => getFlowTextLength(text, nameFontSize, rt.gGameWidth).width > room;
  if (!isTooWide(name)) return name;
  // Spread into code points, so that a character made of two UTF-16 units isn't cut in half.
  const kept = [...rt.utils.madeString(name)];
  // At least one character goes, as the whole name is known not to fit. If nothing fits, the dots
  // stand alone.
  do kept.pop();
  while (kept.length && isTooWide(kept.join('') + CUT_OFF));
  return kept.join('') + CUT_OFF;
}
