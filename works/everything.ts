import {
  advert,
  aside,
  choice,
  comment,
  goTo,
  leaveLoop,
  login,
  notice,
  offerChapters,
  onlyIf,
  pause,
  repeat,
  repeatForever,
  repeatWhile,
  waitFor,
  when,
} from './writer/flow';
import { closeScene } from './writer/Scene';
import {
  background,
  callFunction,
  flash,
  foreground,
  hideAllPictures,
  illustration,
  LayerPicture,
  music,
  noBackground,
  noForeground,
  noMusic,
  noSound,
  openScene,
  perform,
  preset,
  sceneButton,
  shake,
  sound,
  valueBar,
  voice,
} from './writer/scenery';
import { random } from './writer/values';
import { Work } from './writer/Work';
import { label } from './writer/widgets';

/** Uses everything that a script can do. Its texts say what a reader has to find there. */
export const everything = new Work('Everything', {
  id: '2',
  version: 1,
  // Most of its pictures and sounds are those of the other works.
  material: new URL('./', import.meta.url),
});
const work = everything;

// What it remembers

export const coins = work.number('coins');
export const rounds = work.number('rounds');
export const dice = work.number('dice');
export const visits = work.keptNumber('visits');
export const mood = work.systemNumber('mood', 50);
const purse = work.money(10);
export const name = work.text();
export const bag = work.list();
export const copies = work.list();
export const words = work.list();
export const person = work.record();
const tools = work.systemList('rope', 'lamp');
const lighthouse = work.term('lighthouse', 'A tower with a light for ships.');

// What it's made of

const sea = work.background('lastFerry/pier.svg');
const beach = work.background('snowyNight/spruces.svg');
const fog = work.foreground('snowyNight/snowfall.svg');
const map = work.illustration('everything/map.svg');
const waves = work.music('lastFerry/river.mp3');
const storm = work.music('snowyNight/wind.mp3');
const splash = work.sound('lastFerry/coin.mp3');
const greeting = work.voice('snowyNight/bell.mp3');
const heart = work.bubble('everything/heart.svg');
const gull = new LayerPicture(work.illustration('everything/gull.svg'), 12);

const ada = work.role('Ada', {
  stands: 'main',
  picture: work.figure('snowyNight/xiaoman.svg', 'snowyNight/xiaoman-smiling.svg'),
});
const ben = work.role('Ben', { stands: 'right', picture: work.figure('lastFerry/liang.svg') });

// Its chapters

const harbour = work.chapter('Harbour', { background: sea, music: waves });
const island = work.chapter('Island', { background: beach, hasStillSpeakers: true });
const cave = work.child('Cave');
const letter = work.child('Letter', { mode: 'chat', look: { nav_title: 'Ben' } });
const home = work.ending('Home', { synopsis: 'The boat comes back.' });
const adrift = work.ending('Adrift', { kind: 'bad', needs: coins.above(0) });
const rich = work.ending('Rich', { kind: 'good', comesWhen: coins.atLeast(100) });

// Screens of its own

const stall = work.scene('Stall', { color: '#203040' });
const price = stall.takes(stall.number());
const left = stall.gives(stall.number());
stall
  .shows(label(`A rope for ${price} coins.`, { x: 60, y: 200 }))
  .begins(left.set(price), left.take(1), pause(0.2), closeScene());

