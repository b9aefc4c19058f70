import { setFlagsFromString } from 'node:v8';
import type { HostApi } from '../host/HostApi';
import { LAdaptText } from '../src/engine/root/LAdaptText';
import { LCustomText } from '../src/engine/root/LCustomText';
import { type Figure, typical } from './Figure';

const PAGE = 300;
const LONG_PAGE = 6000;
/** Characters that are typed between two looks at the heap. */
const TYPED = 50;
const ROUNDS = 40;
/** Code gets quick first. */
const WARM_UP = 20;

const SENTENCE =
  '雪下了一整夜，谁也没有听见#c[200,40,40]敲门声#c[]。The fox waited, and 12 lanterns went out. ';

type Beat = () => void;

/** A host that does nothing: what is left of the time is the engine's own. */
function installIdleHost(): { beat: () => Beat } {
  let typing: Beat = () => {};
  const element = { kind: 'idle' };
  const idle: Partial<HostApi> = {
    SALContainer: () => element,
    SALText: () => element,
    SALColor: (red, green, blue, alpha) => ({ red, green, blue, alpha }),
    SAL_getTextSize: () => [44, 55],
    SAL_setInterval: callback => {
      typing = callback ?? typing;
      return 1;
    },
  };
  const names = [
    'resetElement',
    'addElement',
    'removeElement',
    'destroyElement',
    'setPosition',
    'setElementSize',
  ];
  const textNames = ['setTextColor', 'setTextFont', 'setTextFontSize', 'setTextStyle'];
  const timerNames = ['clearTimeout', 'clearInterval'];
  const nothing = Object.fromEntries(
    [...names, ...textNames, ...timerNames].map(name => [`SAL_${name}`, () => {}]),
  );
  Object.assign(globalThis, nothing, idle, { windowInfo: { width: 1080, height: 1920, plat: 'h5' } });
  return { beat: () => typing };
}

/** So many characters, codes apart. */
function pageOf(length: number): string {
  const measurer = new LAdaptText(SENTENCE);
  const [sentence] = measurer.getCalcultedText(SENTENCE, 44);
  measurer.dispose();
  return SENTENCE.repeat(Math.ceil(length / sentence.length));
}

/** Milliseconds for a page that is laid out and shown. */
function showPage(text: LAdaptText, page: string): number {
  const start = performance.now();
  text.text = page;
  text.drawText();
  return performance.now() - start;
}

/** Bytes that typing takes for each character in the middle of a page. */
function typePage(page: string, beat: () => Beat): number {
  const text = new LCustomText(page, undefined, 44, 1.25, 2, 20, 900);
  text.startRunText();
  const type = beat();
  for (let i = 0; i < PAGE / 2; i++) type();
  globalThis.gc!();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < TYPED; i++) type();
  const taken = process.memoryUsage().heapUsed - before;
  text.dispose();
  return taken / TYPED;
}

/** Measures what rich texts cost the engine, host calls apart. Puts a host of its own in place: run it last. */
export async function measureRichText(): Promise<Figure[]> {
  // Code that is compiled beside the typing would count as its memory, and so would what is still cleared away then.
  setFlagsFromString('--no-concurrent-recompilation');
  setFlagsFromString('--no-concurrent-sweeping');
  const { beat } = installIdleHost();
  const page = pageOf(PAGE);
  const longPage = pageOf(LONG_PAGE);
  const text = new LAdaptText('', undefined, 44);
  text.maxWidth = 900;
  const times: number[] = [];
  const short: number[] = [];
  const long: number[] = [];
  for (let round = -WARM_UP; round < ROUNDS; round++) {
    const figures = [showPage(text, page), typePage(page, beat), typePage(longPage, beat)];
    if (round < 0) continue;
    times.push(figures[0]);
    short.push(figures[1]);
    long.push(figures[2]);
  }
  if (!text.isRenderNextTalk()) throw new Error('the page was not shown');
  text.dispose();
  return [
    {
      name: `a page of ${PAGE} characters, laid out and shown, takes the engine`,
      value: typical(times),
      bound: 2,
      unit: ' ms',
    },
    {
      name: 'memory for a typed character: in a page 20 times as long against a short one',
      value: typical(long) / typical(short),
      bound: 1.5,
    },
  ];
}
