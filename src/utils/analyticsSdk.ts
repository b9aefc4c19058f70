import { environment } from '../engine/config/environment';

/** What the engine uses of the provider's client. */
export interface AnalyticsSdk {
  track(event: string, properties: object, done: () => void): void;
  login(userId: string): void;
  logout(): void;
  quick(command: string): void;
}

/** Global name of the client. */
const NAME = 'sensors';

const OPERATIONS = [
  'track',
  'quick',
  'register',
  'registerPage',
  'registerOnce',
  'trackSignup',
  'trackAbtest',
  'setProfile',
  'setOnceProfile',
  'appendProfile',
  'incrementProfile',
  'deleteProfile',
  'unsetProfile',
  'identify',
  'login',
  'logout',
  'trackLink',
  'clearAllRegister',
  'getAppStatus',
];

const page = globalThis as unknown as Record<string, unknown>;

export const analyticsSdk = (): AnalyticsSdk | undefined => page[NAME] as AnalyticsSdk | undefined;

/** Loads the provider's client, once a page. Until its script has run, a stand-in keeps the calls for it. */
export function loadAnalyticsSdk(): void {
  const { loadMarker } = environment.analytics;
  if (page[loadMarker]) return;
  page[loadMarker] = NAME;
  if (analyticsSdk()) return;
  page[NAME] = callKeeper();
  addScript();
}

function callKeeper(): Record<string, unknown> {
  const { script, heatmapScript, collector } = environment.analytics;
  const queue: [operation: string, values: unknown[]][] = [];
  const parameters = {
    sdk_url: script,
    heatmap_url: heatmapScript,
    name: NAME,
    server_url: collector,
    corss_subdomain: false,
    show_log: false,
    heatmap: {},
    use_app_track: false,
  };
  const keep = (operation: string) => [operation, (...values: unknown[]) => queue.push([operation, values])];
  return { queue, parameters, ...Object.fromEntries(OPERATIONS.map(keep)) };
}

/** Runs the provider's code only when it comes over https and is the very file that the settings vouch for. */
function addScript(): void {
  const { script, integrity } = environment.analytics;
  const pageDocument: Document | undefined = windowInfo.document;
  if (!pageDocument || !script.startsWith('https://') || !integrity) return;
  const element = pageDocument.createElement('script');
  element.async = true;
  element.charset = 'UTF-8';
  element.crossOrigin = 'anonymous';
  element.integrity = integrity;
  element.src = script;
  const first = pageDocument.getElementsByTagName('script')[0];
  if (first) first.before(element);
  else pageDocument.head.append(element);
}
