import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { snowyNight } from '../../works/snowyNight';
import { aside, choice, goTo, notice, offerChapters, repeat } from '../../works/writer/flow';
import { background, foreground, illustration, preset, ScenePart } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { SNOWY_TAPS } from '../kit/snowyTaps';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** Until figures, bands and cameras have come to rest, in milliseconds. */
const REST = 2000;
/** Until a scene that has been played to its end has closed, and the next line stands there. */
const END_OF_SCENE = 6000;
/** Longer than any notice stays, in milliseconds. */
const END_OF_NOTICE = 60_000;
/** What comes and goes by itself: the notice of an ending, with dots that never rest, and the cards of the roles. */
const PASSING = ['即将进入结局', ...snowyNight.roles.flatMap(({ entry }) => entry.role_story?.title || [])];
const FIRST_CAMERA = 7000;
/** The number of a preset that shows a photograph in the foreground. */
const PHOTO = 0;

/** What is on show, once nothing moves. The picture stays there to look at. */
async function screen(reader: WorkReader, name: string): Promise<Buffer> {
  await reader.stage.wait(reader.isInScene ? END_OF_SCENE : REST);
  const isPassing = () => reader.stage.texts().some(text => PASSING.includes(text.replace(/\.+$/, '')));
  if (isPassing()) {
    await reader.until(() => !isPassing(), END_OF_NOTICE);
    await reader.stage.wait(REST);
  }
  // The hand that shows a gesture never rests.
  reader.engine.CoreMgr.instance._WaitOperator?.clearGifs();
  return readFileSync(reader.picture(`loaded/${name}.png`));
}

/** Reads a work with a bookmark at every moment. Answers those that come back with another screen. */
async function changedScreens(work: Work): Promise<string[]> {
  const reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true, taps: SNOWY_TAPS });
  await reader.stage.wait(FIRST_CAMERA);
  const changed: string[] = [];
  let choices = 0;
  try {
    for (let moment = 1; !reader.hasEnded; moment++) {
      const name = `${work.name}-${moment}`;
      const options = reader.options();
      const before = await screen(reader, `${name}-read`);
      await reader.bookmark(1);
      await reader.openBookmark(1);
      const after = await screen(reader, `${name}-loaded`);
      if (!after.equals(before)) changed.push(`${name} ${reader.line()}${reader.options()}`);
      await reader.next(options.length > 0 ? choices++ % options.length : undefined);
    }
  } finally {
    reader.close();
  }
  return changed;
}

/** Two ways on from a line and from a narration. */
function crossroads(): Work {
  const work = new Work('Crossroads', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-happy.svg') });
  const [start, wood, hill] = ['Start', 'Wood', 'Hill'].map(name => work.chapter(name));
  start.tells(
    repeat(2, [fox.says('Which way?'), fox.says('Any.', { mood: 1 })]),
    fox.says('Well?'),
    offerChapters([wood, hill]),
  );
  wood.tells(fox.says('Trees.'), 'The path ends.', offerChapters([start, hill]));
  hill.tells('From up here it looks small.');
  return work;
}

/** A call with all that may come over it, and one from somebody else in its middle. */
function call(): Work {
  const work = new Work('Call', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { picture: work.figure('fox.svg') });
  const mei = work.role('Mei', {
    stands: 'main',
    picture: work.figure('xiaoman.svg', 'xiaoman-smiling.svg'),
  });
  const [hut, sky] = ['hut.svg', 'sky.svg'].map(work.background);
  const letter = work.illustration('letter.svg');
  const from = ({ id }: { id: string }, tip_text: string) => ({ roles: [{ role_id: id }], tip_text });
  const main = work.chapter('Fox', { mode: 'phone', background: hut, look: from(fox, 'Calling…') });
  const second = work.child('Mei', { mode: 'phone', look: from(mei, 'On the other line') });
  main.tells(
    fox.says('Are you asleep?'),
    mei.says('Not yet.', { mood: 1 }),
    choice({ 'Go on': [illustration(letter, 'A letter.'), mei.says('I have it here.')], 'Hang up': [] }),
    illustration(letter),
    preset(PHOTO),
    fox.says('Look outside.'),
    background(sky),
    'Nothing but snow.',
    foreground(work.foreground('snowfall.svg')),
    fox.leaves(),
    fox.says('Wait, somebody else is calling.'),
    goTo(second, { keepsScreen: true }),
    fox.says('I am back.'),
  );
  second.tells('It rings.', mei.says('It is me.'));
  return work;
}

/** A dialogue with a photograph in it, which takes what lay over the speakers along. */
function dialogue(): Work {
  const work = new Work('Dialogue', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const hut = work.background('hut.svg');
  work
    .chapter('Dialogue', { mode: 'bust', background: hut })
    .tells(
      foreground(work.foreground('snowfall.svg')),
      fox.says('Smile!'),
      preset(PHOTO),
      fox.says('Once more?'),
      'Nobody moves.',
      preset(PHOTO),
      choice({ 'Once more': [], Enough: [] }),
    );
  return work;
}

/** A chat with all that may come into it and over it. */
function groupChat(): Work {
  const work = new Work('GroupChat', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('xiaoman-smiling.svg') });
  const letter = work.illustration('letter.svg');
  const hut = work.background('hut.svg');
  const scene = new ScenePart('background');
  const earlier = [fox.says('Long ago.'), notice('Last year'), ann.says('Hello?')];
  const chat = work.chapter('Chat', { mode: 'chat', look: { nav_title: 'Fox' }, earlier });
  const walk = work.child('Walk', { mode: 'chat', look: { nav_title: 'Outside', chat_page_style: 1 } });
  chat.tells(
    notice('Yesterday'),
    fox.says('Have you got home?'),
    ann.says('Yes.', { picture: letter }),
    choice({ 'In the snow?': [ann.says('In the snow.')], 'On foot?': [fox.says('On foot.')] }),
    fox.says('#w[0.2]Wait.#w[0.2] There is somebody.'),
    repeat(2, [fox.says('Knock knock.'), notice('Fox is typing')]),
    scene.scaleTo(120, 0),
    background(hut, { entry: 'direct' }),
    fox.says('At your door.'),
    illustration(letter, 'A letter.'),
    aside('Nobody moves.', 'top'),
    ann.says(''),
    background(work.background('office.svg'), { entry: 'direct' }),
    ann.says('Who is it?'),
    goTo([walk], { keepsScreen: true }),
    choice({ 'I open.': [], 'I stay.': [] }),
    aside('The door creaks.'),
    fox.says(`${'A long story. '.repeat(30)}`),
    ann.says('Good night.'),
    // Fewer options take the place of more.
    choice({ 'Sleep.': [], 'Read.': [], 'Sing.': [], 'Write.': [], 'Call.': [] }),
    choice({ 'Now.': [], 'Later.': [] }),
  );
  walk.tells(fox.says('Come out.'), notice('It snows.'), ann.says('I come.'));
  return work;
}

it.each([snowyNight, crossroads(), call(), dialogue(), groupChat()])(
  'a bookmark shows a work as it was read: $name',
  { timeout: 300_000 },
  async work => {
    expect(await changedScreens(work)).toEqual([]);
  },
);
