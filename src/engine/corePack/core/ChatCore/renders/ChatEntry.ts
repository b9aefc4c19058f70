import type { HostAction } from '../../../../../../host/HostApi';
import { CoreType } from '../../../../config/CoreType';
import { HTTPURL } from '../../../../config/HTTPURL';
import { LAdaptText } from '../../../../root/LAdaptText';
import { LongListItem } from '../../../../root/LongListItem';
import { LSprite } from '../../../../root/LSprite';
import type { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WindowStatic } from '../../../../root/WindowStatic';
import { SALInterface } from '../../../../sal/SALInterface';
import { type AtlasRect, UIData } from '../../../file/UIData';
import type { BaseCore } from '../../BaseCore';
import type { ShowText } from '../../cmdEvent/ShowText';
import type { ShowTextMiddle } from '../../cmdEvent/ShowTextMiddle';
import { ChatCoreStatic } from '../ChatCoreStatic';
import type { ChatLook, EntryTimes } from '../chatLook';
import type { List } from '../list/List';

export type Message = ShowText | ShowTextMiddle;

/** The entry that shows a command: in a loop, the one made last. */
const newest = new WeakMap<Message, ChatEntry>();

/** A frame in milliseconds. */
const FRAME = 16.7;
/** How much of a message is to be seen after the first step in which it comes in. */
const FIRST_OPACITY = 75 / 255;

const { STATUS_NONE, STATUS_ANIM_INIT, STATUS_ANIM_START, STATUS_TALK_FINISH } = ChatCoreStatic;

export interface EntryOptions {
  /** For the cards of new terms. */
  terms?: TermIntroductionList | null;
  /** It stands there whole and without animation: pulled in, or put back. */
  atOnce?: boolean;
}

/**
 * A message of the chat. It waits for its pictures, lays itself out, comes in at the place that the list gives it, and
 * tells its command when its text is shown whole.
 */
export abstract class ChatEntry extends LongListItem {
  /** A centre line has a room of its own around it. */
  abstract readonly isCentred: boolean;
  current_talk_stauts: number = STATUS_NONE;
  /** The list has scrolled to it. */
  isScrollFinish = false;
  /** All of it is on show. */
  finish = false;
  owner: List | null = null;
  readonly atOnce: boolean;
  /** It's laid out and can take its place. */
  isReady = false;

  protected readonly _look = UIData.coreUiData(CoreType.CHATCORE) as unknown as ChatLook;
  protected readonly _chatStyle: number;
  protected readonly _terms: TermIntroductionList | null;
  /** As it's now: a loop may say the line again with other values before this one's pictures are there. */
  protected readonly _text: string;
  protected readonly bubbleMsg = new LAdaptText();
  /** Where it stands once it has come in, as a fraction of the screen's height. */
  protected _restingY = 0;
  private _openPictures = 0;
  private _timer: number | null = null;

  constructor(
    readonly data: Message,
    core: BaseCore,
    { terms, atOnce = false }: EntryOptions = {},
  ) {
    super();
    this.atOnce = atOnce || core.isRebuilt;
    this._terms = terms ?? null;
    this._text = data.text ?? '';
    this._chatStyle = pageStyleOf(core);
    this.alpha = 0;
    this.itemWidth = WindowStatic.SCREEN_WIDTH;
    this.bubbleMsg.visible = false;
    this.bubbleMsg.oneLineDisableAlign = true;
    this.bubbleMsg.isCalculateFontNum = true;
    this.bubbleMsg.addEventListener(LAdaptText.SKIP_BLOCK, this._goOnByItself, this);
    newest.set(data, this);
  }

  /** Fetches the pictures; the entry takes its place when all have come or failed. */
  abstract updateView(): void;

  /** The list gives it a place, as a fraction of the screen's height; a way in that is under way ends there. */
  placeAt(y: number): void {
    if (this.current_talk_stauts === STATUS_ANIM_START) {
      SALInterface.SAL_stopElementAction(this.container);
      this._rest();
    }
    this.isAddChild = true;
    this._restingY = y;
    this.y = y;
  }

  /** One above it has grown by so much, a fraction of the screen's height. */
  moveDown(way: number): void {
    this.placeAt(this._restingY + way);
  }

  /** It has its place and is to be seen from now on. */
  comeIn(): void {
    const { data } = this;
    if (newest.get(data) === this) data.onTap = () => this._onTap(data);
    if (this.atOnce) {
      this.alpha = 1;
      this.bubbleMsg.showAllText();
      this.talkFinish();
    } else if (this.isAtOnce || data.config?.anim === false) this._stand();
    else {
      this.current_talk_stauts = STATUS_ANIM_INIT;
      this._prepareEntry();
    }
  }

