import type { ValueBarRecord } from '../../src/engine/corePack/file/valueBarRecord';
import { needColour } from './needColour';
import type { NumberValue } from './values';

/** A stretch of the bar, up to its bound. */
export interface BarSectionSettings {
  name: string;
  to: number;
  /** "#rrggbb", as all colours of the bar. */
  colour: string;
  /** Where the bar is still empty. */
  ground?: string;
}

export interface BarSettings {
  /** From the lowest one up. The last one ends with the bar. */
  sections: readonly BarSectionSettings[];
  /** The lower limit, 0 unless told otherwise; both limits may be numbers of the story. */
  from?: number | NumberValue;
  to?: number | NumberValue;
  start?: number;
  /** What stands above the bar. Values stand for themselves. */
  left?: string;
  right?: string;
  /** A sign that stands at the value. */
  cursor?: string;
  cursorColour?: string;
  /** Whether the number stands there, too. */
  isCounted?: boolean;
  /** Whether the bounds of the sections are written below the bar. */
  hasBounds?: boolean;
  /** Whether a toast tells of every change. */
  tellsChanges?: boolean;
  /** What the ring among the buttons shows. */
  gauge?: keyof typeof GAUGES;
}

const GAUGES = { percent: 0, number: 1, name: 2 } as const;

const COLOUR = 1;
const GROUND = '#465481';
const AMBER = '#e9a24a';
/** The record is a bar of the work's own, no preset of the platform. */
const OWN = -1;

const flag = (isOn: boolean) => (isOn ? 1 : 0);
const side = (text = '') => ({ text, status: flag(text !== '') });

/** A value bar as players read it. */
export function barRecord(settings: BarSettings): ValueBarRecord {
  const { sections, from = 0, start = 0, gauge = 'percent' } = settings;
  const fallen = sections.find(({ to }, at) => to <= (sections[at - 1]?.to ?? Number.NEGATIVE_INFINITY));
  if (sections.length === 0) throw new Error('a bar needs a section: { name, to, colour }');
  if (fallen) throw new Error(`the section "${fallen.name}" of the bar has to end above the one before it`);
  const limit = (value: NumberValue | number) => (typeof value === 'number' ? value : String(value));
  return {
    often_index: OWN,
    value_area: {
      min_value: limit(from),
      max_value: limit(settings.to ?? sections.at(-1)?.to ?? 0),
      start_value: start,
    },
    section_area: {
      section_length: sections.length,
      section_list: sections.map(({ name, to, colour, ground = GROUND }) => ({
        section_value: to,
        section_name: name,
        section_bottom_style_type: COLOUR,
        section_bottom_style_value: needColour(ground),
        section_top_style_type: COLOUR,
        section_top_style_value: needColour(colour),
      })),
      section_value_mark_status: flag(settings.hasBounds ?? false),
      section_name_mark_status: flag(true),
    },
    cursor_area: {
      cursor_show_number: flag(settings.isCounted ?? false),
      cursor_style_type: COLOUR,
      cursor_style_value: settings.cursor ?? '▼',
      cursor_color: needColour(settings.cursorColour ?? AMBER),
    },
    animation_area: {
      value_change_animation_status: flag(true),
      value_change_tips_status: flag(settings.tellsChanges ?? false),
    },
    base_area: {
      left_text: side(settings.left),
      right_text: side(settings.right),
      left_icon: { icon: '', status: 0 },
      right_icon: { icon: '', status: 0 },
    },
    menu_area: { menu_show_type: GAUGES[gauge] },
  };
}
