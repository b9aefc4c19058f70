import { STATIC_RES } from '../../../resources/STATIC_RES';
import { LAdaptText } from '../../../root/LAdaptText';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { AtlasRect } from '../../file/UIData';

/** Where the parts of the cards lie in their atlas. */
export type CardFrames = Record<string, AtlasRect | undefined>;

/** What a card tells of a role. */
export interface CardContent {
  /** Address of his picture; empty for none. */
  picture: string;
  name: string;
  title: string;
  content: string;
}

const ATLAS = 'engine/roleCard/角色出场图集ui.png';
/** Codes that would hold a card's text, hide it, or open the glossary. */
const NO_CODES = ['#p', '#t', '#w', '#=', '#>', '#h'];
const WHITE = [255, 255, 255];

/** Puts a node to a place in design pixels. */
export function place<Node extends LDisplayObject>(node: Node, x: number, y: number): Node {
  node.x = x / WindowStatic.SCREEN_WIDTH;
  node.y = y / WindowStatic.SCREEN_HEIGHT;
  return node;
}

/** A part that the atlas lacks is empty. */
export function atlasPart(frames: CardFrames, name: string): LSprite {
  const part = new LSprite();
  const frame = frames[name];
  if (frame) part.setAtlas(STATIC_RES.get(ATLAS), [frame.x, frame.y, frame.w, frame.h]);
  return part;
}

export function cardText(text: string, fontSize: number, maxWidth: number, color = WHITE): LAdaptText {
  const label = new LAdaptText('', color, fontSize);
  label.disableEffect(NO_CODES);
  label.maxWidth = maxWidth;
  label.text = text;
  return label;
}

/** The first line of a text, with "..." in place of its last character when there are more. */
export function adaptText(text: string, fontSize: number, maxWidth: number): string {
  const label = cardText('', fontSize, maxWidth);
  const [line, more] = label.getCalcultedText(text, fontSize, 0, maxWidth);
  label.dispose();
  return more === undefined ? text : `${line.slice(0, -1)}...`;
}

/** Calls back once every picture has loaded or failed; those without one aren't waited for. */
export function whenLoaded(pictures: readonly LSprite[], done: () => void): void {
  const missing = new Set(pictures.filter(({ src }) => src));
  const arrive = (picture: LSprite) => () => {
    if (missing.delete(picture) && missing.size === 0) done();
  };
  if (missing.size === 0) done();
  for (const picture of missing) {
    picture.addEventListener(LSprite.LOAD_COMPLETE, arrive(picture));
    picture.addEventListener(LSprite.LOAD_ERROR, arrive(picture));
  }
}
