import type { BandLook, BandTimes } from '../../../src/engine/corePack/core/ShowCG/bandLook';
import { READ_TO, TEXT_SIZE } from './paper';

/** The text of narrations and illustrations, on its band across the screen. */
export const band: BandLook = {
  area: { top: 36 },
  font_size: TEXT_SIZE,
  font_color: [255, 250, 240],
  max_width: 960,
  max_height: 660,
  line_space: 150,
  pos_y: { top: 0.12, middle: 0.5, bottom: READ_TO / 1920 },
};

export const bandTimes: BandTimes = {
  asideScaleFrame: 10,
  asideFadeOutTime: 160,
  asideQuickFadeOutTime: 0,
  cgScaleFrame: 10,
  cgQuickFadeOutTime: 0,
};
