import type { Author } from './Author';
import type { StoryMode } from './modes';
import { change, place, sceneCast, sceneChanges, spoken } from './scene';

const roles = ['fox', 'owl', 'cat', 'ann'];

const mood = (author: Author) => (author.once(3) ? ', { mood: 1 }' : '');
const role = (author: Author) => author.oneOf(roles);
/** Figures that talk before a background, and what may lie over them. */
export const halfBody: StoryMode = {
  name: 'scene',
  cast: {
    fox: "work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-glad.svg') })",
    owl: "work.role('Owl', { stands: 'right', picture: work.figure('owl.svg', 'owl-glad.svg') })",
    cat: "work.role('Cat', { stands: 'centre', picture: work.figure('cat.svg', 'cat-glad.svg') })",
    ann: "work.role('Ann', { stands: 'main', picture: work.figure('ann.svg', 'ann-glad.svg') })",
    ...sceneCast,
    onLeft: "new ScenePart('left')",
    onRight: "new ScenePart('right')",
  },
  settings: author => (author.once(2) ? [`background: ${place(author)}`] : []),
  lines: [
    author => [`${role(author)}.says(${spoken(author)}${mood(author)})`],
    author => [`${role(author)}.says(${spoken(author)}${mood(author)})`],
    author => [`${role(author)}.says(${spoken(author)}${mood(author)})`],
    author => [author.newLine()],
    author => [`aside(${author.newLine()}, '${author.oneOf(['top', 'middle'])}')`],
    author => [`illustration(map, ${author.once(3) ? "''" : author.newLine()})`],
  ],
  beside: [
    ...sceneChanges,
    author => [`${author.oneOf(['onLeft', 'onRight'])}.${change(author)}`],
    author => [`${role(author)}.leaves()`],
  ],
};
