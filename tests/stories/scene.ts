import type { Author } from './Author';
import type { Writes } from './modes';

/** What scenes are made of, in all modes that have one. */
export const sceneCast: Record<string, string> = {
  meadow: "work.background('meadow.svg')",
  river: "work.background('river.svg')",
  mist: "work.foreground('mist.svg')",
  map: "work.illustration('map.svg')",
  gull: "new LayerPicture(work.illustration('gull.svg'), 12)",
  kite: "new LayerPicture(work.illustration('kite.svg'), 25)",
  backdrop: "new ScenePart('background')",
  song: "work.music('song.mp3')",
  greeting: "work.voice('greeting.mp3')",
};

const places = ['meadow', 'river'];
const duration = (author: Author) => author.oneOf([0, 0.4, 1.2]);

export const place = (author: Author) => author.oneOf(places);

export const change = (author: Author): string =>
  author.oneOf([
    `moveTo(${author.below(6) * 100}, ${300 + author.below(5) * 100}, ${duration(author)})`,
    `fadeTo(${100 + author.below(2) * 155}, ${duration(author)})`,
    `scaleTo(${author.oneOf([50, 150])}, ${duration(author)})`,
    `turnTo(${author.oneOf([90, 45])}, ${duration(author)})`,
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

/** Short, or one that waits in its middle. */
export const spoken = (author: Author): string =>
  author.once(4) ? `${author.newLine()} + '#w[0.3] and so on'` : author.newLine();

/** What happens to a scene beside a line. */
export const sceneChanges: Writes[] = [
  author => [
    `background(${place(author)}, { entry: '${author.oneOf(['direct', 'fade', 'dissolve', 'left'])}' })`,
  ],
  author => [
    `background(${place(author)}, { entry: '${author.oneOf(['direct', 'dissolve'])}', move: { to: '${author.oneOf(['up', 'left', 'right'])}', seconds: 0.8 } })`,
  ],
  () => ['noBackground()'],
  author => [author.once(2) ? 'foreground(mist)' : 'noForeground()'],
  author => [`${author.oneOf(['gull', 'kite'])}.${pictureChange(author)}`],
  author => [`${author.oneOf(['gull', 'kite'])}.${pictureChange(author)}`],
  author => [`backdrop.${change(author)}`],
  () => ['hideAllPictures()'],
  author => [author.once(2) ? 'music(song)' : 'noMusic()'],
  author => [author.once(2) ? 'shake(0.2)' : 'flash(0.1)'],
  () => ['pause(0.2)'],
  () => ['voice(greeting)'],
  () => ['preset(0)'],
];
