/*
 * Tells a group chat on a telephone as script steps. A message is a pair of sender and text, and
 * it can stand in one list with ordinary steps, which pass through unchanged. All messages go
 * through one shared chat, which has to be open while they are said, so the telephone rises first
 * and sinks only after the chat has closed.
 */
import { Chat, Contact } from '../writer/game/chat';
import { pause } from '../writer/game/flow';
import type { Game } from '../writer/game/Game';
import { hideTextBox } from '../writer/game/screens';
import type { GamePart } from '../writer/game/script';
import { sound } from '../writer/game/stage';
import { CHAT, phone } from './layers';

const PHONE = { x: 736, y: 34, width: 470, height: 652 };
/**
 * The part of the phone where the chat is drawn, derived from PHONE so that both move together: x
 * 758, y 122, 418 wide and 524 high.
 */
const SCREEN = { x: PHONE.x + 22, y: PHONE.y + 88, width: PHONE.width - 52, height: PHONE.height - 128 };

/**
 * Its number lies between the phone at 30 and the curtain at 40, so messages cover the one and are
 * covered by the other.
 */
const chat = new Chat(CHAT);

/** Thirty-one people who look after each other and call it something else. */
export function neighbours(game: Game) {
  const look = {
    bubble: 'bubble.webp',
    edges: [16, 16, 16, 16],
    padding: [11, 11, 16, 16],
    faceSize: 54,
    size: 23,
    nameSize: 22,
    gaps: [14, 10, 10, 4, 6],
  } as const;
  const contact = (name: string, face: string) => game.contact(name, { ...look, face: `face-${face}.webp` });
  return {
    granny: contact('阿婆', 'granny'),
    k: contact('老K烤鱿鱼', 'k'),
    hua: contact('花姐糖水', 'hua'),
    liang: contact('修伞老梁', 'liang'),
    ahe: game.contact('阿禾', { ...look, face: 'face-ahe.webp', side: 'right', bubble: 'bubble-own.webp' }),
  };
}

/** Softer than all else: many come one after the other. */
const rings = sound('message.mp3', { volume: 60 });

type Message = readonly [from: Contact, text: string];

/**
 * A step list can also be an array of two that ends in a line of text. Only a Contact in first
 * place makes it a message.
 */
const isMessage = (part: Message | GamePart): part is Message =>
  Array.isArray(part) && part.length === 2 && typeof part[1] === 'string' && part[0] instanceof Contact;

/** Messages, with whatever happens between them. */
export const messages = (...parts: (Message | GamePart)[]): GamePart =>
  parts.map(part => (isMessage(part) ? send(part) : part));

/**
 * Whoever writes on the right holds the telephone, so their own messages don't ring.
 */
function send([from, text]: Message): GamePart {
  const isOwn = from.settings.side === 'right';
  return [isOwn ? [] : rings, chat.says(from, text)];
}

export const photograph = (from: Contact, picture: string): GamePart => [rings, chat.shows(from, picture)];

/** The telephone comes up, and they say what they have to say. */
export const inTheGroup = (...parts: (Message | GamePart)[]): GamePart => [
  hideTextBox(),
  phone.show('Other/phone.webp', { x: PHONE.x, y: PHONE.y + 90, opacity: 0 }),
  phone.moveTo({ x: PHONE.x, y: PHONE.y }, 0.35),
  pause(0.35),
  chat.open(SCREEN),
  messages(...parts),
  chat.close(),
  phone.moveTo({ x: PHONE.x, y: PHONE.y + 90, opacity: 0 }, 0.3),
  pause(0.3),
  phone.hide(),
];
