import type { Insets } from '../../../root/LSprite';
import type { AtlasRect } from '../../file/UIData';
import type { BarColour } from '../../file/valueBarRecord';

/**
 * What the value bar and its gauge read of their interface description. Lengths and positions are design pixels of a 1080
 * by 1920 screen; those of the parts count from the panel's upper edge. Rectangles lie in the description's atlas picture.
 */
export interface BarLook {
  /** The panel's upper edge. */
  y: number;
  progressAni: {
    /** It comes from so far below, and goes there. */
    aniMoveY: number;
    /** Milliseconds, for both ways. */
    fadeInTime: number;
  };
  /** The panel lies in the middle. */
  progressBg: { size_grid: Insets; width: number; height: number };
  progressView: TrackLook;
  progressCustomUI: SideLook;
  circleProgressView: GaugeLook;
}

export interface TrackLook {
  /** The panel's picture. */
  src: AtlasRect;
  /** The bar's left end. */
  x: number;
  /** Not used: the bar stands where `progressCurson` says. */
  y: number;
  maxWidth: number;
  maxHeight: number;
  /** Milliseconds for each pixel of the screen, for the filling and the cursor. */
  animation_speed: number;
  progressItem: SectionLook;
  /** A mark of the scale. */
  progressMarkItem: MarkLook;
  /** The bounds of the sections. */
  progressSectionItem: {
    item: MarkLook;
    /** `y` counts 16 / 9 pixels, from the upper edge of the sections. */
    text: { textSize: number; textColor: BarColour; y: number };
  };
  /** Where a reading begins. */
  startSectionItem: MarkLook & { y: number };
  progressCurson: CursorLook;
}

export interface SectionLook {
  y: number;
  /** Free room around the filling. */
  diff: number;
  /** Names stand in the middle of their sections, or so far below them. */
  name: { text_color: BarColour; text_size: number; below?: number };
}

export interface MarkLook {
  width: number;
  height: number;
  color: BarColour;
}

export interface CursorLook {
  /** The upper edge of the bar; everything else on it counts from there. */
  y: number;
  label: { color: BarColour; text_size: number; y: number };
  curson_sprite: { text_size: number; y: number };
  /** Of a cursor that is a text. */
  curson_character_y: number;
}

/** The left side; the right one mirrors it. */
export interface SideLook {
  /** `x` holds beside two icons, else the texts stand 60 pixels further in. */
  textInfo: { textSize: number; textColor: BarColour; x: number; y: number };
  /** Icons are as wide as the room between them and the panel's edge. */
  IconInfo: { x: number; y: number };
}

export interface GaugeLook {
  /** The ground. The ring fills its width and begins at its upper edge. */
  src: AtlasRect;
  circleInfo: { padding: number };
  /** The digits from 0 to 9 side by side. */
  numberInfo: { src: AtlasRect; scale: number };
  /** As wide as a digit. */
  percent_src?: Omit<AtlasRect, 'w'>;
}
