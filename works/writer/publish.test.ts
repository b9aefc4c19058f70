import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { createCanvas, Image } from '@napi-rs/canvas';
import { strFromU8, unzlibSync } from 'fflate';
import { expect, it } from 'vitest';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import type { ChapterDetail, NodeEntry } from '../../src/engine/corePack/createScript/chapterScript';
import type { FileMapFile } from '../../src/engine/corePack/file/FileMap';
import { OFileListV3 } from '../../src/engine/corePack/file/OFileListV3';
import { tokensOf } from '../../src/engine/root/textMarkup';
import { material } from '../../src/engine/utils/misc';
import { resized } from './drawings';
import { choice, comment, goTo, inARush, onlyIf, pause } from './flow';
import { folderOf, publish } from './publish';
import { music } from './scenery';
import { Work } from './Work';

it('writes each moment with what happens beside it', () => {
  const work = new Work('Snow');
  const coins = work.number('coins');
  const song = work.music('song.mp3');
  const inn = work.chapter('Inn');
  const yard = work.child('Yard');
  const road = work.chapter('Road');
  inn.tells(
    music(song),
    coins.set(3),
    'It snows.',
    pause(1),
    choice({ Pay: onlyIf(coins.atLeast(2), [coins.take(2), 'Thanks.']), Leave: [] }),
    comment('The end of the inn.'),
    goTo(yard),
    goTo(road),
  );
  const files = publish(work);
  const script: ChapterDetail = JSON.parse(files['chapter_1.bin'] as string);
  const codes = script.cmd_sequence_list.map(({ cmd_event, cmd_list }) => [
    cmd_event?.code,
    ...cmd_list!.map(({ code }) => code),
  ]);
  // A jump must not belong to the choice: it would be made before anything that follows an option. And a line makes one.
  expect(codes).toEqual([[112, 301, 120, 704], [105], [100, 701, 118], [100, 118]]);
  const [pay] = script.cmd_sequence_list[1].cmd_event!.argv.data;
  expect([pay.title, pay.conditions.length, pay.sequence_list.length]).toEqual(['Pay', 1, 1]);
  expect(strFromU8(unzlibSync(files['chapter_1_mini.bin'] as Uint8Array))).toBe(files['chapter_1.bin']);
});

it('keeps what was said in a chat before, each message with an id of its own', () => {
  const work = new Work('Neighbours');
  const sun = work.role('Sun');
  const monday = work
    .chapter('Monday', { mode: 'chat' })
    .tells(...inARush(sun.says('Eggs!')), sun.says('Fresh.'));
  work.chapter('Tuesday', { mode: 'chat', earlier: [sun.says('Hello.'), monday] }).tells(sun.says('Eggs?'));
  const script: ChapterDetail = JSON.parse(publish(work)['chapter_2.bin'] as string);
  const lines = [...script.cmd_sequence_list_history!, ...script.cmd_sequence_list];
  const texts = lines.map(({ cmd_event }) => cmd_event!.argv.text);
  expect(texts).toEqual(['Hello.', 'Eggs!#w[0.9]#>', 'Fresh.', 'Eggs?']);
  expect(new Set(lines.map(({ s_id }) => s_id)).size).toBe(4);
});

it('publishes a drawing in all widths', () => {
  const work = new Work('Snow', { material: new URL('../snowyNight/', import.meta.url) });
  work.background('hut.svg');
  const files = publish(work);
  const widths = [1080, 720, 540].map(width => /width="(\d+)"/.exec(String(files[`hut_${width}.svg`]))?.[1]);
  expect(widths).toEqual(['1200', '840', '600']);
});

it.each([1080, 540])('publishes pictures and sounds where players ask for them at width %i', width => {
  const work = new Work('Snow', { material: new URL('../snowyNight/', import.meta.url) });
  const mood = 1;
  const items = [
    work.background('hut.svg'),
    work.figure('fox.svg', 'fox-happy.svg'),
    work.bubble('pushed-letter.svg'),
    work.sound('stamp.mp3'),
  ];
  const files = publish(work);
  const list = new OFileListV3();
  const { file_list = {} }: FileMapFile = JSON.parse(files['filemap.bin'] as string);
  for (const [key, entry] of Object.entries(file_list)) list.addItem(key, { ...entry, isOfficial: true });
  material.resolution = width;
  const folder = `${HTTPURL.CDN_URL}resource/${folderOf(work)}`;
  const asked = items.map(({ key }) => list.getSrc(key, mood).replace(folder, ''));
  material.resolution = 1080;
  expect(asked.filter(name => !files[name])).toEqual([]);
});

