import type { DChatData } from '../data/DChatData';
import { type DChatItem, PICTURE, typeOf, VOICE } from '../data/DChatItem';
import { ODisplayObject } from '../display/ODisplayObject';
import { OSlideContainer } from '../display/OSlideContainer';
import { awaitPictures } from '../runtime/awaitPictures';
import { fileListFato } from '../runtime/files';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { shownPicture, voiceIcon } from './bubbleContent';
import { MIDDLE, styleOf } from './bubbleStyle';
import { CChatItem } from './CChatItem';

/** So many of its last messages a chat shows when it's opened again. */
const SHOWN_AGAIN = 20;
/** In so many frames the list moves to a new message. */
const SCROLL_FRAMES = 8;
/** How long the host holds pictures that nobody shows yet. */
const KEEP = 8;

/** Messages on their way into the chat: they show in the order in which they were sent. */
interface Arrival {
  /** Their pictures have come. */
  isThere: boolean;
  show(): void;
}

/** A chat on the stage: messages one below the other, which move up when there's no more room. */
export class CChatLayer extends ODisplayObject {
  readonly kind = 'CChatLayer';
  readonly id: number | string;
  /** Between the layer's edges and its messages. */
  readonly border: Readonly<Record<'left' | 'right' | 'top' | 'bottom', number>>;
  readonly content: OSlideContainer;
  /** How far down the messages reach. */
  contentHeight = 0;
  chatItemList: CChatItem[] = [];
  /** Pixels that the list moves in a frame, and the frames that have passed. */
  offsetY = 0;
  scrollValue = SCROLL_FRAMES;
  private _arrivals: Arrival[] = [];

  constructor(record: DChatData) {
    super();
    this.id = record.id;
    this.width = whole(record.width);
    this.height = whole(record.height);
    this.element = host.SALContainer(this.width, this.height);
    this.setPosition(whole(record.startX), whole(record.startY));
    this.setAlpha(record.opacity);
    const left = whole(record.areaLeft);
    const right = whole(record.areaRight);
    const top = whole(record.areaUp);
    const bottom = whole(record.areaDown);
    this.border = { left, right, top, bottom };
    this.content = new OSlideContainer(this.width - left - right, this.height - top - bottom);
    this.content.setPosition(left, top);
    host.SAL_addElement(this.element, this.content.element);
  }

  /** Shows a message below the others; a new one comes in and is logged. Its pictures are there. */
  addChatItem(item: DChatItem, addReplay: boolean): void {
    const bubble = new CChatItem(item, () => this._layOutFrom(bubble));
    this.chatItemList.push(bubble);
    this.contentHeight += bubble.init(this.contentHeight, this.content, addReplay);
    this._moveToEnd();
  }

  private _moveToEnd(): void {
    this.content.currentHeight = this.contentHeight;
    const end = this.content.height - this.contentHeight;
    if (end >= 0) return;
    this.offsetY = (end - this.content.currentOffsetY) / SCROLL_FRAMES;
    this.scrollValue = 0;
  }

  /** Makes room for a message that has grown. */
  private _layOutFrom(grown: CChatItem): void {
    this.contentHeight = grown.top;
    for (const bubble of this.chatItemList.slice(this.chatItemList.indexOf(grown))) {
      this.contentHeight += bubble.init(this.contentHeight, this.content, false);
    }
    this._moveToEnd();
  }

  /**
   * Shows what was said before, as it is now: the list may grow while its pictures come. After a load it's at its end at
   * once, since a screen may lie over the story, which then stands still.
   */
  addChatItemList(items: readonly DChatItem[], isLoaded = false): void {
    const shown = items.slice(-SHOWN_AGAIN);
    this._load(items, () => {
      for (const item of shown) this.addChatItem(item, false);
      while (isLoaded && this.scrollValue < SCROLL_FRAMES) this.updateContent();
    });
  }

  /** Calls back when it's a message's turn and its pictures have come, unless the chat was closed. */
  preLoadItem(item: DChatItem, callback: () => void): void {
    this._load([item], callback);
  }

  private _load(items: readonly DChatItem[], show: () => void): void {
    const arrival = { isThere: false, show };
    this._arrivals.push(arrival);
    const addresses = new Set(items.flatMap(item => this.addTask(item)));
    const reported = (progress: number) => {
      if (progress !== 1) return;
      arrival.isThere = true;
      while (this._arrivals[0]?.isThere) this._arrivals.shift()!.show();
    };
    awaitPictures([...addresses], reported, KEEP);
  }

  /** The addresses of all pictures of a message. */
  addTask(item: DChatItem): string[] {
    const style = styleOf(item, this.content.width);
    if (!style) return [];
    const type = typeOf(item);
    const files = style.layoutType === MIDDLE ? [] : [`Graphics/face/${style.facePath}`];
    if (type === PICTURE) files.push(shownPicture(item), `Graphics/chat/${item.content}`);
    else files.push(`Graphics/UI/${style.bgPath}`);
    const icons = type === VOICE ? [voiceIcon(style)] : [];
    return [...files.map(fileListFato), ...icons].filter(Boolean);
  }

  /** One frame of the way to a new message. */
  updateContent(): void {
    if (this.scrollValue >= SCROLL_FRAMES) return;
    this.content.touchScrollBar(0, this.offsetY);
    this.scrollValue++;
  }

  clearItems(): void {
    this.contentHeight = 0;
    for (const bubble of this.chatItemList) bubble.dispose();
    this.chatItemList = [];
  }

  override dispose(): void {
    this._arrivals = [];
    this.clearItems();
    this.content.dispose();
    super.dispose();
  }
}

function whole(value: number | string): number {
  return int(value) || 0;
}
