import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { done, get, post, type Route, refused } from '../Route';
import { settings } from '../settings';

const WORK_UNKNOWN = 404;

/** Published works and the material that they are made of. */
export const workRoutes: Route[] = [
  get(`${HTTPURL.NQ_WORK}/v1/web/opus/user/find/detail`, ({ query }) => {
    const work = settings.works[query.w_index];
    return work ? done(work) : refused(WORK_UNKNOWN, `there is no work ${query.w_index}`);
  }),
  post(HTTPURL.BACKGROUND_OFTEN_ANIM_CONFIG, () => done([])),
];
