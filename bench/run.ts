import { measureInBrowser } from './browser';
import { measureChapters } from './chapters';
import { measureConditions } from './conditions';
import { describe, type Figure } from './Figure';
import { measureMemory } from './memory';
import { measureRichText } from './richText';

/** One after the other, so that none disturbs another; the last two put hosts of their own in place. */
const suites: (() => Promise<Figure[]>)[] = [
  measureInBrowser,
  measureMemory,
  measureChapters,
  measureConditions,
  measureRichText,
];

for (const suite of suites) for (const figure of await suite()) console.log(describe(figure));
process.exit(0);
