import { environment } from '../../src/engine/config/environment';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { done, get, post, type Route } from '../Route';
import { codePicture } from '../workCode';
import { readerOf } from './readerOf';

/** Below the resource server's address. */
const SAVES = 'saves/';

const slotFile = (fields: Record<string, unknown>) =>
  `${encodeURIComponent(String(fields.uid ?? ''))}/${encodeURIComponent(String(fields.projectId))}`;

const readerAndWork = ({ uid, gindex }: Record<string, unknown>) => `${uid}/${gindex}`;
const endingsKey = (form: Record<string, unknown>) => `${readerOf(form)}/${form.opusId}`;

/** What a reader likes and keeps. */
export const readerRoutes: Route[] = [
  // Works are liked, kept, shared and tipped in the app around the player, of which nothing runs here.
  post(HTTPURL.IS_COLLECTION, () => done({ praise_num: 0, is_collection: 0 })),
  post(HTTPURL.IS_SHARE, () => done({ is_share: 0 })),
  post(HTTPURL.GET_REWARD_CRYSTAL, () => done({ count: 0 })),

  post(HTTPURL.GET_NETWORK_TIME, ({ time }) => done({ network_time: time })),

  // The endings that a reader has reached.
  post(HTTPURL.ADD_OPUS_NODE, ({ form, time }, memory) => {
    const { endings, endingTimes } = memory.state;
    const key = endingsKey(form);
    const node = String(form.node);
    endings[key] = [...new Set([...(endings[key] ?? []), node])];
    endingTimes[`${key}/${node}`] ??= time;
    memory.save();
    return done();
  }),
  post(HTTPURL.GET_END_INFO, ({ form }, { state }) => {
    const key = endingsKey(form);
    const ofThisWork = Object.entries(state.endings).filter(([reader]) => reader.endsWith(`/${form.opusId}`));
    const result = (state.endings[key] ?? []).map(game_node => ({
      game_node,
      create_time: state.endingTimes[`${key}/${game_node}`] ?? 0,
      count: ofThisWork.filter(([, reached]) => reached.includes(game_node)).length,
    }));
    return done({ result });
  }),
  post(HTTPURL.GET_OPUS_NODE, ({ form }, { state }) =>
    done({ count: state.endings[endingsKey(form)]?.length ?? 0 }),
  ),
  post(HTTPURL.CHECK_OPUS_NODE, ({ form }, { state }) =>
    done({ check: state.endings[endingsKey(form)]?.includes(String(form.node)) ?? false }),
  ),

  // What stands on the card that he sends to friends. Nobody has brought a portrait of his own.
  post(HTTPURL.GET_USER_HEAD, ({ host }) => done({ avatar: `http://${host}/ui/reader.png` })),
  get(environment.looks.workCode, ({ host }) => codePicture(`http://${host}/`), 'image'),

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
  ...[HTTPURL.ADD_READ_GAME, HTTPURL.UPLOAD_REDN_TIME_WORD, HTTPURL.UPLOAD_REDN_EX_OPTION].map(address =>
    post(address, () => done()),
  ),

  post(HTTPURL.ADD_INFO, ({ form }, memory) => {
    memory.state.saves[slotFile(form)] = String(form.fileStr);
    memory.save();
    return done();
  }),
  get(HTTPURL.FIND_INFO_LIST, ({ query }, { state }) => {
    const name = slotFile(query);
    return done(name in state.saves ? SAVES + name : '');
  }),
  // Nobody has saves from the time before slot files.
  get(HTTPURL.FIND_INFO_LIST_OLD, () => done([])),
  get(HTTPURL.CDN_URL + SAVES, ({ path }, { state }) => state.saves[path.slice(SAVES.length + 1)]),
];
