import { type Endpoint, HTTPURL } from './HTTPURL';

/** The catalogue's name of each address that it can replace. */
const CATALOGUE_NAMES = {
  CDN_URL: 'nq_cdn_host_name',
  WORK_DETAILS: 'community_detail_get_page_by_details',
  NQ_API: 'nq_api_host_name',
  NQ_WORK: 'nq_apitool',
  NQ_MATERIAL_HOST: 'nq_apimaterial',
  GET_REWARD_CRYSTAL: 'community_engine_get_reward_crystal',
  IS_COLLECTION: 'community_engine_is_collection',
  IS_SHARE: 'community_engine_is_share',
  GET_NETWORK_TIME: 'community_engine_get_network_time',
  GET_OPUS_NODE: 'community_engine_get_opus_node',
  CHECK_OPUS_NODE: 'community_engine_check_opus_node',
  GET_OPUS_OPTION_PERCENTAGE: 'community_engine_get_opus_option_percentage',
  ADD_OPUS_OPTION_PERCENTAGE: 'community_engine_add_opus_option_percentage',
  ADD_OPUS_NODE: 'community_engine_add_opus_node',
  ADD_READ_GAME: 'community_third_add_read_game',
  GET_TALK_NAME_UI: 'apitool_opus_get_talk_name_by_id',
  GET_DESCANT_DATA: 'community_comment_get_page_by_excomment',
  GET_END_INFO: 'community_engine_get_node_message',
  GET_END_COMMON: 'community_comment_get_page_by_comment',
  GET_USER_HEAD: 'community_mine_mine_page',
  SUPPORT_COMMON: 'community_comment_praise_comment',
  CANCEL_SUPPORT_COMMON: 'community_comment_cancel_praise_comment',
  RESTORE_SWITCH_URL: 'nq_backtrack_switch_cms_url',
  PROGRESS_DEFAULT_DATA: 'nq_item_config_cms_url',
  UPLOAD_REDN_TIME_WORD: 'apitool_reportedData_reportedReadTimeInfo',
  UPLOAD_REDN_EX_OPTION: 'apitool_reportedData_reportedSelectOptionInfo',
  BACKGROUND_OFTEN_ANIM_CONFIG: 'apimaterial_material_findConfigUrlById',
  GET_WORK_WORD_LIST: 'apitool_opus_getWorkWordList',
  UPLOAD_WORK_WORD: 'apitool_opus_uploadWorkWord',
  UPLOAD_READ_PROGRESS: 'apitool_opus_uploadWorkRate',
  DOWNLOAD_READ_PROGRESS: 'apitool_opus_getWorkRate',
  GET_PLUS_DATA: 'apitool_newGamePlus_getRecentGameAccessInfo',
  FIND_INFO_LIST: 'apitool_accessFile_getRecentGameAccessInfo_v2',
  ADD_INFO: 'apitool_accessFile_save_v2',
} satisfies Partial<Record<Endpoint, string>>;

type Redirected = keyof typeof CATALOGUE_NAMES;

/** The catalogue's record: full addresses by catalogue name. */
export type UrlCatalogue = Record<string, string>;

/** Lets a remote catalogue replace the service addresses before the first request of a run. */
export class RedirectRequestUrl {
  private static _instance: RedirectRequestUrl | null = null;

  /** By endpoint: its catalogue name at first, its address once the catalogue has told one. */
  readonly fields: Record<Redirected, string> = { ...CATALOGUE_NAMES };

  static get instance(): RedirectRequestUrl {
    RedirectRequestUrl._instance ??= new RedirectRequestUrl();
    return RedirectRequestUrl._instance;
  }

  initURL(data?: UrlCatalogue | null): void {
    for (const endpoint of this._endpoints()) {
      this.fields[endpoint] = this.getObjDataByKey(data, this.fields[endpoint]) || this.fields[endpoint];
    }
  }

  getObjDataByKey(data: UrlCatalogue | null | undefined, key: string): string | undefined {
    return data?.[key];
  }

  /** Writes the catalogue's addresses into the table; what the catalogue lacks keeps its built-in address. */
  reset(): void {
    for (const endpoint of this._endpoints()) {
      const address = this.fields[endpoint];
      if (address === CATALOGUE_NAMES[endpoint]) continue;
      HTTPURL[endpoint] = address;
      if (endpoint === 'CDN_URL') HTTPURL.CDN_URL = `${address}/`;
      if (endpoint === 'NQ_MATERIAL_HOST') {
        HTTPURL.NQ_MATERIAL_HOST = `${address}/`;
        HTTPURL.GET_DEFAULT_ROLE = `${address}/api/material/catalog/goods/700570`;
      }
    }
  }

  /** The next use of `instance` starts with the catalogue names again. */
  dispose(): void {
    RedirectRequestUrl._instance = null;
  }

  private _endpoints(): Redirected[] {
    return Object.keys(CATALOGUE_NAMES) as Redirected[];
  }
}
