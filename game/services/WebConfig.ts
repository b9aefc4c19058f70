import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';
import { services } from './addresses';

/** Where the services answer. Phones have some of their own; a branch goes before most of the hosts' names. */
export class WebConfig {
  readonly OWEB_LOG: string;
  readonly M_RESOURCE_SERVER_URL: string;
  readonly GAT_AD_List: string;
  readonly GET_OSS_TEMP_TOKEN: string;
  readonly CDN_SRC_URL: string;
  readonly MAP_BIN_URL: string;
  readonly GAME_SYSTEM_TIME: string;
  readonly GET_USER_HAVE_ALL_PROP_NUM: string;
  readonly GET_MALL_BUY_ITEM_ORDER_V2: string;
  readonly GET_MY_MONEY: string;
  readonly GET_GOODS_LIST: string;
  readonly CLOUD_LOAD: string;
  readonly CLOUD_SAVE: string;
  readonly CLOUD_LOAD_EX: string;
  readonly CLOUD_SAVE_EX: string;
  readonly GET_ADDICTION_PREVENTION_TIME: string;
  readonly UP_GAME_GET_KEY: string;
  readonly UP_GAME_RUN_TIME: string;
  readonly GET_ENGINE_BLOCK_SWITCH: string;
  readonly GET_INVESTIGATE_IMAGE: string;

  constructor(branch = '') {
    const at = (host: string) => `${paths.PROTOCOL}//${host}`;
    const branched = (host: string) => at(branch + host);
    const isMobile = GloableData.getInstance().isMobile();
    const { gamePlatform, api, mainSite, cloud } = services;

    if (isMobile) this.OWEB_LOG = `${branched(gamePlatform)}/api/oweb_log.php`;
    else
      this.OWEB_LOG = rt.testPath ? `${branched(gamePlatform)}/` : `${at(services.webLog)}/api/oweb_log.php`;
    const webFiles = rt.testPath ? services.testFiles : services.webFiles;
    this.M_RESOURCE_SERVER_URL = at(isMobile ? services.mobileFiles : webFiles);
    this.CDN_SRC_URL = `${this.M_RESOURCE_SERVER_URL}shareres/`;
    const maps = rt.testPath ? at(services.testGamePlatform) : branched(gamePlatform);
    this.MAP_BIN_URL = `${maps}/api/oapi_map.php`;

    this.GAT_AD_List = isMobile
      ? `${branched(api)}/tool/v1/game/new_get_game_ad_list`
      : `${branched(mainSite)}/ajax/ad/new_get_game_ad_list.json`;
    this.GET_OSS_TEMP_TOKEN = isMobile
      ? `${branched(api)}/Oss/V1/OssAuth/get_archive_temp_auth`
      : `${branched(mainSite)}/ajax/OssAuth/getArchiveTempAuth`;
    this.GET_ENGINE_BLOCK_SWITCH = `${branched(api)}/Game/v1/EngineNoAuth/engine_online_global_off`;

    this.GAME_SYSTEM_TIME = `${branched(mainSite)}/api/tool`;
    const shop = `${branched(mainSite)}/PropShop/engine/`;
    this.GET_USER_HAVE_ALL_PROP_NUM = `${shop}v1/user/getUserHaveAllPropNum`;
    this.GET_MALL_BUY_ITEM_ORDER_V2 = `${shop}v2/PropOrder/createBuyOrder`;
    this.GET_MY_MONEY = `${shop}v1/user/getMyAccountMoney`;
    this.GET_GOODS_LIST = `${shop}v2/Game/get_goods_list`;

    const saves = `${branched(cloud)}/cloud/v1/index/`;
    this.CLOUD_LOAD = `${saves}cloud_load`;
    this.CLOUD_SAVE = `${saves}cloud_save`;
    this.CLOUD_LOAD_EX = `${saves}cloud_load_ex`;
    this.CLOUD_SAVE_EX = `${saves}cloud_save_ex`;
    const counters = `${branched(cloud)}/collect/v1/index/`;
    this.GET_ADDICTION_PREVENTION_TIME = `${counters}addiction_prevention_time`;
    this.UP_GAME_GET_KEY = `${counters}getkey`;
    this.UP_GAME_RUN_TIME = `${counters}runtime`;
    this.GET_INVESTIGATE_IMAGE = `${branched(cloud)}/investigate/v1/investigate/get_investigate_image`;
  }
}
