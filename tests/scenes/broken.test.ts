/*
 * Opens scenes that each have something wrong and checks that the reader can still leave them. The
 * scenes are built while the module loads, all in one work, because beforeAll opens that work once
 * for every visit. visit shows a scene, taps its way out and gathers what goes to the console,
 * which the first table of cases compares with a pattern. The last group builds a small work of
 * its own for each test, puts careless records beside a sound scene and reads past them.
 */
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import type { SceneEntry } from '../../src/engine/corePack/file/systemDocument';
import { EventConfig } from '../../src/systemPack/eventManager/EventConfig';
import { repeat, repeatForever } from '../../works/writer/flow';
import { closeScene, type Scene } from '../../works/writer/Scene';
import { openScene } from '../../works/writer/scenery';
import { sceneEvent } from '../../works/writer/sceneScript';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { label, list, picture, place, Widget } from '../../works/writer/widgets';
import { openWork, publishedFiles, type WorkReader } from '../kit/WorkReader';

/** Milliseconds until a loop without an end is left. */
const PATIENCE = 12_000;

let reader: WorkReader;
/** What the author finds in the console. */
let told: string[];

const work = new Work('Broken');
work.chapter('Start').tells('Once.');

const torn = work.showcase('Torn', { w: 100, h: 100 });
const { entry: tornEntry } = torn.shows(label('?'));
// Works on a copy with another content, so the record read above stays as it was. Only the
// showcase's own entry now gives the unreadable one.
Object.defineProperty(torn, 'entry', { value: { ...tornEntry, content: '%' } });

const circle = work.routine('Circle');
// The call stands in the routine's own body, so one call from a scene is enough to go round
// without end.
circle.does(circle.call());

/** A scene with something wrong in it, and a way out. */
function scene(tell: (scene: Scene) => unknown, spoil: (entry: SceneEntry) => void = () => {}): Scene {
  // The order matters: the way out is added after what the case tells, and the entry is read after
  // both, so spoil finds the complete record. Cases that pop the last event list count on "Leave"
  // being shown last. Fixing the entry as a property makes later reads give this same spoilt
  // object.
  const broken = work.scene('Broken');
  tell(broken);
  broken.shows(label('Leave', { x: 100, y: 900, tapped: [closeScene()] }));
  const { entry } = broken;
  spoil(entry);
  Object.defineProperty(broken, 'entry', { value: entry });
  return broken;
}

/**
 * Builds the widget directly, so that tags and attributes can be wrong in ways the helpers for
 * widgets wouldn't write.
 */
const shows = (tag: string, attributes = {}, ...children: Widget[]) =>
  scene(broken => broken.shows(new Widget(tag, {}, attributes, children)));
/**
 * In the expected lines these scripts are called "init", and those of prepares "awake".
 */
const begins = (...script: Part[]) => scene(broken => broken.begins(...script));
const prepares = (...script: Part[]) => scene(broken => broken.prepares(...script));
/** Whatever it does, the taps that follow have their turn. */
const taps = (...tapped: Part[]) => scene(broken => broken.shows(shade, label('Tap', { tapped })));
/**
 * Changes only what is inside scene_code. A case that takes away scene_code itself has to call
 * scene directly.
 */
const spoilt = (spoil: (code: SceneEntry['scene_code']) => void) =>
  scene(
    () => {},
    ({ scene_code }) => spoil(scene_code),
  );
/** Covers the way out, as it's meant to. */
const SHADE = 6005;
/** After so many rounds what doubles with each would have ended the page. */
const MANY = 40;
/**
 * Belongs to the story, not to one scene, so its rows could outlast a visit. Scenes that show its
 * rows clear it before they fill it.
 */
const bag = work.list();

// Showcases that stand within themselves, by their layout and as the rows of a list.
const mirror = work.showcase('Mirror', { w: 100, h: 100 });
// Two placements in each mirror double the number at every level: 2, 4, 8 and so on.
mirror.shows(label('(mirror)'), place(mirror, []), place(mirror, []));
const tray = work.showcase('Tray', { w: 100, h: 100 });
tray.shows(label('(tray)'), list(bag, tray, { w: 100, h: 100 }));

