import { type DChatItem, PICTURE, TEXT, typeOf, VOICE } from '../data/DChatItem';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ODisplayObject } from '../display/ODisplayObject';
import { OFlowText } from '../display/OFlowText';
import { OText } from '../display/OText';
import { get16Color } from '../runtime/helpers';
import { int } from '../runtime/int';
import { paths } from '../runtime/ResPaths';
import { getScaleBigPic, type Size } from './bubbleLayout';
import { type BubbleStyle, LEFT, largestPicture, roomBetweenFaces } from './bubbleStyle';

const TEXT_COLOUR = '#000000';
/** Any character: only its height counts. */
const SAMPLE = '正';

/** Of a picture that nobody has seen yet. */
const UNKNOWN: Size = { width: 200, height: 150 };

/** A voice's frame grows by its font size with every ten seconds. */
const SECONDS_A_STEP = 10;
const SHORTEST_VOICE = 2;
const LONGEST_VOICE = 7;

/** What a message says, and the room that it takes within its frame. */
interface BubbleContent {
  /** At its place in the room. */
  element: ODisplayObject;
  region: Size;
}

/** When a picture comes late, the message is laid out anew. */
export function makeContent(
  item: DChatItem,
  style: BubbleStyle,
  chat: Size,
  onCome: () => void,
): BubbleContent {
  switch (typeOf(item)) {
    case PICTURE:
      return pictureOf(item, style, chat, onCome);
    case VOICE:
      return voiceOf(item, style);
    default:
      return textOf(item, style, chat);
  }
}

/** The file that a message shows; older works have one for this and for the large view. */
export const shownPicture = ({ picPath, content }: DChatItem) => `Graphics/chat/${picPath || content}`;

function pictureOf(item: DChatItem, style: BubbleStyle, chat: Size, onCome: () => void): BubbleContent {
  const picture = new OBitmap(shownPicture(item));
  const most = largestPicture(style, chat);
  if (picture.imageUrl && !picture.width) return placeFor(picture, getScaleBigPic(UNKNOWN, most), onCome);
  const region = getScaleBigPic(picture, most);
  picture.setSize(region.width, region.height);
  return { element: picture, region };
}

/** Keeps a place for a picture that has got lost. */
function placeFor(picture: OBitmap, region: Size, onCome: () => void): BubbleContent {
  const element = new OContainer();
  const ground = new OBitmap(paths.chatHeadBaseMap);
  for (const part of [ground, picture]) {
    part.setSize(region.width, region.height);
    element.addChild(part);
  }
  picture.successCB = onCome;
  return { element, region };
}

/** Its waves go away from who speaks. */
export const voiceIcon = ({ layoutType }: BubbleStyle) =>
  layoutType === LEFT ? paths.chatVoiceLeft : paths.chatVoiceRight;

function voiceOf({ size }: DChatItem, style: BubbleStyle): BubbleContent {
  const { msgFontSize: font, msgAreaLeftW, msgAreaRightW, layoutType } = style;
  const element = new OBitmap(voiceIcon(style));
  element.setSize(font, font);
  const steps = int(size) / SECONDS_A_STEP + 1;
  const length = font * Math.min(Math.max(steps, SHORTEST_VOICE), LONGEST_VOICE);
  const width = length + msgAreaLeftW + msgAreaRightW;
  if (layoutType !== LEFT) element.setPosition(width - font, 0);
  return { element, region: { width, height: font } };
}

/** Kinds that nobody knows yet get the frame of their text alone. */
function textOf(item: DChatItem, style: BubbleStyle, chat: Size): BubbleContent {
  const { msgFontSize, msgFontPath, msgAreaLeftW, lineSpace } = style;
  const width = roomBetweenFaces(style, chat.width) - 2 * msgAreaLeftW;
  const lineHeight = getLineHeight(msgFontSize, lineSpace);
  const element = flowText(item.content, { size: msgFontSize, width, lineHeight, font: msgFontPath });
  // The space between lines is left out of the room; texts of one colour have half of it above them.
  if (element.mainText) element.setPosition(0, -lineSpace / 2);
  element.setVisible(typeOf(item) === TEXT);
  return { element, region: { width: element.textWidth, height: element.textHeight - lineSpace } };
}

/** As a multiple of the font size. */
function getLineHeight(size: number, space: number): number {
  const sample = new OText(SAMPLE, false, size);
  const { textHeight } = sample;
  sample.dispose();
  return (textHeight + space) / size;
}

interface FlowTextLook {
  size: number;
  width: number;
  lineHeight?: number;
  font?: string;
  colour?: string;
}

/** A text that is laid out once, in its final look. */
export function flowText(
  text: string,
  { size, width, lineHeight, font = '', colour = TEXT_COLOUR }: FlowTextLook,
): OFlowText {
  const flow = new OFlowText('');
  flow.text = text;
  flow.maxWidth = width;
  flow.setFont(font);
  flow.setColor(get16Color(colour));
  flow.setTextSize(size, lineHeight);
  return flow;
}

/** The size of a text that nobody sees. */
export function getFlowTextLength(text: string, size: number, width: number): Size {
  const flow = flowText(text || SAMPLE, { size, width });
  const { textWidth, textHeight } = flow;
  flow.dispose();
  return { width: textWidth, height: textHeight };
}
