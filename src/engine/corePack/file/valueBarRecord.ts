import type { NeededFields } from '../../utils/checkFile';

/** "#ff8000", or red, green, blue and perhaps alpha from 0 to 255. */
export type BarColour = string | number[];

/**
 * The value bar of a work, as its author has set it up. Limits, names and side texts may hold codes: "#v[3]" stands for
 * the custom number 3, "#q[3]" for the text 3 of the library.
 */
export interface ValueBarRecord {
  /** -1: the record is the bar itself; any other names a preset. */
  often_index: number;
  value_area: BarValues;
  section_area: BarSections;
  cursor_area: BarCursor;
  animation_area: {
    /** 0: the bar jumps to new values. */
    value_change_animation_status?: number;
    /** 1: a toast tells of every change. */
    value_change_tips_status?: number;
  };
  base_area: {
    left_text: SideItem & { text: string };
    right_text: SideItem & { text: string };
    left_icon: SideItem & { icon: string };
    right_icon: SideItem & { icon: string };
  };
  menu_area?: {
    /** What stands in the gauge: 0 the percentage, 1 the value, 2 the name of its section. */
    menu_show_type?: number | string;
  };
}

export interface BarValues {
  max_value: number | string;
  min_value: number | string;
  /** Where a reading begins. */
  start_value: number | string;
  /** 1: the bar has a scale. */
  mark_status?: number;
  /** The step of the scale is 1 a percentage, 2 a value. */
  mark_type?: number | string;
  mark_section_value?: number | string;
  /** 2: the bar fills from `init_pos`; otherwise from its lower end. */
  init_pos_type?: number;
  init_pos?: number | string;
}

export interface BarSections {
  /** From the lowest one up. */
  section_list: BarSection[];
  section_length: number;
  /** 1: the bounds of the sections stand below the bar. */
  section_value_mark_status?: number;
  /** 0: the names aren't shown. */
  section_name_mark_status?: number;
}

export interface BarSection {
  /** The upper bound. */
  section_value: number | string;
  section_name: string;
  /** The empty and the filled part are 1 of a colour, otherwise a picture. */
  section_bottom_style_type: number;
  section_bottom_style_value: BarColour;
  section_top_style_type: number;
  section_top_style_value: BarColour;
}

export interface BarCursor {
  /** 0: no number; 1: it counts along; otherwise it keeps the start value. */
  cursor_show_number?: number;
  /** 1 a text, 2 a picture. */
  cursor_style_type?: number;
  cursor_style_value?: string;
  cursor_color?: BarColour;
}

interface SideItem {
  /** 1: always shown; 2: only while a change is shown; otherwise never. */
  status?: number;
}

const SIDE = {
  left_text: 'record',
  right_text: 'record',
  left_icon: 'record',
  right_icon: 'record',
} as const;

/** What a bar can't be drawn without. */
export const NEEDED_OF_BAR: NeededFields = {
  value_area: { start_value: 'number' },
  section_area: { section_list: 'list', section_length: 'number' },
  cursor_area: 'record',
  animation_area: 'record',
  base_area: SIDE,
};
