import type { Area, ButtonPlace, ButtonStyle, Colour, Place } from './records';

/** Around texts: none, or a shadow or an outline in black, grey or white. */
export const TEXT_EFFECTS = [
  'none',
  'black shadow',
  'grey shadow',
  'white shadow',
  'black outline',
  'grey outline',
  'white outline',
] as const;

/** A page with a close button. Its picture lies in "Graphics/UI/"; without one the scene is seen behind it. */
export interface PageLook {
  picture: string;
  close: ButtonPlace;
}

/** Things in rows; `step` leads from one to the next. */
export interface GridLook extends PageLook {
  area: Area;
  columns: number;
  step: Place;
  entry: ButtonStyle;
}

/** How the player's own screens look in a game. Files are named within the folder of their kind. */
export interface GameLook {
  font: { name: string; size: number };
  talkColour: Colour;
  uiColour: Colour;
  textEffect: (typeof TEXT_EFFECTS)[number];
  /** Files of "Audio/SE/". */
  sounds: { click: string; enter: string; cancel: string; error: string };
  hasMenuButton: boolean;
  /** What a choice's options look like. */
  option: ButtonStyle;
  title: {
    /** Starts at once instead. */
    isSkipped: boolean;
    showsLogo: boolean;
    /** In "Graphics/Background/". */
    picture: string;
    /** In "Audio/BGM/". */
    music: string;
    /** New game, load, pictures, music, settings and exit. */
    buttons: ButtonPlace[];
  };
  /** Save, load, log, auto-play, settings and back. */
  menu: { picture: string; buttons: ButtonPlace[] };
  /** The picture gallery; `thumbnail` and `locked`, a picture of "Graphics/System/", stand on the entries. */
  pictures: GridLook & {
    text: Place | null;
    thumbnail: Place;
    /** Pixels; their width follows the game's. */
    thumbnailHeight?: number;
    /** The room for the names of pictures, which stand beside the small ones; null leaves them out. */
    nameWidth: number | null;
    locked: string;
  };
  music: GridLook & { text: Place | null; name: Place; locked: string };
  saves: GridLook & {
    slots: number;
    /** Where each of them stands on a slot. */
    name: Place | null;
    date: Place | null;
    thumbnail: Place | null;
    /** Percent of the game. */
    thumbnailSize: number;
    /** Pages instead of one long list. */
    pages: { previous: ButtonPlace; next: ButtonPlace; number: Place } | null;
  };
  box: {
    face: 'half-body' | 'framed' | 'on top';
    picture: string;
    /** From the edges of the screen. */
    place: Place;
    text: Place;
    faceFrame: Place & { picture: string };
    name: Place & { picture: string; text: Place; isCentred: boolean };
  };
  log: PageLook & { area: Area };
  settings: PageLook & {
    bar: { picture: string; fill: string };
    musicBar: Place | null;
    soundBar: Place | null;
    voiceBar: Place | null;
    title: ButtonPlace;
    autoPlay: { on: ButtonPlace; off: ButtonPlace } | null;
    fullScreen: { on: ButtonPlace; off: ButtonPlace } | null;
  };
}

/** What authors say of it; the rest is plain. */
export type LookSettings = { [Part in keyof GameLook]?: Partial<GameLook[Part]> | GameLook[Part] };
