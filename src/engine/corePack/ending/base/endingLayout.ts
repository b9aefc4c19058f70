import type { Insets } from '../../../root/LSprite';
import type { AtlasRect } from '../../file/UIData';

/*
 * How an ending page is described. Lengths and positions are design pixels of a 1080 by 1920 screen, wherever an element
 * stands, and rectangles lie in the description's atlas. What comes later is drawn above.
 */

/** `common_type` of an element. */
export const ElementKind = { BUTTON: 0, IMAGE: 1, TEXT: 2, GROUP: 3 } as const;

export interface ButtonLayout {
  common_type: 0;
  x: number;
  y: number;
  choose_src: AtlasRect;
  /** While it's pressed. */
  no_choose_src: AtlasRect;
  text?: { text: string; fontSize: number; fontColor: string };
}

export interface ImageLayout {
  common_type: 1;
  x?: number;
  y?: number;
  /** Without it the page brings the picture. */
  src?: AtlasRect;
  /** What stays unstretched, in pixels of the atlas: left, right, top, bottom. */
  sizeGrid?: Insets;
  width?: number;
  height?: number;
  /** Parts of the screen, for pictures with a `sizeGrid` and no size of their own. */
  percentWidth?: number;
  percentHeight?: number;
}

export interface TextLayout {
  common_type: 2;
  text: string;
  textColor: string;
  textSize: number;
  /** The box in which lines break. */
  width?: number;
  height?: number;
  /** Centres the text; half of the number shifts it to the left. */
  center?: number;
  x?: number;
  y: number;
}

/** Its elements stand as if the group weren't there. */
export interface GroupLayout {
  common_type: 3;
  [key: string]: ElementLayout | 3;
}

export type ElementLayout = ButtonLayout | ImageLayout | TextLayout | GroupLayout;

/** Elements by the names under which the page knows them: none may come twice, also not in a group. */
export type PageLayout = Record<string, ElementLayout>;

/** The look of the share card, as the platform describes it. */
export interface EndingDescription {
  /** Address of the atlas; the loader adds it. */
  picUrl?: string;
  QRCode: PageLayout;
}
