import { basename } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { settings } from '../platform/settings';
import type { Mode } from '../works/writer/Chapter';
import { choice, comment } from '../works/writer/flow';
import { publish } from '../works/writer/publish';
import {
  background,
  foreground,
  illustration,
  LayerPicture,
  noBackground,
  ScenePart,
} from '../works/writer/scenery';
import type { Part } from '../works/writer/script';
import { Work } from '../works/writer/Work';
import { loadEngine } from './kit/engine';
import type { Stage } from './kit/Stage';
import { openStageFor, openWork, type WorkOptions } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';
import { rest } from './stories/Stop';

const SCREEN = { width: 270, height: 480, drawsOnDemand: true };
/** Until texts and pictures stand still, in milliseconds. */
const REST = 1500;
/** The plates of names have rounder corners for authors, on screens as small as this one. */
const CORNERS = 130;

let stage: Stage;
/** What the author has written, by the names of the files. */
let files: Record<string, unknown>;

afterEach(() => stage.close());

/** A work of one chapter, told by the writer of its parts. */
function workWith(mode: Mode, tell: (cast: ReturnType<typeof castOf>) => Part[]): Work {
  const work = new Work('Written', { id: '7' });
  const cast = castOf(work);
  const look = { roles: [{ role_id: cast.fox.id }], title: 'A day', author: 'Ann', nav_title: 'Fox' };
  work.chapter('one', { mode, background: cast.meadow, look }).tells(...tell(cast));
  return work;
}

const castOf = (work: Work) => ({
  fox: work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') }),
  owl: work.role('Owl', { stands: 'right', picture: work.figure('owl.svg') }),
  ann: work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') }),
  meadow: work.background('meadow.svg'),
  river: work.background('river.svg'),
  map: work.illustration('map.svg'),
  mist: work.foreground('mist.svg'),
  kite: new LayerPicture(work.illustration('kite.svg'), 25),
});

/** The player in the live preview, with the chapter on its stage. */
async function openPreview(work: Work, trouble?: WorkOptions['trouble']): Promise<void> {
  stage = await openStageFor(work, { ...SCREEN, files: picturesOf(work), pictureDelay: 100, trouble });
  files = publish(work);
  settings.readFile = path => files[basename(path)] as string;
  const { packageSettings } = await loadEngine();
  packageSettings.pageType = 'realview';
  packageSettings.startData = { project_id: work.id, token: '' };
  startRun(SCREEN.width, SCREEN.height, 'h5');
  await stage.frames(5);
  windowInfo.previewChangeChapter('1');
  await stage.wait(REST);
}

const pointAt = (s_id: string, isOtherView = 1) =>
  windowInfo.previewChangeSId({ chapter_id: '1', s_id, i_id: '', isOtherView });

function changedPixels(one: Buffer, other: Buffer): number {
  let count = 0;
  for (let at = 0; at < one.length; at += 4) if (one.readInt32LE(at) !== other.readInt32LE(at)) count++;
  return count;
}

const A_PAGE = 3;

/** Much comes and goes beside the lines. */
const busyDay = ({ fox, owl, ann, meadow, river, map, mist, kite }: ReturnType<typeof castOf>): Part[] => {
  const backdrop = new ScenePart('background');
  return [
    fox.says('1.'),
    owl.says('2.'),
    ann.says('3.'),
    comment('x'),
    background(river, { entry: 'left', move: { to: 'up', seconds: 0.5 } }),
    backdrop.turnTo(45, 0.4),
    '4.',
    choice({ A: [], B: ['5.'] }),
    fox.says('6.'),
    backdrop.scaleTo(50, 0),
    fox.leaves(),
    illustration(map, ''),
    illustration(map, '7.'),
    choice({ C: [ann.says('8.'), kite.show(300, 200)], D: [] }),
    foreground(mist),
    '9.',
    background(meadow),
    owl.says('10.'),
    kite.moveTo(500, 600, 0.2),
    noBackground(),
    fox.says('11.'),
    ann.says('12.'),
    owl.says('13.'),
    fox.says('14.'),
  ];
};

