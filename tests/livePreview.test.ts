import { basename } from 'node:path';
import { expect, it } from 'vitest';
import { settings } from '../platform/settings';
import type { Mode } from '../works/writer/Chapter';
import { choice, comment } from '../works/writer/flow';
import { publish } from '../works/writer/publish';
import { background, foreground, illustration, noBackground } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { loadEngine } from './kit/engine';
import type { Stage } from './kit/Stage';
import { openStageFor, openWork } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

const SCREEN = { width: 270, height: 480 };
/** Until texts and pictures stand still, in milliseconds. */
const REST = 700;
/** Fewer pixels than an edge that is drawn a little differently. */
const ALIKE = 600;
/** For readers the background of a bust dialogue has moved aside with those who spoke before. */
const MOVED_ASIDE = 7000;

/** A chapter in which much comes and goes beside the lines. */
function written(mode: Mode): Work {
  const work = new Work('Written', { id: '7' });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') });
  const [meadow, river] = ['meadow.svg', 'river.svg'].map(work.background);
  const map = work.illustration('map.svg');
  work
    .chapter('one', { mode, background: meadow, look: { roles: [{ role_id: fox.id }] } })
    .tells(
      fox.says('1.'),
      ann.says('2.'),
      comment('x'),
      background(river),
      '3.',
      choice({ A: [], B: ['4.'] }),
      fox.says('5.'),
      fox.leaves(),
      illustration(map, ''),
      illustration(map, '6.'),
      choice({ C: [ann.says('7.')], D: [] }),
      foreground(work.foreground('mist.svg')),
      '8.',
      noBackground(),
      fox.says('9.'),
    );
  return work;
}

/** The player in the live preview, with the chapter on its stage. */
async function openPreview(work: Work): Promise<Stage> {
  const files = publish(work);
  const stage = await openStageFor(work, { ...SCREEN, files: picturesOf(work), drawsOnDemand: true });
  settings.readFile = path => files[basename(path)] as string;
  const { packageSettings } = await loadEngine();
  packageSettings.pageType = 'realview';
  packageSettings.startData = { project_id: work.id, token: '' };
  startRun(SCREEN.width, SCREEN.height, 'h5');
  await stage.frames(5);
  windowInfo.previewChangeChapter('1');
  await stage.wait(REST);
  return stage;
}

function differingPixels(one: Buffer, other: Buffer): number {
  let count = 0;
  for (let at = 0; at < one.length; at += 4) {
    const distance = [0, 1, 2].reduce((sum, part) => sum + Math.abs(one[at + part] - other[at + part]), 0);
    if (distance > 40) count++;
  }
  return count;
}

it.each<Mode>(['scene', 'phone', 'chat', 'bust'])(
  'the author sees each node as readers do: %s',
  async mode => {
    const work = written(mode);
    const reader = await openWork(work, { ...SCREEN, files: picturesOf(work), drawsOnDemand: true });
    const read: { sid: string; texts: string[]; picture: Buffer }[] = [];
    while (!reader.hasEnded) {
      await reader.stage.wait(REST);
      const { core, stage } = reader;
      read.push({ sid: core.currentSid, texts: stage.texts(), picture: stage.pixels() });
      await reader.next(reader.options().length > 0 ? 0 : undefined);
    }
    reader.close();

    const stage = await openPreview(work);
    for (const { sid, texts, picture } of read) {
      windowInfo.previewChangeSId({ chapter_id: '1', s_id: sid, i_id: '', isOtherView: 1 });
      await stage.wait(REST);
      expect(stage.texts()).toEqual(texts);
      expect(differingPixels(stage.pixels(), picture), `${texts}`).toBeLessThan(
        mode === 'bust' ? MOVED_ASIDE : ALIKE,
      );
    }
    stage.close();
  },
);
