import type { Author } from './Author';
import type { StoryMode } from './modes';

const roles = ['bear', 'hare', 'mole'];
const places = ['glade', 'pond'];

/** Everything that is told stays on one page, and choices can be made anew. */
export const pictureBook: StoryMode = {
  name: 'pictureBook',
  cast: {
    bear: "work.role('Bear', { stands: 'main', picture: work.figure('bear.svg', 'bear-glad.svg') })",
    hare: "work.role('Hare', { stands: 'right', picture: work.figure('hare.svg') })",
    mole: "work.role('Mole')",
    glade: "work.background('glade.svg')",
    pond: "work.background('pond.svg')",
    leaves: "work.foreground('leaves.svg')",
    burrow: "work.illustration('burrow.svg')",
    tune: "work.music('tune.mp3')",
  },
  settings: author => [
    ...(author.once(2) ? [`background: ${author.oneOf(places)}`] : []),
    `look: { show_face: ${author.below(2)} }`,
  ],
  lines: [
    author => [`${author.oneOf(roles)}.says(${author.newLine()})`],
    author => [`${author.oneOf(roles)}.says(${author.newLine()})`],
    author => [author.newLine()],
    author => [`illustration(burrow, ${author.once(3) ? "''" : author.newLine()})`],
  ],
  beside: [
    author => [
      `background(${author.oneOf(places)}, { entry: '${author.oneOf(['direct', 'fade', 'left'])}' })`,
    ],
    () => ['noBackground()'],
    (author: Author) => [author.once(2) ? 'foreground(leaves)' : 'noForeground()'],
    author => [author.once(2) ? 'music(tune)' : 'noMusic()'],
    author => [author.once(2) ? 'shake(0.2)' : 'flash(0.1)'],
    () => ['pause(0.2)'],
  ],
};
