import type { OByteReader } from './OByteReader';

/** Somebody who writes in chats, with the look of his bubbles; lengths in pixels. */
export class DChatCharacter {
  readonly ID: number;
  readonly name: string;
  readonly facePath: string;
  /** 1 left, 2 in the middle and without a face, 3 right. */
  readonly layoutType: number;
  readonly faceWidth: number;
  readonly faceHeight: number;
  readonly bgPath: string;
  /** How a new bubble comes in. */
  readonly sendActionType: number;
  /** The sound of a new bubble. */
  readonly cgPath: string;
  /** The custom screen that a tap on the face opens. */
  readonly uiIndex: string;
  /** What the nine parts of the bubble's frame keep. */
  readonly bgTopH: number;
  readonly bgBottomH: number;
  readonly bgLeftW: number;
  readonly bgRightW: number;
  /** Room around the text within the frame. */
  readonly msgAreaTopH: number;
  readonly msgAreaBottomH: number;
  readonly msgAreaLeftW: number;
  readonly msgAreaRightW: number;
  /** Gap above each bubble. */
  readonly bubbleOffY: number;
  readonly spaceFaceAndName: number;
  readonly spaceFaceAndMsg: number;
  readonly msgFontPath: string;
  readonly msgFontSize: number;
  readonly spaceNameAndMsg: number;
  readonly lineSpace: number;
  readonly nameFontSize: number;
  readonly voiceHeight: number;
  readonly a: string;
  readonly b: string;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.ID = reader.readInt32();
    this.name = reader.readString();
    this.facePath = reader.readString();
    this.layoutType = reader.readInt32();
    this.faceWidth = reader.readInt32();
    this.faceHeight = reader.readInt32();
    this.bgPath = reader.readString();
    this.sendActionType = reader.readInt32();
    this.cgPath = reader.readString();
    this.uiIndex = reader.readString();
    this.bgTopH = reader.readInt32();
    this.bgBottomH = reader.readInt32();
    this.bgLeftW = reader.readInt32();
    this.bgRightW = reader.readInt32();
    this.msgAreaTopH = reader.readInt32();
    this.msgAreaBottomH = reader.readInt32();
    this.msgAreaLeftW = reader.readInt32();
    this.msgAreaRightW = reader.readInt32();
    this.bubbleOffY = reader.readInt32();
    this.spaceFaceAndName = reader.readInt32();
    this.spaceFaceAndMsg = reader.readInt32();
    this.msgFontPath = reader.readString();
    this.msgFontSize = reader.readInt32();
    this.spaceNameAndMsg = reader.readInt32();
    this.lineSpace = reader.readInt32();
    this.nameFontSize = reader.readInt32();
    this.voiceHeight = reader.readInt32();
    this.a = reader.readString();
    this.b = reader.readString();
  }
}

/** The people of the work's chats; files before version 105 have none. */
export class DCharacter {
  readonly chatCharacters: DChatCharacter[] = [];

  constructor(reader: OByteReader, version: number) {
    if (version < 105) return;
    this.chatCharacters = reader.readList(each => new DChatCharacter(each));
    reader.readList(skipGroup);
  }

  GetChatCharacterByID(id: number | string): DChatCharacter | undefined {
    return this.chatCharacters.find(character => character.ID === Number(id));
  }
}

function skipGroup(reader: OByteReader): void {
  reader.readString();
  reader.readInt32();
  reader.readInt32();
}
