import { StoryCode } from '../../../codec/StoryCode';
import type { ByteWriter } from './ByteWriter';
import { event, type GameEvent } from './event';
import { plainSigns } from './plainSigns';
import type { Area } from './records';

const SIDES = { left: 1, middle: 2, right: 3 } as const;
const ENTRIES = { fade: 0, slide: 1, unfold: 2, rise: 3, cross: 4, elastic: 5, bounce: 6 } as const;
const TYPES = { text: 1, picture: 2, voice: 3 } as const;

type Margins = readonly [top: number, bottom: number, left: number, right: number];

/** How somebody's messages look; pixels. */
export interface ContactSettings {
  side?: keyof typeof SIDES;
  /** A picture in "Graphics/face/". */
  face?: string;
  faceSize?: number;
  /** A picture in "Graphics/UI/", and how much of its edges keeps its size. */
  bubble?: string;
  edges?: Margins;
  /** Between the bubble and its text. */
  padding?: Margins;
  entry?: keyof typeof ENTRIES;
  /** Sounds with each message, from "Audio/se/". */
  sound?: string;
  /** The number of the screen that a tap on the face opens. */
  opens?: number;
  font?: string;
  size?: number;
  nameSize?: number;
  /** Above each message; between face and name, face and bubble, name and bubble; between lines. */
  gaps?: readonly [message: number, name: number, face: number, bubble: number, line: number];
}

/** Somebody who sends messages. */
export class Contact {
  constructor(
    readonly id: number,
    readonly name: string,
    readonly settings: ContactSettings,
  ) {}

  write(writer: ByteWriter): void {
    const {
      side = 'left',
      face = '',
      faceSize = 64,
      bubble = '',
      edges,
      padding,
      entry = 'fade',
    } = this.settings;
    const {
      sound = '',
      opens,
      font = '',
      size = 22,
      nameSize = 16,
      gaps = [16, 4, 12, 4, 6],
    } = this.settings;
    const [message, name, beside, below, line] = gaps;
    writer
      .int(this.id)
      .text(this.name, face)
      .int(SIDES[side], faceSize, faceSize)
      .text(bubble)
      .int(ENTRIES[entry])
      .text(sound, opens ?? '')
      .int(...(edges ?? [12, 12, 12, 12]), ...(padding ?? [12, 12, 16, 16]))
      .int(message, name, beside)
      .text(font)
      .int(size, below, line, nameSize, VOICE_HEIGHT)
      .text('', '');
  }
}

/** For the authoring tool alone. */
const VOICE_HEIGHT = 40;
const SOLID = 255;

/** Messages on a layer of the scene. Old files name the sender's look with each message, newer ones the sender. */
export class Chat {
  constructor(readonly layer: number) {}

  /** Shows what has been sent, unless it's to start empty. */
  open({ x, y, width, height }: Area, { keeps = true, margins = [0, 0, 0, 0] as Margins } = {}): GameEvent {
    const area = [x, y, width, height, '', ...margins, '', 100, 100, SOLID] as const;
    return event(StoryCode.CHAT, this.layer, true, keeps, ...area);
  }

  /** What is sent meanwhile is there when it's opened again. */
  close = (keeps = true) => event(StoryCode.CHAT, this.layer, false, keeps);

  says = (sender: Contact, text: string) => this._send(sender, 'text', plainSigns(text));

  /** Files of "Graphics/chat/": what the message shows, and what a tap on it opens. */
  shows = (sender: Contact, picture: string, large = picture) =>
    this._send(sender, 'picture', large, 0, picture);

  /** A file of "Audio/Voice/" and its seconds. */
  speaks = (sender: Contact, file: string, seconds: number) => this._send(sender, 'voice', file, seconds);

  private _send(
    { id, name, settings }: Contact,
    type: keyof typeof TYPES,
    content: string,
    size = 0,
    small = '',
  ): GameEvent {
    const { side = 'left', bubble = '', face = '' } = settings;
    const look = [SIDES[side], bubble, TYPES[type], name, face] as const;
    return event(StoryCode.CHAT_MESSAGE, this.layer, ...look, content, size, '', '', '', id, small);
  }
}
