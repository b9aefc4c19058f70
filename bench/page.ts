import { measureFrame } from './frame';
import { measureTexts } from './text';

/** What the benchmark calls in a browser. */
const measurements = { measureFrame, measureTexts };

export type Measurements = typeof measurements;

Object.assign(globalThis, { measurements });
