import { ScriptCode } from '../../../../../../codec/ScriptCode';
import type { BaseCore } from '../../BaseCore';
import { ExSpriteEvent } from '../../cmdEvent/ExSpriteEvent';
import { type PresetFile, presetFile } from '../../cmdEvent/presetFiles';
import type { PresetPerformance, PresetValues } from '../../cmdEvent/presetRegistry';
import { scriptLine as line } from '../../cmdEvent/scriptLine';

const BACKDROP = 0;
/** The first number of each sky: a cloud, then sun or moon, then two more clouds. */
const DAY_SKY = 1;
const NIGHT_SKY = 5;
const CAPTION = 9;

/** Groups: the new sky lies below the old one, and the caption above both. */
const NEW_SKY = 0;
const OLD_SKY = 1;
const CAPTION_GROUP = 2;

const LONG_CAPTION = 6;

/** Milliseconds. */
const TURN = 800;
const FADE = 1000;

/** Day becomes night or night day: the sky turns over, and a caption says what time it is. */
export class SimpleNightToDay implements PresetPerformance {
  createEvent(core: BaseCore, { changed_text, anim_type }: PresetValues): ExSpriteEvent[] {
    const scripts = this.createScript(String(changed_text ?? ''), anim_type);
    return [new ExSpriteEvent({ code: ScriptCode.EX_SPRITE, argv: { scripts } }, core)];
  }

  /** The type is 0 when night falls. */
  createScript(caption: string, type?: number | string): string[] {
    const isNightfall = Number(type) === 0;
    const day = isNightfall ? OLD_SKY : NEW_SKY;
    const night = isNightfall ? NEW_SKY : OLD_SKY;
    const size = caption.length > LONG_CAPTION ? 50 : 68;
    return [
      line('fade_message'),
      line('role_fade_out'),
      line('set_ex_sprite_var', 0, '=', day),
      line('show_sprite', BACKDROP, presetFile('backdrop'), 0, 0, -1, true),
      ...showSky(DAY_SKY, ['dayCloud1', 'sun', 'dayCloud2', 'dayCloud3'], day),
      ...showSky(NIGHT_SKY, ['nightCloud1', 'moon', 'nightCloud2', 'nightCloud3'], night),
      line('use_full_screen_scale', BACKDROP, null, null, true),
      ...[1, 2, 3, 4, 5, 6, 7, 8].map(id => line('move', id, 540, 640)),
      line('alpha', BACKDROP, 0.5),
      line('rotation_group', NEW_SKY, 180),
      line('wait', TURN),
      line('rotation_group_to', NEW_SKY, 360, TURN),
      line('rotation_group_to', OLD_SKY, 180, TURN),
      line('wait', TURN),
      line('alpha_group_to', OLD_SKY, 0, FADE),
      line('show_text', CAPTION, caption, size, '#ffffff', 1080, 1, true, CAPTION_GROUP),
      line('move', CAPTION, 0, 600),
      line('move_screen_center_x', CAPTION),
      line('move_to', CAPTION, null, 640, FADE),
      ...spread(NIGHT_SKY, '是晚上', 1),
      ...spread(DAY_SKY, '是白天', 0),
      line('click_continue'),
      line('event_finish'),
    ];
  }
}

function showSky(first: number, files: PresetFile[], group: number): string[] {
  return files.map((file, at) => line('show_sprite', first + at, presetFile(file), 0.5, 0.5, group, false));
}

/** Sun or moon rise and the clouds make room, when the day's group tells that this sky is the new one. */
function spread(first: number, key: string, dayGroup: number): string[] {
  return [
    line('if', key, `#ex_sprite_var[0]==${dayGroup}`),
    line('move_to', first, 500, 640, FADE),
    line('move_to', first + 1, 540, 530, FADE),
    line('scale_add_to', first + 1, 0.2, 0.2, FADE),
    line('move_to', first + 2, 460, 640, FADE),
    line('move_to', first + 3, 620, 640, FADE),
    line('end_if', key),
  ];
}
