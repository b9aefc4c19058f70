import { afterEach, expect, it } from 'vitest';
import { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

/*
 * A work's files by hand, in forms that the writer of this repository never makes: ids as numbers in one file and as
 * texts in the other, null or nothing where an author has left something out, texts of digits as numbers.
 */

const work = new Work('By hand', { id: '77', version: 1 });
const MODES = [1, 2, 3, 4, 5, 6];
const ENDING = 1007;
const CHILD = 1008;

/** Until a line is there as a whole, in milliseconds. */
const REST = 700;

let reader: WorkReader;
afterEach(() => reader.close());

const line = (s_id: string, text: unknown, more: object = {}, cmd_list: object[] | null = null) => ({
  cmd_list,
  cmd_event: { argv: { status: null, text, ...more }, code: 100, pc_desktop_data: null },
  s_id,
});
/** A child chapter of the same mode goes on in its parent's core. */
const jump = (id: number | string) => ({
  argv: {
    is_plotIndependent: 1,
    is_free_select: null,
    data: [{ conditions: null, sequence_list: [{ argv: { id }, code: 116 }] }],
  },
  code: 118,
});
const chapter = (chapter_id: number | string, chapter_type: number | string, mode: number) => ({
  end_setting: null,
  chapter_expression: { s_id: mode },
  chapter_type,
  chapter_name: chapter_id,
  chapter_id,
});

/** What an author has noted for himself. */
const note = { argv: { text: 1912 }, code: 701 };

/** The chapter of a mode. Of its own fields it has none but the nodes. */
const script = (mode: number) => ({
  cmd_sequence_list: [
    line(`${mode}a`, `Mode ${mode}.`, { role_id: '1' }, [note]),
    line(`${mode}b`, 404, { role_id: 2, image_bean_id: 12 }, [jump(String(CHILD))]),
    { s_id: `${mode}c` },
    {
      s_id: `${mode}d`,
      cmd_event: { code: 105, argv: { data: [{ title: 1912, conditions: null, sequence_list: null }] } },
    },
    ...(mode === 2 ? [{ s_id: '2e', cmd_event: { code: 6020, argv: { sceneCode: 5 } } }] : []),
    line(`${mode}f`, 'On.', {}, [jump(mode === 6 ? ENDING : 1001 + mode)]),
  ],
});

const layout = `<Root><TextView clickEvents='leave' y="600" fontSize="60" text='Leave'/></Root>`;
const scene = {
  ui: { content: Buffer.from(encodeURIComponent(layout)).toString('base64') },
  event_lib: [{ id: 1, leave: [{ cmd_event: { code: 6021 } }] }],
};

const records: Record<string, object> = {
  workinfo: { project_id: 77, works_template_info: { works_uistyle: null, works_play: null } },
  values: { values: null, system_value: null, term_list: null, pc_desktop_data: null },
  filemap: { file_list: {}, pc_desktop_data: null },
  rolelist: {
    roles: [
      { role_id: 1, role_type: '0', role_name: null, role_story: null, image_style_list: null },
      { role_id: '2', role_type: 2, role_name: 7, image_style_list: [{ role_image_name: 'Uniform' }] },
    ],
  },
  chapterinfo: {
    chapter_list: {
      ...Object.fromEntries(
        MODES.map(mode => [`c${mode}`, chapter(1000 + mode, mode === 1 ? '0' : 1, mode)]),
      ),
      end: chapter(String(ENDING), '2', 2),
      child: chapter(CHILD, '3', 1),
    },
  },
  cultivate: { scene_lib: [{ index: '5', scene_code: scene }] },
  ...Object.fromEntries(MODES.map(mode => [`chapter_${1000 + mode}`, script(mode)])),
  [`chapter_${ENDING}`]: { chapter_id: ENDING, cmd_sequence_list: [line('end', 'The end.')] },
  [`chapter_${CHILD}`]: { cmd_sequence_list: [line('child', 'Beside.', { role_id: '2' })] },
};
const files = Object.fromEntries(
  Object.entries(records).map(([name, data]) => [
    `resource/v3/project/77/1/${name}.bin`,
    JSON.stringify(data),
  ]),
);

/** What the reader is told and asked. */
async function read(eachTime?: () => Promise<void>): Promise<string[]> {
  const told: string[] = [];
  while (!reader.hasEnded) {
    await eachTime?.();
    await reader.stage.wait(REST);
    const options = reader.options();
    told.push(options.join() || reader.line() || (reader.isInScene ? 'a scene' : 'a page'));
    await reader.next(options.length > 0 ? 0 : undefined);
  }
  return told;
}

const ASKED = ['404', 'Beside.', '1912'];
const ALL = [
  ...['Mode 1.', ...ASKED, 'On.', 'Mode 2.', ...ASKED, 'a scene', 'On.', 'Mode 3.', ...ASKED, 'On.'],
  ...['Mode 4.', ...ASKED, 'On.', 'Mode 5.', ...ASKED, 'On.'],
  ...['1912', 'a page', 'Beside.', 'a page', 'The end.'],
];

it('is read to its end in all modes', { timeout: 60_000 }, async () => {
  reader = await openWork(work, { files, drawsOnDemand: true, taps: ['Leave'] });
  expect(await read()).toEqual(ALL);
});

it('goes on from saves that have its ids as numbers', { timeout: 60_000 }, async () => {
  reader = await openWork(work, { files, drawsOnDemand: true, taps: ['Leave'] });
  const reload = async () => {
    expect(reader.core.chapterId).toBeTypeOf('string');
    await reader.bookmark(1);
    const { allData } = reader.engine.SaveLoad.instance;
    const save = JSON.stringify(allData[1]);
    allData[1] = JSON.parse(save.replace(/("chapterId\\*":)\\*"(\d+)\\*"/g, '$1$2'));
    await reader.openBookmark(1);
  };
  expect(await read(reload)).toEqual(ALL);
});
