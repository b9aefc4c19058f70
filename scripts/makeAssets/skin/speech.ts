import type {
  FiguresLook,
  NameLook,
  SpeechBackLook,
  SpeechBoxesLook,
  SpeechLook,
} from '../../../src/engine/corePack/core/HalfCoreView/halfLook';
import { at } from '../draw';
import type { Atlas } from './Atlas';
import {
  card,
  DUSK,
  DUSK_EDGE,
  EDGE,
  INK,
  MOODS,
  NIGHT,
  PAPER,
  plainCard,
  portraitFrame,
  SMALL_SIZE,
  TEXT_SIZE,
  WHITE,
} from './paper';

/*
 * Paper cards for speech near the bottom of the screen. They rise over the options, so that the question can still be
 * read while the reader chooses; narrations stand below.
 */

/** Lines of 44 pixels stand 66 apart; four of them fit a box. */
export const SPEECH_TEXT = {
  font_size: TEXT_SIZE,
  line_spacing: 150,
  text_space: 100,
  max_height: 264,
  speed: 32,
};
/** The box of four lines ends where everything does that is read. */
export const SPEECH_TOP = 1390;
export const CARD_CORNERS = [60, 60, 60, 60];

/** Spoken, and only thought: the two backs of all speech. They may have bare room at their sides. */
export function speechBacksOn(atlas: Atlas, side = 0): SpeechBackLook[] {
  /**
   * Softens where a scrolled text ends under the upper edge, above the letters of the first line; the colour is that of
   * the card at this height.
   */
  const fade = (colour: string) =>
    atlas.add(60, 30, (context, width, height) => {
      const gradient = context.createLinearGradient(0, 0, 0, height);
      gradient.addColorStop(0, `${colour}00`);
      gradient.addColorStop(0.2, colour);
      gradient.addColorStop(0.4, colour);
      gradient.addColorStop(1, `${colour}00`);
      context.fillStyle = gradient as unknown as CanvasGradient;
      context.fillRect(0, 0, width, height);
    });

  const back = (colours: string[], edge: string, mask: string): SpeechBackLook => ({
    src: atlas.add(160 + 2 * side, 160, (context, width, height) => {
      at(context, side, 0, () => card(context, width - 2 * side, height, colours, edge));
    }),
    talk_mask: fade(mask),
    mask_size_grid_group: [10, 10, 10, 10],
    mask_x: 36,
    mask_y: 66,
  });

  return [back(PAPER, EDGE, '#fcf5e8'), { ...back(DUSK, DUSK_EDGE, '#2b395f'), font_color: WHITE }];
}

/** The boxes of the main character and of everybody else. */
export function speechOn(atlas: Atlas): Pick<SpeechBoxesLook, 'main_role' | 'other_role'> {
  const back_srcs = speechBacksOn(atlas);

  const box = (left: number, max_width: number): SpeechLook => ({
    ...SPEECH_TEXT,
    x: 40,
    y: SPEECH_TOP,
    size_grid_group: CARD_CORNERS,
    talk_text_area: [74, 62, left, 60],
    font_color: INK,
    max_width,
    talk_back: { back_srcs },
  });

  const plate: Omit<NameLook, 'x'> = {
    src: atlas.add(120, 84, (context, width, height) => {
      plainCard(context, width, height, NIGHT, 22);
    }),
    y: SPEECH_TOP - 38,
    size_grid_group: [40, 40, 40, 40],
    talk_text_area: [20, 20, 38, 38],
    font_size: SMALL_SIZE,
    font_color: WHITE,
  };

  /** Stands over the upper edge of the box. */
  const frame = { x: 58, y: SPEECH_TOP - 84, w: 260, h: 284 };

  return {
    main_role: {
      main_talk: box(306, 620),
      // Fifteen characters, the most that a name has.
      main_name: { ...plate, x: 326, min_width: 120, max_width: 15 * SMALL_SIZE },
      main_role_box: {
        mood: MOODS.map(colours => ({
          src: atlas.add(frame.w, frame.h, (context, width, height) => {
            portraitFrame(context, width, height, colours);
          }),
        })),
        // Heads of 456 by 660 pixels look out of their frame; they are drawn at half their size.
        head_zoom: 0.5,
        head_x: frame.x + 16,
        head_y: frame.y + frame.h - 20 - 330,
        back_x: frame.x,
        back_y: frame.y,
      },
    },
    other_role: { other_talk: box(50, 890), other_name: { ...plate, x: 84 } },
  };
}

export const speechTimes: SpeechBoxesLook['animation'] & FiguresLook['animation'] = {
  mainRoleFadeInTime: 180,
  mainRoleFadeInScaleTime: 180,
  mainRoleFadeInQuickTime: 0,
  mainRoleFadeOutTime: 140,
  supportMsgTextTime: 8,
  supportRoleActTime: 120,
};
