import { expect, it } from 'vitest';
import { Chat, Contact } from './chat';
import {
  advert,
  anyOf,
  choose,
  chooseButton,
  comment,
  cutTo,
  goTo,
  inNote,
  leaveFor,
  leaveLoop,
  onlyIf,
  pause,
  repeatForever,
  shownAs,
  topUp,
  toTitle,
  visit,
  when,
} from './flow';
import { says, speaker } from './lines';
import { ButtonStyle } from './records';
import { Story } from './Story';
import { backToStory, hideFloating, loadFrom, open, refresh, saveTo } from './screens';
import { type GamePart, toEvents } from './script';
import { flash, Layer, music, noSound, shake } from './stage';
import {
  deviceTime,
  flowersBought,
  hasBoughtFlowers,
  isOn,
  largest,
  NumberValue,
  random,
  serverTime,
  TextValue,
  touched,
} from './values';

const coins = new NumberValue(4);
const nights = new NumberValue(2, 'kept');
const word = new TextValue(6);
const door = new ButtonStyle(3, 'door', 'door.png', 'door.png');
const dawn = new Story(1, 'Dawn');
const lamp = new Layer(5);
const mei = new Contact(9, 'Mei', { side: 'right', face: 'mei.png', bubble: 'b.png' });

/** The number of an event, then its arguments. */
const spelled = (part: GamePart) =>
  toEvents(part).map(({ code, argv }) => [code, argv.join(';')].join(' ').trim());

it.each<[string, GamePart, event: string]>([
  ['a line', 'One\ntwo', '100 ;;One\\ntwo;;0;2;2;1'],
  ['values in a line', says('Mei', `${coins} ${nights} ${word}`), '100 Mei;;\\v[5] \\x[3] \\t[7];;0;2;2;1'],
  [
    'a speaker with a face',
    speaker('Mei', { face: 'mei.png', place: 'top' })('Hm', { place: 'middle' }),
    '100 Mei;;Hm;mei.png;0;1;2;1',
  ],
  [
    'a line that rolls',
    says('', 'End', { rolls: { seconds: 2, from: ['middle', 'end'], to: ['middle', -50] }, voice: 3 }),
    '100 ;;End;;0;2;2;1;;;;;;;;;;1|120|1,2|1,3|0,0|0,-50;3',
  ],
  [
    'a box of its own',
    says('', 'Hm', { box: { at: { x: 5, y: 6 } }, stepsForward: 2, staysIn: 'third' }),
    '100 ;;Hm;;0;2;2;1;;;;;;;;;0,|1,5,6|1,2,0|1,1,0|0,|0,0,0;;',
  ],
  ['a change', coins.take(2), '207 4;2;0;2;;0'],
  ['a draw', coins.set(random(1, 3)), '207 4;0;2;1|4;;0'],
  ['a change of a named number', coins.named.add(nights), '207 4;1;3;2;;1'],
  ['a kept number', nights.times(deviceTime('hour')), '213 2;3;10;4;;0'],
  ['flowers', coins.set(flowersBought), '216 4;0;6;0;;0;-1;0;0'],
  ['two operands', nights.add(random(2, 9).times(largest(3, coins))), '216 EX|2;1;2;2|10;;0;2;7;n|3,v|4'],
  ['the time', coins.set(serverTime('weekday')), '207 4;0;5;3;;0'],
  ['a text', word.set(`${coins}`), '215 6;\\v[5]'],
  ['a jump', goTo(dawn, { fade: 0.5 }), '206 7;1;;30'],
  ['a jump that fades sounds', goTo(dawn, { fade: { sounds: 1 } }), '206 7;0;;0;1;0;0;;1;60'],
  ['a cut', cutTo(dawn), '2062 1;7'],
  ['a way out of a screen', leaveFor(dawn), '2063 7'],
  ['a detour', visit(dawn), '251 7'],
  ['the title', toTitle(1), '208 1;60'],
  ['a pause', pause(0.5), '210 30'],
  ['a note', comment('Later'), '107 Later'],
  ['an event in a note', inNote(pause(1)), '107 @i~210|1|60'],
  ['a detour in a note', inNote(visit(dawn)), '107 @i~251|1|7'],
  ['an advert', advert({ key: 'k', question: 'Now?' }), '107 call_ad@@@@Now?@@@@-1@@0@@k'],
  ['flowers for sale', topUp(), '107 call_pay'],
  [
    'a picture',
    lamp.show('Other/lamp.png', { x: 1, y: 2, scale: 50 }),
    '400 5;Other/lamp.png;0;1;2;50;50;255;0',
  ],
  ['a named picture', lamp.show(word, { x: coins, y: coins }), '400 5;;1;4;4;100;100;255;0;;;1;6'],
  ['a way', lamp.moveTo({ x: 9, opacity: 0 }, 2), '402 5;;0;9;0;100;100;0;0;120'],
  ['a turn', lamp.turnTo(90, coins, { x: 3, y: 4 }), '404 5;1;4;0;90;;10;3,4'],
  ['a shake', shake(0.5, 3, 4), '302 3;4;0;60'],
  ['a flash', flash(0.5), '303 255,255,255;60'],
  ['music', music('sea.mp3', { volume: 50, fade: 1 }), '501 BGM/sea.mp3;50;;;1;60'],
  ['silence', noSound(2), '506 2'],
  ['a screen', open('save', 0.5), '214 10005;30'],
  ['the way back', backToStory(1), '151 0;1;60'],
  ['a new look', refresh(), '150'],
  ['controls', hideFloating(), '112 0;0;-1'],
  ['a save', saveTo(3), '218 0;3'],
  ['a load', loadFrom('auto', { deletes: true }), '218 1;-100;1'],
  [
    'a chat',
    new Chat(2).open({ x: 1, y: 2, width: 3, height: 4 }),
    '220 2;1;1;1;2;3;4;;0;0;0;0;;100;100;255',
  ],
  ['a message', new Chat(2).says(mei, 'Hi'), '221 2;3;b.png;1;Mei;mei.png;Hi;0;;;;9;'],
  [
    'a picture message',
    new Chat(2).shows(mei, 's.png', 'l.png'),
    '221 2;3;b.png;2;Mei;mei.png;l.png;0;;;;9;s.png',
  ],
])('says %s as players read it', (_what, part, event) => {
  expect(spelled(part)).toEqual([event]);
});
// Stories get their numbers when the work is written out.
dawn.id = 7;