/**
 * taps reads this only when it is called, so it must stand above the table of cases, where the
 * first calls are.
 */
const shade = new Widget('ImgView', {}, { src: '' });
/** Names no widget. */
const lost = label('');
const gone = { code: 999 } as Scene;

/** As other tools write layouts. */
function indent({ ui }: SceneEntry['scene_code']): void {
  // The content is base64 around URI-encoded text. Both layers are taken off here and put back in
  // reverse order below.
  const layout = decodeURIComponent(Buffer.from(ui.content!, 'base64').toString());
  const text = layout.replaceAll('><', '>\n  <!-- here --> <');
  ui.content = Buffer.from(encodeURIComponent(text)).toString('base64');
}

/**
 * Each pattern is held against all console lines of a visit, joined by line breaks. As a dot
 * doesn't match a line break, /Ghost.*scene \d+/ wants both parts in one line, and /^$/ wants
 * nothing told at all.
 */
const cases: [what: string, broken: Scene, line: RegExp][] = [
  ['a widget of no known kind', shows('Hologram', {}, label('in it')), /Hologram.*scene \d+/],
  ['a layout that can’t be read', spoilt(code => (code.ui.content = '%')), /layout.*scene \d+/],
  ['blanks and comments between its widgets', spoilt(indent), /^$/],
  [
    'no layout',
    spoilt(code => Object.assign(code, { ui: undefined })),
    /nothing in the scene leads on.*scene \d+/,
  ],
  [
    'nothing but its code',
    scene(
      () => {},
      entry => Object.assign(entry, { scene_code: undefined }),
    ),
    /不存在.* \d+/,
  ],
  [
    'a placement without its showcase',
    shows('Include', { type: 'ShopWin', typeId: 'Ghost' }),
    /Ghost.*scene \d+/,
  ],
  ['a showcase that can’t be read', shows('Include', { type: 'ShopWin', typeId: 'Torn' }), /Torn.*scene \d+/],
  ['a list of nothing', shows('ListView', { data: '[' }), /ListView/],
  ['a picture that the work lacks', shows('ImgView', { src: 'bgImg_99' }), /bgImg_99.*scene \d+/],
  ['a button without a picture', shows('Button', { text: 'x' }), /^$/],
  [
    'an event that nobody knows',
    begins(sceneEvent(9999 as never, 'odd')),
    /9999.*scene \d+, init, event 1\)/,
  ],
  ['a call of no function', begins(sceneEvent(6030, 'call', { functionIndex: 99 })), /函数 99.*event 1\)/],
  ['a call of no event list', begins(sceneEvent(6031, 'call', { id: 99 })), /事件 99.*event 1\)/],
  ['a change of no widget', begins(lost.change('x', 1)), /widget "".*event 1\)/],
  ['a scene that isn’t there', begins(openScene(gone)), /不存在.* 999 \(scene \d+, init, event 1\)/],
  ['a value that nothing can be stored in', begins(sceneEvent(6050, 'clear', { target: 'odd' })), /^$/],
  ['an endless loop before it can be seen', prepares(repeatForever([])), /never ends.*awake, event 1/],
  ['an endless loop once it can be seen', begins(repeatForever([])), /^$/],
  ['a function that calls itself', prepares(circle.call()), /without end.*awake/],
  [
    'a list that takes itself in',
    scene(broken => {
      // A list that doubles in each of 40 rounds would grow by a factor of 2^40, more than a
      // trillion, so the push must be refused at some point.
      const own = broken.list();
      broken.begins(own.push(bag), repeat(MANY, [own.push(own)]));
    }),
    /"this.list-0" would grow too large.*init, event/,
  ],
  [
    'a list of the story that takes itself in',
    begins(repeat(MANY, [bag.insert(bag, 1), bag.push(bag)]), bag.clear()),
    /"root.list-0" would grow too large/,
  ],
  [
    'a text that takes itself in',
    scene(broken => {
      // Target and added text are the same variable. "word " has 5 characters, so there would be
      // 10 after one round and 5,242,880 after twenty.
      const own = broken.text();
      const operand = { c_type: 16, key: own.path };
      const double = sceneEvent(6042, 'set_string', { key: 0, var_operate: operand, var_operated: operand });
      broken.shows(label(`${own}`)).begins(own.set('word '), repeat(MANY, [double]));
    }),
    /"this.str-0" would grow too large/,
  ],
  [
    'a text that names itself again and again',
    scene(broken => {
      // The text holds 40 references to itself. Filling them in once gives 1,600 references, and a
      // second time 64,000, although the stored text is short.
      const own = broken.text();
      broken.shows(label(`${own}`)).begins(own.set(`word ${own}`.repeat(MANY)));
    }),
    /scene \d+: .*too long/,
  ],
  [
    'a value that leads to itself twice',
    scene(broken => {
      // The path of this value asks for the parts a and b of the list's first item, which is the
      // value itself. Each look-up therefore starts two more.
      const own = broken.list();
      const itself = { sourceKey: `${own.path}-0.#v{${own.path}-0.a}#v{${own.path}-0.b}` };
      const take = sceneEvent(6045, 'list_push', { target: own.path, obj: { c_value: itself } });
      broken.shows(label(`${own.part('0.a')}`)).begins(take, own.countInto(broken.number()));
    }),
    /without end/,
  ],
  [
    'a showcase that holds itself',
    scene(broken => broken.shows(place(mirror, []))),
    /"Mirror" stands within itself/,
  ],
  [
    'a list whose rows hold it',
    scene(broken => {
      // The bag gets three rows, and each row is a tray that lists the same bag: 3 trays, then 9,
      // then 27. The rows are made in prepares so that they exist when the list is first shown.
      const one = broken.number();
      const rows = [one.set(1), bag.clear(), bag.push(one), bag.push(one), bag.push(one)];
      broken.prepares(...rows).shows(list(bag, tray, { w: 100, h: 100 }));
    }),
    /"Tray" stands within itself/,
  ],
  ['a way into itself', scene(broken => broken.begins(openScene(broken))), /open each other without end/],
  [
    'a tap that never ends',
    scene(broken => broken.shows(label('Tap', { tapped: [repeatForever([])] }))),
    /never ends.*tap1, event 1/,
  ],
  [
    'a tap that draws a bar of no kind',
    taps(sceneEvent(6011, 'draw', { sourceType: 7, topSource: 'a' })),
    /^$/,
  ],
  ['a tap that shows no other picture', taps(shade.change('src', undefined as never)), /^$/],
  [
    'no way out',
    scene(
      () => {},
      ({ scene_code }) => Object.assign(scene_code, { event_lib: [] }),
    ),
    /nothing in the scene leads on/,
  ],
  [
    'a way out that is hidden',
    scene(
      broken => broken.shows(label('Hidden', { isHidden: true, tapped: [closeScene()] })),
      ({ scene_code }) => scene_code.event_lib!.pop(),
    ),
    /nothing in the scene leads on/,
  ],
  [
    'rows that aren’t there, and no way out',
    scene(
      broken => {
        // Takes a well-formed list apart to change only childItem, to a name that no showcase has.
        // The bag gets one row, so there is something to draw that can't be drawn.
        const { settings, attributes } = list(bag, tray, { w: 100, h: 100 });
        broken.prepares(bag.clear(), bag.push(broken.number()));
        broken.shows(new Widget('ListView', settings, { ...attributes, childItem: 'Ghost' }));
      },
      ({ scene_code }) => scene_code.event_lib!.pop(),
    ),
    /nothing in the scene leads on/,
  ],
];

