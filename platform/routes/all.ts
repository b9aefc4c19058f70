import type { Route } from '../Route';
import { choiceRoutes } from './choices';
import { gameRoutes } from './game';
import { readerRoutes } from './reader';
import { shopRoutes } from './shop';
import { workRoutes } from './works';

/** The first that fits answers. */
export const allRoutes: readonly Route[] = [
  ...workRoutes,
  ...readerRoutes,
  ...choiceRoutes,
  ...shopRoutes,
  ...gameRoutes,
];
