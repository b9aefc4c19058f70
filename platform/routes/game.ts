/*
 * Answers what works of the older player ask for: the time and what is left of the day's play,
 * saves with their pictures, and a shop. Handlers work on the shared state in memory, and those
 * that change it call save before they answer. Purses are reached through answerTo, which puts a
 * new reader's purse into the state only when save is called. Signatures, picture permits and
 * report keys are digests made with one signing text and computed anew at each check, so none of
 * them is stored.
 */
import { base64Encode } from '../../codec/base64';
import { MD5 } from '../../codec/md5';
import { services } from '../../game/services/addresses';
import {
  accountOf,
  answerTo,
  coinsLeft,
  countIn,
  FLOWER,
  FOR_ALL_WORKS,
  failure,
  knowsPrice,
  NOT_BOUGHT,
  own,
  ownedGoods,
  pay,
  success,
} from '../purse';
import { type Answer, type Call, get, post, type Route } from '../Route';
import type { Purse } from '../StateFile';
import { settings } from '../settings';
import { entryOf } from '../tables';
import { readerOf } from './readerOf';

const { api, cloud, gamePlatform, mainSite, webLog, signingText } = services;

/** Hosts may be the same: paths alone tell the services apart. */
const at = (host: string, path: string) => `http://${host}/${path}`;

const digest = (text: string) => MD5(text, 32);

const gameOf = ({ query }: Call) => entryOf(settings.games, query.gindex);

// Time

const SECOND = 1000;
const DAY = 86_400 * SECOND;

/**
 * Splits a moment by the server's local time zone. Date counts months from 0, hence the 1 added;
 * the week day stays as it is, with 0 for Sunday. The last field is in whole seconds, while the
 * time given is in milliseconds.
 */
function dateOf(time: number) {
  const date = new Date(time);
  return {
    year: date.getFullYear(),
    month: date.getMonth() + 1,
    day: date.getDate(),
    week: date.getDay(),
    hour: date.getHours(),
    minute: date.getMinutes(),
    second: date.getSeconds(),
    timestramp: Math.floor(time / SECOND),
  };
}

/** When the present day ends. */
const midnight = (time: number) => new Date(time).setHours(24, 0, 0, 0);
/**
 * The key under which a reader's seconds of play are counted. All moments of one local day share
 * the midnight that ends it, and so the key. In UTC, any time on 1 January 1970 ends at 86,400,000
 * ms, which makes 7/1 for reader 7. No reset is needed, as another key starts from nothing.
 */
const playedToday = (uid: unknown, time: number) => `${uid}/${Math.floor(midnight(time) / DAY)}`;

// Saves

/** Proves that a save comes from a player. */
const isSigned = ({ query: { ts, sign, client_type } }: Call) =>
  sign === digest(`client_type=${client_type}&ts=${ts}${signingText}`);

/**
 * Wraps an answer so that it runs only for a signed call; otherwise the state isn't touched.
 */
const signed =
  (answer: Answer): Answer =>
  (call, memory) =>
    isSigned(call) ? answer(call, memory) : failure('the signature is wrong');

/**
 * Slots are kept by reader and work, such as 7/lighthouse. Other values add their varsType, as in
 * 7/lighthouse/normal, so each type is kept and replaced by itself.
 */
const savesOf = ({ form }: Call) => `${form.uid}/${form.guid}`;
const valuesOf = (call: Call) => `${savesOf(call)}/${call.form.varsType}`;

/** Where the pictures of saves are sent to and read from. */
const PICTURES = 'archive';

/** Lets a reader put pictures into a folder of his own, and nowhere else. */
const uploadPermit: Answer = ({ host, query }) => {
  const reader = readerOf(query);
  if (!reader) return failure('请先登录');
  // Encoding turns a slash within either value into %2F, so the folder has exactly two levels
  // whatever the query holds.
  const dir = `${encodeURIComponent(reader)}/${encodeURIComponent(query.gindex)}`;
  const policy = base64Encode(dir);
  const place = `${host}/${PICTURES}`;
  // Binds the permit to its folder: upload computes this again from the policy it is sent, so a
  // changed policy no longer fits its signature.
  const signature = digest(policy + signingText);
  return success({ dir, policy, signature, accessid: 'local', token: 'local', host: place, cdn: place });
};

