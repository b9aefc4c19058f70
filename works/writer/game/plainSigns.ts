import { needText } from '../needText';

/**
 * Players take some signs for the beginning of a code. These look like them in the fonts of all devices, and the work's
 * own font draws them as the signs that they stand for.
 */
const ALIKE: Readonly<Record<string, string>> = { '\\': '\ufe68', '/': '\u2044', '|': '\u2223' };
const DRAWN = Object.fromEntries(Object.entries(ALIKE).map(([sign, alike]) => [alike, sign]));

/** A backslash that begins no code, and what would break the line in "yes/no". */
const MISTAKEN = /\\(?![.|>=]|[wcsvxtk]\[)|[/|](?=n)/gi;

/** A text in which all signs are shown as its author wrote them. Only codes with an argument stay codes. */
export const plainSigns = (text: string) => needText(text).replace(MISTAKEN, sign => ALIKE[sign]);

/** What a font draws for a letter of such a text. */
export const drawnAs = (letter: string) => DRAWN[letter] ?? letter;
