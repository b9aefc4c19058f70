import { createHash } from 'node:crypto';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import type { SysMainManager } from '../../src/systemPack/mainManager/SysMainManager';
import { pause, repeat, when } from '../../works/writer/flow';
import { closeScene, type Scene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import type { Part } from '../../works/writer/script';
import type { NumberValue } from '../../works/writer/values';
import { Work } from '../../works/writer/Work';
import { group, label, list, picture, place } from '../../works/writer/widgets';
import { coloredPicture } from '../kit/coloredPicture';
import { openWork, type WorkReader } from '../kit/WorkReader';

type Save = ReturnType<SysMainManager['save']>;

/** Frames in which scenes are saved, and until everything in them is over. */
const SAVED = 45;
const OVER = 130;

let reader: WorkReader;
/** What the story was told at last. */
let report: unknown;

const work = new Work('Moments');
const red = work.background('red.png');
work.chapter('Start').tells('Once.');

const wait = () => pause(0.05);
const shared = work.number('shared');

/** Counts on in a function, in which a save may find the script. */
const addTwo = work.routine('Add two');
const sum = addTwo.takes(addTwo.number());
addTwo.gives(sum);
addTwo.does(wait(), sum.add(1), wait(), sum.add(1));

const card = work.showcase('Card', { w: 300, h: 80 });
const name = card.takes(card.text());
const rounds = card.number();
card
  .shows(label(`${name}${rounds}`, { w: 300, h: 80 }))
  .prepares(wait(), rounds.add(1), wait())
  .begins(rounds.add(1), wait(), rounds.add(1), wait())
  .goesOn(when(rounds.below(6), [rounds.add(1), wait()]));

/** A scene that takes a number, adds to it twice and hands it back. */
function adding(by: number, settings = {}, ...between: Part[]): Scene {
  const scene = work.scene(`Adds ${by}`, settings);
  const number = scene.gives(scene.takes(scene.number()));
  const script = [number.add(by), wait(), ...between, number.add(by), wait(), closeScene()];
  return scene.shows(picture(red), label(`${number}`, { y: 400 })).begins(...script);
}

const visit = (scene: Scene, number: NumberValue) => openScene(scene, [number], [number]);

function replaceBy(scene: Scene, number: NumberValue): Part {
  const opening = openScene(scene, [number]);
  Object.assign(opening.cmd_event.argv, { jumpScene: 1 });
  return opening;
}

const counting =
  (tell: (number: NumberValue, scene: Scene) => Part[]) =>
  (scene: Scene): void => {
    const number = scene.gives(scene.number());
    scene.shows(label(`${number}`)).begins(...tell(number, scene));
  };

/** A showcase whose script opens a scene. */
function visitor(title: string, scene: Scene) {
  const showcase = work.showcase(title, { w: 300, h: 80 });
  const text = showcase.takes(showcase.text());
  const number = showcase.number();
  showcase.shows(label(`${text}${number}`, { w: 300, h: 80 }));
  return showcase.begins(number.add(1), wait(), visit(scene, number), number.add(10), wait(), number.add(10));
}

const moments: Record<string, (scene: Scene) => void> = {
  'a wait in each phase': scene => {
    const number = scene.number();
    scene
      .shows(label(`${number}`))
      .prepares(number.add(1), wait(), number.add(1))
      .begins(number.add(1), wait(), number.add(1))
      .goesOn(when(number.below(9), [wait(), number.add(1), wait()]));
  },
  loops: counting(number => [repeat(3, [number.add(1), wait(), number.add(1)]), number.add(100)]),
  'functions in a loop': counting(number => [repeat(2, [addTwo.call([number], [number]), wait()])]),
  branches: counting(number => [
    when(number.above(0), [], [wait(), number.add(1), wait(), number.add(2)]),
    when(number.above(2), [wait(), number.add(10)]),
    number.add(100),
  ]),
  animations: scene => {
    const moved = picture(red, { x: 100, y: 300 });
    const text = label('Slowly', { opacity: 0 });
    const moves = [moved.moveTo({ x: 400 }, 100), moved.zoomTo(2, 150), text.fadeTo(1, 100)];
    const turned = picture(red, { x: 500, y: 900 });
    // The later of two movements has the last word only as long as it takes.
    const more = [turned.moveBy({ x: 100 }, 400), turned.turnTo(30, 200), turned.moveBy({ x: 50 }, 100)];
    scene.shows(moved, text, turned).begins(...more, ...moves, wait(), moved.fadeTo(0.5, 60));
  },
  'a movement that is over before the next one': scene => {
    const shown = picture(red, { x: 100, y: 300 });
    scene
      .shows(shown)
      .begins(shown.fadeTo(0, 200), pause(0.3), shown.fadeTo(1, 0), shown.moveTo({ x: 400 }, 100));
  },
  showcases: scene => {
    const text = scene.text();
    scene.shows(place(card, [text]), group({ y: 300 }, place(card, [text]))).prepares(text.set('x'));
  },
  'a list': scene => {
    const [one, other] = [scene.text(), scene.text()];
    const names = scene.list();
    scene
      .shows(list(names, card, { w: 400, h: 900 }))
      .prepares(one.set('x'), other.set('y'), names.fill(one, other))
      .begins(pause(0.2), names.push(other));
  },
  'texts that scripts have written': scene => {
    const number = scene.number();
    const [plain, following, frozen, routines] = [1, 2, 3, 4].map(y => label(`${number}`, { y: 100 * y }));
    const tell = work.routine('Tell');
    const own = tell.number();
    tell.does(own.set(5), routines.write(`${own} of ${shared}`), wait(), own.add(1), shared.set(3), wait());
    scene
      .shows(plain, following, frozen, routines, label(`#i{${number.path}}`, { y: 600 }))
      .prepares(number.set(7))
      .begins(
        wait(),
        plain.write('Written.'),
        following.write(`Written ${number}`),
        frozen.change('text', `#v{${number.path}} of {{${number.path}}}`),
        number.add(1),
        wait(),
        tell.call(),
        number.add(1),
        shared.set(4),
        wait(),
        number.add(1),
      );
  },
  'a scene above, which leaves it running': scene => {
    const number = scene.number();
    counting(own => [own.add(1), wait(), visit(adding(2), own), own.add(100)])(scene);
    scene.shows(label(`${number}`, { y: 200 })).goesOn(when(number.below(4), [number.add(1), wait()]));
  },
  'a scene above, which stops it': scene => {
    const child = adding(3, { isModal: true }, visit(adding(5), scene.number()));
    counting(own => [own.add(1), wait(), visit(child, own), own.add(100)])(scene);
    scene.shows(place(card, [scene.text()], { y: 200 }));
  },
  'two scenes above, each opened by another script': scene => {
    scene.shows(place(visitor('Guest', adding(7)), [scene.text()], { y: 200 }));
    counting(number => [visit(adding(11, {}, pause(0.1)), number), number.add(100)])(scene);
  },
  'scenes that rows of a list have opened': scene => {
    const [one, other] = [scene.text(), scene.text()];
    const names = scene.list();
    const rows = visitor('Guests', adding(13));
    scene
      .shows(list(names, rows, { w: 400, h: 900 }))
      .prepares(one.set('x'), other.set('y'), names.fill(one, other));
  },
  'a scene that takes its place': counting(number => [
    number.add(1),
    wait(),
    replaceBy(adding(17), number),
    number.add(100),
  ]),
  'a scene above, whose place is taken': counting(number => {
    const child = work.scene('Leads on');
    const taken = child.gives(child.takes(child.number()));
    child.shows(picture(red)).begins(taken.add(2), wait(), replaceBy(adding(19, {}, pause(0.1)), taken));
    return [visit(child, number), number.add(100), visit(adding(23), number), number.add(1000)];
  }),
};
const scenes = Object.entries(moments).map(([title, tell]) => {
  const scene = work.scene(title);
  tell(scene);
  return [title, scene.code] as const;
});

beforeAll(async () => {
  const files = { 'red.png': coloredPicture('#c33', 200, 100) };
  reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true, files });
});
afterEach(() => reader.engine.SysMainManager.instance.reset());
afterAll(() => reader.close());

