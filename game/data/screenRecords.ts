import { DButtonIndex, DFileName, DMusicItem, DPoint, DViewport } from './DRecords';
import type { OByteReader } from './OByteReader';

/** The title screen. Its first six buttons: new game, load, pictures, music, settings, exit. */
export class DTitle {
  /** Shows the platform's logo first. */
  readonly showLog: boolean;
  readonly logoImage: DFileName;
  readonly titleImagle: DFileName;
  readonly drawTitle: boolean;
  readonly bgm: DMusicItem;
  readonly buttons: DButtonIndex[];

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.showLog = reader.readInt32() !== 0;
    this.logoImage = new DFileName(reader);
    this.titleImagle = new DFileName(reader);
    this.drawTitle = reader.readInt32() !== 0;
    this.bgm = new DMusicItem(reader);
    this.buttons = reader.readList(each => new DButtonIndex(each));
  }
}

/** The menu. Its first six buttons: save, load, log, automatic play, settings, back. */
export class DGameMenu {
  readonly backImage: DFileName;
  readonly buttons: DButtonIndex[];

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backImage = new DFileName(reader);
    this.buttons = reader.readList(each => new DButtonIndex(each));
  }
}

/** A picture of the gallery. */
class DCGItem {
  readonly name: string;
  readonly cgpath: DFileName;
  readonly message: string;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.name = reader.readString();
    this.cgpath = new DFileName(reader);
    this.message = reader.readString();
  }
}

/** The gallery of pictures. */
export class DCG {
  readonly backimage: DFileName;
  /** Entries in a row, and the pixels from one to the next. */
  readonly column: number;
  readonly spanRow: number;
  readonly spanCol: number;
  readonly showMessage: boolean;
  /** Where the description of an entry stands. */
  readonly megX: number;
  readonly megY: number;
  readonly zoom: number;
  /** Where the picture stands within its cell. */
  readonly cgx: number;
  readonly cgy: number;
  /** Stands for what the reader has yet to see. */
  readonly nopic: DFileName;
  readonly cglist: DCGItem[];
  readonly viewport: DViewport;
  readonly backButton: DButtonIndex;
  readonly closeButton: DButtonIndex;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backimage = new DFileName(reader);
    this.column = reader.readInt32();
    this.spanRow = reader.readInt32();
    this.spanCol = reader.readInt32();
    this.showMessage = reader.readInt32() !== 0;
    this.megX = reader.readInt32();
    this.megY = reader.readInt32();
    this.zoom = reader.readInt32();
    this.cgx = reader.readInt32();
    this.cgy = reader.readInt32();
    this.nopic = new DFileName(reader);
    this.cglist = reader.readList(each => new DCGItem(each));
    this.viewport = new DViewport(reader);
    this.backButton = new DButtonIndex(reader);
    this.closeButton = new DButtonIndex(reader);
  }
}

/** A piece of the music gallery. */
class DBGMItem {
  readonly name: string;
  readonly bgmPath: DFileName;
  readonly picPath: DFileName;
  readonly message: string;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.name = reader.readString();
    this.bgmPath = new DFileName(reader);
    this.picPath = new DFileName(reader);
    this.message = reader.readString();
  }
}

/** The gallery of music. */
export class DBGM {
  readonly backimage: DFileName;
  readonly column: number;
  readonly spanRow: number;
  readonly spanCol: number;
  readonly showPic: boolean;
  readonly showMsg: boolean;
  readonly px: number;
  readonly py: number;
  /** Where the description of a piece stands. */
  readonly mx: number;
  readonly my: number;
  /** Where a piece's name stands within its cell. */
  readonly nx: number;
  readonly ny: number;
  /** Stands for what the reader has yet to hear. */
  readonly noName: string;
  readonly noPic: DFileName;
  readonly bgmList: DBGMItem[];
  readonly viewport: DViewport;
  readonly selectButton: DButtonIndex;
  readonly closeButton: DButtonIndex;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backimage = new DFileName(reader);
    this.column = reader.readInt32();
    this.spanRow = reader.readInt32();
    this.spanCol = reader.readInt32();
    this.showPic = reader.readInt32() !== 0;
    this.showMsg = reader.readInt32() !== 0;
    this.px = reader.readInt32();
    this.py = reader.readInt32();
    this.mx = reader.readInt32();
    this.my = reader.readInt32();
    this.nx = reader.readInt32();
    this.ny = reader.readInt32();
    this.noName = reader.readString();
    this.noPic = new DFileName(reader);
    this.bgmList = reader.readList(each => new DBGMItem(each));
    this.viewport = new DViewport(reader);
    this.selectButton = new DButtonIndex(reader);
    this.closeButton = new DButtonIndex(reader);
  }
}

/** More than any reader fills; all of them may be drawn at once. */
const MOST_SLOTS = 1000;

/** The screen of saves. */
export class DSaveData {
  readonly showMapName: boolean;
  readonly showDate: boolean;
  readonly backimage: DFileName;
  /** Number of slots. */
  readonly max: number;
  readonly column: number;
  readonly spanRow: number;
  readonly spanCol: number;
  readonly showMinPic: boolean;
  readonly nameX: number;
  readonly nameY: number;
  readonly dateX: number;
  readonly dateY: number;
  readonly picX: number;
  readonly picY: number;
  /** Size of the pictures, in percent of the game. */
  readonly zoom: number;
  readonly viewport: DViewport;
  readonly backButton: DButtonIndex;
  readonly closeButton: DButtonIndex;
  /** 1 turns pages; with anything else the slots are one list that scrolls. */
  readonly turnPageSwitch: number = 0;
  readonly previousPageBtn: DButtonIndex | undefined;
  readonly nextPageBtn: DButtonIndex | undefined;
  readonly pageNumberTextPos: DPoint | undefined;
  readonly fontName: string = '';
  readonly fontSize: number = 0;

