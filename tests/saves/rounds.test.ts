import { afterEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../codec/ScriptCode';
import type { PicturedView } from '../../src/engine/corePack/core/PicturedView';
import { CmdSquecence } from '../../src/engine/corePack/createScript/CmdSquecence';
import type { ChapterDetail } from '../../src/engine/corePack/createScript/chapterScript';
import { DataStore } from '../../src/engine/corePack/data/DataStore';
import { HalfViewDecode } from '../../src/engine/decodeChapterData/exeCmdCore/halfCore/HalfViewDecode';
import { lastingCommands } from '../../src/engine/decodeChapterData/exeCmdCore/ImageCommands';
import type { RenderRecord } from '../../src/engine/decodeChapterData/exeCmdCore/RenderRecord';
import { upper } from '../../src/engine/upper';
import { repeat } from '../../works/writer/flow';
import { background, foreground, music } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import {
  add,
  chapter,
  choice,
  command,
  equals,
  leaveLoop,
  loop,
  type Node,
  node,
  when,
} from '../kit/chapters';
import { openStory } from '../kit/decodedChapters';
import { fakeUpper } from '../kit/fakeUpper';
import { openChapter } from '../kit/views/PlainReader';
import { openWork } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

const STORIES = 100;
const MOMENTS = 30;

afterEach(() => {
  vi.restoreAllMocks();
  DataStore.instance.dispose();
  fakeUpper({ gloablData: undefined, chapterInfoList: undefined });
});

/** Writes a story of lines, choices, conditions and loops within loops; the same one for the same number. */
class Author {
  private _lines = 0;

  constructor(private _seed: number) {}

  /** A number below the limit. */
  pick(limit: number): number {
    this._seed = (this._seed * 48271) % 2147483647;
    return this._seed % limit;
  }

  write(depth = 0): Node[] {
    return Array.from({ length: 1 + this.pick(4) }, () => this._part(depth));
  }

  private _part(depth: number): Node {
    const kind = depth > 3 ? 9 : this.pick(10);
    const inside = () => this.write(depth + 1);
    if (kind < 2) return choice({ one: inside(), other: this.pick(2) ? inside() : [] });
    if (kind === 2) return when([equals(1, this.pick(9))], inside());
    if (kind > 4) return this._line();
    const exit = when([equals(1, this.pick(9))], [leaveLoop()]);
    return loop(this.pick(5) ? this.pick(4) : 'endless', [...inside(), exit, ...inside()]);
  }

  private _line(): Node {
    const text = `line ${++this._lines}`;
    const all = [
      command(ScriptCode.CHANGE_BG, { res_id: text }),
      command(ScriptCode.CHANGE_FG, { res_id: text }),
      command(ScriptCode.ADD_IMAGE, { id: text, layer: 1 + this.pick(3) }),
      command(ScriptCode.DELETE_IMAGE, { imageArr: [{ layer: 1 + this.pick(3) }] }),
      command(ScriptCode.PLAY_BGM_VL, { res_id: text }),
      command(ScriptCode.ROLE_FADE_OUT, { status: String(this.pick(4)) }),
    ];
    const side = [add(1, 1), ...all.filter(() => this.pick(5) === 0)];
    if (this.pick(5) === 0) return node(command(ScriptCode.SHOW_ASIDE, { text }), ...side);
    const role = { role_id: `role ${this.pick(4)}`, status: this.pick(4), mood_id: this.pick(4) };
    return node(command(ScriptCode.SHOW_TEXT, { text, ...role }), ...side);
  }
}

/** Knows the screen because it's told every node that was read, in order. */
class Witness extends HalfViewDecode {
  screenAfter(read: string[]) {
    for (const sid of read) this.exe(this.sids.getValue(sid)!);
    const { bg, fg, bgm, imgCmds, talkingData } = this.screen;
    return shown({ bg, fg, bgm, imgCmds: imgCmds.read(), renderData: talkingData.getTalkData() });
  }
}

function shown({
  bg,
  fg,
  bgm,
  imgCmds,
  renderData,
}: Pick<RenderRecord, 'bg' | 'fg' | 'bgm' | 'imgCmds' | 'renderData'>) {
  const talk = Object.entries(renderData ?? {}).filter(([, part]) => part);
  return {
    background: bg?.argv.res_id,
    foreground: fg?.argv.res_id,
    music: bgm?.map(({ argv }) => argv.res_id),
    pictures: lastingCommands(imgCmds).map(({ argv }) => argv.id),
    talk: talk.map(([place, { sid, posStatus, hideMsg }]) => ({ place, sid, posStatus, hideMsg })),
  };
}

/** Reads a story, goes on from a load now and then, and compares each moment with what its save would show. */
async function read(detail: ChapterDetail, author: Author): Promise<number> {
  const store = openStory(detail);
  fakeUpper({ gloablData: store });
  Object.assign(upper.chapterInfoList!, { getChapterEventById: () => [] });
  const nodes: string[] = [];
  const { run } = CmdSquecence.prototype;
  vi.spyOn(CmdSquecence.prototype, 'run').mockImplementation(function (this: CmdSquecence, ...values) {
    nodes.push(this.s_id);
    run.apply(this, values);
  });
  const reader = await openChapter(detail);
  const { core } = reader;
  core.view.isPatient = true;
  core.chapterFinish = () => core.setFinish(true);
  let laterRounds = 0;
  for (let moment = 0; moment < MOMENTS && !core._finish; moment++) {
    await reader.frames(3);
    if (!core.view.waiting) continue;
    const way = core.decodeCoreData!.getWay();
    const loaded = store.createAnalySisActuator(detail)!;
    loaded.start();
    const witness = new Witness(detail.chapter_id);
    witness.initChapterDetil(store.analysisChapterLink.analysis(detail));
    const screen = shown(loaded.restore(core.currentSid, JSON.parse(way))!);
    expect(screen, `after ${nodes.join(' ')}`).toEqual(witness.screenAfter(nodes));
    if (way.includes('round')) laterRounds++;
    if (author.pick(3) === 0) core.decodeCoreData = loaded;
    if (core.view.waiting.code === ScriptCode.SHOW_TEXT_DIFF) core.view.choose(author.pick(2));
    else core.view.tap();
  }
  reader.close();
  vi.restoreAllMocks();
  return laterRounds;
}

it('a save in any round of any loop shows what the reader has seen', { timeout: 60_000 }, async () => {
  let laterRounds = 0;
  for (let story = 1; story <= STORIES; story++) {
    const author = new Author(story * 7919);
    laterRounds += await read(chapter('c', author.write()), author);
  }
  expect(laterRounds).toBeGreaterThan(STORIES);
});

it.each(['scene', 'phone', 'chat', 'bust', 'pictureBook'] as const)(
  'each round of a loop comes back with what it has changed, and with what the last one has left: %s',
  async mode => {
    const work = new Work('Tides', { id: '7' });
    const [ebb, flood] = ['ebb', 'flood'].map(tide => [
      background(work.background(`${tide}.svg`), { entry: 'direct' }),
      foreground(work.foreground(`${tide}-mist.svg`), 0),
      music(work.music(`${tide}.mp3`)),
    ]);
    const round = ['Somebody waits.', ...ebb, 'The water falls.', ...flood, 'It rises.'];
    work.chapter('Shore', { mode }).tells(repeat(3, round));
    const reader = await openWork(work, { files: picturesOf(work) });
    const scene = () => {
      const { backGround, foreGround } = reader.core.cmdMgr.viewMgr as unknown as PicturedView;
      const { src } = reader.engine.AudioMgr.getInstance().getAudioSrc(0) ?? {};
      return [reader.line(), backGround.getBgSrc(), foreGround.getBgSrc(), src];
    };
    const seen = new Set<string>();
    while (!reader.hasEnded) {
      const before = scene();
      seen.add(before.join());
      await reader.bookmark(0);
      await reader.openBookmark(0);
      expect(scene()).toEqual(before);
      await reader.tap();
    }
    // The first line is told in three rounds, on the empty stage and on what the last round has left.
    expect(seen.size).toBe(4);
    reader.close();
  },
);
