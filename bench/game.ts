/*
 * Measures the player of binary story files in four ways: parsing a file, hurrying through its
 * lines, drawing frames while text is typed, and what memory an hour of play leaves behind. Each
 * benchmark writes a small work of its own and drives it through the test kit. Times are divided
 * by those of a reference from the same run, so that the machine's speed largely cancels out; only
 * memory is given in megabytes. Checks throw when a work didn't do what was to be measured, since
 * a stalled player would otherwise look quick or thrifty.
 */
import { Story } from 'inkjs';
import { Compiler } from 'inkjs/compiler/Compiler';
import { DMain } from '../game/data/DMain';
import type { DStory } from '../game/data/DStory';
import { OByteReader } from '../game/data/OByteReader';
import { rt } from '../game/runtime/globals';
import type { CanvasElement } from '../host/scene/CanvasElement';
import { bareGame } from '../tests/kit/game/bareGame';
import { type GameOptions, type GameReader, openGame } from '../tests/kit/game/GameReader';
import { openStage } from '../tests/kit/Stage';
import { rectangle } from '../tests/kit/svg';
import { quickPlay, repeatForever } from '../works/writer/game/flow';
import { Game } from '../works/writer/game/Game';
import { says } from '../works/writer/game/lines';
import { Layer } from '../works/writer/game/stage';
import type { NumberValue } from '../works/writer/game/values';
import { growthInAnHour, LEAST_ROUNDS } from './anHour';
import { type Figure, median, typical } from './Figure';
import { type Times, timeFrame } from './timeFrame';

const LINES = 10_000;
const ROUNDS = 20;

/** Frames of a scene that are compared, after some that warm it up. */
const FRAMES = 1000;
const WARM_UP = 500;

/**
 * The number in each line keeps all texts different, so that nothing within one pass can be reused
 * for the next line.
 */
const lines = (count: number) =>
  Array.from({ length: count }, (_, at) => `第${at}句：灯塔还亮着，海上没有人回答。`);

