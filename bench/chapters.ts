import { Story } from 'inkjs';
import { Compiler } from 'inkjs/compiler/Compiler';
import type { ChapterDetail } from '../src/engine/corePack/createScript/chapterScript';
import { checkChapter } from '../src/engine/corePack/createScript/checkChapter';
import { SaveLoad } from '../src/engine/corePack/SaveLoad/SaveLoad';
import { NqCommon } from '../src/engine/sal/NqCommon';
import { chapter, choice, line, type Node } from '../tests/kit/chapters';
import { PlainCore } from '../tests/kit/views/PlainCore';
import { openChapter } from '../tests/kit/views/PlainReader';
import { type Figure, typical } from './Figure';

const LINES = 10_000;
const PART = 1_000;
const ROUNDS = 12;
const WARM_UP = 4;
const EARLY = 100;
const SAVES = 20;

const sentence = (number: number) => `第${number}句：雪还在下，灯一直亮着。`;

const lines = (count: number): Node[] => Array.from({ length: count }, (_, at) => line(sentence(at)));

function timeOf(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** Runs it again and again; the first rounds only warm it up. */
function typicalTime(work: (round: number) => number): number {
  const times = Array.from({ length: WARM_UP + ROUNDS }, (_, round) => work(round));
  return typical(times.slice(WARM_UP));
}

/** A whole core with its nodes, links, commands and path walk, against reading the file's JSON. */
async function measureDecoding(): Promise<Figure> {
  const reader = await openChapter(chapter('0', [line('')]));
  const text = (round: number) => JSON.stringify(chapter(`d${round}`, lines(LINES)));
  const parse = typicalTime(round => {
    const file = text(round);
    return timeOf(() => JSON.parse(file));
  });
  const decode = typicalTime(round => {
    const detail = JSON.parse(text(round)) as ChapterDetail;
    let core: PlainCore;
    const time = timeOf(() => {
      core = new PlainCore(null as never, checkChapter('', detail));
    });
    if (core!.sqList.length <= LINES) throw new Error('nodes are missing');
    core!.dispose();
    return time;
  });
  reader.close();
  return { name: `decoding ${LINES} nodes, against JSON.parse`, value: decode / parse, bound: 4 };
}

/**
 * Milliseconds that the player takes for each thousand of plain lines in quick skip, without a view. When the parts are
 * to be compared, waste is collected between them: its pause comes after so many lines, and would always hit the same one.
 */
async function readLines(round: number, isCompared = false): Promise<number[]> {
  // A choice after each thousand stops the story for a look at the clock.
  const parts = Array.from({ length: LINES / PART }, () => [...lines(PART), choice({ on: [] })]);
  const reader = await openChapter(chapter(`r${round}`, [choice({ on: [] }), ...parts.flat()]));
  NqCommon.isQuickSkip = true;
  const times = parts.map(() => {
    reader.core.view.choose(0);
    if (isCompared) globalThis.gc!();
    const time = timeOf(() => reader.core.update());
    if (!reader.core.view.waiting) throw new Error('the lines were not read in one step');
    return time;
  });
  if (reader.take().length !== LINES) throw new Error('lines are missing');
  NqCommon.isQuickSkip = false;
  reader.close();
  return times;
}

/** The same lines in another story runtime. */
function readElsewhere(): number {
  const source = Array.from({ length: LINES }, (_, at) => sentence(at)).join('\n');
  const json = new Compiler(source).Compile().ToJson() as string;
  return typicalTime(() => {
    const story = new Story(json);
    return timeOf(() => {
      while (story.canContinue) story.Continue();
    });
  });
}

async function measureReading(): Promise<Figure[]> {
  const read = async (isCompared: boolean) => {
    const rounds: number[][] = [];
    for (let round = 0; round < WARM_UP + ROUNDS; round++) rounds.push(await readLines(round, isCompared));
    return rounds.slice(WARM_UP);
  };
  const whole = typical((await read(false)).map(times => times.reduce((sum, time) => sum + time)));
  const compared = await read(true);
  const part = (at: number) => typical(compared.map(times => times.at(at)!));
  return [
    {
      name: `reading ${LINES} lines in quick skip, against inkjs`,
      value: whole / readElsewhere(),
      bound: 0.6,
    },
    { name: 'the last thousand of these lines, against the first', value: part(-1) / part(0), bound: 1.25 },
  ];
}

async function measureSaving(): Promise<Figure> {
  const nodes = [...lines(EARLY - 1), choice({ on: [] }), ...lines(LINES - EARLY - 1), choice({ on: [] })];
  const reader = await openChapter(chapter('s', nodes));
  const save = () =>
    typicalTime(() =>
      timeOf(() => {
        for (let i = 0; i < SAVES; i++) JSON.stringify(SaveLoad.instance.getCurrentData(reader.core, true));
      }),
    );
  const early = save();
  reader.core.view.choose(0);
  await reader.frames(2);
  if (reader.core.currentSid !== `s-${LINES}`) throw new Error(`stopped at ${reader.core.currentSid}`);
  const late = save();
  reader.close();
  return { name: `a save at node ${LINES}, against one at node ${EARLY}`, value: late / early, bound: 1.5 };
}

/** How chapters of 10,000 nodes are decoded, read and saved. */
export async function measureChapters(): Promise<Figure[]> {
  return [await measureDecoding(), ...(await measureReading()), await measureSaving()];
}