const closed = (values?: unknown[] | null) => {
  report = values;
};

/** What there is at last. */
async function end() {
  await reader.stage.frames(OVER);
  const open = reader.engine.SysMainManager.instance.updateModel.map(({ code, status }) => [code, status]);
  const picture = createHash('sha1').update(reader.stage.pixels()).digest('hex');
  return { texts: reader.stage.texts(), open, report, picture };
}

it.each(scenes)('goes on alike after any load: %s', async (_title, code) => {
  const root = reader.engine.SysMainManager.instance;
  const begin = () => {
    report = undefined;
    root.showScene(0, code, [], [], closed)!.init();
  };
  begin();
  const expected = await end();
  root.reset();
  begin();
  const saves: Save[] = [];
  for (let frame = 0; frame < SAVED; frame++) {
    saves.push(root.save());
    await reader.stage.frames();
  }
  const load = (save: NonNullable<Save>) => {
    root.reset();
    report = undefined;
    for (const record of save) root.restoreScene(record, closed);
  };
  for (const [frame, save] of saves.entries()) {
    if (!save) continue;
    load(save);
    // The reader may save and leave once more before everything is there again.
    await reader.stage.frames(frame % 3);
    const next = root.save();
    if (next) load(next);
    expect(await end(), `saved after ${frame} frames`).toEqual(expected);
  }
});