/** What careless hands and tools leave in the places of a scene's record. */
const NOTHINGS = [null, 'x', 3, {}];
/**
 * Each member is a whole script with a single event, broken one level deeper than the one before:
 * no event, no cmd_event, an empty cmd_event, and a code without argv.
 */
const EVENTS = [[null], [{}], [{ cmd_event: null }], [{ cmd_event: { code: 6020 } }]];
const CONDITIONS = [[{ cmd_event: { code: 6080, argv: { data: [null] } } }]];
/**
 * The keys are paths inside scene_code, and each value makes a scene of its own: "ui" gives six,
 * "scripts.scripts_init" nine.
 */
const slips: Record<string, unknown[]> = {
  ui: [...NOTHINGS, { content: null }, { content: 3 }],
  scripts: NOTHINGS,
  'scripts.scripts_before_ui': [...NOTHINGS, ...EVENTS],
  'scripts.scripts_init': [...NOTHINGS, ...EVENTS, ...CONDITIONS],
  'scripts.scripts_update': [...NOTHINGS, ...EVENTS],
  event_lib: [...NOTHINGS, [null], [{}], [{ eventsName: 3 }], [{ eventsName: 'a', a: null }]],
  params: NOTHINGS,
  'params.in_key': NOTHINGS,
  'params.in': [...NOTHINGS, [null]],
  'params.out_key': NOTHINGS,
  variables_area: [...NOTHINGS, { int: null }, { int: { 0: null } }],
  property: NOTHINGS,
};
/**
 * Everything up to the last dot is walked, and the last name is overwritten: "params.in" ends at
 * scene_code.params and sets in. A path without a dot sets a member of scene_code itself. The
 * holder must exist in a fresh entry, because Object.assign throws on undefined.
 */