it('cuts a face and a bust out of a figure, in each mood', () => {
  const work = new Work('Snow', { material: new URL('../snowyNight/', import.meta.url) });
  const fox = work.figure('fox.svg', 'fox-happy.svg');
  fox.seenCloser({ bust: [140, 340, 540], face: [200, 480, 420] });
  const files = publish(work);
  const { file_list = {} }: FileMapFile = JSON.parse(files['filemap.bin'] as string);
  const list = new OFileListV3();
  list.addItem(fox.key, { ...file_list[fox.key], isOfficial: true });
  const widths = ['f', 'm', 'l'].map(size => {
    const name = list.getSrc(fox.key, 1, size).split('/').at(-1)!;
    expect(name).toContain('fox-happy');
    return /width="(\d+)"/.exec(String(files[name]))?.[1];
  });
  expect(widths).toEqual(['240', '456', '810']);
});

it('cuts them out of paintings, too, and where a figure has its eyes unless the author says so', () => {
  const { width, height } = { width: 405, height: 900 };
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.fillStyle = '#f00';
  context.fillRect(0, 0, width, 420);
  const folder = mkdtempSync(join(tmpdir(), 'figures-'));
  writeFileSync(join(folder, 'mei.png'), canvas.toBuffer('image/png'));
  const head = '<svg xmlns="http://www.w3.org/2000/svg"\n  width="810" height="1800"><rect/></svg>';
  writeFileSync(join(folder, 'ben.svg'), head);
  writeFileSync(
    join(folder, 'ada.svg'),
    head.replace('width="810" height="1800"', 'width="456" height="660"'),
  );
  const work = new Work('Snow', { material: pathToFileURL(`${folder}/`) });
  work.figure('mei.png');
  work.figure('ben.svg');
  work.figure('ada.svg');
  const files = publish(work);
  rmSync(folder, { recursive: true });
  const face = new Image();
  face.src = Buffer.from(files['face-mei_1080.png']);
  expect([face.width, face.height]).toEqual([240, 240]);
  const seen = createCanvas(240, 240).getContext('2d');
  seen.drawImage(face, 0, 0);
  // What is above her chin is red.
  const colourAt = (y: number) => [...seen.getImageData(120, y, 1, 1).data];
  expect([colourAt(60), colourAt(230)]).toEqual([
    [255, 0, 0, 255],
    [0, 0, 0, 0],
  ]);
  expect(files['bust-ben_1080.svg']).toContain('viewBox="75 330 660');
  expect(files['face-ada_1080.svg']).toContain('viewBox="48 130 360');
  expect(files['bust-ada_1080.svg']).toBeUndefined();
});

it('keeps the order of options and every sign of a text, or says how to write them', () => {
  expect(() => choice({ Stay: [], 10: [] })).toThrow("[['10', [...]]");
  const inn = new Work('Snow').chapter('Inn').tells(
    choice([
      ['10', []],
      ['2', []],
    ]),
    'C:\\new',
  );
  const [asked, told] = inn.script.cmd_sequence_list.map(({ cmd_event }) => cmd_event!.argv);
  expect(asked.data.map(({ title }: { title: string }) => title)).toEqual(['10', '2']);
  expect(tokensOf(told.text)).toEqual(['C', ':', '\\\u034f', 'new']);
});

it('asks for the conditions of an ending at the ending itself', () => {
  const work = new Work('Snow');
  const coins = work.number('coins');
  const home = work.ending('Home');
  expect(() => goTo(onlyIf(coins.above(1), home))).toThrow('"Home" belong to the ending itself');
});

it('gives a drawing the size of its viewBox, and keeps all of it where it gets smaller', () => {
  const [alone, whole] = ['viewBox="0 0 300 200"', 'width="300" height="200"'].map(size =>
    resized(`<svg\n  xmlns="http://www.w3.org/2000/svg" ${size}><path d="M0 0"/></svg>`, 0.5),
  );
  for (const drawing of [alone, whole]) {
    const sizes = ['width', 'height', 'viewBox'].map(
      side => new RegExp(`${side}="(.+?)"`).exec(drawing)?.[1],
    );
    expect(sizes).toEqual(['150', '100', '0 0 300 200']);
  }
});

it('takes a text for the one line that follows an option', () => {
  const work = new Work('Snow');
  work.chapter('Inn').tells(choice({ Pay: 'Thanks.', Leave: ['Bye.'] }));
  const script: ChapterDetail = JSON.parse(publish(work)['chapter_1.bin'] as string);
  const options: { sequence_list: NodeEntry[] }[] = script.cmd_sequence_list[0].cmd_event!.argv.data;
  const told = options.map(({ sequence_list }) => sequence_list.map(({ cmd_event }) => cmd_event!.argv.text));
  expect(told).toEqual([['Thanks.'], ['Bye.']]);
});
