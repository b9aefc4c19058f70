import type { Author } from './Author';
import type { StoryMode } from './modes';
import { sceneCast, sceneChanges } from './scene';

const roles = ['fox', 'owl', 'ann'];
const role = (author: Author) => author.oneOf(roles);
/** Short, long, and one that waits in its middle. */
const text = (author: Author) =>
  author.oneOf([
    author.newLine(),
    author.newLine(),
    `${author.newLine()} + ' and so on'.repeat(${author.below(12)})`,
    `'#w[0.1]' + ${author.newLine()}`,
  ]);

/** Messages, notices between them, pictures that are sent, and what may lie over a chat. */
export const chat: StoryMode = {
  name: 'chat',
  cast: {
    fox: "work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-glad.svg') })",
    owl: "work.role('Owl', { stands: 'right', picture: work.figure('owl.svg', 'owl-glad.svg') })",
    ann: "work.role('Ann', { stands: 'main', picture: work.figure('ann.svg', 'ann-glad.svg') })",
    ...sceneCast,
  },
  settings: author => {
    const [entry, page] = [author.below(3), author.below(2)];
    const look = `look: { nav_title: 'Fox', chat_style: ${entry}, chat_page_style: ${page} }`;
    // One style in three has messages from before.
    return entry === 2 ? [look, `earlier: [owl.says(${author.newText()} + coins)]`] : [look];
  },
  lines: [
    author => [`${role(author)}.says(${text(author)})`],
    author => [`${role(author)}.says(${text(author)})`],
    author => [`${role(author)}.says(${text(author)})`],
    author => [`${role(author)}.says(${text(author)}, { picture: map })`],
    author => [`notice(${author.newLine()})`],
    author => [`aside(${author.newLine()}, '${author.oneOf(['top', 'middle'])}')`],
    author => [`illustration(map, ${author.once(3) ? "''" : author.newLine()})`],
  ],
  beside: sceneChanges,
};
