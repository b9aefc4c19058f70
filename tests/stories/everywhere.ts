import type { Author } from './Author';
import type { Writes } from './modes';

/** What chapters of all modes can tell with. */
export const everywhere = {
  coins: "work.number('coins')",
  steps: "work.number('steps')",
  courage: `work.barNumber('courage', {
  start: 2, left: 'Courage', isCounted: true,
  sections: [{ name: 'shy', to: 4, colour: '#7f93c4' }, { name: 'bold', to: 9, colour: '#c8605c' }],
})`,
  purse: 'work.money(5)',
  word: 'work.text()',
  bag: 'work.list()',
  shelf: 'work.list()',
  diary: 'work.record()',
  tools: "work.systemList('rope', 'lamp')",
  lantern: "work.term('lantern', 'It has oil for a night.')",
  ned: "work.role('Ned', { picture: work.figure('ned.svg') })",
  splash: "work.sound('splash.mp3')",
};

/** What the words of a story ask of the work, by these words. */
export const requirements = {
  card: "ned.hasStory('Keeps the boats', 'He has never left the harbour.')",
  sceneButton: "work.button(work.illustration('bell.svg'), lookout)",
};

/** Values that stand in texts. */
const SHOWN = [
  ...['coins', 'coins', 'coins', 'courage', 'purse', 'word', 'lantern'],
  ...['bag.part(0)', 'shelf.part(1)', "diary.part('name')", 'tools.part(1)'],
];

export const shownValue = (author: Author): string => author.oneOf(SHOWN);

export const condition = (author: Author): string =>
  `${author.oneOf(['coins', 'coins', 'courage', 'purse'])}.${author.oneOf(['above', 'below', 'atLeast', 'isNot'])}(${author.below(6)})`;

const number: Writes = author => [
  `coins.${author.oneOf(['add', 'add', 'take', 'remainder', 'times'])}(${author.oneOf(['courage', 1, 2, 3])})`,
];

const list: Writes = author => [
  author.oneOf([
    'bag.fill(coins, word)',
    'bag.push(coins)',
    "bag.push(diary.part('name'))",
    'bag.insert(coins, 1)',
    'bag.replace(word, 1)',
    'bag.pop()',
    'bag.pop(0)',
    'bag.clear()',
    'shelf.fill(bag)',
    "shelf.split(word, 'e')",
    'tools.countInto(coins)',
    "diary.part('name').copy(word)",
  ]),
];

/**
 * A text that comes, moves and goes. It changes no values: a save that is made meanwhile doesn't know which changes are
 * still to come.
 */
function performance(author: Author): string[] {
  const steps = Array.from({ length: 1 + author.below(3) }, () =>
    author.oneOf([
      "'alpha_to(1, 0.5, 200)'",
      "'move_to(1, 300, 900, 200)'",
      "'wait(300)'",
      "'click_continue()'",
      "'role_fade_out()'",
      "'lightning_view()'",
    ]),
  );
  return ['\'show_text(1, "Later", 60)\'', "'move(1, 200, 800)'", ...steps, "'event_finish()'"];
}

/** What happens beside a line, in chapters of all modes. */
export const happenings: readonly Writes[] = [
  number,
  number,
  number,
  list,
  list,
  () => ["comment('x')"],
  author => [`courage.${author.oneOf(['add', 'take'])}(${1 + author.below(3)})`],
  author => [`purse.${author.oneOf(['add', 'add', 'take'])}(${1 + author.below(3)})`],
  author => [`word.set('${author.oneOf(['seven', 'rope', ''])}')`],
  author => [`valueBar(${author.once(2)})`],
  author => [`sceneButton(${!author.once(3)})`],
  author => [author.once(3) ? 'noSound()' : 'sound(splash)'],
  author => [`ned.card(${author.once(2)})`],
  author => [`perform(${performance(author).join(', ')})`],
  author => [author.once(2) ? 'callFunction()' : 'login()'],
];
