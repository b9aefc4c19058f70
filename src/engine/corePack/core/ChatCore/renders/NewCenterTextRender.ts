/*
 * Shows a centred chat line on a picture stretched to fit it. updateView sets the picture's
 * source; once that has loaded or failed, the base class calls _layOut, which sets the font, draws
 * the text, measures it and sizes the picture around it. The list then places the entry, which
 * fades in where it stands before its text goes on.
 */
import type { HostAction } from '../../../../../../host/HostApi';
import { TextGround } from '../../../../root/TextGround';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import type { BaseCore } from '../../BaseCore';
import { colourOfStyle, listOfStyle, ofStyle } from '../byPageStyle';
import { ChatCoreStatic } from '../ChatCoreStatic';
import type { EntryTimes } from '../chatLook';
import { ChatEntry, type EntryOptions, type Message } from './ChatEntry';

/** In frames; the same in all looks. */
const ENTRY: EntryTimes = { time1: 5, time2: 2 };
/** Pixels between the characters in the wide layout. */
const WIDE_SPACING = 4;

/** A line between the messages that nobody says, centred on its own picture. */
export class NewCenterTextRender extends ChatEntry {
  override readonly isCentred = true;
  private readonly bubble: TextGround;

  constructor(data: Message, core: BaseCore, options?: EntryOptions) {
    super(data, core, options);
    this.bubble = new TextGround(() => this._colour);
    this.addChild(this.bubble);
    this.addChild(this.bubbleMsg);
    this._awaitPicture(this.bubble);
  }

  override updateView(): void {
    this._cutFromAtlas(this.bubble, ofStyle(this._look.middle.src, this._chatStyle));
  }

  protected override get _standing(): number {
    return ChatCoreStatic.STATUS_ANIM_FINISH;
  }

  /**
   * The same state as _standing, so the text goes on once the way in is over, without waiting for
   * the list to scroll.
   */
  protected override get _afterEntry(): number {
    return ChatCoreStatic.STATUS_ANIM_FINISH;
  }

  protected override get _entryTimes(): EntryTimes {
    return ENTRY;
  }

  /**
   * No moves, only the base class's two fades: 5 and 2 frames of 16.7 ms give 83 and 33 ms.
   */
  protected override _entrySteps(): [HostAction[], HostAction[]] {
    return [[], []];
  }

  protected override _layOut(): void {
    const { middle } = this._look;
    const style = this._chatStyle;
    const { BASE_RATIO_SCALE: scale, SPECIAL_SCALE: wide } = WindowStatic;
    const { W, H } = ChatCoreStatic;
    const { bubble, bubbleMsg: text } = this;
    const insets = listOfStyle(middle.talk_text_area, style);
    // Rounded down before the wide factor: an inset of 7 at scale 1.5 and factor 2 gives 10 * 2 =
    // 20.
    const [top, bottom, left, right] = insets.map(inset => Math.floor(inset * scale) * wide);
    if (NqCommon.isSpecialShowShowUI) text.fontSpace = WIDE_SPACING;
    text.maxWidth = middle.max_width * scale * wide;
    text.textColor = this._colour;
    text.fontSize = ofStyle(middle.font_size, style) * scale * wide;
    if (middle.line_height) text.lineHeight = ofStyle(middle.line_height, style);
    // Comes after the font settings and before the measuring below, which reads the size of the
    // drawn text.
    this._drawText();

    const width = text.textWidth + left + right;
    const height = Math.min(text.textHeight + top + bottom, middle.max_height);
    bubble.sizeGrid(listOfStyle(middle.size_grid_group, style), width, height);
    bubble.x = (1 - width / W) / 2;
    bubble.y = Math.floor(ofStyle(middle.y, style) * scale) / W;
    text.x = bubble.x + left / W;
    text.y = bubble.y + top / H;
    text.visible = true;
  }

  private get _colour() {
    return colourOfStyle(this._look.middle.font_color, this._chatStyle);
  }
}
