/*
 * Hurries through two works with random taps, saves, loads and changes of quality while pictures
 * and scripts arrive late, then checks that the reader can still get out of every room and that no
 * error was logged. `houseOf` builds both works alike, and `picturesOf` supplies their pictures in
 * each quality. The choices are drawn from an `Author` made with the seed. Halfway through, the
 * same reader goes on with the second work.
 */
import { afterEach, expect, it } from 'vitest';
import { goTo, pause, repeat } from '../../works/writer/flow';
import { closeScene, type Scene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { label, list, picture, place } from '../../works/writer/widgets';
import { coloredPicture } from '../kit/coloredPicture';
import { openWork, publishedFiles, type WorkReader } from '../kit/WorkReader';
import { Author } from '../stories/Author';

/** Those that may lie above each other. */
const MOST_ROOMS = 40;
const SEEDS = [1, 2, 3, 4];
/**
 * Has to be even: the change of work happens at the step equal to half of it, here 75, and half of
 * an odd number would match no step.
 */
const STEPS = 150;
/** Frames between two of them. */
const PACES = [0, 0, 1, 2, 5, 10, 30];
/** Milliseconds that a picture takes to come. */
const SLOW = 150;
/**
 * Used for the names of the picture files as well as for `setPix`, so each quality that can be
 * chosen has its files.
 */
const QUALITIES = [1080, 720, 540];
/**
 * The titles of the doors in `houseOf`. A door that is missing here is never tapped at random.
 */
const DOORS = /^(Above|Instead|Close|Slowly|Away|New face)$/;

let reader: WorkReader;

afterEach(() => reader.close());

/** Three rooms that lead to each other, with pictures, movements and scripts that come late for whoever has left. */
function houseOf(name: string, id: string): Work {
  // The name goes into the file names of the pictures, which keeps those of the two works apart.
  const work = new Work(name, { id });
  const [hall, river] = [work.chapter('Hall'), work.chapter('River')];
  const visits = work.number('visits');
  const card = work.showcase('Card', { w: 300, h: 80 });
  const shown = card.takes(card.number());
  card.shows(label(`${shown}`, { w: 300, h: 80 })).goesOn(shown.add(1), pause(0.1));
  const rooms = [0, 1, 2].map(at => work.scene(`Room ${at}`, { isModal: at === 1 }));
  rooms.forEach((room, at) => {
    const [wall, face, other] = [0, 1, 2].map(part => work.background(`${name}${at}${part}.png`));
    const guest = picture(face, { x: 300, y: 1500 });
    const [word, words] = [room.text(), room.list()];
    // The rooms form a ring: from room 2, `next` is room 0 and `last` is room 1.
    const [next, last] = [rooms[(at + 1) % 3], rooms[(at + 2) % 3]];
    const doors: Record<string, Part[]> = {
      Above: [openScene(next), visits.add(1)],
      Instead: [replaceBy(last)],
      Close: [closeScene()],
      Slowly: [guest.moveTo({ x: 10 }), pause(0.3), closeScene()],
      Away: [goTo(at === 0 ? river : hall)],
      'New face': [guest.showPicture(other), words.push(word)],
    };
    room
      .shows(
        picture(wall),
        guest,
        place(card, [visits], { x: 700, y: 300 }),
        list(words, card, { x: 700, y: 500, w: 300, h: 400 }),
        ...Object.entries(doors).map(([title, tapped], y) =>
          label(title, { x: 100, y: 300 + 200 * y, tapped }),
        ),
      )
      .prepares(visits.add(1), pause(0.05))
      .begins(guest.turnTo(90, 500), repeat(3, [guest.moveBy({ x: 30 }, 200), pause(0.1)]));
  });
  hall.tells('Hall.', openScene(rooms[0]), 'Hall, later.', openScene(rooms[1]), 'Late.', goTo(river));
  river.tells('River.', openScene(rooms[2]), 'River, later.', goTo(hall));
  return work;
}

function replaceBy(scene: Scene): Part {
  // An ordinary opening with one more argument; the others stay as `openScene` set them.
  const opening = openScene(scene);
  Object.assign(opening.cmd_event.argv, { jumpScene: 1 });
  return opening;
}

const picturesOf = ({ materials }: Work) =>
  Object.fromEntries(
    materials.flatMap((each, at) =>
      QUALITIES.map(width => [each.publishedName(each.files[0], width), coloredPicture('#c33', 100 + at)]),
    ),
  );

it.each(SEEDS)('whatever comes late, the reader finds out and reads on: seed %i', async seed => {
  const chance = new Author(seed);
  const [here, there] = [houseOf('here', '1'), houseOf('there', '2')];
  // The files of the second work are there from the start, because the reader moves on to it
  // without being opened anew.
  const files = { ...picturesOf(here), ...picturesOf(there), ...publishedFiles(there) };
  reader = await openWork(here, { width: 540, height: 960, drawsOnDemand: true, files });
  // Both stay in use after `goOnWith` has put another reader in place, so they must be the ones it
  // works with too.
  const { stage, engine } = reader;
  const { machine } = stage;
  // Each picture now waits on the machine's clock before it is decoded, so it may arrive when its
  // room has closed.
  const decode = machine.decodePicture;
  machine.decodePicture = async bytes => {
    await new Promise<void>(done => void machine.clock.setTimeout(done, SLOW));
    return decode.call(machine, bytes);
  };
  const errors: unknown[] = [];
  const listen = () => {
    console.error = (...parts: unknown[]) => errors.push(parts.join(' '));
  };
  const tapAt = async (x: number, y: number) => {
    await stage.press(x, y);
    await stage.release(x, y);
  };
  listen();
  // Gives the deed that restores bookmark 0 something to find, whenever it is first drawn.
  await reader.bookmark(0);

  const deeds = [
    ...Array.from({ length: 12 }, () => async () => {
      // Twelve of the sixteen deeds are this one, so most of the list is doors. With none in sight
      // the tap goes to 20, 300, which moves the story on.
      const doors = stage.texts().filter(text => DOORS.test(text));
      const door = doors.length > 0 ? stage.find(chance.oneOf(doors), chance.once(2)) : undefined;
      await tapAt(door?.x ?? 20, door?.y ?? 300);
    }),
    () => tapAt(20, 300),
    async () => {
      if (!engine.CoreMgrFun.checkParseGame()) await reader.bookmark(0);
    },
    async () => void engine.SaveLoad.instance.restore(0).catch(() => {}),
    async () => engine.NqCommon.setPix(chance.oneOf(QUALITIES)),
  ];
  for (let step = 0; step < STEPS; step++) {
    await chance.oneOf(deeds)();
    await stage.frames(chance.oneOf(PACES));
    if (step !== STEPS / 2) continue;
    reader = await reader.goOnWith(there);
    // Listens again for the second work, into the same list, so errors from both halves count. The
    // new bookmark makes later loads return to this work.
    listen();
    await reader.bookmark(0);
  }

  // The root of a work that was left is another one.
  const isOutside = () => !engine.SysMainManager.instance.isActive && reader.isWaiting;
  // Rooms may lie above each other, so they are closed one by one. The limit ends the loop if a
  // room won't go away, and the check below then fails.
  for (let tries = 0; tries < MOST_ROOMS && !isOutside(); tries++) {
    await stage.until(() => isOutside() || stage.sees('Close'));
    if (stage.sees('Close')) await stage.tapText('Close', true);
    await stage.wait(500);
  }
  expect(isOutside()).toBe(true);
  expect(errors).toEqual([]);
});
