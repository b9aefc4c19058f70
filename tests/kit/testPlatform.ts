import type { NetworkRequest } from '../../host/Machine';
import type { Answer } from '../../host/node/FileNetwork';
import { FIRST_DAY } from '../../host/time/SteppedClock';
import { Platform } from '../../platform/Platform';
import { allRoutes } from '../../platform/routes/all';
import { StateFile } from '../../platform/StateFile';
import { settings } from '../../platform/settings';

const MISSING = 404;
const REFUSED = 403;

/** A platform that forgets everything with the test. */
class ForgetfulState extends StateFile {
  constructor() {
    super('');
  }

  override step<T>(work: () => T): T {
    return work();
  }

  override save(): void {}
}

/** The platform's services and its own pictures. Works come from their writers, not from what was published last. */
export function newPlatform(): Platform {
  const { '/resource/': _published, ...folders } = settings.folders;
  return new Platform(allRoutes, folders, new ForgetfulState(), () => FIRST_DAY);
}

/** Hands a request of the host to a platform; nothing is answered where the platform has nothing. */
export function ask(platform: Platform, { url, method, headers, body }: NetworkRequest): Answer | undefined {
  const { host, pathname, search } = new URL(url);
  const named = Object.fromEntries(Object.entries(headers).map(([name, text]) => [name.toLowerCase(), text]));
  const asked = { method: method.toUpperCase(), url: pathname + search };
  if (platform.refusal(asked.method, asked.url, named)) return REFUSED;
  const contentType = named['content-type'];
  const reply = platform.answer({ ...asked, host, contentType, body: body as string | Uint8Array });
  if (reply.status === MISSING) return undefined;
  return reply.status === 200 ? reply.body : reply.status;
}
