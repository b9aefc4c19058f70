import type { ChatCore } from '../src/engine/corePack/core/ChatCore/ChatCore';
import type { PictureBookView } from '../src/engine/corePack/core/PictureBookView/PictureBookView';
import { openWork, type WorkOptions, type WorkReader } from '../tests/kit/WorkReader';
import { lastFerry } from '../works/lastFerry';
import type { ChapterSettings, Mode } from '../works/writer/Chapter';
import { call, chat, pictureBook, post } from '../works/writer/looks';
import type { Role } from '../works/writer/Role';
import { Work } from '../works/writer/Work';
import { type Figure, median } from './Figure';
import { type Times, timeFrame } from './timeFrame';

const MODES: Record<string, Mode> = {
  'a chat': 'chat',
  'a bust scene': 'bust',
  'a picture book': 'pictureBook',
  'a phone call': 'phone',
  'an article': 'article',
  'a scene': 'scene',
};
const FRAMES = 400;
/** Frames until the first pictures and texts are there. */
const WARM_UP = 100;
/** Lines of a chapter that is read for so long. */
const LINES = 300;
/** Canvas pixels that a finger moves with each frame. */
const SCROLL = 24;

type LongMode = 'chat' | 'pictureBook';
const ENTRIES: Record<LongMode, (core: WorkReader['core']) => number> = {
  chat: core => (core as unknown as ChatCore).viewMgr.list.itemRenderers.length,
  pictureBook: ({ cmdMgr }) => (cmdMgr.viewMgr as unknown as PictureBookView).bookList.itemData.length,
};
/** Entries that a chapter has when it's saved. */
const SHORT = 20;
const LONG = 200;
const VOLUME = 1000;
const ENDLESS = 2000;
const ROUNDS = 7;
/** Frames that are compared in a round, after as many that warm it up. */
const ROUND_FRAMES = 100;
/** Enough of the stage's time to read all of it, in milliseconds. */
const PATIENCE = 1_000_000;

/** Two people on a landing, who have a lot to say. */
function talk(mode: Mode, lines: number): Work {
  const work = new Work('Talk', { material: lastFerry.material });
  const liang = work.role('老梁', {
    picture: work.figure('liang.svg').seenCloser({ bust: [170, 440, 470], face: [225, 470, 360] }),
  });
  const me = work.role('一苇', {
    stands: 'main',
    picture: work.figure('yiwei.svg').seenCloser({ face: [48, 130, 360], ground: '#2f8f83' }),
  });
  const look = looksOf(liang)[mode];
  const says = (_: unknown, at: number) =>
    (at % 2 ? me : liang).says(`第${at + 1}句：末班船早就开走了，楼下的灯还亮着，我们就再说一会儿吧。`);
  work
    .chapter('Talk', { mode, look, background: work.background('landing.svg') })
    .tells(...Array.from({ length: lines }, says));
  return work;
}

const looksOf = (caller: Role): Partial<Record<Mode, ChapterSettings['look']>> => ({
  chat: chat('老梁'),
  pictureBook,
  phone: call(caller, '通话中'),
  article: post({ title: '末班船', author: '一苇' }),
});

/** Frames in which a line comes in. */
async function timeLines(reader: WorkReader, count: number): Promise<Times[]> {
  const { stage } = reader;
  const times: Times[] = [];
  while (times.length < count && !reader.hasEnded) {
    const command = reader.core.current_cmd;
    if (command?.code === 100 && !command.showComplete) times.push(await timeFrame(reader));
    else if (command?.showComplete && !command.finish)
      await stage.tap(windowInfo.width / 100, windowInfo.height / 2);
    else await stage.frames();
  }
  if (times.length < count) throw new Error('too few frames were written in');
  return times;
}

/** Frames in which a finger scrolls on and on. */
async function timeScrolling(reader: WorkReader, count: number): Promise<Times[]> {
  const { stage } = reader;
  const { width, height } = windowInfo;
  const [surface] = stage.machine.surfaces;
  const times: Times[] = [];
  while (times.length < count) {
    await stage.press(width / 2, height * 0.8);
    for (let y = height * 0.8; y > height * 0.2 && times.length < count; y -= SCROLL) {
      surface.point('move', { x: width / 2, y });
      times.push(await timeFrame(reader));
    }
    await stage.release(width / 2, height * 0.2);
  }
  return times;
}

