import { afterEach, describe, expect, it } from 'vitest';
import type { PhoneView } from '../../src/engine/corePack/core/phoneModel/view/PhoneView';
import { choice, goTo } from '../../works/writer/flow';
import { background, illustration, preset } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

let reader: WorkReader;
afterEach(() => reader.close());

const PHOTO = 0;
/** The red button, on a screen of 1080 by 1920. */
const HANG_UP = [540, 954] as const;

/** Somebody who isn't on the phone yet, and a call from the fox after that. */
function story() {
  const work = new Work('Call', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { picture: work.figure('fox.svg') });
  const owl = work.role('Owl', { picture: work.figure('owl.svg') });
  const before = work.chapter('Before');
  const look = { roles: [{ role_id: fox.id }], tip_text: 'Calling' };
  const call = work.chapter('Call', { mode: 'phone', look });
  before.tells('The telephone rings.', goTo(call));
  return { work, fox, owl, call };
}

/** Holds the portrait back until the answer is called for. */
function holdBack(file: string): () => void {
  const { network } = reader.stage.machine;
  const send = network.send.bind(network);
  let answer = () => {};
  const later = new Promise<void>(resolve => {
    answer = resolve;
  });
  network.send = async request => {
    if (request.url.includes(file)) await later;
    return send(request);
  };
  return answer;
}

it('nobody misses a line while the portrait is on its way', async () => {
  const { work, fox, call } = story();
  call.tells(fox.says('Are you there?'), fox.says('Hello?'));
  reader = await openWork(work);
  const answer = holdBack('fox');
  const { stage } = reader;
  // An impatient reader
  for (let i = 0; i < 60; i++) await stage.tap(540, 900);
  expect(stage.texts()).toEqual([]);
  answer();
  await stage.until(() => stage.sees('Are you there?'));
  expect(stage.texts()).toEqual(['Fox', 'Calling', 'Fox', 'Are you there?']);
});

it('a load while the portrait is on its way comes back to the line before', async () => {
  const { work, fox, call } = story();
  call.tells(fox.says('Are you there?'));
  reader = await openWork(work);
  await reader.bookmark(1);
  const answer = holdBack('fox');
  for (let i = 0; i < 60; i++) await reader.stage.tap(540, 900);
  expect(reader.core.coreType).toBe(5);
  await reader.openBookmark(1);
  answer();
  await reader.stage.wait(1000);
  expect(reader.stage.texts()).toEqual(['The telephone rings.']);
  await reader.tap();
  expect(reader.line()).toBe('Are you there?');
});

it('a call without a portrait is told all the same', async () => {
  const { work, fox, call } = story();
  call.tells(fox.says('Are you there?'));
  reader = await openWork(work, { trouble: url => (url.includes('fox') ? 404 : undefined) });
  await reader.tap();
  expect(reader.stage.texts()).toEqual(['Fox', 'Calling', 'Fox', 'Are you there?']);
});

it('the red button belongs to the picture: a tap on it reads on', async () => {
  const { work, fox, call } = story();
  call.tells(fox.says('A long line. '.repeat(9)), fox.says('Hello?'), choice({ 'Hang up': [], Stay: [] }));
  reader = await openWork(work);
  await reader.stage.tap(540, 900);
  await reader.stage.until(() => reader.stage.sees('A long'));
  await reader.stage.tap(...HANG_UP);
  await reader.stage.frames(3);
  expect(reader.stage.sees('A long line. '.repeat(9).trim())).toBe(true);
  await reader.stage.tap(...HANG_UP);
  await reader.stage.until(() => reader.stage.sees('Hello?'));
});

it('speech comes back after a performance, which has the screen to itself', async () => {
  const { work, fox, call } = story();
  call.tells(fox.says('Look at this.'), preset(PHOTO), fox.says('Well?'), preset(PHOTO), 'It was the moon.');
  reader = await openWork(work);
  await reader.tap();
  const { stage } = reader;
  await stage.tap(540, 900);
  await stage.wait(1500);
  expect(stage.texts()).toEqual(['Fox', 'Calling']);
  await reader.next();
  expect([reader.line(), stage.sees('Well?')]).toEqual(['Well?', true]);
});

