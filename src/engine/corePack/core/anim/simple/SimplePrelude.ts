/*
 * Turns a preset's titles into one performance script that holds both layouts, the black screen
 * and the small bar. The type is stored in a script variable, and each layout stands in an `if`
 * block that tests it, so the choice falls when the script plays. Positions depend on the text
 * sizes and on the current screen, which are read while the script is written.
 */
import { ScriptCode } from '../../../../../../codec/ScriptCode';
import { LBaseText } from '../../../../root/LBaseText';
import { WindowStatic } from '../../../../root/WindowStatic';
import type { BaseCore } from '../../BaseCore';
import { ExSpriteEvent } from '../../cmdEvent/ExSpriteEvent';
import { presetFile } from '../../cmdEvent/presetFiles';
import type { PresetPerformance, PresetValues } from '../../cmdEvent/presetRegistry';
import { scriptLine as line } from '../../cmdEvent/scriptLine';

const WIDTH = WindowStatic.BASE_UI_WIDTH;
const SMALL_BAR = 1;
const FULL_SCREEN = 2;

/** Beside the longer text, in design pixels. */
const BAR_PADDING = 50 + 180;

interface Titles {
  top: string;
  topSize: number;
  bottom: string;
  bottomSize: number;
}

/** Says where and when a scene begins: two lines of text on a black screen, or on a small bar. */
export class SimplePrelude implements PresetPerformance {
  createEvent(core: BaseCore, values: PresetValues): ExSpriteEvent[] {
    const argv = { scripts: this.createScript(values) };
    return [new ExSpriteEvent({ code: ScriptCode.EX_SPRITE, argv }, core)];
  }

  createScript({ type, top_text, top_text_size, bottom_text, bottom_text_size }: PresetValues): string[] {
    // Values may arrive as strings, so '48' becomes 48. A missing text becomes empty, and a size
    // that isn't a number becomes 0.
    const titles: Titles = {
      top: String(top_text ?? ''),
      topSize: Number(top_text_size) || 0,
      bottom: String(bottom_text ?? ''),
      bottomSize: Number(bottom_text_size) || 0,
    };
    // The variable must be set before the blocks that compare it. A type other than 1 or 2 matches
    // neither block, and the script goes on to its finish.
    return [
      line('set_ex_sprite_var', 1, '=', Number(type) || 0),
      ...onScreen(titles),
      ...onBar(titles),
      line('event_finish'),
    ];
  }
}

/** A white line grows in the middle, and the texts come out of it above and below. */
function onScreen({ top, topSize, bottom, bottomSize }: Titles): string[] {
  // The line's horizontal scale starts at 0, grows by this ratio and later loses the same amount,
  // so it ends at 0 again.
  const ratio = WindowStatic.BASE_RATIO_SCALE;
  // Group 2 ends at y 710, where the line lies, and group 3 begins there. With size 48 the upper
  // text rises from 685 to 612 and the lower one sinks from -48 to 30; on leaving they return to
  // the line, at 662 and 0. Each wait equals the duration of the moves before it, so a change to
  // one needs the other.
  return [
    line('if', '大黑条', `#ex_sprite_var[1]==${FULL_SCREEN}`),
    line('show_sprite', 1, presetFile('blackScreen'), 0, 0, 1, false),
    line('show_sprite', 2, presetFile('whiteLine'), 0.5, 0.5, 1, false),
    showText(3, top, topSize, 2),
    showText(4, bottom, bottomSize, 3),
    line('alpha', 1, 0.9),
    line('alpha', 3, 0),
    line('alpha', 4, 0),
    line('use_full_screen_scale', 1, 1200, 1800, false),
    line('move', 2, 540, 710),
    line('resize_group_wh', 2, WIDTH, 710),
    line('move_group', 2, 0, 0),
    line('resize_group_wh', 3, WIDTH, 710),
    line('move_group', 3, 0, 710),
    line('move', 3, 0, 685),
    line('move', 4, 0, -bottomSize),
    line('close_diff', 3),
    line('close_diff', 4),
    line('scale', 2, 0, 1),
    line('move_screen_center_x', 3),
    line('move_screen_center_x', 4),
    line('scale_add_to', 2, ratio, 0, 600),
    line('wait', 600),
    line('alpha', 3, 1),
    line('alpha', 4, 1),
    line('move_to', 3, null, 660 - topSize, 800),
    line('move_to', 4, null, 30, 800),
    line('wait', 800),
    line('click_continue'),
    line('scale_add_to', 2, -ratio, 0, 300),
    line('move_to', 3, null, 710 - topSize, 300),
    line('move_to', 4, null, 0, 300),
    line('alpha_to', 3, 0, 300),
    line('alpha_to', 4, 0, 300),
    line('wait', 300),
    line('end_if', '大黑条'),
  ];
}

