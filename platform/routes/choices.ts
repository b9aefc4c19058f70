import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { done, get, post, type Route } from '../Route';
import { tableOf } from '../tables';
import { readerOf } from './readerOf';

/** The code with which shares of readers come. */
const SHARES = 2000;

type Form = Record<string, unknown>;

const choiceOf = ({ gindex, s_id }: Form) => `${gindex}/${s_id}`;

/** Which options readers take, on the work's own page. */
export const choiceRoutes: Route[] = [
  // Asked only to find out whether a login still holds.
  get(HTTPURL.GET_CRYSTAL, () => done()),

  post(HTTPURL.ADD_OPUS_OPTION_PERCENTAGE, ({ form }, memory) => {
    const readers = memory.state.picks[choiceOf(form)] ?? tableOf();
    const option = String(form.i_id);
    readers[option] = [...(readers[option] ?? []), readerOf(form)];
    memory.state.picks[choiceOf(form)] = readers;
    memory.save();
    return done();
  }),

  post(HTTPURL.GET_OPUS_OPTION_PERCENTAGE, ({ form }, { state }) => {
    const options = Object.entries(state.picks[choiceOf(form)] ?? {});
    const total = options.reduce((sum, [, readers]) => sum + readers.length, 0);
    const shares = options.map(([i_id, readers]) => ({
      i_id,
      status: readers.includes(readerOf(form)) ? 1 : 0,
      percentage: Math.round((readers.length / total) * 100),
    }));
    const reply = done(shares);
    return { ...reply, message: { ...reply.message, code: SHARES } };
  }),
];
