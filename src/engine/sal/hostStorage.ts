import { base64Encode, baseDecode } from '../../../codec/base64';
import { host } from './host';

/** Only a read has a text to answer with. */
type Answered = (text?: string | null) => void;

/** Failures that the log knows already: a store that the browser refuses fails at every line of a story. */
const told = new Set<string>();

/** Stores the Base64 form of a text; false when the host can't. Calls back once it's written, maybe later. */
export function writeText(key: string, text: string, callback?: (() => void) | null): boolean {
  return ask(`"${key}" can't be stored`, callback, done =>
    host.SAL_setStorage(key, base64Encode(text), done),
  );
}

/** A store that can't be read counts as empty. */
export function readText(key: string, callback: Answered): void {
  ask("the storage can't be read", callback, done =>
    host.SAL_getStorage(key, encoded => done(encoded ? baseDecode(encoded) : encoded)),
  );
}

/** The stored text for whoever must tell an empty store from one that can't be read: then it fails. */
export function storedText(key: string): Promise<string | null | undefined> {
  return new Promise(resolve =>
    host.SAL_getStorage(key, encoded => resolve(encoded ? baseDecode(encoded) : encoded)),
  );
}

export function removeText(key: string, callback?: (() => void) | null): void {
  ask(`"${key}" can't be removed`, callback, done => host.SAL_removeStorage(key, done));
}

/** A store that fails must not stop the story: it's logged, and the caller gets an empty answer. */
function ask(
  trouble: string,
  callback: Answered | null | undefined,
  request: (answered: Answered) => void,
): boolean {
  let isAnswered = false;
  const answered: Answered = text => {
    isAnswered = true;
    callback?.(text);
  };
  try {
    request(answered);
    return true;
  } catch (error) {
    // What fails after the answer is the caller's own.
    if (isAnswered) throw error;
    const line = `${trouble}: ${error}`;
    if (!told.has(line)) host.SAL_log(line);
    told.add(line);
    answered();
    return false;
  }
}