const upload: Answer = ({ form }, memory) => {
  const { key, policy, signature, file } = form;
  // Both must hold: the signature shows that the policy was given out here, and isIn that the key
  // lies in the folder which the policy names. Without the second, a permit for one folder would
  // open all the others.
  const isAllowed = signature === digest(policy + signingText) && isIn(String(key), String(policy));
  if (!isAllowed || !(file instanceof Uint8Array)) return undefined;
  memory.state.gamePictures[String(key)] = Buffer.from(file).toString('base64');
  memory.save();
  return success(null);
};

/**
 * Takes the last name off the key and compares the rest with the policy. For 7/1/pic_0.jpeg that
 * leaves 7/1, whose base64 form must be the policy. A key that ends in a slash names no file and
 * is refused, and so is one in a deeper folder such as 7/1/a.
 */
const isIn = (key: string, policy: string) => {
  const [file, ...folders] = key.split('/').reverse();
  return file !== '' && base64Encode(folders.reverse().join('/')) === policy;
};

// Shops

/** What is there, and what has ever been. */
function flowersIn({ flowers, works }: Purse) {
  // Paying moves flowers from the purse to flowersGiven, so the total stays the same. With 1000
  // flowers, an order that takes 30 from the purse leaves 970 and still 1000 in total. What is set
  // apart for works isn't counted.
  const given = Object.values(works).reduce((sum, { flowersGiven }) => sum + flowersGiven, 0);
  return { haveFlower: flowers, totalFlower: flowers + given };
}

/**
 * All checks come before the goods are booked, and pay is the last of them because it takes the
 * flowers at once. A check added after it would have to give them back.
 */
const order: Answer = answerTo((purse, call, save) => {
  if (!readerOf(call.query)) return failure('请先登录');
  const goods = gameOf(call)?.goods.find(({ id }) => String(id) === call.query.goods_id);
  const count = countIn(call);
  if (!goods?.isOnSale || count === 0) return failure('没有这件商品');
  const account = accountOf(purse, call);
  if (goods.isOnce && (count > 1 || account.goods[goods.id])) return failure('这件商品只能购买一次');
  const price = goods.price * count;
  // Compared in flowers, as the goods list states prices; only pay reckons in hundredths. Two
  // goods at 3 make 6 here and 600 there.
  if (!knowsPrice(call, price)) return failure(NOT_BOUGHT);
  if (!pay(purse, account, price * FLOWER)) return failure('鲜花不足');
  own(account, goods.id, count);
  for (const id of goods.contents) own(account, id, 1);
  save();
  return success(null);
});

