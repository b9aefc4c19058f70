import {
  choose,
  chooseButton,
  cutTo,
  goTo,
  inNote,
  leaveFor,
  leaveLoop,
  pause,
  repeatForever,
  toTitle,
  visit,
  when,
} from '../../../works/writer/game/flow';
import { Game, type GameSettings } from '../../../works/writer/game/Game';
import { says } from '../../../works/writer/game/lines';
import {
  backToStory,
  button,
  hideFloating,
  loadFrom,
  open,
  pictureOf,
  saveTo,
  showFloating,
} from '../../../works/writer/game/screens';
import type { GamePart } from '../../../works/writer/game/script';
import { Layer } from '../../../works/writer/game/stage';
import { rectangle } from '../svg';

/** What the inn asks; any answer leads on. */
export const ANSWERS = ['(soup)', '(bread)', '(greet)', '(nod)', '(stay)', '(go)', '(now)', '(later)'];

/** Where its bells hang, and the doors that are chosen among. */
export const BELLS = Array.from({ length: 13 }, (_, at) => ({ x: 40 + at * 70, y: 40 }));
export const DOORS = [
  { x: 330, y: 330 },
  { x: 430, y: 330 },
];

/** An inn where somebody always has something to say: each of its bells breaks in on the story in another way. */
export function busyInn(settings: GameSettings): Game {
  const files = {
    'Graphics/Other/bell.svg': rectangle('#e8b04a', 60),
    'Graphics/Button/door.svg': rectangle('#8a5a3c', 60),
  };
  const game = new Game('Inn', { ...settings, files });
  const coins = game.number();
  const style = game.buttonStyle('door', 'door.svg');
  const doors = DOORS.map(({ x, y }) => style.at(x - 30, y - 30));
  const [evening, cellar, attic, end] = ['Evening', 'Cellar', 'Attic', 'End'].map(game.story.bind(game));

  const toAttic = goTo(attic, { fade: 0.3 });
  const ways = [visit(cellar), leaveFor(attic), toAttic, loadFrom(3), backToStory(0.3), toTitle(0.3)];
  const room = game.screen('Room');
  const others = [open('menu', 0.2), open(room, 0.2), open('settings')];
  room.shows(
    ...ways.map((way, at) => button(style.at(900, 100 + at * 100), way)),
    ...others.map((other, at) => button(style.at(700, 100 + at * 100), other)),
  );

  const bells: GamePart[] = [
    [
      'Yes?',
      choose({ '(soup)': says('Cook', 'There is none.', { staysIn: 'second' }), '(bread)': [] }),
      'So?',
    ],
    toAttic,
    [visit(cellar), 'Up again.'],
    ['Tick.', repeatForever(pause(0.2), coins.add(1))],
    [hideFloating(), 'It is dark.', showFloating()],
    cutTo(cellar),
    saveTo(3),
    [loadFrom(3), 'Nothing there.'],
    toTitle(0.3),
    [pause(0.5), 'Late.', choose({ '(now)': [], '(later)': [] })],
    chooseButton([doors[0], 'Left.'], [doors[1], 'Right.']),
    [open(room), 'Out again.'],
    ['Bye.', toAttic],
  ];
  const bell = pictureOf('bell.svg', { x: 0, y: 0 });
  for (const [at, events] of bells.entries()) {
    game.floats(`Bell ${at}`, { x: BELLS[at].x - 30, y: 10 }, [bell], events);
  }

  const guest = new Layer(5);
  evening.tells(
    showFloating(),
    guest.show('Other/bell.svg', { x: 500, y: 200 }),
    'A guest comes in.',
    says('Guest', 'Good evening.', { stepsForward: 5 }),
    choose({ '(greet)': coins.add(1), '(nod)': visit(attic) }),
    repeatForever(coins.add(1), 'A round.', when(coins.atLeast(3), leaveLoop())),
    open(room),
    chooseButton([doors[0], 'He stays.'], [doors[1], 'He goes.']),
    inNote(visit(cellar)),
    choose({ '(stay)': [], '(go)': [] }, { seconds: 3, at: { x: 300, y: 200 } }),
    goTo(end, { fade: 0.2 }),
  );
  cellar.tells('It is cold here.', choose({ '(stay)': [], '(go)': [] }), 'Cold.');
  attic.tells('It is warm here.', guest.show('Other/bell.svg', { x: 300, y: 200 }), 'Warm.', cutTo(end));
  end.tells('Good night.', toTitle(0.2));
  return game;
}
