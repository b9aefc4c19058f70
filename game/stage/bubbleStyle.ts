import type { DChatCharacter } from '../data/DCharacter';
import type { DChatItem } from '../data/DChatItem';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';

/** The sides of a chat on which a bubble can stand. */
export const LEFT = 1;
export const MIDDLE = 2;
export const RIGHT = 3;

/** Files up to this version have chats on layers of their own, and messages that bring their look along. */
const LAST_OLD_CHATS = 104;

export function hasOldChats(): boolean {
  return rt.tv.DataVer <= LAST_OLD_CHATS;
}

/** How a bubble looks; lengths in pixels. */
export type BubbleStyle = Omit<DChatCharacter, 'ID' | 'voiceHeight' | 'a' | 'b'>;

/** None when nobody is known who could have sent it. */
export function styleOf(item: DChatItem, chatWidth: number): BubbleStyle | undefined {
  if (hasOldChats()) return initOldChatItemData(item, chatWidth);
  return rt.tv.data.chatCharacter.GetChatCharacterByID(item.characterID);
}

/** Lengths that differ in the middle stand in pairs: beside a face, and in the middle. */
interface SizeClass {
  upTo: number;
  face: number;
  line: readonly [number, number];
  above: readonly [number, number];
  beside: readonly [number, number];
  font: readonly [number, number];
  name: number;
  /** From the face to the name, and to the bubble. */
  toName: number;
  toBubble: number;
}

/** The bubbles of older works, by the width of their chat. */
const SIZES: readonly SizeClass[] = [
  {
    upTo: 290,
    face: 32,
    line: [4, 2],
    above: [8, 4],
    beside: [10, 8],
    font: [16, 12],
    name: 12,
    toName: 10,
    toBubble: 5,
  },
  {
    upTo: 380,
    face: 48,
    line: [6, 4],
    above: [12, 6],
    beside: [16, 12],
    font: [20, 16],
    name: 16,
    toName: 16,
    toBubble: 8,
  },
  {
    upTo: Number.POSITIVE_INFINITY,
    face: 64,
    line: [8, 8],
    above: [16, 8],
    beside: [20, 16],
    font: [24, 18],
    name: 18,
    toName: 20,
    toBubble: 10,
  },
];

/** What the frame keeps: beside a face it has a corner that points there. */
const POINTED = { bgTopH: 28, bgBottomH: 4, bgLeftW: 14, bgRightW: 14 };
const PLAIN = { bgTopH: 4, bgBottomH: 4, bgLeftW: 4, bgRightW: 4 };

const sizeOf = (chatWidth: number) => SIZES.find(({ upTo }) => chatWidth <= upTo)!;

function initOldChatItemData(item: DChatItem, chatWidth: number): BubbleStyle {
  const { face, line, above, beside, font, name, toName, toBubble } = sizeOf(chatWidth);
  const layoutType = int(item.pos);
  const which = layoutType === MIDDLE ? 1 : 0;
  return {
    name: item.name,
    facePath: item.head,
    layoutType,
    faceWidth: face,
    faceHeight: face,
    bgPath: item.framePic,
    ...(layoutType === MIDDLE ? PLAIN : POINTED),
    msgAreaTopH: above[which],
    msgAreaBottomH: above[which],
    msgAreaLeftW: beside[which],
    msgAreaRightW: beside[which],
    bubbleOffY: 20,
    spaceFaceAndName: toName,
    spaceFaceAndMsg: toBubble,
    spaceNameAndMsg: above[which],
    lineSpace: line[which],
    msgFontPath: '微软雅黑',
    msgFontSize: font[which],
    nameFontSize: name,
    sendActionType: 0,
    cgPath: '',
    uiIndex: '',
  };
}

export const faceWidthOf = ({ facePath, faceWidth }: BubbleStyle) => (facePath ? faceWidth : 0);

/** What a text may take: it leaves the room of a face free on either side. */
export const roomBetweenFaces = (style: BubbleStyle, chatWidth: number) =>
  chatWidth - 2 * (faceWidthOf(style) + style.spaceFaceAndMsg);

const LARGEST_PICTURE = 200;
/** Narrower chats leave room for both faces. */
const NARROW = 290;
const WIDE = 384;

/** How large a picture may be in a chat; newer works show them as high as they are. */
export function largestPicture(style: BubbleStyle, chat: { width: number; height: number }) {
  if (!hasOldChats()) return { width: LARGEST_PICTURE, height: Number.POSITIVE_INFINITY };
  const { nameFontSize, msgFontSize } = style;
  return { width: getMaxPicW(chat.width), height: chat.height - 2 * nameFontSize - 2 * msgFontSize };
}

function getMaxPicW(chatWidth: number): number {
  const { face, toBubble } = sizeOf(chatWidth);
  if (chatWidth > WIDE) return LARGEST_PICTURE;
  return chatWidth > NARROW ? chatWidth / 2 - face - toBubble : chatWidth - 2 * face - 2 * toBubble;
}