const careless = Object.entries(slips).flatMap(([path, values]) =>
  values.map(value => {
    const members = path.split('.');
    const last = members.pop()!;
    const broken = spoilt(code => {
      const holder = members.reduce((record, name) => record[name as never], code as object);
      Object.assign(holder, { [last]: value });
    });
    return [path, JSON.stringify(value), broken] as const;
  }),
);

/** Each event as a careless tool may write it. */
const bare = EventConfig.filter(({ code }) => code !== SHADE).map(({ code }) => {
  // Arguments can be empty or absent, and code that copes with one may fail on the other, so each
  // event gets a scene for both.
  const written = [{}, undefined].map(argv =>
    scene(
      () => {},
      ({ scene_code }) => {
        scene_code.scripts!.scripts_init = [{ cmd_event: { code, argv: argv as Record<string, unknown> } }];
      },
    ),
  );
  return [code, written] as const;
});

beforeAll(async () => {
  // All scenes must be in the work by now. From here on console.error writes to told, which has to
  // be a list by the time something is logged; visit sees to that.
  reader = await openWork(work, { drawsOnDemand: true });
  console.error = (...parts: unknown[]) => told.push(parts.join(' '));
});
afterEach(() => reader.engine.SysMainManager.instance.reset());
afterAll(() => reader.close());

/** Opens a scene, and leaves it. */
async function visit({ code }: Scene): Promise<void> {
  // A new list for each visit, so that a pattern can't match what an earlier scene told.
  told = [];
  let isOver = false;
  // Only a call with isFinished exactly true ends the visit; any other call leaves it open.
  const onClosed = (_values?: unknown, _keys?: unknown, isFinished?: boolean) => {
    isOver = isFinished === true;
  };
  // There may be no scene to start, as when its record lacks everything but the code. The visit
  // then still depends on onClosed being called.
  reader.engine.SysMainManager.instance.showScene(0, code, [], [], onClosed)?.init();
  const { stage } = reader;
  await stage.frames(2);
  if (stage.sees('Tap')) await stage.tapText('Tap');
  // One tap may not be enough, since a scene can have opened others that have their own "Leave".
  // Each wait also ends when the scene closes by itself, and its limit leaves time for an endless
  // loop to be given up.
  while (!isOver) {
    await stage.until(() => isOver || stage.sees('Leave'), PATIENCE);
    if (!isOver) await stage.tapText('Leave');
    // Lets the tap take effect before the loop looks again; otherwise it could tap a scene that is
    // already closing.
    await stage.frames(2);
  }
}

it.each(cases)('a scene with %s lets the reader go on', async (_what, broken, line) => {
  await visit(broken);
  expect(told.join('\n')).toMatch(line);
});

// There is no pattern here: the test passes once visit comes to its end.
it.each(careless)('a scene whose %s is %s lets the reader go on', async (_path, _value, broken) => {
  await visit(broken);
});

