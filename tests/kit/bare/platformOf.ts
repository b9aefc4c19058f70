import type { NetworkRequest } from '../../../host/Machine';
import type { Answer } from '../../../host/node/FileNetwork';
import { settings } from '../../../platform/settings';
import type { Game } from '../../../works/writer/game/Game';
import { publishGame } from '../../../works/writer/game/publish';
import type { Work } from '../../../works/writer/Work';
import { ask, newPlatform } from '../testPlatform';
import { platformFor, publishedFiles } from '../WorkReader';
import type { BareAnswer, BareRequest } from './BareHost';

const NOT_FOUND = 404;

/** The platform's services and pictures, and a work that was just published there. */
export const platformOf = (work: Work) => answersOf(platformFor(work), publishedFiles(work));

/** The same for a work in one file, whose record says how it's started. */
export function platformOfGame(game: Game) {
  const { record, files } = publishGame(game);
  settings.games = { [record.index]: record };
  const platform = newPlatform();
  return { record, answer: answersOf(request => ask(platform, request), files) };
}

const answersOf =
  (platform: (request: NetworkRequest) => Answer | undefined, files: Record<string, Answer>) =>
  (request: BareRequest): BareAnswer => {
    const path = decodeURI(new URL(request.url).pathname);
    // Works in one file don't know in which folder of the platform theirs lie.
    const name = Object.keys(files).find(each => path.endsWith(`/${each}`));
    const answer = platform(request) ?? files[name ?? ''] ?? NOT_FOUND;
    const isPlain = typeof answer !== 'object' || answer instanceof Uint8Array;
    return isPlain ? answer : JSON.stringify(answer);
  };
