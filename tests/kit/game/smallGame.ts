import { Chat } from '../../../works/writer/game/chat';
import {
  autoPlay,
  choose,
  chooseButton,
  comment,
  cutTo,
  goTo,
  leaveLoop,
  leftOut,
  onlyIf,
  pause,
  quickPlay,
  repeatForever,
  repeatWhile,
  toTitle,
  visit,
  when,
} from '../../../works/writer/game/flow';
import { Game, type GameSettings } from '../../../works/writer/game/Game';
import { says } from '../../../works/writer/game/lines';
import {
  backToStory,
  barOf,
  button,
  hideFloating,
  hideTextBox,
  numberOf,
  open,
  pictureOf,
  refresh,
  saveTo,
  showFloating,
  textOf,
} from '../../../works/writer/game/screens';
import {
  ambience,
  flash,
  Layer,
  music,
  noAmbience,
  noMusic,
  noSound,
  noVoice,
  preload,
  shake,
  snow,
  sound,
  unlockMusic,
  unlockPicture,
  voice,
} from '../../../works/writer/game/stage';
import { random, serverTime } from '../../../works/writer/game/values';
import { rectangle } from '../svg';

/** Shows how it's turned and mirrored. */
const flag = `<svg xmlns="http://www.w3.org/2000/svg" width="160" height="100"><path d="M0 0h160l-40 50 40 50H0z" fill="#b03a3a"/><path d="M0 0h40v40H0z" fill="#eee"/></svg>`;

