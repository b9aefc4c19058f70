import type { Author } from './Author';

/** Over the whole screen, what lies beside a scene included. */
const EVERYWHERE = 'x: -3000, w: 7000, h: 2600';

const inSight = (author: Author): string =>
  author.oneOf([
    `ball.moveBy({ x: ${100 + author.below(3) * 100} }, ${author.oneOf([50, 300])})`,
    `ball.fadeTo(${author.oneOf([0.3, 0.7])}, 200)`,
    'ball.zoomTo(1.5, 200)',
    'ball.turnTo(90, 300)',
  ]);

/** Changes of values come before there is anything to tap: all readers wait for them. */
const unseen = (author: Author): string =>
  author.oneOf([
    'pause(0.1)',
    'coins.add(1)',
    'when(coins.above(3), [pause(0.2), coins.take(1)], [steps.add(1)])',
    'repeat(3, [steps.add(1), pause(0.05)])',
  ]);

/** A scene that does something by itself, comes to rest, and ends with a tap anywhere. */
function sceneOf(author: Author, name: string, ...ends: string[]): string {
  const settings = author.once(2) ? ', { isModal: true }' : '';
  const exit = `group({ ${EVERYWHERE}, tapped: [${ends.join(', ')}] })`;
  const before = Array.from({ length: author.below(3) }, () => unseen(author));
  const then = Array.from({ length: author.below(4) }, () => inSight(author));
  const scripts = `prepares(${before.join(', ')}).begins(${then.join(', ')})`;
  return `work.scene('${name}'${settings}).shows(ball, ${exit}).${scripts}`;
}

/** The work's own screens, which chapters of all modes open; the reader opens the last one, which changes nothing. */
export const systemScenes = (author: Author): Record<string, string> => ({
  ball: "picture(work.illustration('ball.svg'), { x: 100, y: 900, zoom: 0.2 })",
  booth: sceneOf(author, 'Booth', 'coins.take(1)', 'closeScene()'),
  chart: sceneOf(author, 'Chart', ...(author.once(2) ? ['openScene(booth)'] : []), 'closeScene()'),
  lookout: `work.scene('Lookout').shows(ball, group({ ${EVERYWHERE}, tapped: [closeScene()] }))`,
});
