import { type HostColor, host } from '../runtime/host';
import { OColorVal } from '../runtime/OColorVal';
import { DCustomUIData } from './DCustomUIData';
import { DButton, DFileName, DMusicItem } from './DRecords';
import type { OByteReader } from './OByteReader';
import { DBGM, DCG, DGameMenu, DMessageBox, DReplay, DSaveData, DSetting, DTitle } from './screenRecords';

/** Authors choose sizes for another way of drawing. */
const FONT_SCALE = 0.85;

const SHADOW = 2;
const OUTLINE = 1;
const GREYS = [0, 125, 255];

/** The look and the settings of a work. */
export class DSystem {
  readonly FontName: string;
  /** Pixels; the message box lowers it when its lines would be too high. */
  FontSize: number;
  readonly talkInk: OColorVal;
  readonly FontTalkColor: HostColor;
  readonly uiInk: OColorVal;
  readonly FontUiColor: HostColor;
  /** 0 none, 1 outline, 2 shadow. */
  readonly effectStyle: number = 0;
  readonly effectColor: HostColor | undefined;
  readonly SkipTitle: boolean;
  /** Where a new game begins. */
  readonly StartStoryId: number;
  readonly IconName: DFileName;
  readonly ShowAD: boolean;
  readonly AuthorWords: string;
  readonly AuthorWordsTiming: number;
  readonly AutoRun: boolean;
  readonly ShowSystemMenu: boolean;
  /** Sounds of buttons, tapped and entered by the pointer. */
  readonly SEClick: DMusicItem;
  readonly SEMove: DMusicItem;
  readonly SECancel: DMusicItem;
  readonly SEError: DMusicItem;
  readonly Title: DTitle;
  readonly GameMenu: DGameMenu;
  readonly CG: DCG;
  readonly BGM: DBGM;
  readonly SaveData: DSaveData;
  readonly MessageBox: DMessageBox;
  readonly Replay: DReplay;
  readonly Setting: DSetting;
  /** Styles; everything else names them by their number here. */
  readonly Buttons: DButton[];
  readonly UIInitSave: boolean;
  /** Screens of the work's own; files before version 103 have none. */
  readonly Cuis: DCustomUIData[] | undefined;
  /** The screen that the menu button opens; 10001 is the standard menu. */
  readonly MenuIndex: number = 0;

  constructor(reader: OByteReader, version: number) {
    reader.readInt32(); // length
    this.FontName = reader.readString();
    this.FontSize = Math.trunc(reader.readInt32() * FONT_SCALE);
    this.talkInk = new OColorVal(reader.readString());
    this.FontTalkColor = this.talkInk.getColor();
    this.uiInk = new OColorVal(reader.readString());
    this.FontUiColor = this.uiInk.getColor();
    if (version >= 101) [this.effectStyle, this.effectColor] = textEffect(reader.readInt32());
    this.SkipTitle = reader.readInt32() !== 0;
    this.StartStoryId = reader.readInt32();
    reader.readInt32(); // automatic update
    this.IconName = new DFileName(reader);
    this.ShowAD = reader.readInt32() !== 0;
    this.AuthorWords = reader.readString();
    this.AuthorWordsTiming = reader.readInt32();
    this.AutoRun = reader.readInt32() !== 0;
    this.ShowSystemMenu = reader.readInt32() !== 0;
    this.SEClick = new DMusicItem(reader);
    this.SEMove = new DMusicItem(reader);
    this.SECancel = new DMusicItem(reader);
    this.SEError = new DMusicItem(reader);
    this.Title = new DTitle(reader);
    this.GameMenu = new DGameMenu(reader);
    this.CG = new DCG(reader);
    this.BGM = new DBGM(reader);
    this.SaveData = new DSaveData(reader, version);
    this.MessageBox = new DMessageBox(reader);
    this.Replay = new DReplay(reader);
    this.Setting = new DSetting(reader);
    this.Buttons = reader.readList(each => new DButton(each));
    this.UIInitSave = reader.readInt32() !== 0;
    if (version < 103) return;
    this.Cuis = reader.readList(each => new DCustomUIData(each));
    this.MenuIndex = reader.readInt32();
  }
}

/** Shadows in three greys, then outlines in the same. */
function textEffect(style: number): [style: number, color: HostColor | undefined] {
  if (style < 1 || style > 6) return [0, undefined];
  const grey = GREYS[(style - 1) % GREYS.length];
  return [style > GREYS.length ? OUTLINE : SHADOW, host.SALColor(grey, grey, grey, 255)];
}
