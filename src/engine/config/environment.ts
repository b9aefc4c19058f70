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
  /** Page that offers the app, by device. */
  installPage: { android: string; ios: string; other: string };
  /** Hosts that moved: addresses that still name the first are sent to the second. */
  movedHosts: readonly (readonly [retired: string, current: string])[];
  analytics: AnalyticsSettings;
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
