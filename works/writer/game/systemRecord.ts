import type { ByteWriter } from './ByteWriter';
import type { Game, MusicEntry, PictureEntry } from './Game';
import { type GameLook, TEXT_EFFECTS } from './look';
import {
  type ButtonPlace,
  type ButtonStyle,
  type Place,
  writeArea,
  writeButton,
  writeColour,
  writeFile,
  writePlace,
  writeSound,
} from './records';

/** From which version on a story file has them. */
export const SINCE = { textEffect: 101, screens: 103, floating: 104, contacts: 105, savePages: 106 } as const;

const NOWHERE: Place = { x: 0, y: 0 };
const SIZE = 100;

/** Everything of a game that isn't a story: how it looks, its galleries, its buttons and its own screens. */
export function writeSystem(writer: ByteWriter, game: Game): void {
  const { look, format } = game;
  writer.record(system => {
    system.text(look.font.name).int(look.font.size);
    writeColour(system, look.talkColour);
    writeColour(system, look.uiColour);
    if (format >= SINCE.textEffect) system.int(TEXT_EFFECTS.indexOf(look.textEffect));
    system.int(look.title.isSkipped, game.stories[0]?.id ?? 1).int(false);
    writeFile(system, '');
    // Adverts, the author's words and when they are shown, auto-play: players pass over them.
    system.int(false).text('').int(0, false, look.hasMenuButton);
    const { click, enter, cancel, error } = look.sounds;
    for (const sound of [click, enter, cancel, error]) writeSound(system, sound);
    system
      .record(record => writeTitle(record, look.title))
      .record(record => writeMenu(record, look.menu))
      .record(record => writePictures(record, look.pictures, game.pictures))
      .record(record => writeMusic(record, look.music, game.music))
      .record(record => writeSaves(record, look.saves, format))
      .record(record => writeBox(record, look))
      .record(record => writeLog(record, look.log))
      .record(record => writeSettings(record, look.settings))
      .records(game.styles, writeStyle)
      .int(false);
    if (format < SINCE.screens) return;
    system.records(game.screens, (record, screen) => screen.write(record)).int(game.menuScreen);
  });
}

function writeStyle(writer: ByteWriter, { name, normal, pressed }: ButtonStyle): void {
  writer.text(name);
  writeFile(writer, normal);
  writeFile(writer, pressed);
  writePlace(writer, NOWHERE);
}

function writeTitle(writer: ByteWriter, { showsLogo, picture, music, buttons }: GameLook['title']): void {
  writer.int(showsLogo);
  writeFile(writer, '');
  writeFile(writer, picture);
  writer.int(true);
  writeSound(writer, music);
  writer.list(buttons, writeButton);
}

function writeMenu(writer: ByteWriter, { picture, buttons }: GameLook['menu']): void {
  writeFile(writer, picture);
  writer.list(buttons, writeButton);
}

function writePictures(
  writer: ByteWriter,
  look: GameLook['pictures'],
  entries: readonly PictureEntry[],
): void {
  const { picture, columns, step, text, thumbnail, locked, area, entry, close } = look;
  writeFile(writer, picture);
  writer.int(columns, step.y, step.x, text !== null);
  writePlace(writer, text ?? NOWHERE);
  writer.int(SIZE);
  writePlace(writer, thumbnail);
  writeFile(writer, locked);
  writer.records(entries, (record, { name, file, text: message }) => {
    record.text(name);
    writeFile(record, file);
    record.text(message);
  });
  writeArea(writer, area);
  writeButton(writer, entry.at(0, 0));
  writeButton(writer, close);
}

function writeMusic(writer: ByteWriter, look: GameLook['music'], entries: readonly MusicEntry[]): void {
  const { picture, columns, step, text, name, locked, area, entry, close } = look;
  writeFile(writer, picture);
  // Pictures of the pieces are for the authoring tool alone.
  writer.int(columns, step.y, step.x, false, text !== null);
  writePlace(writer, NOWHERE);
  writePlace(writer, text ?? NOWHERE);
  writePlace(writer, name);
  writer.text(locked);
  writeFile(writer, '');
  writer.records(entries, (record, { name: title, file, text: message }) => {
    record.text(title);
    writeFile(record, file);
    writeFile(record, '');
    record.text(message);
  });
  writeArea(writer, area);
  writeButton(writer, entry.at(0, 0));
  writeButton(writer, close);
}

function writeSaves(writer: ByteWriter, look: GameLook['saves'], format: number): void {
  const { slots, columns, step, name, date, thumbnail, thumbnailSize, area, entry, close, pages } = look;
  writer.int(name !== null, date !== null);
  writeFile(writer, look.picture);
  writer.int(slots, columns, step.y, step.x, thumbnail !== null);
  for (const place of [name, date, thumbnail]) writePlace(writer, place ?? NOWHERE);
  writer.int(thumbnailSize);
  writeArea(writer, area);
  writeButton(writer, entry.at(0, 0));
  writeButton(writer, close);
  if (format < SINCE.savePages) return;
  writer.int(pages !== null);
  writeButton(writer, pages?.previous ?? close);
  writeButton(writer, pages?.next ?? close);
  writePlace(writer, pages?.number ?? NOWHERE);
  writer.text('').int(0);
}

const FACES: readonly GameLook['box']['face'][] = ['half-body', 'framed', 'on top'];

function writeBox(writer: ByteWriter, { box, option }: GameLook): void {
  const { face, picture, place, text, faceFrame, name } = box;
  writer.int(FACES.indexOf(face), option.index);
  writer.record(talk => {
    writePlace(talk, place);
    writeFile(talk, picture);
    writeFile(talk, faceFrame.picture);
    writePlace(talk, faceFrame);
    // Players take the text's size from the box, and give it no buttons.
    talk.int(text.x, 0, text.y, 0).list([], () => {});
  });
  writer.record(record => {
    writePlace(record, name);
    writeFile(record, name.picture);
    record.int(name.isCentred);
    writePlace(record, name.text);
  });
}

function writeLog(writer: ByteWriter, { picture, close, area }: GameLook['log']): void {
  writeFile(writer, picture);
  writeButton(writer, close);
  writeArea(writer, area);
}

function writeSettings(writer: ByteWriter, look: GameLook['settings']): void {
  const { picture, bar, musicBar, soundBar, voiceBar, title, close, autoPlay, fullScreen } = look;
  for (const file of [picture, bar.picture, bar.fill]) writeFile(writer, file);
  const bars = [musicBar, soundBar, voiceBar];
  for (const place of bars) writePlace(writer, place ?? NOWHERE);
  writer.int(fullScreen !== null, autoPlay !== null, ...bars.map(place => place !== null), true);
  const pairs: (ButtonPlace | undefined)[] = [fullScreen?.on, fullScreen?.off, autoPlay?.on, autoPlay?.off];
  for (const place of [close, ...pairs, title]) writeButton(writer, place ?? close);
}
