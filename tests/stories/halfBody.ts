import type { Author } from './Author';
import type { StoryMode } from './modes';

const roles = ['fox', 'owl', 'cat', 'ann'];
const places = ['meadow', 'river'];

const mood = (author: Author) => (author.once(3) ? ', { mood: 1 }' : '');
const role = (author: Author) => author.oneOf(roles);
const place = (author: Author) => author.oneOf(places);

const change = (author: Author): string =>
  author.oneOf([
    `moveTo(${author.below(6) * 100}, ${300 + author.below(5) * 100}, ${author.oneOf([0, 0.4])})`,
    `fadeTo(${100 + author.below(2) * 155}, ${author.oneOf([0, 0.4])})`,
    `scaleTo(${author.oneOf([50, 150])}, ${author.oneOf([0, 0.4])})`,
    `turnTo(${author.oneOf([90, 45])}, ${author.oneOf([0, 0.4])})`,
    'mirror()',
  ]);

const pictureChange = (author: Author): string =>
  author.oneOf([
    `show(${100 + author.below(5) * 100}, ${200 + author.below(5) * 100})`,
    `show(${100 + author.below(5) * 100}, 300, { scale: 50, alpha: 200 })`,
    change(author),
    change(author),
    change(author),
    'hide()',
  ]);

/** Figures that talk before a background, and what may lie over them. */
export const halfBody: StoryMode = {
  name: 'scene',
  cast: {
    fox: "work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-glad.svg') })",
    owl: "work.role('Owl', { stands: 'right', picture: work.figure('owl.svg', 'owl-glad.svg') })",
    cat: "work.role('Cat', { stands: 'centre', picture: work.figure('cat.svg', 'cat-glad.svg') })",
    ann: "work.role('Ann', { stands: 'main', picture: work.figure('ann.svg', 'ann-glad.svg') })",
    meadow: "work.background('meadow.svg')",
    river: "work.background('river.svg')",
    mist: "work.foreground('mist.svg')",
    map: "work.illustration('map.svg')",
    gull: "new LayerPicture(work.illustration('gull.svg'), 12)",
    kite: "new LayerPicture(work.illustration('kite.svg'), 25)",
    backdrop: "new ScenePart('background')",
    onLeft: "new ScenePart('left')",
    onRight: "new ScenePart('right')",
    song: "work.music('song.mp3')",
  },
  settings: author => (author.once(2) ? [`background: ${place(author)}`] : []),
  lines: [
    author => [`${role(author)}.says(${author.newText()}${mood(author)})`],
    author => [`${role(author)}.says(${author.newText()}${mood(author)})`],
    author => [`${role(author)}.says(${author.newText()}${mood(author)})`],
    author => [author.newText()],
    author => [`aside(${author.newText()}, '${author.oneOf(['top', 'middle'])}')`],
    author => [`illustration(map, ${author.once(3) ? "''" : author.newText()})`],
  ],
  beside: [
    author => [
      `background(${place(author)}, { entry: '${author.oneOf(['direct', 'fade', 'dissolve', 'left'])}' })`,
    ],
    () => ['noBackground()'],
    author => [author.once(2) ? 'foreground(mist)' : 'noForeground()'],
    author => [`${author.oneOf(['gull', 'kite'])}.${pictureChange(author)}`],
    author => [`${author.oneOf(['gull', 'kite'])}.${pictureChange(author)}`],
    author => [`${author.oneOf(['backdrop', 'onLeft', 'onRight'])}.${change(author)}`],
    () => ['hideAllPictures()'],
    author => [`${role(author)}.leaves()`],
    author => [author.once(2) ? 'music(song)' : 'noMusic()'],
    author => [author.once(2) ? 'shake(0.2)' : 'flash(0.1)'],
    () => ['pause(0.2)'],
  ],
};