function timeOf(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** A whole story file with its look and its events, against its texts alone. */
async function measureReading(): Promise<Figure> {
  const game = new Game('Lines');
  game.story('One').tells(...lines(LINES));
  const stage = await openStage();
  bareGame(stage);
  const file = game.files['data/game.bin'] as Uint8Array;
  // Starts from the bytes with a new reader and a new DMain in each round, so that no round
  // profits from what an earlier one has parsed.
  const read = () => {
    const reader = new OByteReader(file);
    reader.read(6); // signature
    let story: DStory | undefined;
    rt.tv.data = new DMain(reader);
    // The callback has to run before getStory returns, because the events are taken from the story
    // right afterwards.
    rt.tv.data.getStory(1, found => {
      story = found;
    });
    return story!.events;
  };
  const encoder = new TextEncoder();
  // Encoded ahead, outside the clock: the reference pays for decoding alone. Each told line has to
  // bring at least one text, so fewer than 10,000 mean that the file was not read whole.
  const texts = read().flatMap(({ Argv }) => Argv.map(text => encoder.encode(text)));
  if (texts.length < LINES) throw new Error('events are missing');
  const decoder = new TextDecoder();
  // Of 20 times, typical takes the sixth quickest (index 5), which leaves slow first rounds out
  // without a separate warm-up.
  const whole = Array.from({ length: ROUNDS }, () => timeOf(read));
  const alone = Array.from({ length: ROUNDS }, () =>
    timeOf(() => {
      for (const text of texts) decoder.decode(text);
    }),
  );
  stage.close();
  return {
    name: `reading a story file of ${LINES} events, against decoding its texts with TextDecoder`,
    value: typical(whole) / typical(alone),
    bound: 4,
  };
}

/** Opens a work and begins its first story. */
async function begin(game: Game, options?: GameOptions): Promise<GameReader> {
  const reader = await openGame(game, options);
  // The title scene has to be there and done with waiting before its button is tapped. Callers get
  // the reader only once the scene is SGame, so they can rely on a running story.
  await reader.until(() => reader.rt.tv.scene.kind === 'STitle' && !reader.rt.tv.scene.waits);
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reader.until(() => reader.rt.tv.scene.kind === 'SGame');
  return reader;
}

/** Everything that the player does in its frames, but drawing, against another story runtime. */
async function measureHurry(): Promise<Figure> {
  const game = new Game('Lines');
  const round = game.number();
  const told = lines(LINES);
  // The counter goes up once, after the last of the 10,000 lines, and so marks the end of a pass.
  game.story('One').tells(quickPlay(true), repeatForever(...told, round.add(1)));
  const reader = await begin(game, { drawsOnDemand: true });
  const canvas = reader.stage.host.canvases[0] as CanvasElement;
  const { vars } = reader.rt.tv.system;
  // Calls the frame handler by hand until the counter changes. A pass takes up where the one
  // before stopped, so the story is never opened again within the measured time.
  const read = () => {
    const last = vars.getVar(round.index);
    while (vars.getVar(round.index) === last) canvas.onFrame!();
  };
  const json = new Compiler(told.join('\n')).Compile().ToJson() as string;
  const readElsewhere = () => {
    const story = new Story(json);
    while (story.canContinue) story.Continue();
  };
  // One untimed pass each warms both sides up, and brings the player from the story's beginning to
  // the point where its counter has just changed.
  read();
  readElsewhere();
  // Both sides of a ratio are timed back to back, so a slow spell of the machine tends to hit both
  // and mostly cancels out.
  const ratios = Array.from({ length: ROUNDS }, () => timeOf(read) / timeOf(readElsewhere));
  reader.close();
  return { name: `${LINES} lines in fast-forward, against inkjs`, value: median(ratios), bound: 1 };
}

/** A quay at night: a sky, three boats, waves that never rest, and a keeper who never stops talking. */
function nightOnTheQuay(width: number, height: number): { game: Game; rounds: NumberValue } {
  // Sizes and places are shares of the screen, rounded to whole pixels: across(0.2) is 256 on a
  // width of 1280 and 64 on one of 320. So one scene serves both the frame and the hour.
  const across = (part: number) => Math.round(width * part);
  const down = (part: number) => Math.round(height * part);
  const game = new Game('Quay', {
    width,
    height,
    files: {
      'Graphics/Background/sea.svg': rectangle('#274060', width, height),
      'Graphics/Other/boat.svg': rectangle('#e8b04a', across(0.2)),
      'Graphics/Face/keeper.svg': rectangle('#c8a080', across(0.12)),
      'Graphics/Oafs/wave-1.svg': rectangle('#4a90a8', across(0.3), down(0.1)),
      'Graphics/Oafs/wave-2.svg': rectangle('#6ab0c8', across(0.3), down(0.1)),
    },
  });
  const rounds = game.number();
  const wave = (picture: string, x: number) => ({ picture, x: across(x) });
  const waves = game.animation('waves', {
    width: across(0.5),
    height: down(0.1),
    actions: { roll: [[wave('wave-1.svg', 0), wave('wave-2.svg', 0.2)], [wave('wave-2.svg', 0.05)]] },
  });
  // Layers 2, 3 and 4, between the sky on 1 and the waves on 6. With a width of 1280 the boats
  // stand at 128, 512 and 896.
  const boats = [0.1, 0.4, 0.7].map((x, at) =>
    new Layer(2 + at).show('Other/boat.svg', { x: across(x), y: down(0.3), opacity: 220 }),
  );
  const keeper = (text: string) => says('守塔人', text, { face: 'keeper.svg' });
  game
    .story('Night')
    .tells(
      new Layer(1).show('Background/sea.svg'),
      ...boats,
      new Layer(6).play(waves, { roll: 'again' }, { x: across(0.2), y: down(0.5) }),
      repeatForever(
        rounds.add(1),
        keeper('灯塔还亮着，海上没有人回答，我们就再等一会儿吧，反正天亮以前谁也走不了。'),
        'They were silent for a while.',
        keeper('你听，那是钟声，还是风把缆绳吹到了桅杆上？我年轻的时候分得清，现在不行了。'),
      ),
    );
  return { game, rounds };
}

/** Frames in which a line is typed, beside the same picture alone. */
async function measureFrame(): Promise<Figure> {
  const reader = await begin(nightOnTheQuay(1280, 720).game);
  const { storyList, canvas } = reader.rt.tv;
  const times: Times[] = [];
  // Only frames in which the box is typing are timed and counted. A line that stands complete is
  // tapped away, and frames without a box just pass.
  while (times.length < WARM_UP + FRAMES) {
    const [box] = canvas.message;
    if (box.isTalking()) times.push(await timeFrame(reader));
    else if (box.isShowing()) await reader.tap();
    else await reader.stage.frames();
    // The talk repeats forever, so this shouldn't happen; if it did, no box would type again and
    // the loop would never end.
    if (storyList.currentStory.isFinish()) throw new Error('the talk has stopped');
  }
  reader.close();
  return {
    name: 'a frame of a full scene while a line is typed, against its picture by PixiJS alone',
    value: median(times.slice(WARM_UP).map(([frame, picture]) => frame / picture)),
    bound: 1.5,
  };
}

/** What an hour of auto-play leaves behind; on a small screen, since the pictures' size has no part in it. */
async function measureHour(): Promise<Figure> {
  const { game, rounds } = nightOnTheQuay(320, 180);
  const reader = await begin(game);
  const { system } = reader.rt.tv;
  // From here on nobody taps: the lines have to move on by themselves while the frames run.
  system.autoRun = true;
  const growth = await growthInAnHour(reader.stage);
  // The counter also includes the ten minutes of warm-up. 120 rounds in the hour alone would allow
  // 30 seconds for each.
  if (system.vars.getVar(rounds.index) < LEAST_ROUNDS) throw new Error('the talk has stopped');
  reader.close();
  return {
    name: 'an hour of auto-play from a story file leaves behind',
    value: growth,
    bound: 1,
    unit: ' MB',
  };
}

/** The player of binary story files. */
export async function measureGame(): Promise<Figure[]> {
  // Each is awaited before the next begins, because they share the global rt and the processor.
  return [await measureReading(), await measureHurry(), await measureFrame(), await measureHour()];
}
