/** What the language makes of a thing that stands in a text. */
export const NO_TEXT = '[object Object]';

const isObject = (thing: unknown): thing is object => typeof thing === 'object' && thing !== null;

/** Whether something is told by works in one file alone. The types refuse it elsewhere, but not every author heeds them. */
export const isForOneFile = (thing: unknown) => isObject(thing) && 'indent' in thing;

/** The same for all other works. */
const isForStories = (thing: unknown) => isObject(thing) && ('cmd_event' in thing || 'cmd_key' in thing);

/** Says of something that stands among the parts of a story by mistake what the author may have meant. */
export function notAPart(thing: unknown): string {
  if (isForOneFile(thing)) return strangeWord('a story', 'writer/', 'writer/game/');
  if (isForStories(thing)) return strangeWord('a work in one file', 'writer/game/', 'writer/');
  if (typeof thing === 'function') {
    const word = thing.name || 'a word';
    return `${word} stands without its brackets: ${word}(...)`;
  }
  const name = isObject(thing) && 'name' in thing ? `"${thing.name}"` : String(thing);
  return `${name} stands among the lines and tells nothing by itself`;
}

const strangeWord = (kind: string, home: string, from: string) =>
  `a word from '${from}' stands among the lines, and ${kind} has its words from '${home}'`;