harbour.tells(
  // Values
  visits.add(1),
  coins.set(10),
  coins.add(4),
  coins.take(2),
  coins.times(3),
  coins.divideBy(4),
  mood.take(5),
  name.set('Gull'),
  'Nine coins: #V[0]. Mood 45: #SYS[0]. The boat: #q[0].',
  dice.set(random(1, 6)),
  dice.remainder(1),
  `A die without its rest: ${dice}.`,
  purse.add(12),
  purse.take(3),
  `Of ten coins that the purse holds, seven: ${purse}.`,

  // Lists and records
  person.part('name').copy(name),
  bag.fill(name, coins),
  bag.push(person.part('name')),
  bag.insert(coins, 1),
  bag.replace(name, 2),
  bag.pop(0),
  copies.fill(bag),
  words.split(name, 'u'),
  tools.countInto(rounds),
  `Two tools: ${rounds}. First in the bag: ${bag.part(0)}. Ada sails the ${person.part('name')}.`,
  copies.clear(),

  // Lines
  voice(greeting),
  ada.says('Good morning!', { mood: 1, bubble: heart }),
  ben.says(`The ${lighthouse} is lit.`),
  ben.leaves(),
  aside('A bell.', 'top'),
  illustration(map, 'The island.'),
  notice('Ben is typing.'),
  comment('Nobody sees this.'),
  ada.card(),
  pause(0.5),

  choice({
    Sail: [sound(splash), ada.says('Off we go.'), coins.add(1)],
    'Buy the harbour': onlyIf(coins.atLeast(50), ['It is yours.']),
    'Find a treasure': [coins.set(100), 'A chest!', 'It glitters.'],
  }),
  goTo(island, { fade: { out: 0, in: 0 } }),
);

island.tells(
  // The stage
  music(storm, { volume: 60, fade: 1 }),
  background(sea, { entry: 'left', move: { to: 'right', seconds: 2 } }),
  foreground(fog),
  shake(0.2),
  flash(0.1),
  gull.show(100, 200),
  'Fog and a gull.',
  gull.moveTo(300, 200, 0.1),
  gull.fadeTo(128, 0.1),
  gull.scaleTo(150, 0.1),
  gull.turnTo(90, 0.1),
  gull.mirror(),
  'The gull flies.',
  noSound(1),
  ben.says('Is it me?', { isSilhouette: true, height: 'high' }),
  gull.hide(),
  hideAllPictures(),
  noForeground(),
  noBackground(),
  preset(5, { type: 1, top_text: 'Later', bottom_text: '' }),
  perform("set_ex_sprite_var(0, '=', 1)"),
  'Later.',
  valueBar(true),
  sceneButton(true),
  openScene(stall, [coins], [rounds]),
  callFunction(),
  login(),

  // Branches and loops
  rounds.set(0),
  repeat(2, [
    rounds.add(1),
    `Round ${rounds}.`,
    repeatForever([
      when(
        [rounds.is(1), coins.above(0)],
        ['The first.', leaveLoop()],
        ['Another.', choice({ Stop: [leaveLoop()], Look: ['Sand.'] })],
      ),
    ]),
    when(rounds.is(2), [ada.says('A cave!'), goTo(cave, { keepsScreen: true }), ada.says('Out again.')]),
  ]),
  repeatWhile(rounds.below(4), [rounds.add(1), choice({ Dig: [`Hole ${rounds}.`], Rest: [] })]),
  waitFor({ type: 'tap', times: 2, leadsTo: ['Tapped.'] }, { type: 'swipe', to: 'up', leadsTo: ['Swiped.'] }),
  advert(['Watched.'], ['No advert.']),
  'A letter has come.',
  goTo(letter),
  noMusic(),
  rounds.set(7),
  when([rounds.is(7), rounds.isNot(8), rounds.atMost(7)], ['The tide turns.']),
  goTo([onlyIf(coins.above(1000), harbour)]),
  'Time to go.',
  offerChapters([home, adrift], { showsTip: true }),
);

cave.tells(
  coins.add(5),
  'It is dark.',
  choice({ 'Go deeper': [coins.add(10), 'It is darker.'], 'Turn back': [] }),
  'There is the light.',
);

letter.tells(ben.says('Come home.'), notice('Ben has left.'), ada.says('I will.'));

home.tells(music(waves), 'Home.', `With ${coins} coins.`);
adrift.tells('The sea is wide.');
rich.tells('Rich at last.');
