/*
 * Turns a page description into sprites, texts and buttons, and tells the subclass when they can
 * be used. A subclass calls `init` in its constructor, after `UIData.endingUiData` has been
 * loaded, because the atlas address is read while elements are built. Groups send `init` into
 * itself, and all levels add to one list of awaited pictures. When that list has settled,
 * `childrenCreated` runs, unless the page was disposed of meanwhile. Positions are fractions of
 * the screen, while sizes are pixels.
 */
import { across, down } from '../../../root/designPixels';
import { LButton } from '../../../root/LButton';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import { CustomItem } from '../../customUI/CustomItem';
import type { AtlasRect } from '../../file/UIData';
import { UIData } from '../../file/UIData';
import { EndingBtn } from '../component/EndingBtn';
import {
  type ButtonLayout,
  ElementKind,
  type ElementLayout,
  type GroupLayout,
  type ImageLayout,
  type PageLayout,
  type TextLayout,
} from './endingLayout';

/** Pictures without borders of their own are stretched as a whole, but for their outermost pixels. */
const THIN = [1, 1, 1, 1];

/**
 * An ending page that is built from its description. Each element becomes a member of the page under its name; once all
 * pictures are there, or can't be had, `childrenCreated` is called.
 */
export class EndingBaseUI extends LSprite {
  /**
   * The description of the whole page: the first call of `init` sets it, and the calls for groups
   * leave it alone.
   */
  uiData: PageLayout | null = null;
  private _pictures: Promise<unknown>[] = [];
  /**
   * Null until `init` has gone through the whole page. It rejects when `childrenCreated` throws,
   * so a subclass that wants to handle this attaches to `getPromise`.
   */
  private _ready: Promise<void> | null = null;

  /** Builds the elements of a description, or of a group in it. */
  init(layout: PageLayout | GroupLayout, parent: LDisplayObject = this): void {
    this.uiData ??= layout as PageLayout;
    const members = this as unknown as Record<string, LDisplayObject>;
    for (const [name, element] of Object.entries(layout)) {
      if (name === 'common_type') continue;
      const child = this.getChild(element as ElementLayout);
      parent.addChild(child);
      // Elements in groups become members of the page too, not of their group, so a name used
      // twice leaves only the later element reachable.
      members[name] = child;
    }
    // Only groups carry a kind of their own. They stop here, so that `childrenCreated` is called
    // once, after the pictures of all levels are collected.
    if ('common_type' in layout) return;
    this._ready = Promise.all(this._pictures).then(() => {
      if (!this._isDispose) this.childrenCreated();
    });
  }

  getChild(element: ElementLayout): LSprite {
    switch (element.common_type) {
      case ElementKind.BUTTON:
        return this.createBtn(element);
      case ElementKind.IMAGE:
        return this.createImage(element);
      case ElementKind.TEXT:
        return this.createLText(element);
      // A group gets neither position nor scale, so its children are placed on the screen as if
      // they lay directly on the page.
      case ElementKind.GROUP: {
        const group = new LSprite();
        this.init(element, group);
        return group;
      }
    }
  }

  createBtn({ x, y, choose_src, no_choose_src, text }: ButtonLayout): EndingBtn {
    const button = new EndingBtn();
    this._await(button);
    place(button, x, y);
    // The names don't tell the state: `choose_src` is the button at rest, `no_choose_src` the one
    // pressed down.
    button.setUpSrc(atlas(), this.getImageOption(choose_src));
    button.setDownSrc(atlas(), this.getImageOption(no_choose_src));
    if (text) button.createText(text.text, text.fontSize, text.fontColor);
    // Subclasses needn't play this sound for a button made here, or it would be heard twice.
    button.addEvent(LButton.CLICK, () => CustomItem.PlaySysBtnSe());
    return button;
  }

  createImage(layout: ImageLayout): LSprite {
    const { src, sizeGrid, width, height, percentWidth, percentHeight = 0 } = layout;
    const { BASE_RATIO_SCALE, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const image = new LSprite();
    place(image, layout.x, layout.y);
    if (src) {
      // Only an image with a source in the description is awaited. One that a subclass fills later
      // might have no event before `childrenCreated`, which would then never come.
      this._await(image);
      image.setAtlas(atlas(), this.getImageOption(src), src.w, src.h);
    }
    // Width and height are design pixels, percentages refer to the real screen. At a scale of
    // 1.067, a grid of 300 by 400 appears as 320 by 427 with its borders scaled along, while 50
    // percent of a height of 2048 is 1024 without any scale. An image with a grid but no measure
    // stays as it is.
    if (sizeGrid && width && height) {
      image.scale = BASE_RATIO_SCALE;
      image.sizeGrid(sizeGrid, width, height);
    } else if (sizeGrid && percentWidth) {
      image.sizeGrid(sizeGrid, (percentWidth / 100) * SCREEN_WIDTH, (percentHeight / 100) * SCREEN_HEIGHT);
    } else if (!sizeGrid && width && height) {
      image.sizeGrid(THIN, width * BASE_RATIO_SCALE, height * BASE_RATIO_SCALE);
    } else if (!sizeGrid) image.scale = BASE_RATIO_SCALE;
    return image;
  }

  createLText(layout: TextLayout): LText {
    const { BASE_RATIO_SCALE } = WindowStatic;
    const label = new LText();
    label.textSize = layout.textSize * BASE_RATIO_SCALE;
    label.textColor = layout.textColor;
    if (layout.width) label.width = layout.width * BASE_RATIO_SCALE;
    if (layout.height) label.height = layout.height * BASE_RATIO_SCALE;
    label.text = layout.text;
    place(label, layout.x, layout.y);
    // Comes after the text is set, because centring needs the final width. It replaces any x, and
    // 0 is a valid offset.
    if (layout.center !== undefined) this.childCenter(label, layout.center);
    return label;
  }

  /** Centres an element on the screen; half of the offset, in design pixels, shifts it to the left. */
  childCenter(element: LSprite, offset = 0): void {
    // On a screen 1080 wide, an element of 270 gets (1 - 0.25) / 2 = 0.375; an offset of 108 makes
    // it 0.325, which is 54 pixels further left.
    element.x = (1 - element.spWidth / WindowStatic.SCREEN_WIDTH - across(offset)) / 2;
  }

  getImageOption({ x, y, w, h }: AtlasRect): number[] {
    return [x, y, w, h];
  }

  getPromise(): Promise<void> | null {
    return this._ready;
  }

  /** The page stands, and all its pictures are there: for subclasses. */
  childrenCreated(): void {}

  private _await(picture: LSprite): void {
    // A failed picture resolves like a loaded one, since a rejection would keep the whole page
    // from getting ready. Further events of the same picture change nothing.
    const ended = new Promise<unknown>(resolve => {
      picture.addEventListener(LSprite.LOAD_COMPLETE, resolve);
      picture.addEventListener(LSprite.LOAD_ERROR, resolve);
    });
    this._pictures.push(ended);
  }
}

const atlas = () => UIData.endingUiData?.picUrl ?? '';

/**
 * A coordinate that is left out keeps the element where it is, whereas 0 means the edge of the
 * design area, which on a wide screen isn't the edge of the screen.
 */
function place(element: LSprite, x?: number, y?: number): void {
  if (x !== undefined) element.x = WindowStatic.BASE_RATIO_X + across(x);
  if (y !== undefined) element.y = WindowStatic.BASE_RATIO_Y + down(y);
}
