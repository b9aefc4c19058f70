import type { Game } from '../writer/game/Game';

/** Titles of pages end there. */
const TOP = 124;
const PLATE = { width: 200, height: 84 };

/** Dresses the player's screens: signs of the market over its rainy street. */
export function dress(game: Game): void {
  const style = (name: string) => game.buttonStyle(name, `${name}.webp`, `${name}-pressed.webp`);
  const close = style('close').at(1168, 20);
  const page = (name: string) => ({ picture: `${name}.webp`, close });

  /** Two by two, in the order in which players know them. */
  const title = ['new', 'load', 'album', 'music', 'settings', 'exit'].map((name, at) =>
    style(name).at(60 + (at % 2) * (PLATE.width + 16), 372 + Math.floor(at / 2) * (PLATE.height + 12)),
  );
  const menu = ['save', 'read', 'log', 'auto', 'system', 'back'].map((name, at) =>
    style(name).at(232 + (at % 3) * 278, 250 + Math.floor(at / 3) * 112),
  );

  game.changeLook({
    // Its letters are drawn from this font, which is under the SIL Open Font License.
    font: { name: 'Noto Serif CJK SC', size: 32 },
    talkColour: [255, 241, 218],
    uiColour: [255, 241, 218],
    // A finger enters a button as it taps it: with a sound for both, each tap would be heard twice.
    sounds: { click: 'tap.mp3', enter: '', cancel: 'back.mp3', error: 'refused.mp3' },
    option: style('option'),
    title: { picture: 'title.webp', music: 'awning.mp3', buttons: title },
    menu: { picture: 'menu.webp', buttons: menu },
    pictures: {
      ...page('album'),
      area: { x: 56, y: 164, width: 1176, height: 540 },
      columns: 4,
      step: { x: 293, y: 200 },
      entry: style('moment'),
      thumbnail: { x: 15, y: 14 },
      thumbnailHeight: 144,
      nameWidth: null,
      locked: 'locked.webp',
    },
    music: {
      ...page('music'),
      area: { x: 64, y: TOP, width: 1160, height: 580 },
      columns: 2,
      step: { x: 584, y: 116 },
      entry: style('piece'),
      name: { x: 40, y: 34 },
      locked: '还没听过',
    },
    saves: {
      ...page('saves'),
      close: close.style.at(1064, 20),
      area: { x: 40, y: TOP, width: 1130, height: 580 },
      columns: 2,
      step: { x: 572, y: 146 },
      entry: style('slot'),
      slots: 10,
      thumbnail: { x: 16, y: 13 },
      thumbnailSize: 14,
      name: { x: 214, y: 18 },
      date: { x: 214, y: 66 },
    },
    box: {
      picture: 'box.webp',
      place: { x: 24, y: 16 },
      text: { x: 44, y: 34 },
      name: {
        x: 40,
        y: -34,
        picture: 'name.webp',
        text: { x: 0, y: 0 },
        isCentred: true,
      },
    },
    log: { ...page('log'), area: { x: 120, y: TOP, width: 1000, height: 580 } },
    settings: {
      ...page('settings'),
      bar: { picture: 'bar.webp', fill: 'bar-full.webp' },
      musicBar: { x: 420, y: 170 },
      soundBar: { x: 420, y: 260 },
      voiceBar: { x: 420, y: 350 },
      autoPlay: { on: style('auto-on').at(380, 440), off: style('auto-off').at(650, 440) },
      title: style('to-title').at(515, 560),
    },
  });
}
