/*
 * Runs a lights puzzle on a three by three grid, house after house, on an app page. Lighting a
 * house and playing it both go through `touch`, which flips windows and keeps count of those
 * burning. When none burns during play, `asleep` goes up and picks the next house. The caller owns
 * that number and it isn't reset here, so the game begins at the house it points to.
 */
import { pause, when } from '../writer/flow';
import type { Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import type { NumberValue } from '../writer/values';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';
import { type AppFrame, AppScreen } from './AppScreen';

/** The windows that somebody has touched in each house; who touches the same ones puts it to sleep. */
const HOUSES = [[4], [0, 8], [1, 3, 8]];
const SIDE = 3;
const SLEEPERS = ['plant', 'cat', 'reader', 'reader', 'plant', 'cat', 'cat', 'reader', 'plant'];

/** Neither between two houses (0) nor in one (1). */
const OVER = 2;

/** A window and those above, below and beside it. */
function around(at: number): number[] {
  const [row, column] = [Math.floor(at / SIDE), at % SIDE];
  // Steps are counted by row and column, so rows don't run into each other: 2 and 3 are three
  // steps apart. A corner gives 3 windows, the middle 5.
  return [...Array(SIDE * SIDE).keys()].filter(
    other => Math.abs(Math.floor(other / SIDE) - row) + Math.abs((other % SIDE) - column) <= 1,
  );
}

/** A game: each window changes its neighbours, too. `asleep` counts the houses whose lights are out. */
export function lightsGame(work: Work, frame: AppFrame, asleep: NumberValue): Scene {
  const scene = work.scene('关灯', { isModal: true });
  const [click, lullaby] = [work.sound('switch.mp3'), work.sound('asleep.mp3')];
  const faces = Object.fromEntries(
    [...new Set(SLEEPERS)].map(name => [name, work.illustration(`lit-${name}.svg`)]),
  );
  const burning = scene.number();
  const isPlaying = scene.number();
  const lights = SLEEPERS.map(name => ({
    isOn: scene.number(),
    light: picture(faces[name], { opacity: 0 }),
  }));

  const touch = (at: number): Part[] =>
    around(at).flatMap(other => {
      const { isOn, light } = lights[other];
      // 0 stays 0, then becomes 1; 1 becomes -1, then 0. The check comes last because it reads the
      // new state.
      return [
        isOn.times(-1),
        isOn.add(1),
        when(isOn.is(1), [burning.add(1), light.fadeTo(1, 140)], [burning.take(1), light.fadeTo(0, 240)]),
      ];
    });
  const windows = lights.map(({ light }, at) => {
    const [x, y] = [175 + (at % SIDE) * 260, 810 + Math.floor(at / SIDE) * 310];
    return group({ x, y, w: 230, h: 250 }, light).whenTapped(
      when(isPlaying.is(1), [sound(click), light.zoomTo(1, 240, { from: 0.9 }), ...touch(at)]),
    );
  });

  const words = label('', { x: 80, y: 1880, w: 940, size: 46, align: 'center' });
  const lamp = picture(work.illustration('far-lamp.svg'), { x: 700, y: 350, opacity: 0 });
  const page = new AppScreen(
    scene,
    frame,
    { title: '关灯', ground: '#1c2a58' },
    label('让整栋楼睡着。', { x: 80, y: 320, size: 64 }),
    label('每扇窗，都和旁边的窗连着开关。', { x: 80, y: 420, size: 40, ink: '#b9c7ea' }),
    lamp,
    picture(work.illustration('house.svg'), { x: 100, y: 620 }),
    ...windows,
    words,
  );
  // Windows 0 and 4 of the last house flip twice and stay dark, so seven burn. Play starts after
  // the touches, when `burning` is no longer 0.
  const lightsUp = HOUSES.map((touched, house) =>
    when(asleep.is(house), [
      words.write(`${house + 1}栋，还没睡。`),
      ...touched.flatMap(touch),
      isPlaying.set(1),
    ]),
  );
  // `isPlaying` drops first, so a win counts once and taps do nothing during the pause. OVER keeps
  // the ending from repeating.
  return scene
    .begins(...page.comes, pause(0.3), ...lightsUp)
    .goesOn(
      when(
        [isPlaying.is(1), burning.is(0)],
        [isPlaying.set(0), asleep.add(1), sound(lullaby), words.write('都睡了。'), pause(1.6), ...lightsUp],
      ),
      when(
        [isPlaying.is(0), asleep.is(HOUSES.length)],
        [isPlaying.set(OVER), words.write('只剩对岸那盏。\n它不归这个游戏管。'), lamp.fadeTo(1, 900)],
      ),
    );
}