  constructor(reader: OByteReader, version: number) {
    reader.readInt32(); // length
    this.showMapName = reader.readInt32() !== 0;
    this.showDate = reader.readInt32() !== 0;
    this.backimage = new DFileName(reader);
    this.max = Math.min(reader.readInt32(), MOST_SLOTS);
    this.column = reader.readInt32();
    this.spanRow = reader.readInt32();
    this.spanCol = reader.readInt32();
    this.showMinPic = reader.readInt32() !== 0;
    this.nameX = reader.readInt32();
    this.nameY = reader.readInt32();
    this.dateX = reader.readInt32();
    this.dateY = reader.readInt32();
    this.picX = reader.readInt32();
    this.picY = reader.readInt32();
    this.zoom = reader.readInt32();
    this.viewport = new DViewport(reader);
    this.backButton = new DButtonIndex(reader);
    this.closeButton = new DButtonIndex(reader);
    if (version < 106) return;
    this.turnPageSwitch = reader.readInt32();
    this.previousPageBtn = new DButtonIndex(reader);
    this.nextPageBtn = new DButtonIndex(reader);
    this.pageNumberTextPos = new DPoint(reader);
    this.fontName = reader.readString();
    this.fontSize = reader.readInt32();
  }
}

/** The box of the message box, on the screen; the rest lies within it. */
class TalkWin {
  readonly backX: number;
  readonly backY: number;
  readonly backimage: DFileName;
  readonly FaceBorderImage: DFileName;
  readonly FaceBorderX: number;
  readonly FaceBorderY: number;
  readonly textX: number;
  readonly textY: number;
  readonly buttons: DButtonIndex[];

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backX = reader.readInt32();
    this.backY = reader.readInt32();
    this.backimage = new DFileName(reader);
    this.FaceBorderImage = new DFileName(reader);
    this.FaceBorderX = reader.readInt32();
    this.FaceBorderY = reader.readInt32();
    this.textX = reader.readInt32();
    reader.readInt32(); // width of the text
    this.textY = reader.readInt32();
    reader.readInt32(); // height of the text
    this.buttons = reader.readList(each => new DButtonIndex(each));
  }
}

/** The speaker's name, measured from the message box. */
class NameWin {
  readonly backX: number;
  readonly backY: number;
  readonly backimage: DFileName;
  readonly isCenter: boolean;
  readonly textX: number;
  readonly textY: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backX = reader.readInt32();
    this.backY = reader.readInt32();
    this.backimage = new DFileName(reader);
    this.isCenter = reader.readInt32() !== 0;
    this.textX = reader.readInt32();
    this.textY = reader.readInt32();
  }
}

/** How lines are shown, and the style of text choices. */
export class DMessageBox {
  /** 0 a half-body figure beside the text, 1 a face in a frame within the box, 2 a face on top of it. */
  readonly FaceStyle: number;
  readonly ChoiceButtonIndex: number;
  readonly Talk: TalkWin;
  readonly Name: NameWin;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.FaceStyle = reader.readInt32();
    this.ChoiceButtonIndex = reader.readInt32();
    this.Talk = new TalkWin(reader);
    this.Name = new NameWin(reader);
  }

  get faceInMessageBox(): boolean {
    return this.FaceStyle === 1;
  }
}

/** The log of lines. */
export class DReplay {
  readonly backimage: DFileName;
  readonly closeButton: DButtonIndex;
  readonly viewport: DViewport;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backimage = new DFileName(reader);
    this.closeButton = new DButtonIndex(reader);
    this.viewport = new DViewport(reader);
  }
}

/** The screen of settings. */
export class DSetting {
  readonly backimage: DFileName;
  /** A volume bar: its ground and what fills it. */
  readonly barNone: DFileName;
  readonly barMove: DFileName;
  readonly BgmX: number;
  readonly BgmY: number;
  readonly SeX: number;
  readonly SeY: number;
  readonly VoiceX: number;
  readonly VoiceY: number;
  /** What the screen offers; the way back to the title is always there. */
  readonly ShowFull: boolean;
  readonly SHowAuto: boolean;
  readonly ShowBGM: boolean;
  readonly ShowSE: boolean;
  readonly ShowVoice: boolean;
  readonly ShowTitle: boolean;
  readonly closeButton: DButtonIndex;
  readonly fullButton: DButtonIndex;
  readonly winButton: DButtonIndex;
  readonly AutoOn: DButtonIndex;
  readonly AutoOff: DButtonIndex;
  readonly TitleButton: DButtonIndex;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.backimage = new DFileName(reader);
    this.barNone = new DFileName(reader);
    this.barMove = new DFileName(reader);
    this.BgmX = reader.readInt32();
    this.BgmY = reader.readInt32();
    this.SeX = reader.readInt32();
    this.SeY = reader.readInt32();
    this.VoiceX = reader.readInt32();
    this.VoiceY = reader.readInt32();
    this.ShowFull = reader.readInt32() !== 0;
    this.SHowAuto = reader.readInt32() !== 0;
    this.ShowBGM = reader.readInt32() !== 0;
    this.ShowSE = reader.readInt32() !== 0;
    this.ShowVoice = reader.readInt32() !== 0;
    this.ShowTitle = reader.readInt32() !== 0;
    this.closeButton = new DButtonIndex(reader);
    this.fullButton = new DButtonIndex(reader);
    this.winButton = new DButtonIndex(reader);
    this.AutoOn = new DButtonIndex(reader);
    this.AutoOff = new DButtonIndex(reader);
    this.TitleButton = new DButtonIndex(reader);
  }
}
