/*
 * Builds a small game from pictures drawn as SVG text and registers two animations on it, so that
 * tests share one scene. The drawings enter `files` under the `Graphics/` folders, and the
 * animations then name those in `Graphics/Oafs` by file name alone. `harbour` hands back the game
 * with its animations and variables, and a test writes its story with them. `playerPictures` is a
 * separate map by path that `harbour` doesn't add to the game.
 */
import { Game, type GameSettings } from '../../works/writer/game/Game';
import { svg } from './svg';

/**
 * The sky fills 960 by 960 and the water covers it from y 400 down to the same lower edge, so no
 * gap shows below the sea.
 */
const BAY = `<defs><linearGradient id="s" x2="0" y2="1"><stop offset="0" stop-color="#1d2b4f"/>
<stop offset="1" stop-color="#e39a6b"/></linearGradient></defs><rect width="960" height="960" fill="url(#s)"/>
<circle cx="690" cy="250" r="46" fill="#ffe2a8"/><rect y="400" width="960" height="560" fill="#27405e"/>`;
const KEEPER = `<ellipse cx="90" cy="62" rx="44" ry="52" fill="#e6b896"/><path d="M46 50q44-60 88 0z" fill="#2b2b3a"/>
<path d="M10 300q0-180 80-180t80 180z" fill="#37566f"/><circle cx="74" cy="66" r="5"/><circle cx="106" cy="66" r="5"/>`;
const button = (colour: string) =>
  svg(
    44,
    44,
    `<circle cx="22" cy="22" r="21" fill="${colour}"/><path d="M12 16h20M12 22h20M12 28h20" stroke="#fff"/>`,
  );

/** Pictures of the player itself. */
export const playerPictures = {
  'res/sysmenu/game_menu2_web.png': button('#3a6ea5'),
  'res/sysmenu/game_menu3_web.png': button('#a5533a'),
  'res/weather/snow.png': svg(16, 16, '<circle cx="8" cy="8" r="7" fill="#fff"/>'),
};

/** A harbour at dusk with somebody in it: something to look at on a stage of any size. */
export function harbour(width = 960, height = 540, settings: GameSettings = {}) {
  // `settings` is spread after `width` and `height`, so sizes in it win. `files` comes last and
  // merges the caller's files in; on an equal path the picture drawn here wins.
  const game = new Game('Harbour', {
    width,
    height,
    ...settings,
    files: {
      ...settings.files,
      'Graphics/Face/keeper.svg': svg(180, 300, KEEPER),
      'Graphics/UI/frame.svg': svg(
        90,
        100,
        '<rect width="90" height="100" rx="8" fill="#0006" stroke="#fff"/>',
      ),
      'Graphics/Background/bay.svg': svg(width, height, BAY),
      'Graphics/Chara/keeper.svg': svg(180, 300, KEEPER),
      'Graphics/Oafs/boat.svg': svg(90, 50, '<path d="M0 30h90l-16 20H16zM44 0v28H14z" fill="#f3e9d2"/>'),
      'Graphics/Oafs/gull.svg': svg(
        40,
        16,
        '<path d="M0 14Q10 0 20 10Q30 0 40 14" fill="none" stroke="#fff" stroke-width="3"/>',
      ),
      'Graphics/Oafs/lamp-1.svg': svg(60, 60, '<circle cx="30" cy="30" r="12" fill="#ffd27a"/>'),
      'Graphics/Oafs/lamp-2.svg': svg(60, 60, '<circle cx="30" cy="30" r="26" fill="#ffd27a"/>'),
    },
  });
  // Counts 0 to 59, one entry for each frame. In `sail` the boat goes from x 0 to 236; in `fly`
  // the gull goes from x 300 to 64 while its y climbs from 10 to 29 and drops back every 20
  // frames.
  const frames = Array.from({ length: 60 }, (_, at) => at);
  const boats = game.animation('boats', {
    width: 400,
    height: 120,
    actions: {
      dive: [[{ picture: 'gull.svg', x: 60, y: 20 }], null],
      anchored: [[{ picture: 'boat.svg', x: 150, y: 60 }]],
      sail: frames.map(at => [{ picture: 'boat.svg', x: at * 4, y: 60 }]),
      fly: frames.map(at => [{ picture: 'gull.svg', x: 300 - at * 4, y: 10 + (at % 20) }]),
    },
  });
  const lamp = game.pictureAnimation('lamp', {
    off: [['lamp-1.svg', 1]],
    blink: [
      ['lamp-1.svg', 30],
      ['lamp-2.svg', 30],
    ],
  });
  return { game, boats, lamp, x: game.number(), y: game.number(), name: game.text() };
}
