import { measureInBrowser } from './browser';
import { measureChapters } from './chapters';
import { describe, type Figure } from './Figure';
import { measureMemory } from './memory';
import { measureRichText } from './richText';

/** One after the other, so that none disturbs another; the last puts a host of its own in place. */
const suites: (() => Promise<Figure[]>)[] = [
  measureInBrowser,
  measureMemory,
  measureChapters,
  measureRichText,
];

for (const suite of suites) for (const figure of await suite()) console.log(describe(figure));
process.exit(0);