/** A frame of each mode while there is most to do. */
export async function measureModes(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [name, mode] of Object.entries(MODES)) {
    const reader = await openWork(talk(mode, LINES));
    const isPage = mode === 'article';
    const times = await (isPage ? timeScrolling : timeLines)(reader, WARM_UP + FRAMES);
    reader.close();
    figures.push({
      name: `a frame of ${name} while ${isPage ? "it's scrolled" : 'a line comes in'}, against its picture by PixiJS alone`,
      value: median(times.slice(WARM_UP).map(([frame, picture]) => frame / picture)),
      bound: 1.5,
    });
  }
  return figures;
}

/** A chapter whose entries stay, with a bookmark at each of some lengths. */
class LongChapter {
  private constructor(
    private readonly _mode: LongMode,
    private readonly _lengths: readonly number[],
    readonly reader: WorkReader,
  ) {}

  /** Reads it in quick skip. */
  static async read(mode: LongMode, lengths: readonly number[], options?: WorkOptions): Promise<LongChapter> {
    const reader = await openWork(talk(mode, lengths.at(-1)! + LINES), options);
    const chapter = new LongChapter(mode, lengths, reader);
    const { NqCommon } = reader.engine;
    for (const [slot, length] of lengths.entries()) {
      NqCommon.isQuickSkip = true;
      await reader.until(() => chapter.length >= length, PATIENCE);
      NqCommon.isQuickSkip = false;
      await reader.until(() => reader.isWaiting);
      await reader.bookmark(slot);
    }
    return chapter;
  }

  get length(): number {
    return ENTRIES[this._mode](this.reader.core);
  }

  /** Answers how long it took, in milliseconds. */
  async reopen(length: number): Promise<number> {
    globalThis.gc!();
    const start = performance.now();
    await this.reader.openBookmark(this._lengths.indexOf(length));
    const time = performance.now() - start;
    if (Math.abs(this.length - length) > 1) throw new Error(`${this.length} entries came back`);
    return time;
  }
}

/** A frame in which an entry comes in, after so many others and after a few. */
async function measureNewest(name: string, mode: LongMode, long: number): Promise<Figure> {
  const chapter = await LongChapter.read(mode, [SHORT, long]);
  const frameOf = async (length: number) => {
    await chapter.reopen(length);
    const times = await timeLines(chapter.reader, 2 * ROUND_FRAMES);
    if (chapter.length < length + 2) throw new Error('nothing came in');
    return median(times.slice(ROUND_FRAMES).map(([frame]) => frame));
  };
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) ratios.push((await frameOf(long)) / (await frameOf(SHORT)));
  chapter.reader.close();
  return {
    name: `a frame of ${name} with ${long} entries while the newest comes in, against one with ${SHORT}`,
    value: median(ratios),
    bound: 1.5,
  };
}

async function measureReopening(): Promise<Figure> {
  // Pictures are decoded once: the chat alone is compared.
  const chapter = await LongChapter.read('chat', [SHORT, LONG, ENDLESS], { drawsOnDemand: true });
  const timeOf = async (length: number) => {
    // Both leave the same chat behind.
    await chapter.reopen(SHORT);
    return chapter.reopen(length);
  };
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) ratios.push((await timeOf(ENDLESS)) / (await timeOf(LONG)));
  chapter.reader.close();
  return {
    name: `reopening a chat of ${ENDLESS} messages from its save, against one of ${LONG}`,
    value: median(ratios),
    bound: 12,
  };
}

/** What chats and books cost that go on and on. */
export async function measureLongChapters(): Promise<Figure[]> {
  return [
    await measureNewest('a chat', 'chat', ENDLESS),
    await measureReopening(),
    await measureNewest('a picture book', 'pictureBook', VOLUME),
  ];
}