/** Codes with their depth, and the arguments of the first. */
const shapeOf = (part: GamePart) => {
  const events = toEvents(part);
  return [events.map(({ code, indent }) => `${code}${'>'.repeat(indent)}`).join(' '), events[0].argv];
};

it.each<[string, GamePart, shape: string, argv: string[]]>([
  ['a condition', when(coins.atLeast(2), 'A', 'B'), '200 100> 211 100> 201', ['4', '1', '0', '2', '1', '']],
  ['without an else', when(nights.is(coins), 'A'), '200 100> 201', ['EX|2', '0', '1', '4', '0', '']],
  [
    'all of two',
    when([coins.is(1), isOn('ios')], 'A'),
    '217 100> 201',
    ['1', '0', '', '2', '4&0&0&1', 'PT&0&0&4'],
  ],
  [
    'one of two',
    when(anyOf(coins.is(1), touched(3)), 'A'),
    '217 100> 201',
    ['0', '0', '', '2', '4&0&0&1', 'MO&1&3&1'],
  ],
  ['a condition on flowers', when(hasBoughtFlowers(9), 'A'), '200 100> 201', ['FL', '1', '0', '9', '0', '']],
  ['a loop', repeatForever('A', leaveLoop()), '202 100> 209> 203', []],
  [
    'a choice',
    choose({ A: ['x'], B: choose({ C: 'y' }) }),
    '101 108> 100>> 108> 101>> 108>>> 100>>>> 102>> 102',
    ['A', 'B'],
  ],
  [
    'a choice with a condition and a time',
    choose({ A: onlyIf(coins.above(0), 'x') }, { seconds: 5, late: 'y' }),
    '1010 108> 100>> 108> 100>> 102',
    ['PELTEXT|2', '1', '0', '0', '5', '', '', '0', '0', 'A', '4,3,0,0', 'PELTIMEOVER|', ''],
  ],
  [
    'a choice on buttons of its own',
    choose({ A: shownAs(door.at(1, 2), { x: 3, y: 4 }, 'x') }, { at: { x: 8, y: 9 } }),
    '1011 108> 100>> 102',
    ['1', '0', '8', '9', '0', '', '', '0', '0', '0', '', '0', '0', '', '1', 'A', '', '3,1,2,0,3,4'],
  ],
  [
    'a choice among buttons',
    chooseButton([door.at(1, 2), 'x'], [door.at(5, 6)]),
    '204 212> 100>> 212> 205',
    ['3,1,2', '3,5,6'],
  ],
])('builds %s', (_what, part, shape, argv) => {
  expect(shapeOf(part)).toEqual([shape, argv]);
});
