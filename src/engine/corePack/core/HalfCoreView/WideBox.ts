import { STATIC_RES } from '../../../resources/STATIC_RES';
import type { Insets, LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import type { TextInsets } from './halfLook';
import type { SpeechBox } from './SpeechBox';
import {
  WIDE_BAND_END,
  WIDE_BAND_OPACITY,
  WIDE_FONT_SIZE,
  WIDE_MARGIN,
  wideScreenWidth,
  wideTextWidth,
} from './wideLayout';

const WHITE = [255, 255, 255, 255];
/** What stays unstretched of the pictures of band and plate, which are plain and small. */
const INSETS = [4, 4, 4, 4];
/** Frames in which the band takes the height of a new text. */
const GROW_FRAMES = 15;
/** From the upper edge of the name's plate to that of the band, in design pixels. */
const NAME_ABOVE_BAND = 150;

// biome-ignore lint/suspicious/noExplicitAny: the language asks it of a class that extends whatever it's given
type SpeechBoxClass = abstract new (...args: any[]) => SpeechBox<{ pic_src?: string }>;

/** A speech box as the wide layout has it: the text on a band across the screen, the speaker's name above it. */
export function inWideLayout<Base extends SpeechBoxClass>(Box: Base) {
  abstract class WideBox extends Box {
    override setTalkBackAtlas(): void {
      show(this._textBack, 'engine/img/hehe/cgTextBgV2.png');
    }

    override setNameBackAtlas(): void {
      show(this._nameBack, 'engine/img/hehe/姓名框.png');
    }

    protected override get _backInsets(): Insets {
      return INSETS;
    }

    protected override get _plateInsets(): Insets {
      return INSETS;
    }

    protected override get _growFrames(): number {
      return GROW_FRAMES;
    }

    /** How much lower the text stands on its band than the insets say, in design pixels. */
    protected get _textDrop(): number {
      return 0;
    }

    /** The same of the name on its plate. */
    protected get _nameDrop(): number {
      return 20;
    }

    /** Room around the text on its band. */
    protected get _bandInsets(): TextInsets {
      return this._styled('talk_text_area');
    }

    protected override _makeName(): LText {
      return new LText();
    }

    /** Only whole lines have room in a box that was made for a smaller text. */
    protected override setTextInfo(): void {
      const { max_height, line_spacing } = this._talkUI;
      const line = (WIDE_FONT_SIZE * line_spacing) / 100;
      const height = Math.max(Math.floor(max_height / line), 1) * line;
      this._setFont(WIDE_FONT_SIZE, WHITE, wideTextWidth(), height);
    }

    protected override setTextBackInfo(): void {
      const [top, bottom] = this._bandInsets;
      const height = this._textHeight + top + bottom;
      const { SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
      const y = (WIDE_BAND_END * SCREEN_HEIGHT) / BASE_RATIO_SCALE - height;
      this._textBack.innerY = y;
      this._textLableCustom.innerX = WIDE_MARGIN;
      this._textLableCustom.innerY = y + top + this._textDrop;
      this._growBack(wideScreenWidth(), height);
    }

    protected override setNameInfo(): void {
      this._setName(WIDE_FONT_SIZE, this._textBack.innerY! - NAME_ABOVE_BAND, null, this._nameDrop);
    }
  }
  return WideBox;
}

function show(picture: LSprite, name: string): void {
  picture.alpha = WIDE_BAND_OPACITY;
  picture.src = STATIC_RES.get(name);
}
