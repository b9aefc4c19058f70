/*
 * Plays short chapters through the bust view and compares the texts, pictures and shake targets on
 * the stage with what the story should show. Each test builds its own stage into the shared
 * `scene`, which is closed after every test, so helpers like `texts` work only once a chapter is
 * playing. The saves are checked both for older records and for a single key frame drawn without
 * the story.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { choice, command } from '../../../../../tests/kit/chapters';
import { type HalfStage, playBusts, says, shows, tells } from '../../../../../tests/kit/views/halfStage';
import type { StoredRecord } from '../../SaveLoad/SaveRecord';
import { ShakeTool } from '../Shake/ShakeTool';
import type { BustUIMgr } from './BustUIMgr';

let scene: HalfStage<BustUIMgr>;
afterEach(() => scene.close());

const exit = command(204, { status: 0 });
const texts = () => scene.stage.texts();

it('one thing at a time is on the screen', async () => {
  scene = await playBusts([
    says('anna', 0, 'hello'),
    tells('night falls'),
    says('ben', 1, 'hey'),
    shows('cg_sea', 'the sea'),
    says('ben', 1, 'waves'),
    says('anna', 0, 'bye', exit),
    choice({ stay: [], go: [] }),
  ]);
  const seen: string[][] = [];
  for (let at = 1; at <= 7; at++) {
    await scene.readTo(`c-${at}`);
    // Name plates are texts too, so both spellings of the names are taken out before comparing.
    seen.push(texts().filter(text => !['Anna', 'Ben', 'anna', 'ben'].includes(text)));
  }
  expect(seen).toEqual([
    ['hello'],
    ['night falls'],
    ['hey'],
    ['the sea'],
    ['waves'],
    ['bye'],
    ['stay', 'go'],
  ]);
});

it('a reader who taps while somebody slides or a narration comes loses no text', async () => {
  const lines = ['one', 'two', 'three', 'four', 'five', 'six'];
  // The index modulo 2 gives 0, 1, 0: the same role changes sides with every line, so each has to
  // wait until the speaker has left.
  scene = await playBusts([
    ...lines.slice(0, 3).map((text, at) => says('anna', at % 2, text)),
    ...lines.slice(3, 5).map(text => tells(text)),
    says('ben', 1, 'six'),
    tells('end'),
  ]);
  const seen = new Set<string>();
  // Taps don't wait for a line to be whole. The set collects whatever was seen between two of
  // them, and the filter below names the lines that never came.
  while (!scene.stage.sees('end')) {
    await scene.stage.tap(540, 200);
    await scene.stage.frames();
    for (const text of texts()) seen.add(text);
  }
  expect(lines.filter(text => !seen.has(text))).toEqual([]);
});

it('shakes speaker, background and foreground, and their texts with the full screen', async () => {
  scene = await playBusts([says('anna', 0, 'hello')]);
  await scene.readTo('c-1');
  const shaken = (target_index: number) => {
    const argv = { time: -1, rate: 1, max_dis: 5, wait_timeout: 0, target_index };
    const shake = scene.core.scriptMaker.makeEvent(command(501, argv), scene.core, 'c-1');
    scene.view.shake_view(shake as never);
    return ShakeTool.getInstance().itemArr[0].targetArr.length;
  };
  const usual = shaken(0);
  expect(usual).toBeGreaterThanOrEqual(4);
  // Only a lower bound and the order of the two counts are fixed, not how many parts shake.
  expect(shaken(1)).toBeGreaterThan(usual);
});

describe('saves', () => {
  it.each([
    { form: 'second', viewMgr: { version: 2, bg: 'bgimg_night.png', fg: '', lastCmd: 'c-1' } },
    { form: 'oldest', viewMgr: { bg: 'bgimg_night.png', fg: '' } },
  ])('that know no path go on where they stand: $form form', async ({ viewMgr }) => {
    scene = await playBusts([says('anna', 0, 'hello'), says('ben', 1, 'hey'), tells('and on')]);
    await scene.readTo('c-2');
    // Without the record's own `version` the view is rebuilt from `viewMgr`; the `version` inside
    // `viewMgr` is another field.
    const { version, way, ...record } = scene.save() as StoredRecord & { way?: string };
    await scene.load({ ...record, cmdCode: 100, viewMgr } as unknown as StoredRecord);
    await scene.stage.until(() => scene.stage.sees('hey'));
    expect([scene.core.currentSid, scene.view.backGround.getBgSrc()]).toEqual(['c-2', 'bgimg_night.png']);
    await scene.readTo('c-3');
    expect(texts()).toEqual(['and on']);
  });

  it('are the small picture of a moment, too', async () => {
    scene = await playBusts([says('anna', 0, 'hello'), says('ben', 1, 'hey'), choice({ stay: [], go: [] })]);
    await scene.readTo('c-3');
    const frame = scene.core.decodeCoreData!.restore('c-2')!;
    let isDone = false;
    // The story stands on the choice of c-3, whose buttons are cleared before the frame of c-2 is
    // drawn.
    scene.view.diffButtonMgr.clearEx();
    scene.view.renderRestore(frame, () => {
      isDone = true;
    });
    await scene.stage.until(() => isDone);
    expect([texts().at(-1), scene.core.isRestoring]).toEqual(['hey', false]);
  });
});
