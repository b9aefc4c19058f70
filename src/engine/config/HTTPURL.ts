import { environment } from './environment';

const CDN_URL = environment.cdn;
const NQ_API = environment.community;
const NQ_WORK = environment.tool;
const NQ_MATERIAL_HOST = environment.material;
const PEL_HOME_URL = environment.platformSite;
const PEL_API_URL = environment.platformUser;

const ENGINE = `${NQ_API}v1/korvale/community/engine/`;
const COMMENTS = `${NQ_API}v1/korvale/community/comment/`;
const REPORTS = `${NQ_WORK}/v1/nqcms/engine/reportedData/`;

/**
 * The service addresses. Read an entry at each use and keep no copy: the address catalogue may replace it at the
 * start of a run.
 */
export const HTTPURL = {
  CDN_URL,
  /** Between `CDN_URL` and the project id for works with version-3 material. */
  CDN_PATH_URL: environment.cdnMaterialPath,
  NQ_API,
  NQ_WORK,
  NQ_MATERIAL_HOST,
  PEL_HOME_URL,
  PEL_API_URL,

  /** Function switches. */
  RESTORE_SWITCH_URL: `${environment.cms}/cms/cms_json/t_1/43.json`,
  /** Value-bar presets. */
  PROGRESS_DEFAULT_DATA: `${environment.cms}/cms/cms_json/t_1/49.json`,
  /** Defaults of the general add-on event tool. */
  GENERAL_CFG: `${environment.cms}/cms/cms_json/t_1/47.json`,
  /** The catalogue that can replace most of these addresses. */
  NEQUABOOK_REQUEST_URL: `${environment.catalogue}/community/community/v1/web/api/getAllUrl?env=test&plat=4`,

  // Story values
  GET_REWARD_CRYSTAL: `${ENGINE}get_reward_crystal`,
  GET_CRYSTAL: `${ENGINE}get_crystal`,
  IS_COLLECTION: `${ENGINE}is_collection`,
  IS_SHARE: `${ENGINE}is_share`,
  GET_NETWORK_TIME: `${ENGINE}get_network_time`,
  GET_OPUS_NODE: `${ENGINE}get_opus_node`,
  CHECK_OPUS_NODE: `${ENGINE}check_opus_node`,

  // Choices
  GET_OPUS_OPTION_PERCENTAGE: `${ENGINE}get_opus_option_percentage`,
  ADD_OPUS_OPTION_PERCENTAGE: `${ENGINE}add_opus_option_percentage`,

  // Endings
  ADD_OPUS_NODE: `${ENGINE}add_opus_node`,
  GET_END_INFO: `${ENGINE}get_node_message`,
  GET_USER_HEAD: `${NQ_API}v1/korvale/community/mine/mine_page`,
  GET_DESCANT_DATA: `${COMMENTS}get_page_by_excomment`,
  GET_END_COMMON: `${COMMENTS}get_page_by_comment`,
  SUPPORT_COMMON: `${COMMENTS}praise_comment`,
  CANCEL_SUPPORT_COMMON: `${COMMENTS}cancel_praise_comment`,
  WORK_DETAILS: NQ_API + environment.workDetailsPath,

  // Saves and reading reports
  ADD_INFO: `${NQ_WORK}/v2/web/gameAccessInfo/save`,
  FIND_INFO_LIST: `${NQ_WORK}/v2/web/gameAccessInfo/getRecentGameAccessInfo`,
  FIND_INFO_LIST_OLD: `${NQ_API}v1/kv/accessFile/findInfoList`,
  GET_PLUS_DATA: `${NQ_WORK}/v1/web/newGamePlus/getRecentGameAccessInfo`,
  ADD_READ_GAME: `${NQ_API}v1/korvale/community/third/add_read_game`,
  UPLOAD_REDN_TIME_WORD: `${REPORTS}reportedReadTimeInfo`,
  UPLOAD_REDN_EX_OPTION: `${REPORTS}reportedSelectOptionInfo`,
  UPLOAD_READ_PROGRESS: `${NQ_WORK}/v1/web/opus/upload_work_rate`,
  DOWNLOAD_READ_PROGRESS: `${NQ_WORK}/v1/web/opus/get_work_rate`,

  // Work data
  GET_PROJECT_INFO: `${NQ_WORK}/v1/web/opus/maker/structure/get_structures`,
  GET_TALK_NAME_UI: `${NQ_WORK}/v1/web/opus/get_talk_name_by_id`,
  GET_WORK_WORD_LIST: `${NQ_WORK}/v1/web/opus/get_work_word_list`,
  UPLOAD_WORK_WORD: `${NQ_WORK}/v1/web/opus/upload_work_word`,

  // Material library
  BACKGROUND_OFTEN_ANIM_CONFIG: `${NQ_MATERIAL_HOST}api/material/findConfigUrlById`,
  /** Where the parts of the role cards lie in their picture. */
  ROLES_CARD_JSON: `${environment.cdn}ui/role-card.json`,
  GET_DEFAULT_ROLE: `${NQ_MATERIAL_HOST}api/material/catalog/goods/700570`,

  // Shop and balances; the entries with _BOX serve the app, their namesakes web pages
  BUY_GOODS: `${PEL_HOME_URL}PropShop/engine/v2/PropOrder/createBuyOrder`,
  GET_USER_HAVE_ALL_PROP_NUM: `${PEL_HOME_URL}PropShop/engine/v1/user/getUserHaveAllPropNum`,
  GET_USER_HAVE_PROP_NUM: `${PEL_HOME_URL}PropShop/engine/v1/user/getUserHavePropNum`,
  GET_USER_HAVE_PROP_NUM_AND_TIME: `${PEL_HOME_URL}PropShop/engine/v2/user/getUserHavePropNum`,
  GET_MY_ACCOUNT_MONEY: `${PEL_HOME_URL}PropShop/engine/v1/user/getMyAccountMoney`,
  GET_MY_TOTAL_CONSUME_MONEY: `${PEL_HOME_URL}ajax/user/get_flower.json`,
  GET_MY_TOTAL_CONSUME_MONEY_BOX: `${PEL_API_URL}user/v2/user/user_info`,
  GET_MY_ACCOUNT_ALL_MONEY: `${PEL_HOME_URL}ajax/game/game_flower_by_me.json`,
  GET_MY_ACCOUNT_ALL_MONEY_BOX: `${PEL_HOME_URL}api/client`,
};

export type Endpoint = keyof typeof HTTPURL;
