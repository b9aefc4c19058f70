import type { SavedPurchase } from '../shop/purchaseRecords';

/** Who saved, where and when. */
export class DGameHeader {
  Platform = 'Initial';
  /** Other players read it. */
  Version = '1.0.0.0913';
  /** The work. */
  Name = '';
  /** The story at the bottom of the stack. */
  StoryName = '';
  StoryID = 0;
  /** Milliseconds since 1970. */
  SaveTime: number | '' = '';
}

/** The blocks that are open in a story, bottom first, as "0", "1", ...; `length` counts them. */
export type SavedBlocks = Record<string, string | number>;

/** The texts of a list as saves have it; `length` may say more than there is. */
export function textsOf(saved: Record<string, string | number> | undefined): string[] {
  const length = Math.min(Number(saved?.length) || 0, Object.keys(saved ?? {}).length);
  return Array.from({ length }, (_, at) => String(saved?.[at] ?? ''));
}

/** An event at which a story stands; `savedPlace.ts` finds it by what is around it where others are like it. */
export interface SavedEvent {
  /** Of the events around it. */
  marks: number[];
  /** Which of the marks is its own. */
  own: number;
  /** Which of the equal events in the story it is, and how many there are. */
  which: number;
  of: number;
}

/** Where a story of the stack stands, with the one that it has called within it. */
export class DLogic {
  /** Levels below it. */
  Depth = 0;
  StoryId: number | string = 0;
  Pos: number | string = 0;
  IsHaveSub: number | string = 0;
  SubStory: DLogic | '' = '';
  IndentStack: SavedBlocks = {};
  /** The work's own screen that was open at its place; other players neither write nor read it. */
  Screen?: number;
  /** Finds the place again when the work's author has written on; other players neither write nor read it, either. */
  Event?: SavedEvent;
}

/** How a layer is turned; saves of every player begin with `haveRotate`. */
export interface LayerRotation {
  haveRotate: 0 | 1;
  totalFrams?: number;
  currentFrams?: number;
  RotateX?: number;
  RotateY?: number;
  /** 0 around the middle, 1 the corner, 10 a point. */
  type?: number;
  totalAngle?: number;
  currentAngle?: number;
}

/** A chat in files up to version 104; bubbles bring their own look. */
export interface OldChat {
  level: number | string;
  x: number;
  y: number;
  width: number;
  height: number;
  visible: boolean;
  data: OldBubble[];
}

export interface OldBubble {
  layout: number | string;
  bottomPath: string;
  type: number | string;
  name: string;
  facePath: string;
  message: string;
  size: number | string;
}

/** A chat in newer files; bubbles name the character who writes. */
export interface NewChat {
  width: number;
  height: number;
  /** 0 to 255. */
  opacity: number;
  spaceLeft: number;
  spaceRight: number;
  spaceTop: number;
  spaceBottom: number;
  visible: boolean;
  x: number;
  y: number;
  /** Percent. */
  zoomX: number;
  zoomY: number;
  data: NewBubble[];
}

export interface NewBubble {
  characterIndex: number | string;
  type: number | string;
  largePic: string;
  message: string;
  size: number | string;
}

/** What lines leave behind in their message box for those that don't say otherwise. */
export interface BoxHabits {
  /** Of names: "red,green,blue". */
  colour: string;
  /** The box goes with its line. */
  leaves: boolean;
}

export interface SavedBox extends BoxHabits {
  /** The arguments of the line that stands there. */
  line: string[] | null;
  /** Where its text has moved to. */
  place?: { x: number; y: number };
}

/** The message boxes, and the one in use. */
export interface SavedSpeech {
  inUse: number;
  boxes: SavedBox[];
  /** The level of the story that has broken in, of those that wait. */
  until: number;
}

/** The stage. */
export class DCanvas {
  /** For older players. */
  FloatStatus = -1;
  /** 1 for each group of floating controls that shows. */
  FloatStatusNew: number[] = [];
  WeatherType = 0;
  /** Seven fields for each layer, "|" behind each. */
  Layers = '';
  CuiIndex = -1;
  LayerRotateInfo: LayerRotation[] = [];
  /** By layer. */
  LayerMirrorInfo: Record<string, boolean> = {};
  chatInfo: Record<string, OldChat> = {};
  chatNewInfo: Record<string, NewChat> = {};
  /** What has been told, also under stories that have broken in; other players neither write nor read it. */
  Messages?: Omit<SavedSpeech, 'until'> & { waiting?: SavedSpeech[] };
}

/** Music and ambience; the other fields are for players that read them. */
export class DMusic {
  BGM = '';
  BGS = '';
  SE = '';
  Voice = '';
  /** The reader's settings. */
  BGMV = 0;
  BGSV = 0;
  /** The tracks' own volumes, 0 to 100; older saves and other players lack them. */
  BGMTrack?: number;
  BGSTrack?: number;
  SEV = 0;
  VoiceV = 0;
  BGMFade = false;
  BGSFade = false;
  VoiceFade = false;
  BGMFadeTime = 0;
  BGMFadeTimeMax = 0;
  BGSFadeTime = 0;
  BGSFadeTimeMax = 0;
  VoiceFadeTime = 0;
  VoiceFadeTimeMax = 0;
}

/** The story's values. */
export class DSystemDefine {
  Vars = '';
  /** Strings in saves of old players. */
  String = '';
  /** A record, or its JSON text in old saves. */
  varString: Record<string, string> | string = {};
}

/** The picture of a slot. */
export class DThumbnail {
  base64?: string;
  cloudImageUrl?: string;
}

export interface SavedAnimation {
  oaf2Path: string;
  x: number;
  y: number;
  opacity: number;
  zoom_x: number;
  zoom_y: number;
  mirror: boolean;
  /** Its layer. */
  id: number;
  actionType: { actType: number; actIndex: number }[];
  /** The speaker with whom it moves. */
  followName: string;
  errorPic: string;
}

/** A whole save, as its JSON text has it. */
export class SaveFrame {
  Header = new DGameHeader();
  Logic = new DLogic();
  Canvas = new DCanvas();
  Music = new DMusic();
  SystemDefine = new DSystemDefine();
  /** The lines of the log as "0", "1", ...; `length` counts them. */
  RePlay: Record<string, string | number> = {};
  OAF2: { OafDataList: SavedAnimation[] } | '' = '';
  Thumbnail = new DThumbnail();
  /** For other players, which expect a list. */
  layerRotateInfo: never[] = [];
  PlayerBuyItem: { items: SavedPurchase[] } = { items: [] };
}
