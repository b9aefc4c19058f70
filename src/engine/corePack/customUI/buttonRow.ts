import { across, down } from '../../root/designPixels';
import type { LDisplayObject } from '../../root/LDisplayObject';
import { LText } from '../../root/LText';
import { WindowStatic } from '../../root/WindowStatic';
import type { CommonUIDescription } from '../file/UIData';
import { TopLeftLayerTip } from './TopLeftLayerTip';

/** Where the menu button stands when the platform doesn't say: its corner and its width, in design pixels. */
const MENU_BUTTON = { x: 900, y: 1780, choose_src: { x: 0, y: 0, w: 120, h: 120 } };

const DESIGN_WIDTH = 1080;
/** Design pixels from one button to the next. */
const STEP = 155;
/** How far texts stand below the buttons' top, in design pixels. */
const TEXT_DROP = 32;
const TIP_DROP = 20;

/** Fractions of the screen. */
export interface GroupPosition {
  initX: number;
  initY: number;
  offsetX: number;
}

type Place = (item: LDisplayObject, position: GroupPosition, last?: LDisplayObject) => void;

/** Buttons side by side. Hidden ones keep their turn, but take no room. */
export class ButtonGroup {
  private readonly _items: LDisplayObject[] = [];

  constructor(
    readonly position: GroupPosition,
    private readonly _place: Place,
  ) {}

  /** Inserts a button at a place, or at the end when there are fewer. */
  append(item: LDisplayObject, place: number): void {
    if (!this._items.includes(item)) this._items.splice(place, 0, item);
    this.layOut();
  }

  remove(item: LDisplayObject): void {
    const at = this._items.indexOf(item);
    if (at >= 0) this._items.splice(at, 1);
    this.layOut();
  }

  layOut(): void {
    let last: LDisplayObject | undefined;
    for (const item of this._items) {
      if (!item.visible) continue;
      this._place(item, this.position, last);
      last = item;
    }
  }
}

/** Nodes that make room together for a while. Each comes back if it's still wanted then. */
export class SharedRoom {
  private readonly _wanted = new Map<LDisplayObject, boolean>();
  private _isTaken = false;

  show(node: LDisplayObject, isWanted: boolean): void {
    this._wanted.set(node, isWanted);
    node.visible = isWanted && !this._isTaken;
  }

  take(isTaken: boolean): void {
    this._isTaken = isTaken;
    for (const [node, isWanted] of this._wanted) node.visible = isWanted && !isTaken;
  }

  forget(node: LDisplayObject): void {
    this._wanted.delete(node);
  }
}

export function menuButtonLook(description: CommonUIDescription | null) {
  return description?.logo_button?.button ?? MENU_BUTTON;
}

/**
 * The groups along the lower edge: one goes leftwards from the menu button, the other begins at its mirror place. They keep
 * to the screen's corners, however wide it is.
 */
export function bottomGroups(description: CommonUIDescription | null): {
  right: ButtonGroup;
  left: ButtonGroup;
} {
  if (!description?.logo_button) console.log('the look of the menu button is missing');
  const { x, y, choose_src } = menuButtonLook(description);
  const { BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
  const initY = down(y) + 2 * BASE_RATIO_Y;
  const right = new ButtonGroup(
    { initX: across(x) + 2 * BASE_RATIO_X, initY, offsetX: across(STEP) },
    (item, { initX, offsetX }, last) => {
      item.x = last ? last.x - offsetX : initX;
      item.y = initY;
    },
  );
  const leftX = across(DESIGN_WIDTH - x - choose_src.w);
  const left = new ButtonGroup(
    { initX: leftX, initY, offsetX: across(STEP - choose_src.w) },
    (item, { initX, offsetX }, last) => {
      item.x = last ? last.x + across(last.width) + offsetX : initX;
      const drop = item instanceof LText ? TEXT_DROP : item instanceof TopLeftLayerTip ? TIP_DROP : 0;
      item.y = initY + down(drop);
    },
  );
  return { right, left };
}
