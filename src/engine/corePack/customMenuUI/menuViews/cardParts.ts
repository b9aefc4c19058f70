import { STATIC_RES } from '../../../resources/STATIC_RES';
import { LAdaptText } from '../../../root/LAdaptText';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { Timer } from '../../../root/Timer';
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

/** The pictures of one card, which is shown when all of them are there. */
export class CardPictures {
  private readonly _missing = new Set<LSprite>();
  private _onLoaded?: () => void;

  constructor(private readonly _frames: CardFrames) {}

  /** A part that the atlas lacks is empty, and nobody waits for it. */
  part(name: string): LSprite {
    const part = new LSprite();
    const frame = this._frames[name];
    if (!frame) return part;
    this._await(part);
    part.setAtlas(STATIC_RES.get(ATLAS), [frame.x, frame.y, frame.w, frame.h]);
    return part;
  }

  role(address: string): LSprite {
    const role = new LSprite();
    if (!address) return role;
    this._await(role);
    role.src = address;
    return role;
  }

  /** Calls back once every picture has loaded or failed, never before this call has returned. */
  whenLoaded(done: () => void): void {
    this._onLoaded = done;
    if (this._missing.size === 0) Timer.instance.callLater(done);
  }

  private _await(picture: LSprite): void {
    this._missing.add(picture);
    const arrive = () => {
      if (this._missing.delete(picture) && this._missing.size === 0) this._onLoaded?.();
    };
    picture.addEventListener(LSprite.LOAD_COMPLETE, arrive);
    picture.addEventListener(LSprite.LOAD_ERROR, arrive);
  }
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
