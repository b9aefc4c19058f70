import type { Author } from './Author';
import { halfBody } from './halfBody';
import type { StoryMode } from './modes';

const role = (author: Author) => author.oneOf(['fox', 'owl', 'cat', 'ann']);

/** Posts on a site, with comments below them and badges above the page. */
export const article: StoryMode = {
  name: 'article',
  cast: {
    ...halfBody.cast,
    badge: "new LayerPicture(work.illustration('badge.svg'), 28)",
  },
  settings: author => [
    `look: { topStyle: ${1 + author.below(4)}, bottomStyle: ${1 + author.below(4)}, title: ${author.newText()}, author: 'Ann' }`,
    ...(author.once(2) ? ['background: meadow'] : []),
  ],
  lines: [
    author => [`${role(author)}.says(${author.newLine()})`],
    author => [`${role(author)}.says(${author.newLine()})`],
    author => [author.newLine()],
    author => [author.newLine()],
    author => [`illustration(map, ${author.once(3) ? "''" : author.newLine()})`],
  ],
  beside: [
    () => ['background(river)'],
    author => [`badge.show(${100 + author.below(5) * 100}, 300)`],
    author => [`badge.${author.oneOf(['moveTo(500, 600, 0.4)', 'fadeTo(100, 0)', 'hide()'])}`],
    () => ['hideAllPictures()'],
    author => [author.once(2) ? 'music(song)' : 'noMusic()'],
    () => ['pause(0.2)'],
  ],
};