/** What works of the older player ask their platform for. */
export const gameRoutes: Route[] = [
  // The page that plays a work learns here which.
  get(at(mainSite, 'game/work.json'), () => {
    const game = Object.values(settings.games)[0];
    if (!game) return undefined;
    const { index, guid, version, name, width, height, voices } = game;
    return { index, guid, version, name, width, height, voices };
  }),

  get(
    at(mainSite, 'game/purse.json'),
    answerTo(purse => success(flowersIn(purse))),
  ),
  post(
    at(mainSite, 'game/purse.json'),
    answerTo((purse, _call, save) => {
      purse.flowers += FOR_ALL_WORKS;
      save();
      return success(flowersIn(purse));
    }),
  ),

  // The start
  get(at(api, 'Game/v1/EngineNoAuth/engine_online_global_off'), () => success({ status: false })),
  // No picture is advertised here.
  get(at(api, 'tool/v1/game/new_get_game_ad_list'), () => failure('there is no advert')),
  get(at(mainSite, 'ajax/ad/new_get_game_ad_list.json'), () => failure('there is no advert')),
  get(at(api, 'tool/v1/game/get_xyx_game_info'), call => {
    const game = gameOf(call);
    if (!game) return failure(`there is no work ${call.query.gindex}`);
    return success({ game: { guid: game.guid, cur_version: game.version } });
  }),
  get(at(gamePlatform, 'api/oapi_map.php'), ({ query: { guid, version } }) => {
    // Only the exact version fits, compared as text because it comes from the query. Any other
    // gets an empty list, not a failure.
    const isAsked = (game: { guid: string; version: number }) =>
      game.guid === guid && String(game.version) === version;
    return success(Object.values(settings.games).find(isAsked)?.files ?? []);
  }),
  get(at(cloud, 'investigate/v1/investigate/get_investigate_image'), () => success([])),

  // Time
  get(at(mainSite, 'api/tool'), ({ time }) => success(dateOf(time))),
  get(at(cloud, 'collect/v1/index/addiction_prevention_time'), ({ query: { uid }, time }, { state }) => {
    const { playTime } = settings;
    const played = state.playTimes[playedToday(uid, time)] ?? 0;
    return success({
      alert_msg: '今天的游戏时间已经用完，明天再来吧。',
      next_time: Math.floor(midnight(time) / SECOND),
      play_time: playTime && Math.max(0, playTime - played),
      real_name: 1,
      real_age: 18,
    });
  }),

  // Reports
  get(at(webLog, 'api/oweb_log.php'), () => success(null)),
  get(at(cloud, 'collect/v1/index/getkey'), ({ query }) => success(digest(query.uid + signingText))),
  post(at(cloud, 'collect/v1/index/runtime'), ({ form, time }, memory) => {
    const { data, uid, ts, check } = form;
    // The inner digest is the key that getkey hands out for this uid. The check covers the text of
    // data as it was sent, so it has to come before parsing.
    if (check !== digest(`${data}${uid}${ts}${digest(uid + signingText)}`)) {
      return failure('the signature is wrong');
    }
    const { run = {} }: { run?: Record<string, unknown> } = JSON.parse(String(data));
    // Adds up the values and ignores their keys: 60 and 30 make 90. A value that is no number
    // counts as 0, since NaN would spoil the day's sum for good.
    const seconds = Object.values(run).reduce<number>((sum, count) => sum + (Number(count) || 0), 0);
    const { playTimes } = memory.state;
    const today = playedToday(uid, time);
    playTimes[today] = (playTimes[today] ?? 0) + seconds;
    memory.save();
    return success(null);
  }),

  // Readers
  get(at(api, 'user/v2/user/user_info'), ({ query }) => {
    const uid = Number(readerOf(query));
    // An empty id becomes 0 and one that is no number NaN; neither is above 0, so both count as
    // not logged in.
    return uid > 0 ? success([{ uid }]) : failure('nobody is logged in');
  }),

  // Saves
  post(
    at(cloud, 'cloud/v1/index/cloud_save'),
    signed((call, memory) => {
      const { gameSaves } = memory.state;
      const slots = JSON.parse(String(call.form.content));
      // Merges by slot: slots that aren't sent stay, and a slot that is sent is replaced whole.
      gameSaves[savesOf(call)] = { ...gameSaves[savesOf(call)], ...slots };
      memory.save();
      return success(null);
    }),
  ),
  post(
    at(cloud, 'cloud/v1/index/cloud_load'),
    signed((call, { state }) => {
      const slots = state.gameSaves[savesOf(call)];
      return success(slots ? JSON.stringify(slots) : '');
    }),
  ),
  post(
    at(cloud, 'cloud/v1/index/cloud_flag'),
    signed((call, { state }) => success(savesOf(call) in state.gameSaves)),
  ),
  post(
    at(cloud, 'cloud/v1/index/cloud_save_ex'),
    signed((call, memory) => {
      memory.state.gameValues[valuesOf(call)] = String(call.form.varsEx);
      memory.save();
      return success(null);
    }),
  ),
  post(
    at(cloud, 'cloud/v1/index/cloud_load_ex'),
    signed((call, { state }) => success(state.gameValues[valuesOf(call)] ?? '')),
  ),
  get(at(api, 'Oss/V1/OssAuth/get_archive_temp_auth'), uploadPermit),
  get(at(mainSite, 'ajax/OssAuth/getArchiveTempAuth'), uploadPermit),
  post(at(cloud, PICTURES), upload),
  get(
    at(cloud, `${PICTURES}/`),
    ({ path }, { state }) => {
      // Cuts off /archive/, which is the name and its two slashes, and leaves the key under which
      // upload stored the picture.
      const picture = state.gamePictures[path.slice(PICTURES.length + 2)];
      return picture && Buffer.from(picture, 'base64');
    },
    'image',
  ),

  // Shops
  get(at(mainSite, 'PropShop/engine/v2/Game/get_goods_list'), call =>
    success(
      gameOf(call)?.goods.map(({ id, name, text, price }) => ({
        inside_id: id,
        prop_name: name,
        prop_describe: text,
        prop_price: price,
      })) ?? [],
    ),
  ),
  get(at(mainSite, 'PropShop/engine/v1/user/getUserHaveAllPropNum'), ownedGoods),
  get(at(mainSite, 'PropShop/engine/v1/user/getMyAccountMoney'), coinsLeft),
  get(at(mainSite, 'PropShop/engine/v2/PropOrder/createBuyOrder'), order),
];