  /** One frame on the way to the whole message. */
  update(): void {
    if (this.current_talk_stauts === STATUS_ANIM_INIT) this._enter();
    else if (this.current_talk_stauts === this._standing && this.bubbleMsg.isRenderNextTalk())
      this.talkFinish();
  }

  /** A message that is complete and out of view costs nothing. */
  override __update(): void {
    if (!this.finish) this.update();
    if (this.visible || !this.finish) super.__update();
  }

  /** The whole message is on show. */
  talkFinish(): void {
    this.current_talk_stauts = STATUS_TALK_FINISH;
    this.finish = true;
    if (this._isCurrent && !this.data.showComplete) this.data.showComplete = true;
  }

  override dispose(): void {
    if (this._isDispose) return;
    SALInterface.SAL_clearTimeout(this._timer);
    super.dispose();
  }

  /** The state in which the message stands still, and only its text may go on. */
  protected abstract get _standing(): number;

  /** Gives all parts their sizes and places. */
  protected abstract _layOut(): void;

  /** Puts the message where its way in begins. */
  protected _prepareEntry(): void {}

  /** Both steps in which the message comes in, each of one or more actions. */
  protected abstract _entrySteps(times: readonly [number, number]): [HostAction[], HostAction[]];

  protected abstract get _entryTimes(): EntryTimes;

  /** What comes after the way in. */
  protected abstract get _afterEntry(): number;

  /** Has the layout wait for a picture; a failed one counts as there. Answers what ends the wait. */
  protected _awaitPicture(picture: LSprite): () => void {
    this._openPictures++;
    let isOpen = true;
    const answered = () => {
      if (!isOpen) return;
      isOpen = false;
      if (--this._openPictures === 0) this._arrive();
    };
    picture.addEventListener(LSprite.LOAD_COMPLETE, answered);
    picture.addEventListener(LSprite.LOAD_ERROR, answered);
    return answered;
  }

  /** A part of it has another size than when it was laid out. */
  protected _measureAnew(): void {
    const before = this.itemHeight;
    this.itemHeight = this.height;
    if (this.itemHeight !== before) this.owner?.makeRoom(this, this.itemHeight - before);
  }

  protected _cutFromAtlas(picture: LSprite, { x, y, w, h }: AtlasRect): void {
    picture.setAtlas(HTTPURL.CDN_URL + (this._look.pic_src ?? ''), [x, y, w, h]);
  }

  /** Shows the text up to its first pause, and introduces its terms. */
  protected _drawText(): void {
    this.bubbleMsg.text = this._text;
    this.bubbleMsg.drawText();
    this.bubbleMsg.setWH();
    this._terms?.add(this.bubbleMsg);
  }

  protected _fade(opacity: number, time: number): HostAction {
    return SALInterface.SALAction({ type: 'fadeTo', opacity, duration: time });
  }

  private _arrive(): void {
    if (this._isDispose) return;
    this._layOut();
    this.itemHeight = this.height;
    this.isReady = true;
    this.owner?.updatePos();
  }

  private _enter(): void {
    const { time1, time2 } = this._entryTimes;
    const times = [Math.floor(time1 * FRAME), Math.floor(time2 * FRAME)] as const;
    this.current_talk_stauts = STATUS_ANIM_START;
    this._timer = SALInterface.SAL_setTimeout(() => {
      this._timer = null;
      this.current_talk_stauts = this._afterEntry;
    }, times[0] + times[1]);
    const [first, last] = this._entrySteps(times);
    const steps = [
      this.getGroup([this._fade(FIRST_OPACITY, times[0]), ...first]),
      this.getGroup([this._fade(1, times[1]), ...last]),
    ];
    this.runActSequence(this.getSequence(steps), () => {
      if (!this._isDispose) this._rest();
    });
  }

  /** The way in has ended. */
  private _rest(): void {
    this.alpha = 1;
    this.x = 0;
    this.y = this._restingY;
  }

  private _stand(): void {
    this.alpha = 1;
    this.current_talk_stauts = this._standing;
  }

  /** Whether the story stands at what is shown here: it may have gone on, or a loop may have said the line again. */
  private get _isCurrent(): boolean {
    const { data } = this;
    return newest.get(data) === this && data.core?.current_cmd === data;
  }

  /** Also called when the entry has gone: the hint leaves with the first pull. */
  private _onTap(data: Message): void {
    if (this._isDispose || this.finish) data.finish = true;
    else this.bubbleMsg.finishCurrentTalk();
  }

  /** The text has a mark that sends the story on. */
  private _goOnByItself(): void {
    if (!this._isCurrent) return;
    if (!this.finish) this.talkFinish();
    this.data.finish = true;
  }
}

/** How the chapter's chat page looks: 0, or 1 with a title bar that hides. */
export function pageStyleOf({ chapter_expression }: BaseCore): number {
  return Math.trunc(Number(chapter_expression?.chat_page_style)) || 0;
}