describe('what is careless and never opened costs no chapter', () => {
  let story: WorkReader;

  afterEach(() => story.close());

  /** A work with one sound scene, and with these records beside it. */
  async function tell(data: object, files: Record<string, unknown> = {}): Promise<void> {
    // Inside this function told is the work, not the list of console lines.
    const told = new Work('Careless', { id: '7' });
    const red = told.background('red.png');
    const counter = told.scene('Counter');
    counter.shows(picture(red), label('Leave', { y: 900, tapped: [closeScene()] }));
    told.chapter('Street').tells('One.', openScene(counter), 'Two.');
    const { systemPackage } = told;
    const merged = Object.entries(data).map(([name, added]) => {
      const own = systemPackage[name as 'scene_lib'];
      // Added lists go in front, so the reader meets the careless records before the sound ones.
      // Anything else replaces the whole library: function_lib: 'x' leaves no functions.
      return [name, Array.isArray(own) && Array.isArray(added) ? [...added, ...own] : added];
    });
    const value = { ...systemPackage, ...Object.fromEntries(merged) };
    // Has to come before publishedFiles, so that the files are made from the merged package.
    Object.defineProperty(told, 'systemPackage', { value });
    const published = publishedFiles(told);
    const map = Object.keys(published).find(name => name.endsWith('/filemap.bin'))!;
    const { file_list } = JSON.parse(String(published[map]));
    // The work's own files are spread last and win over added ones of the same name, so the sound
    // scene keeps its picture.
    const answers = { [map]: JSON.stringify({ file_list: { ...files, ...file_list } }) };
    story = await openWork(told, { drawsOnDemand: true, files: answers });
    // Reaching "Two." shows that the chapter, the sound scene and the way back all work despite
    // the records beside them.
    expect(story.line()).toBe('One.');
    await story.tap();
    await story.stage.tapText('Leave');
    await story.until(() => story.line() === 'Two.');
  }

  // Uses the spoilt scenes again under an index such as "unseen 12", so that none takes the place
  // of the sound scene. The copies leave the entries above unchanged.
  const others = careless.map(([, , { entry }]) => ({ ...entry, index: `unseen ${entry.index}` }));
  const wrong = [null, 3, 'x', {}, [], { index: 1 }, { func_index: 1, scripts: [null] }, { alias: 1 }];

  it.each<[string, object]>([
    ['scenes', { scene_lib: [...wrong, ...others] }],
    ['scenes of the system', { sys_scene_lib: [...wrong, ...others] }],
    ['routines', { function_lib: wrong, sys_function_lib: wrong }],
    ['showcases', { xml_lib: { include_layout: wrong }, sys_xml_lib: { include_layout: 3 } }],
    [
      'constants',
      { constant_lib: [...wrong, { data: 3 }, { data: wrong }], sys_constant_lib: [{ data: [{ data: 3 }] }] },
    ],
    [
      'libraries',
      { function_lib: 'x', xml_lib: null, constant_lib: null, sys_scene_lib: {}, sys_xml_lib: [] },
    ],
  ])('among %s', async (_what, data) => {
    await tell(data);
  });

  it('among the files', async () => {
    const values = [null, 3, 'x', {}, []];
    const kinds = ['bgImg', 'roleImg', 'cg', 'bgMusic', 'bubbleExp', 'logicIcon'];
    const fields = ['image_info_url', 'audio_url', 'attachment', 'details', 'configJson', 'image_style_id'];
    // Each kind gets 5 records that are wrong as a whole and 30 with one wrong field, so six kinds
    // make 210. For example, bgImg_attachment2 is { attachment: 'x' }.
    const files = kinds.flatMap(kind => [
      ...values.map((entry, at) => [`${kind}_${at}`, entry]),
      ...fields.flatMap(field => values.map((value, at) => [`${kind}_${field}${at}`, { [field]: value }])),
    ]);
    files.push(
      ['roleImg_sizes', { details: { f_0_0: 3 } }],
      ['bgMusic_held', { attachment: { audio_url: 3 } }],
    );
    await tell({}, Object.fromEntries(files));
    const { FileMap } = story.engine;
    // The chapter alone would touch few of these files, so each is asked for by name. The answer
    // must be a string whatever its record holds.
    for (const [key] of files) expect(typeof FileMap.instance.getSrc(key as string)).toBe('string');
  });
});

it.each(bare)('event %i without arguments lets the reader go on', async (_code, broken) => {
  // Both scenes are visited in one test, so the reset after each test comes only after the second.
  for (const each of broken) await visit(each);
});
