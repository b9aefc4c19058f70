/*
 * Describes speech boxes and paints the picture they are cut from. The look and the atlas repeat
 * the same coordinates by hand, so a rectangle moved in one must be moved in the other. A test
 * registers the look for a mode and serves the files next to it; the lines it then tells can be
 * built here as well.
 */
import { createCanvas } from '@napi-rs/canvas';
import type { SpeechBoxesLook, SpeechLook } from '../../../src/engine/corePack/core/HalfCoreView/halfLook';
import type { SpeakerRecord } from '../../../src/engine/corePack/core/HalfCoreView/talkRecords';
import { UIData } from '../../../src/engine/corePack/file/UIData';
import { coloredPicture } from '../coloredPicture';

/**
 * Gives a box two backs. The second stands 100 higher, at the left edge, with a width and a font
 * colour of its own: for the main role `y` is 1420, so it lies at 1320. The margins of 30 equal
 * the corner radius in `speechAtlas`, so stretching leaves the corners round.
 */
const box = (y: number, colour: string): SpeechLook => ({
  x: 60,
  y,
  size_grid_group: [30, 30, 30, 30],
  talk_text_area: [50, 40, 50, 50],
  font_size: 44,
  font_color: colour,
  line_spacing: 150,
  text_space: 100,
  max_width: 860,
  max_height: 264,
  speed: 30,
  talk_back: {
    back_srcs: [
      {
        src: { x: 0, y: 0, w: 100, h: 100 },
        talk_mask: { x: 0, y: 100, w: 100, h: 40 },
        mask_size_grid_group: [5, 5, 5, 5],
        mask_x: 20,
        mask_y: 20,
      },
      {
        src: { x: 100, y: 0, w: 100, h: 100 },
        x: 0,
        y: y - 100,
        max_width: 600,
        font_color: '#ffdd88',
        talk_mask: { x: 0, y: 100, w: 100, h: 40 },
        mask_size_grid_group: [5, 5, 5, 5],
        mask_x: 20,
        mask_y: 20,
      },
    ],
  },
});

/**
 * What both name plates share; each adds its own `src`, place and colour.
 */
const name = { size_grid_group: [20, 20, 20, 20], talk_text_area: [17, 17, 30, 30], font_size: 40 };

/** Speech boxes in plain colours, for `speechAtlas`. */
export const speechLook: SpeechBoxesLook = {
  pic_src: 'speech.png',
  animation: {
    mainRoleFadeInTime: 200,
    mainRoleFadeInScaleTime: 200,
    mainRoleFadeInQuickTime: 0,
    mainRoleFadeOutTime: 200,
    supportMsgTextTime: 10,
  },
  main_role: {
    main_talk: box(1420, '#ffffff'),
    main_name: {
      ...name,
      src: { x: 200, y: 0, w: 100, h: 70 },
      x: 330,
      y: 1340,
      min_width: 120,
      max_width: 240,
      font_color: '#ffffff',
    },
    main_role_box: {
      mood: [0, 1, 2, 3].map(group => ({ src: { x: 300 + group * 200, y: 0, w: 200, h: 200 } })),
      head_x: 80,
      head_y: 1180,
      head_zoom: 1,
      back_x: 70,
      back_y: 1210,
    },
  },
  other_role: {
    other_talk: box(1000, '#223344'),
    other_name: { ...name, src: { x: 200, y: 70, w: 100, h: 70 }, x: 90, y: 935, font_color: '#ffffff' },
  },
};

/** The picture that `speechLook` is cut from. */
export function speechAtlas(): Uint8Array {
  // The width follows from the moods: they start at 300 and take four times 200, which ends at
  // 1100.
  const canvas = createCanvas(1100, 200);
  const context = canvas.getContext('2d');
  const fill = (colour: string, x: number, y: number, width: number, height: number, radius = 0) => {
    context.fillStyle = colour;
    context.beginPath();
    context.roundRect(x, y, width, height, radius);
    context.fill();
  };
  // From here on the rectangles match `speechLook`: two backs, the mask below the first, then the
  // plates of the main and the other role.
  fill('#3a4a6e', 0, 0, 100, 100, 30);
  fill('#f3e9d2', 100, 0, 100, 100, 30);
  fill('#8a9ab8', 0, 100, 100, 40, 5);
  fill('#b5483a', 200, 0, 100, 70, 20);
  fill('#2f7a6b', 200, 70, 100, 70, 20);
  // Must follow the same formula as `mood`: group 3 starts at 300 + 3 * 200 = 900. A radius of 100
  // makes each square of 200 a circle.
  for (const [group, colour] of ['#c9a15a', '#c95a5a', '#5a7ac9', '#5ac98a'].entries()) {
    fill(colour, 300 + group * 200, 0, 200, 200, 100);
  }
  return canvas.toBuffer('image/png');
}

/** Gives a mode these boxes. */
export function useSpeechLook(mode: number, look = speechLook): void {
  // The key is built from the play and style ids at the time of the call, so set those first. The
  // copy is shallow: nested parts are still those of `look`, and changing them would reach later
  // tests.
  UIData.init(`${mode}_${UIData.play_id}_${UIData.style_id}`, { ...look });
}

/** The files of `speechLook`, with a head of 200 by 240 pixels in a usual and a second mood. */
export const speechFiles = () => ({
  'speech.png': speechAtlas(),
  'black.png': coloredPicture('#000', 10, 10),
  'name-box.png': coloredPicture('#000', 10, 10),
  xue_0_0: coloredPicture('#eb9', 200, 240),
  xue_1_1: coloredPicture('#fca', 200, 240),
});

/** A line of a role whose name is 雪. */
export const spoken = (text: string, changes: Partial<SpeakerRecord> = {}): SpeakerRecord => ({
  hideMsg: false,
  isCurrent: true,
  talkStatus: 'talk',
  roleId: '7',
  name: '雪',
  rolePic: 'http://a/xue_1_1',
  posStatus: 0,
  text,
  ...changes,
});
