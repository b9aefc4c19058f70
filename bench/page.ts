import { measureFrame } from './frame';
import { measureSavePage } from './savePage';
import { measureTexts } from './text';

/** What the benchmark calls in a browser. */
const measurements = { measureFrame, measureTexts, measureSavePage };

export type Measurements = typeof measurements;

Object.assign(globalThis, { measurements });