/** A bar slides in from the left, as far as the texts are long. */
function onBar(titles: Titles): string[] {
  const { top, topSize, bottom, bottomSize } = titles;
  const { x, lineScale } = measureBar(titles);
  /** The letterbox above the design, in pixels. */
  const margin = WindowStatic.BASE_RATIO_Y * WindowStatic.SCREEN_HEIGHT;
  // Group 5 starts a full width to the left and stops at -x, which leaves x pixels of it outside.
  // The texts are created only after that. Groups 6 and 7 are 250 high and meet at the line: with
  // a margin of 210 the second starts at 460. The bar slides out once both texts have faded.
  return [
    line('if', '小黑条', `#ex_sprite_var[1]==${SMALL_BAR}`),
    line('show_sprite', 5, presetFile('blackBar'), 0, 0.5, 5, false),
    line('show_sprite', 6, presetFile('whiteLine'), 0.5, 0.5, 5, false),
    line('close_group_diff', 5),
    line('close_diff', 5),
    line('close_diff', 6),
    line('move', 5, 0, 250),
    line('scale', 6, lineScale, WindowStatic.BASE_RATIO_SCALE),
    line('move', 6, x, 250),
    line('move_group', 5, -WIDTH, margin),
    line('move_group_to', 5, -x, margin, 300),
    line('wait', 300),
    showText(7, top, topSize, 6),
    showText(8, bottom, bottomSize, 7),
    line('close_group_diff', 6),
    line('close_group_diff', 7),
    line('close_diff', 7),
    line('close_diff', 8),
    line('move_group', 6, 0, margin),
    line('move_group', 7, 0, margin + 250),
    line('resize_group_wh', 6, WIDTH, 250),
    line('resize_group_wh', 7, WIDTH, 250),
    line('move', 7, 50, 250),
    line('move', 8, 50, -bottomSize - 13),
    line('move_to', 7, null, 220 - topSize, 300),
    line('move_to', 8, null, 10, 300),
    line('wait', 300),
    line('click_continue'),
    line('move_to', 7, null, 250 - topSize, 300),
    line('move_to', 8, null, 0, 300),
    line('alpha_to', 7, 0, 300),
    line('alpha_to', 8, 0, 300),
    line('wait', 300),
    line('move_group_to', 5, -WIDTH, margin, 300),
    line('wait', 300),
    line('end_if', '小黑条'),
  ];
}

/**
 * Shared by both layouts, so the titles differ only in id, text, size and group.
 */
function showText(id: number, text: string, size: number, group: number): string {
  return line('show_text', id, text, size, '#ffffff', WIDTH, 1, true, group);
}

/** How far the bar stays out of the screen, and how long the line on it is. */
function measureBar({ top, topSize, bottom, bottomSize }: Titles): { x: number; lineScale: number } {
  const longer = Math.max(measure(top, topSize), measure(bottom, bottomSize));
  // A text 734 wide gives a bar of 964 and an x of 116. One of 1469 would exceed the screen, so
  // the bar is held at 1080 and x is 0.
  const width = Math.min(longer + BAR_PADDING, WIDTH);
  const x = WIDTH - width;
  // The bar never gets narrower than half the screen: a text 97 wide gives 327 and an x of 753,
  // which is cut to 540 with scale 1. Both branches agree at that limit.
  return x > WIDTH / 2 ? { x: WIDTH / 2, lineScale: 1 } : { x, lineScale: (width / WIDTH) * 2 };
}

/** The width of a text in design pixels. */
function measure(text: string, size: number): number {
  const ratio = WindowStatic.BASE_RATIO_SCALE;
  const ruler = new LBaseText();
  // Measured at the size the text has on this screen, then divided by the ratio to get back to
  // design pixels.
  const { width } = ruler.measureTextWH({ text, fontSize: size * ratio, fontSpace: 1 });
  ruler.dispose();
  return width / ratio;
}
