import type { Route } from '../Route';
import { readerRoutes } from './reader';
import { workRoutes } from './works';

/** The first that fits answers. */
export const allRoutes: readonly Route[] = [...workRoutes, ...readerRoutes];
