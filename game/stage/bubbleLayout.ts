import { type BubbleStyle, faceWidthOf, LEFT, MIDDLE, RIGHT } from './bubbleStyle';

export interface Size {
  width: number;
  height: number;
}

export interface Box {
  X: number;
  Y: number;
  W: number;
  H: number;
}

/** Where the parts of a bubble lie. */
export interface BubbleBoxes {
  /** The whole, in the chat. */
  viewport: Box;
  head: Box;
  name: Box;
  /** The frame, in the bubble. */
  content: Box;
  /** What it frames, in the frame. */
  text: Box;
}

interface BubbleParts {
  style: BubbleStyle;
  /** The width of the chat. */
  width: number;
  /** What is framed. */
  region: Size;
  /** The whole name, also when it's shown shortened. */
  name: Size;
  /** Pictures have no frame. */
  isFramed: boolean;
}

/** The boxes of a bubble whose top lies at a height; none when there's nothing to show. */
export function getContextInfo(top: number, parts: BubbleParts): BubbleBoxes | undefined {
  const { style, width, region, name, isFramed } = parts;
  const face = faceWidthOf(style);
  const inset = isFramed ? style : { msgAreaLeftW: 0, msgAreaRightW: 0, msgAreaTopH: 0, msgAreaBottomH: 0 };
  const W = region.width + inset.msgAreaLeftW + inset.msgAreaRightW;
  const H = region.height + inset.msgAreaTopH + inset.msgAreaBottomH;
  if (!(W > 0 && H > 0)) return undefined;

  const text = { X: inset.msgAreaLeftW, Y: inset.msgAreaTopH, W: region.width, H: region.height };
  const below = name.height + style.spaceNameAndMsg;
  const whole = { X: 0, Y: top, W: width, H: below + H };
  const head = { X: 0, Y: 0, W: face, H: face && style.faceHeight };
  const titled = { X: face + style.spaceFaceAndName, Y: 0, W: name.width, H: name.height };
  const beside = face + style.spaceFaceAndMsg;
  switch (style.layoutType) {
    case LEFT:
      return { viewport: whole, head, name: titled, content: { X: beside, Y: below, W, H }, text };
    case MIDDLE: {
      const none = { X: 0, Y: 0, W: 0, H: 0 };
      const content = { X: (width - W) / 2, Y: 0, W, H };
      return { viewport: { ...whole, H }, head: none, name: none, content, text };
    }
    case RIGHT:
      return {
        viewport: whole,
        head: { ...head, X: width - face },
        name: { ...titled, X: width - titled.X - name.width },
        content: { X: width - beside - W, Y: below, W, H },
        text,
      };
    default:
      return undefined;
  }
}

/** Makes a picture that is too large smaller, in its proportions. */
export function getScaleBigPic({ width, height }: Size, most: Size): Size {
  const isWide = width > most.width;
  const fitted = isWide ? { width: most.width, height: (most.width * height) / width } : { width, height };
  if (fitted.height <= most.height) return fitted;
  return { width: (most.height * fitted.width) / fitted.height, height: most.height };
}
