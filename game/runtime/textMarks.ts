/** The characters that stand for codes in a message's text; some have an argument in brackets behind them. */
export const textMarks = {
  lineBreak: '\u00c8',
  /** [frames] */
  wait: '\u00c9',
  /** [red,green,blue] */
  colour: '\u00ca',
  /** [frames after each character] */
  speed: '\u00cb',
  shortWait: '\u00cc',
  shorterWait: '\u00cd',
  end: '\u00ce',
  tap: '\u00cf',
  /** [number], from 1, of a value, a value that outlives the playthrough, or a string */
  value: '\u00d0',
  exValue: '\u00d1',
  string: '\u00d2',
  /** [characters] */
  hide: '\u00d3',
} as const;

const { wait, colour, speed, value, exValue, string, hide } = textMarks;
const WITH_ARGUMENT: readonly string[] = [wait, colour, speed, value, exValue, string, hide];

/** Whether a character stands for a code: without its argument it's a letter, as in "École". */
export const isMark = (character: string, next: string | undefined) =>
  next === '[' || !WITH_ARGUMENT.includes(character);

const COLOUR = new RegExp(`${colour}\\[[^\\]]*\\]`, 'g');

/** The text in the colour of whatever it stands on. */
export const withoutColours = (text: string) => text.replace(COLOUR, '');