it('a linked chapter may be a call from somebody else', async () => {
  const { work, fox, owl, call } = story();
  const other = work.child('Other', {
    mode: 'phone',
    look: { roles: [{ role_id: owl.id }], tip_text: 'Ringing' },
  });
  call.tells(fox.says('One moment.'), goTo(other, { keepsScreen: true }), fox.says('Here I am.'));
  other.tells(owl.says('Post office.'));
  reader = await openWork(work);
  const callers: string[][] = [];
  for (let i = 0; i < 3; i++) {
    await reader.tap();
    await reader.stage.wait(500);
    callers.push(reader.stage.texts().slice(0, 2));
  }
  expect(callers).toEqual([
    ['Fox', 'Calling'],
    ['Owl', 'Ringing'],
    ['Fox', 'Calling'],
  ]);
});

it('a linked chapter that begins with a picture leaves the last line below it, as a load does', async () => {
  const { work, fox, call } = story();
  const photo = work.child('Photo', { mode: 'phone', look: call.settings.look });
  call.tells(fox.says('Look.'), goTo(photo, { keepsScreen: true }));
  photo.tells(illustration(work.illustration('fox.svg')), fox.says('Well?'));
  reader = await openWork(work);
  for (let taps = 0; taps < 2; taps++) await reader.tap();
  const lines = [reader.stage.texts()];
  await reader.bookmark(0);
  await reader.openBookmark(0);
  lines.push(reader.stage.texts());
  expect(lines).toEqual(Array(2).fill(['Fox', 'Calling', 'Fox', 'Look.']));
});

it('who is calling makes room for many options, also after a load', async () => {
  const { work, fox, call } = story();
  const many = Object.fromEntries(['One', 'Two', 'Three', 'Four', 'Five', 'Six'].map(title => [title, []]));
  call.tells(fox.says('Which one?'), choice(many), fox.says('Good.'));
  reader = await openWork(work);
  const { stage } = reader;
  await reader.tap();
  expect(stage.sees('Calling')).toBe(true);
  await reader.tap();
  await stage.until(() => !stage.sees('Calling'));
  await reader.bookmark(1);
  await reader.openBookmark(1);
  await stage.until(() => stage.sees('Six') && !stage.sees('Calling'));
  await reader.choose('Six');
  await stage.until(() => stage.sees('Calling'));
});

describe('its view', () => {
  const view = () => reader.core.cmdMgr.viewMgr as PhoneView;
  const node = () => reader.core.currentSid;

  /** Reads so many lines of a call; answers their nodes. */
  async function readOn(lines: number): Promise<string[]> {
    const { work, fox, call } = story();
    const ann = work.role('Ann', { stands: 'main', picture: work.figure('xiaoman.svg') });
    const sky = work.background('sky.svg');
    call.tells(
      fox.says('One.'),
      background(sky),
      ann.says('Two.'),
      fox.says('Three.'),
      choice({ A: [], B: [] }),
    );
    reader = await openWork(work);
    const nodes: string[] = [];
    while (nodes.length < lines) {
      await reader.tap();
      nodes.push(node());
    }
    return nodes;
  }

  it('puts back what it has kept itself, as older saves want it', async () => {
    const [, second] = await readOn(2);
    const { stage } = reader;
    const kept = view().save();
    expect(kept).toMatchObject({ version: 3, bg: second, talkView: { box: { text: 'Two.' } } });
    await reader.bookmark(1);
    await reader.openBookmark(1);
    let isBack = false;
    const restored = view().restore({ curSid: second, viewMgr: kept } as never, false, () => {
      isBack = true;
    });
    await stage.until(() => isBack);
    await stage.wait(500);
    expect([await restored, node(), stage.texts()]).toEqual([
      false,
      second,
      ['Fox', 'Calling', 'Ann', 'Two.'],
    ]);
    await reader.tap();
    expect(reader.line()).toBe('Three.');
  });

  it('shows key frames as small pictures', async () => {
    const [, , third] = await readOn(3);
    const { stage } = reader;
    view().renderRestore(reader.core.decodeCoreData!.restore(third)!);
    await stage.wait(1000);
    expect(stage.texts().slice(2)).toEqual(['Fox', 'Three.']);
  });
});
