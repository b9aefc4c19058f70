/** What plays the scenes of the snowy night: each pigeonhole in its turn, and each pane of the window. */
export const SNOWY_TAPS = [
  ...['下山', '退回', '本局'],
  ...[0.25, 0.5, 0.7].flatMap(y => [0.3, 0.7].map(x => [x, y] as const)),
];
