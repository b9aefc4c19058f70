import { measureInBrowser } from './browser';
import { describe, type Figure } from './Figure';
import { measureMemory } from './memory';

/** Each answers its figures; one after the other, so that none disturbs another. */
const suites: (() => Promise<Figure[]>)[] = [
  measureInBrowser,
  async () => [
    {
      name: '10,000 frames with nodes made and disposed leave behind',
      value: await measureMemory(),
      bound: 1,
      unit: ' MB',
    },
  ],
];

for (const suite of suites) for (const figure of await suite()) console.log(describe(figure));
process.exit(0);
