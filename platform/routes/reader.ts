import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { done, get, post, type Route } from '../Route';

/** Below the resource server's address. */
const SAVES = 'saves/';

const slotFile = (fields: Record<string, unknown>) =>
  `${encodeURIComponent(String(fields.uid ?? ''))}/${encodeURIComponent(String(fields.projectId))}`;

const readerAndWork = ({ uid, gindex }: Record<string, unknown>) => `${uid}/${gindex}`;

/** What a reader likes and keeps. */
export const readerRoutes: Route[] = [
  // Works are liked and kept in the app around the player, of which nothing runs here.
  post(HTTPURL.IS_COLLECTION, () => done({ praise_num: 0, is_collection: 0 })),

  // Terms of a work that the reader has met.
  post(HTTPURL.GET_WORK_WORD_LIST, ({ form }, { state }) => done(state.terms[readerAndWork(form)] ?? [])),
  post(HTTPURL.UPLOAD_WORK_WORD, ({ form }, memory) => {
    const known = memory.state.terms[readerAndWork(form)] ?? [];
    memory.state.terms[readerAndWork(form)] = [...new Set([...known, String(form.wordId)])];
    memory.save();
    return done();
  }),

  // What a reader has read of a work, by chapter.
  post(HTTPURL.DOWNLOAD_READ_PROGRESS, ({ form }, { state }) => done(state.marks[readerAndWork(form)] ?? {})),
  post(HTTPURL.UPLOAD_READ_PROGRESS, ({ form }, memory) => {
    const marks = memory.state.marks[readerAndWork(form)];
    const chapter = { [String(form.chapterId)]: String(form.readRate) };
    memory.state.marks[readerAndWork(form)] = { ...marks, ...chapter };
    memory.save();
    return done();
  }),

  // Reports that only the platform's statistics use.
  ...[
    HTTPURL.ADD_READ_GAME,
    HTTPURL.UPLOAD_REDN_TIME_WORD,
    HTTPURL.UPLOAD_REDN_EX_OPTION,
    HTTPURL.ADD_OPUS_NODE,
  ].map(address => post(address, () => done())),

  post(HTTPURL.ADD_INFO, ({ form }, memory) => {
    memory.state.saves[slotFile(form)] = String(form.fileStr);
    memory.save();
    return done();
  }),
  get(HTTPURL.FIND_INFO_LIST, ({ query }, { state }) => {
    const name = slotFile(query);
    return done(name in state.saves ? SAVES + name : '');
  }),
  get(HTTPURL.CDN_URL + SAVES, ({ path }, { state }) => state.saves[path.slice(SAVES.length + 1)]),
];