it.each<Mode>(['scene', 'phone', 'chat', 'bust', 'pictureBook', 'article'])(
  'the author sees each node as readers do: %s',
  async mode => {
    const isPage = mode === 'article';
    // Authors see an article around the node: all of a short one.
    const work = workWith(mode, cast => busyDay(cast).slice(0, isPage ? A_PAGE : undefined));
    const reader = await openWork(work, { ...SCREEN, files: picturesOf(work) });
    const read: { sid: string; text: unknown; picture: Buffer }[] = [];
    while (!reader.hasEnded) {
      const { state, picture } = await rest(reader);
      if (!reader.hasEnded) read.push({ sid: reader.core.currentSid, text: state.text, picture: picture! });
      await reader.next(reader.options().length > 0 ? 0 : undefined);
    }
    reader.close();
    const nodes = isPage ? read.slice(-1) : read;

    await openPreview(work);
    const changed: unknown[] = [];
    for (const [at, { sid, text, picture }] of nodes.entries()) {
      // Pictures of the node that he has left at once come late.
      pointAt(nodes.at(-at - 1)!.sid);
      await stage.frames(at);
      pointAt(sid);
      await stage.wait(REST);
      if (changedPixels(stage.pixels(), picture) > CORNERS)
        changed.push(text, stage.picture(`livePreview/${mode}-${at}.png`));
    }
    expect(changed).toEqual([]);
  },
);

it('whatever the author changes or breaks, the next message shows what there is', async () => {
  const told = ({ fox, ann }: ReturnType<typeof castOf>) => [fox.says('1.'), ann.says('2.')];
  const work = workWith('chat', told);
  let isOffline = false;
  await openPreview(work, url => (isOffline && url.includes('bust.json') ? 500 : undefined));
  expect(stage.texts()).toEqual(expect.arrayContaining(['1.', '2.']));
  const { 'chapter_1.bin': rewritten } = publish(workWith('bust', told));
  files['chapter_1.bin'] = rewritten;
  const [{ s_id }] = JSON.parse(String(rewritten)).cmd_sequence_list;
  isOffline = true;
  pointAt(s_id);
  await stage.wait(REST);
  expect(stage.texts()).toEqual(expect.arrayContaining(['2.', '重试']));
  isOffline = false;
  pointAt(s_id);
  await stage.wait(REST);
  expect(stage.texts()).toEqual(['Fox', '1.']);
  files['chapter_1.bin'] = JSON.stringify({ chapter_id: '1' });
  pointAt(s_id);
  await stage.wait(REST);
  expect(stage.texts()).toEqual(expect.arrayContaining(['1.', 'chapter_1.bin 无法读取']));
  files['chapter_1.bin'] = rewritten;
  pointAt('gone');
  await stage.wait(REST);
  expect(stage.texts()).toEqual([]);
});

it('the author sees what was said before a chat', async () => {
  const work = new Work('Written', { id: '7' });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const earlier = ['Old 1.', 'Old 2.', 'Old 3.'].map(text => fox.says(text));
  const chat = work.chapter('one', { mode: 'chat', look: { nav_title: 'Fox' }, earlier });
  chat.tells(fox.says('New.'));
  await openPreview(work);
  const messages = () => stage.texts().filter(text => text !== 'Fox');
  expect(messages()).toEqual(['-下拉查看历史消息-', 'New.']);
  pointAt(chat.script.cmd_sequence_list_history![1].s_id, 2);
  await stage.wait(REST);
  expect(messages()).toEqual(['Old 1.', 'Old 2.']);
  pointAt('gone');
  await stage.wait(REST);
  expect(messages()).toEqual(['-下拉查看历史消息-']);
  pointAt(chat.script.cmd_sequence_list[0].s_id);
  await stage.wait(REST);
  expect(messages()).toEqual(['-下拉查看历史消息-', 'New.']);
});
