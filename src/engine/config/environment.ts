/** Where one build finds its services: hosts, addresses and what else a provider hands out. */
export interface Environment {
  /** Resource server; ends in "/". */
  cdn: string;
  /** Path of version-3 work material on the resource server; ends in "/". */
  cdnMaterialPath: string;
  /** Community service; ends in "/community/". */
  community: string;
  /** Tool service; ends in "/apitool", without a closing "/". */
  tool: string;
  /** Material library; ends in "/new_apimaterial/". */
  material: string;
  /** Game platform's site and its user service; both end in "/". */
  platformSite: string;
  platformUser: string;
  /** Joined to the community service's address as it stands. */
  workDetailsPath: string;
  /** Content server of switches and presets, without a closing "/". */
  cms: string;
  /** Server of the address catalogue, without a closing "/". */
  catalogue: string;
  /** Whether a start first asks the catalogue for the service addresses. */
  useCatalogue: boolean;
  /** Takes the engine's log records. */
  engineLog: string;
  /** Folder of the engine's own pictures; ends in "/". */
  pictures: string;
  /** The looks of the reading screen. */
  looks: LookSettings;
  /** The work that is packaged with the player. */
  work: PackagedWork;
  /** Page that offers the app, by device. */
  installPage: { android: string; ios: string; other: string };
  /** Hosts that moved: addresses that still name the first are sent to the second. */
  movedHosts: readonly (readonly [retired: string, current: string])[];
  analytics: AnalyticsSettings;
}

/** Paths on the resource server. */
export interface Look {
  /** The description. */
  src: string;
  /** The picture that it's cut from, with its size in pixels behind "relaywh=". */
  pic: string;
}

export interface LookSettings {
  /** The menu button, the buttons beside it and the click. */
  system: Look;
  valueBar: Look;
  /** The card with which an ending is shared. */
  ending: Look;
  /** Address of the picture on that card whose code leads to the work; empty for none. */
  workCode: string;
  /** By presentation mode. */
  modes: Partial<Record<number, Look>>;
  /** Addresses of the markup scenes, and of the picture behind the menu. */
  menuScene: string;
  endingScene: string;
  menuBackground: string;
  /** Stands for the picture of a save that has none: an address, or a frame of the menu's sheet. */
  savePicture: string;
  menuButton: string;
  /** What moves until the work is there: 10 by 10 cells of 170 by 204 pixels, down the columns. */
  loadingSheet: string;
}

/** A published work, as the platform describes it. */
export interface PackagedWork {
  project_id: string;
  work_name: string;
  /** The published version. For the packaged work, that of `packageSettings.startData` counts before it. */
  w_ver: number;
  /** 3: the material lies below `cdnMaterialPath`. */
  material_ver: number;
  /** 1: the work's own pictures are published at several resolutions. */
  privateMaterialibCompressStatus: number;
  /** 1: the work's files are compressed. */
  binCompressStatus: number;
  /** How many endings there are to find, when those that its chapters list aren't what counts. */
  endings?: number;
  /**
   * Set at every start of a work whose number the platform has made for it: the endings that all works once counted
   * together aren't its own. Left out for the packaged work and for published ones, which begin with those.
   */
  hasNewNumber?: boolean;
}

export interface AnalyticsSettings {
  /** An https address; empty: no script is loaded. */
  script: string;
  /** Integrity value of the script, as a page's script element takes it. */
  integrity: string;
  heatmapScript: string;
  /** Takes the events. */
  collector: string;
  /** Global name that the provider's script sets once it is loaded. */
  loadMarker: string;
}

/** Outside a page the local platform is looked for at its usual address. */
const LOCAL_PLATFORM = 'http://localhost:8080';

/**
 * The local platform serves the page as well, so the page's origin is its address. It is written out in full:
 * many readers take an address without a scheme for the key of a resource.
 */
function localOrigin(): string {
  const origin = globalThis.location?.origin ?? '';
  return origin.startsWith('http') ? origin : LOCAL_PLATFORM;
}

const look = (name: string, size: string): Look => ({
  src: `ui/${name}.json`,
  pic: `ui/${name}.png?relaywh=${size}`,
});

function localPlatform(origin: string): Environment {
  return {
    cdn: `${origin}/`,
    cdnMaterialPath: 'resource/v3/project/',
    community: `${origin}/community/`,
    tool: `${origin}/apitool`,
    material: `${origin}/new_apimaterial/`,
    platformSite: `${origin}/pel/`,
    platformUser: `${origin}/pel-api/`,
    workDetailsPath: '/v1/korvale/community/detail/get_page_by_details',
    cms: origin,
    catalogue: origin,
    useCatalogue: false,
    engineLog: `${origin}/api/log/engine_log1`,
    pictures: `${origin}/engine/`,
    looks: {
      system: look('system', '1013x1108'),
      valueBar: look('value-bar', '360x350'),
      ending: look('ending', '1024x1477'),
      workCode: `${origin}/ui/work-code.svg`,
      modes: {
        1: look('chat', '1770x320'),
        2: look('half-body', '1908x562'),
        3: look('bust', '2156x900'),
        4: look('picture-book', '1770x340'),
        5: look('phone', '1908x1092'),
        6: look('article', '1770x300'),
      },
      menuScene: `${origin}/ui/scenes/nq_menu.xml`,
      endingScene: `${origin}/ui/scenes/ending.xml`,
      menuBackground: `${origin}/ui/menu.png`,
      savePicture: 'url:menu@no-picture',
      menuButton: `${origin}/ui/menu-button.png`,
      loadingSheet: `${origin}/ui/loading.svg`,
    },
    work: {
      project_id: '1',
      work_name: '雪夜邮局',
      w_ver: 11,
      material_ver: 3,
      privateMaterialibCompressStatus: 0,
      binCompressStatus: 0,
    },
    installPage: { android: `${origin}/app`, ios: `${origin}/app`, other: `${origin}/app` },
    movedHosts: [],
    analytics: {
      script: '',
      integrity: '',
      heatmapScript: '',
      collector: `${origin}/sa?project=nequa`,
      loadMarker: 'analyticsLoaded',
    },
  };
}

/** The environment of this build; another platform's record takes its place here. */
export const environment: Environment = localPlatform(localOrigin());
