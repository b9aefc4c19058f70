import { services } from '../services/addresses';
import { rt } from './globals';
import { host } from './host';

/** Roots of services, and the addresses of the player's own pictures. */
function addresses() {
  const protocol = host.SAL_getHTTPProtocol();
  const platform = `${protocol}//${services.api}/`;
  const pictures = `${protocol}//${services.pictures}`;
  const res = (folder: string, file: string) => `${pictures}res/${folder}/${file}`;
  const rings = Array.from({ length: 9 }, (_, step) => res('speedfast', `fast${step}.png`));
  const landscape = res('investigate', 'investigate960x540.jpg');
  const portrait = res('investigate', 'investigate540x960.jpg');
  return {
    PROTOCOL: protocol,
    IAPI_SERVER_URL: platform,
    M_IMG_SERVER_URL_V2: pictures,
    M_IMG_SERVER_URL_TITLE: `${protocol}//${services.covers}/pelora/title`,
    WMOD_RES_SERVER_URL: `${protocol}//${services.voices}`,
    GET_XYX_GAME_INFO: `${platform}tool/v1/game/get_xyx_game_info`,
    GET_LITTLE_GAME_SHARE: `${platform}LittleGame/v1/LittleGame/get_little_game_share`,
    GET_UID_BY_TOKEN: `${platform}user/v2/user/user_info`,

    // Dialogs
    autoSaveMaskPath: res('autoSave', 'mask.png'),
    autoSaveBgPath: res('autoSave', 'autobg.png'),
    /** Buttons that confirm, and buttons that cancel. */
    autoSaveJxPath: res('autoSave', 'autojx.png'),
    autoSaveKsPath: res('autoSave', 'autoks.png'),
    addictionPreventionTitleBgPath: res('autoSave', 'addictionTitleBg.png'),
    addictionPreventionContentBgPath: res('autoSave', 'addictionContentBg.png'),
    hpErrorIcon: res('hpLock', 'error.png'),
    SHOP_LOCK_CLOSE: res('hpLock', 'close.png'),
    adCountDownBG: res('adList', 'adCountDown.png'),
    flowerForSave: res('pelMenuBtn/commen', 'oflowerIcon.png'),

    // The save screen's tabs
    localSave: res('cloud', 'lChange_web.png'),
    localSaveFocus: res('cloud', 'lChange1_web.png'),
    cloudSave: res('cloud', 'cChange_web.png'),
    cloudSaveFocus: res('cloud', 'cChange1_web.png'),

    // The stage
    snowPath: res('weather', 'snow.png'),
    chatVoiceLeft: res('chat', 'left-20.png'),
    chatVoiceRight: res('chat', 'right-20.png'),
    chatHeadBaseMap: res('chat', 'headBaseMap.png'),
    /** The work's menu button and the platform's; phones and upright works get the larger ones while loading. */
    menuPath: res('sysmenu', 'game_menu2_web.png'),
    menuPathFocus: res('sysmenu', 'game_menu2_web_pitch.png'),
    menuPathAndroid: res('sysmenu', 'game_menu2.png'),
    menuPathFocusAndroid: res('sysmenu', 'game_menu2_pitch.png'),
    logoPath: res('sysmenu', 'game_menu3_web.png'),
    logoPathFocus: res('sysmenu', 'game_menu3_web_pitch.png'),
    logoPathAndroid: res('sysmenu', 'game_menu3.png'),
    logoPathFocusAndroid: res('sysmenu', 'game_menu3_pitch.png'),
    exitIconURL: res('common', 'exit.png'),
    /** The ring that a long press fills. */
    srcLists: rings,

    // Loading
    ROTATE_LOADING_URL: res('common', 'ROTATE_LOADING_URL.png'),
    splashBG: res('newLoading', 'bg.png'),
    splashLoading: res('newLoading', ''),

    /** What takes the place of pictures that a review has taken back, by the game's width. */
    investigateReplace: {
      540: portrait,
      800: landscape,
      960: landscape,
      1920: landscape,
      1280: res('investigate', 'investigate1280x720.jpg'),
    } as Record<number, string | undefined>,

    // By the game's size, see `initGameFitURL`
    LOGO_URL: '',
    saveGuideLocal: '',
    saveGuideCloud: '',
    SHOP_LOCK_BG: '',
  };
}

/** Empty until `initAddresses` has asked the host for the page's scheme. */
export const paths = {} as ReturnType<typeof addresses>;

/** The first step of a start. */
export function initAddresses(): void {
  Object.assign(paths, addresses());
}

/** The pictures that depend on the size of the game, as the start call told it. */
export function initGameFitURL(): void {
  const { gGameWidth: width, gGameHeight: height } = rt;
  const res = `${paths.M_IMG_SERVER_URL_V2}res/`;
  paths.LOGO_URL = `${res}logo/${width}x${height}.jpg`;
  paths.saveGuideLocal = `${res}cloud/${width}_${height}_pc_local.png`;
  paths.saveGuideCloud = `${res}cloud/${width}_${height}_pc_cloud.png`;
  paths.SHOP_LOCK_BG = `${res}hpLock/${width > height ? 'h' : 's'}_hpbg.png`;
}

export function setGameCoverURL(): void {
  rt.gameCover = `${paths.M_IMG_SERVER_URL_TITLE}/${rt.guid}_${rt.ver}.jpg`;
}

/** Where a file of a work lies. */
export function convertMD5ToCDNPath(md5: string): string {
  return `${rt.webConfig.CDN_SRC_URL}${md5.slice(0, 2).toLowerCase()}/${md5}`;
}