/** A lighthouse keeper's evening, of a minute: it has nearly all that stories of the older player are made of. */
export function smallGame(settings: GameSettings = {}) {
  const game = new Game('Lighthouse', {
    guid: 'lighthouse',
    ...settings,
    files: {
      'Graphics/Background/bay.svg': rectangle('#274060', 1280, 720),
      'Graphics/Other/lamp.svg': rectangle('#e8b04a', 120),
      'Graphics/Other/flag.svg': flag,
      'Graphics/Other/bar.svg': rectangle('#333333', 200, 20),
      'Graphics/Other/fill.svg': rectangle('#e8b04a', 200, 20),
      'Graphics/Button/door.svg': rectangle('#8a5a3c', 140, 220),
      'Graphics/Face/keeper.svg': rectangle('#c8a080', 160, 200),
      'Graphics/Oafs/wave-1.svg': rectangle('#4a90a8', 100, 40),
      'Graphics/Oafs/wave-2.svg': rectangle('#6ab0c8', 100, 40),
      'Audio/BGM/sea.mp3': 'music',
      'Audio/SE/bell.mp3': 'sound',
      'Audio/Voice/keeper.mp3': 'voice',
      'Audio/BGS/rain.mp3': 'rain',
      ...settings.files,
    },
  });
  const oil = game.number();
  const most = game.number();
  const evenings = game.keptNumber();
  const gusts = game.number();
  const name = game.text();
  const door = game.buttonStyle('door', 'door.svg');
  const waves = game.animation('waves', {
    width: 100,
    height: 40,
    actions: {
      roll: [[{ picture: 'wave-1.svg' }], [{ picture: 'wave-2.svg', x: 2 }], null],
      rise: [[{ picture: 'wave-2.svg', y: -8, opacity: 128, mirror: true }]],
    },
  });
  const ripple = game.pictureAnimation('ripple', {
    slow: [
      ['wave-1.svg', 6],
      ['wave-2.svg', 6],
    ],
  });
  const bay = game.galleryPicture('Bay', 'bay.svg', 'Where the boats come in.');
  const sea = game.galleryMusic('Sea', 'sea.mp3');
  const captain = game.contact('Captain', { face: 'keeper.svg', bubble: 'plain-box.svg' });

  const evening = game.story('Evening');
  const ships = game.story('Ships');
  const morning = game.story('Morning');
  const storm = game.story('Storm');

  const status = game
    .screen('Status')
    .startsWith(most.set(10))
    .shows(
      pictureOf('lamp.svg', { x: 40, y: 40 }),
      textOf(name, { x: 200, y: 40 }),
      numberOf(oil, { x: 200, y: 90 }),
      barOf(oil, most, { x: 200, y: 140, picture: 'bar.svg', fill: 'fill.svg' }),
      button(door.at(900, 200), oil.add(1), refresh()),
      button(game.look.saves.close, backToStory()),
    );
  const gauge = game.floats(
    'Gauge',
    { x: 20, y: 20 },
    [pictureOf('lamp.svg', { x: 0, y: 0 }), numberOf(oil, { x: 130, y: 40 })],
    open(status),
  );

  const scene = new Layer(1);
  const lamp = new Layer(3);
  const chat = new Chat(8);

  evening.tells(
    comment('The lamp is low.'),
    preload('Graphics/Background/bay.svg'),
    music('sea.mp3', { fade: 1 }),
    ambience('rain.mp3'),
    oil.set(2),
    evenings.add(1),
    name.set('Mira'),
    scene.show('Background/bay.svg'),
    lamp.show('Other/lamp.svg', { x: 500, y: 200, opacity: 0 }),
    lamp.moveTo({ x: 540, y: 200 }, 0.5),
    'The lamp is low.',
    showFloating(gauge),
    voice('keeper.mp3'),
    says('Keeper', `We have ${oil} barrels, ${name}.`, { face: 'keeper.svg' }),
    noVoice(),
    choose({
      'Fill the lamp': [oil.take(1), sound('bell.mp3'), says('Keeper', 'That will do.')],
      'Save the oil': ['It gets dark.'],
      'Go to bed': onlyIf(evenings.atLeast(2), 'You know this evening.'),
    }),
    noSound(),
    when(oil.is(1), 'The light turns.', [shake(0.2), 'Something hits the rocks.']),
    visit(ships),
    visit(storm),
    chooseButton([door.at(300, 300), 'You stay inside.'], [door.at(800, 300), flash(0.2), 'You go out.']),
    unlockPicture(bay),
    unlockMusic(sea),
    hideFloating(),
    goTo(morning, { fade: 0.5 }),
  );

  ships.tells(
    repeatForever(oil.add(1), when(oil.atLeast(4), leaveLoop())),
    new Layer(4).play(waves, { roll: 'again', rise: 'speaking' }, { x: 100, y: 600, speaker: 'Keeper' }),
    new Layer(5).play(ripple, { slow: 'again' }),
    hideTextBox(),
    chat.open({ x: 340, y: 60, width: 600, height: 500 }),
    chat.says(captain, 'Is anybody up there?'),
    chat.says(captain, 'We see no light.'),
    chat.close(false),
    new Layer(4).hide(),
    leftOut('Nobody reads this.'),
    'Three ships pass.',
  );

  morning.tells(
    scene.turnTo(0, 0),
    snow(2),
    quickPlay(false),
    autoPlay(false),
    most.set(random(1, 3).plus(oil)),
    most.set(serverTime('hour')),
    pause(0.5),
    saveTo('auto'),
    'The sun comes up.',
    choose(
      { Again: [noMusic(), noAmbience(), cutTo(evening)], Leave: toTitle() },
      { at: { x: 300, y: 200 } },
    ),
  );

  const flagpole = new Layer(6);
  const keeper = new Layer(7);
  storm.tells(
    flagpole.show('Other/flag.svg', { x: 900, y: 120, mirror: true, scale: [150, 80] }),
    flagpole.turnTo(30, 0.3, { x: 0, y: 50 }),
    keeper.show('Face/keeper.svg', { x: 200, y: 240, opacity: 200 }),
    says('', 'The storm of the year\nfrom hour to hour', {
      rolls: { seconds: 0.5, from: ['middle', 'end'], to: ['middle', 'start'] },
    }),
    says('Keeper', `Hold ${name}!\\w[10] Hold the \\c[255,120,80]flag!`, {
      stepsForward: 7,
      staysIn: 'second',
    }),
    says('Mira', 'I hold it.\\=\nFor now.', { staysIn: 'third', face: 'keeper.svg', faceSide: 'right' }),
    keeper.moveTo({ x: 260, y: 200, scale: 120, opacity: 255 }, 0.6),
    flagpole.turnTo(-20, 0.6),
    repeatWhile(gusts.below(2), gusts.add(1), `Gust ${gusts}.`),
    choose(
      { 'Let go': [flagpole.hide(), 'It flies off.'], 'Hold on': [evenings.add(1), 'It tears.'] },
      {
        at: { x: 300, y: 200 },
        seconds: 9,
        late: 'Too late.',
        bar: { x: 300, y: 120, back: 'bar.svg', fill: 'fill.svg' },
      },
    ),
    chat.open({ x: 340, y: 60, width: 600, height: 400 }),
    chat.says(captain, `The flag of ${name}?`),
    'Nobody answers.',
    new Layer(chat.layer).moveTo({ x: 300, y: 40, opacity: 200 }, 0.3),
    noMusic(2),
    'The lamp goes out.',
    music('sea.mp3', { fade: 1 }),
    chat.close(),
    keeper.hide(),
  );

  return { game, oil, evenings, name, evening, ships, morning, storm, status, gauge };
}
