import type { NeededFields } from '../../utils/checkFile';
import type { SceneButtonSettings } from '../customUI/SceneButton';
import type { ValueBarRecord } from './valueBarRecord';

/** "workinfo.bin": what a work is, and how it is played. */
export interface WorkInfoFile {
  project_id: string;
  work_name?: string;
  data_ver?: number;
  works_template_info?: {
    /** The style of the looks; 1 unless it's given. */
    works_uistyle?: { s_id?: number | string } | null;
    works_play?: WorkPlay | null;
  } | null;
  /** What the desktop editor adds. */
  pc_desktop_data?: DesktopSettings | null;
}

/** The play type; 3 has the value bar. */
export interface WorkPlay {
  s_id: number;
  /** Value bars, or their JSON text. The first one counts. */
  values?: ValueBarRecord[] | string | null;
}

/** The presets of value bars, in groups. */
export interface ValueBarPresets {
  section_data?: { section?: ValueBarRecord[] }[];
}

export interface DesktopSettings {
  /** The folder of the editor's own material. */
  project_material_path?: string;
  /** The look of a tap, by its type. */
  click_effect?: number;
  /** The floating scene button. */
  float_comp?: SceneButtonSettings | null;
}

/** What a work can't start without: its saves are kept under its id. */
export const NEEDED_OF_WORK: NeededFields = { project_id: 'id' };
