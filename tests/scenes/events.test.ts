/*
 * Plays one small scene for each event code that scripts may use, and checks that the event does
 * its work. The `events` table pairs a code's name with a function that writes a script into a
 * scene and returns a proof: a text to be seen on the stage, or a condition on the shown scene.
 * Those functions run while the module loads, because the work has to be complete when `beforeAll`
 * opens it. The tests then show the scenes one at a time in a shared reader and ask for the proof
 * until it holds. A separate test compares the table with `EventConfig`.
 */
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { EventCode } from '../../codec/EventCode';
import { EventConfig } from '../../src/systemPack/eventManager/EventConfig';
import type { SceneManager } from '../../src/systemPack/mainManager/SceneManager';
import type { ImgView } from '../../src/systemPack/middleWidget/picture/ImgView';
import { PageKind } from '../../src/systemPack/SceneData';
import { goTo, leaveLoop, pause, repeat, repeatForever, when } from '../../works/writer/flow';
import { ownedGoods } from '../../works/writer/goods';
import { closeScene, type Scene } from '../../works/writer/Scene';
import { music, openScene, sound } from '../../works/writer/scenery';
import { sceneEvent } from '../../works/writer/sceneScript';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { label, picture, place, Widget } from '../../works/writer/widgets';
import { coloredPicture } from '../kit/coloredPicture';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** What closes the dialog about a purchase. */
const BOUGHT = '确定';
const EDITOR = 'https://editor.example';

/**
 * Taken from `sceneEvent` itself, so the codes in the rows are checked against whatever it
 * accepts.
 */
type Code = Parameters<typeof sceneEvent>[0];
/** What an event leads to: a text on the screen, or something that holds at last. */
type Proof = string | ((scene: SceneManager) => unknown);
/**
 * Writes into the scene at load time. Anything that needs `reader` belongs in the returned
 * function, which is first called inside a test.
 */
type Tell = (scene: Scene) => Proof;

/**
 * Set in `beforeAll`. While the table is being built it is still undefined, so helpers may only
 * read it in functions that run later.
 */
let reader: WorkReader;
/** What the player has told the authoring tool around it. */
const told: { funcName: string; data: { type: string; value: string } }[] = [];

const work = new Work('Events');
const red = work.background('red.png');
const song = work.music('song.mp3');
const bell = work.sound('bell.mp3');
const gong = work.sound('gong.mp3');
const stamp = work.sells('stamp', { price: 1 });
const start = work.chapter('Start');
const river = work.chapter('River');
start.tells('Once.');
river.tells('Cold feet.');

/**
 * The parentheses make an element's text unmistakable: DRAW_LIST counts the texts that equal `(a)`
 * exactly.
 */
const row = work.showcase('Row', { w: 300, h: 80 });
const letter = row.takes(row.text());
row.shows(label(`(${letter})`, { w: 300, h: 80 }));

/**
 * SHOW_SCENE opens this one and takes its answer. It sets 7 before it closes, so the opening scene
 * ends up showing `= 7.`.
 */
const child = work.scene('Child');
const answer = child.gives(child.number());
child.shows(label('Child')).begins(answer.set(7), pause(0.1), closeScene());

const double = work.routine('Double');
const factor = double.takes(double.number());
double.gives(factor);
// `factor` is both what the routine takes and what it gives. With 4 it becomes 8, which is above
// 0, so the return ends the routine before `factor.set(0)`. If the return did nothing, the caller
// would get 0; CALL_FUNCTION and RETURN therefore both depend on it.
double.does(factor.times(2), when(factor.above(0), [sceneEvent(6081, 'return')]), factor.set(0));

const widget = (scene: SceneManager, name: string) => scene.view.getTargetByName(name) as ImgView | undefined;
/**
 * For events that give their widget no name. The scene's own label is there before the script
 * draws, so the drawn widget is expected as the last child.
 */
const latest = ({ view }: SceneManager) => view.childList.at(-1) as ImgView;
/**
 * `String` turns a missing sound into 'undefined', so a proof can ask again and again before
 * anything plays. The rows look for music on channel 0 and for effects on channel 4.
 */
const sounding = (channel: number) =>
  String(reader.engine.AudioMgr.getInstance().audioList[channel].currentAudio?.src);

/** Draws a widget; the script goes on when it's there. */
const draws =
  (code: Code, argv: object, isThere: (scene: SceneManager) => unknown): Tell =>
  scene => {
    // The label is written after the draw event. Seeing 'Gone on.' thus shows that the event let
    // the script continue, and `isThere` shows that it also drew something. Values in `argv` win
    // over the default x and y.
    const end = label('');
    scene.shows(end).begins(sceneEvent(code, 'draw', { x: 100, y: 300, ...argv }), end.write('Gone on.'));
    return shown => reader.stage.sees('Gone on.') && isThere(shown);
  };

/** Changes a value, which the scene shows. */
const leaves =
  (proof: string, tell: (scene: Scene) => [value: unknown, ...script: Part[]]): Tell =>
  scene => {
    // `tell` gets one argument, so a second parameter such as `count = number()` takes its default
    // and makes a fresh variable. The first element it returns is what to show, the rest is the
    // script. The `= ` and the full stop around the value keep 3 apart from 33, which is what the
    // CONTUNUE row would reach if its `add(10)` were not skipped in the three rounds.
    const [value, ...script] = tell(scene);
    scene.shows(label(`= ${value}.`)).begins(...script);
    return `= ${proof}.`;
  };

/** Changes a list, whose elements the scene shows. */
const lists =
  (
    proof: string,
    change: (letters: ReturnType<Scene['list']>, other: ReturnType<Scene['text']>) => Part[],
  ): Tell =>
  scene => {
    // The list starts as a, b before `change` is applied. The proof is spread into its characters,
    // so 'aba' stands for `["a","b","a"]` and an empty proof for `[]`. This works only while each
    // element is a single character.
    const letters = scene.list();
    const [first, second] = [scene.text(), scene.text()];
    const script = [first.set('a'), second.set('b'), letters.fill(first, second), ...change(letters, first)];
    scene.shows(label(`{{${letters.path}}}`)).begins(...script);
    return JSON.stringify([...proof]);
  };

/** Moves a picture of 200 by 100 pixels, which the script doesn't wait for. */
const animates =
  (move: (pic: Widget) => Part, isThere: (pic: ImgView) => boolean): Tell =>
  scene => {
    const pic = picture(red, { x: 100, y: 300 });
    const end = label('');
    scene.shows(pic, end).begins(move(pic), end.write('Gone on.'));
    // Stays true once the script has been seen to go on with the picture still short of its goal.
    // A movement that ends at once, or one that the script waits for, leaves it false, and the row
    // fails although the picture arrives.
    let wasLate = false;
    return shown => {
      const isMoved = isThere(widget(shown, pic.alias)!);
      wasLate ||= !isMoved && reader.stage.sees('Gone on.');
      return wasLate && isMoved;
    };
  };

const runs =
  (proof: Proof, ...script: Part[]): Tell =>
  scene => {
    // Nothing is placed in the scene here; the proof comes from elsewhere, such as the audio list,
    // the messages in `told`, the story's line or a message box.
    scene.begins(...script);
    return proof;
  };

const passes =
  (code: Code, argv: object = {}): Tell =>
  scene => {
    // These events leave nothing to look at in the scene, so the row asks only that the script
    // gets past them.
    const end = label('');
    scene.shows(end).begins(sceneEvent(code, 'pass', { ...argv }), end.write('Gone on.'));
    return 'Gone on.';
  };

/** A showcase that runs an event list of its scene, and has one itself. */
const shelf = work.showcase('Shelf', { w: 300, h: 80 });
const sold = shelf.number();
shelf.shows(label(`sold ${sold}`, { w: 300, h: 80 }));
// Calls out to the scene that holds the showcase. The number 5 is the key that `shelfIn` maps to
// `tap1` there.
shelf.begins(sceneEvent(6032, 'call_back_interface', { id: 5 }));
const { entry } = shelf;
/**
 * An event list of the showcase itself, which nothing in it starts. It runs when a scene calls it
 * from outside and is expected to bring the label to 'sold 1'.
 */
const sell = [
  {
    cmd_event: {
      code: 6041,
      argv: { key: 0, var_operate: sold.operand, var_operated: { c_type: 5, c_value: 1 } },
    },
  },
];
// Adds the list under id 3, the id that CALL_SHOPWIN_EVENT_LIST asks for. The copy is made after
// `shows` and `begins` have been called, so that it includes what they put into the entry.
Object.defineProperty(shelf, 'entry', {
  value: { ...entry, event_lib: [{ id: 3, eventsName: 'sell', sell }] },
});
/**
 * Makes a new widget at each call, since two scenes use the showcase and each needs a placement of
 * its own. Callback 5 leads to `tap1`, a tap script of the surrounding scene.
 */
const shelfIn = () =>
  new Widget(
    'Include',
    { y: 500 },
    { type: 'ShopWin', typeId: shelf.name, interfaceEvents: '{"5":"tap1"}' },
    [],
    shelf,
  );

/** All that scripts of scenes can do. */
const events: [name: keyof typeof EventCode, tell: Tell, taps?: string][] = [
  ['DRAW_PIC', draws(6001, { alias: 'pic', pic: red.key }, scene => widget(scene, 'pic')?.width === 200)],
  ['DRAW_TEXT', draws(6002, { text: 'Tea', size: 40 }, () => reader.stage.sees('Tea'))],
  ['DRAW_ICON_TEXT', draws(6003, { pic: red.key, text: 'Tea', size: 40 }, () => reader.stage.sees('Tea'))],
  [
    'DRAW_BUTTON',
    scene => {
      // The script hangs on an empty label that nobody taps; the drawn button borrows it as
      // `tap1`. The 'Bell' label at 330, 630 lies within the button's picture, 200 by 100 from
      // 300, 600. It has no script and is there so that the test has a text to aim its tap at.
      const rung = label('');
      rung.whenTapped(rung.write('It rings.'));
      const knob = { pic: red.key, x: 300, y: 600, onClickEventScripts: 'tap1' };
      const bell = label('Bell', { x: 330, y: 630 });
      scene.shows(rung, bell).begins(sceneEvent(6004, 'draw_button', knob));
      return 'It rings.';
    },
    'Bell',
  ],
  ['DRAW_SHADOW', draws(6005, { color: '#000000' }, scene => latest(scene).alpha === 0.5)],
  [
    'DRAW_LIST',
    scene => {
      // One variable fills three places, so the proof needs three rows that say `(a)`; a single
      // row, or one drawn twice, doesn't do.
      const letters = scene.list();
      const one = scene.text();
      const look = { w: 300, h: 500, childItem: row.name, orientation: 'vertical' };
      const draw = sceneEvent(6006, 'draw_list', { ...look, data: [letters.path] });
      scene.begins(one.set('a'), letters.fill(one, one, one), draw);
      return () => reader.stage.texts().filter(text => text === '(a)').length === 3;
    },
  ],
  [
    'DRAW_PROGRESS',
    draws(
      6011,
      {
        width: 200,
        height: 40,
        totalNum: 2,
        currentNum: 1,
        sourceType: 1,
        topSource: '#ff0000',
        bottomSource: '#00ff00',
      },
      scene => latest(scene).width === 200,
    ),
  ],
  [
    'MODIFY_ATTRIBUTE',
    scene => {
      const text = label('Before.');
      scene.shows(text).begins(text.write('After.'));
      return 'After.';
    },
  ],
  [
    'RE_DRAW',
    scene => {
      // The text is written while `count` has no value yet, and `count` becomes 3 afterwards. Only
      // the redraw at the end makes the text read it again, so 'Seen 3.' can't appear without that
      // event.
      const count = scene.number();
      const text = label('');
      // "#v" doesn't follow its value.
      const script = [text.change('text', `Seen #v{${count.path}}.`), count.set(3)];
      scene.shows(text).begins(...script, sceneEvent(6008, 're_draw', { mode: 1 }));
      return 'Seen 3.';
    },
  ],
  [
    'SHOP_WIN_UPDATE',
    scene => {
      // The showcase has to be made here, while the table is built, to belong to the work when it
      // is opened. It counts up every 0.1 seconds until the event reaches it after half a second.
      const clock = work.showcase('Clock', { w: 300, h: 80 });
      const ticks = clock.number();
      clock.shows(label(`${ticks} ticks`, { w: 300, h: 80 })).goesOn(ticks.add(1), pause(0.1));
      const placed = place(clock, []);
      scene.shows(placed).begins(pause(0.5), on(6009, placed));
      // Both live on between calls of the proof. Each look at an unchanged text adds one and a new
      // text starts again at 0. More than thirty equal looks mean the clock stands still, as a
      // running one would have changed within that time.
      let [last, frames] = ['', 0];
      return () => {
        const now = reader.stage.texts().find(text => text.endsWith('ticks')) ?? '';
        frames = now === last ? frames + 1 : 0;
        last = now;
        // Once more, and then no more.
        return now && frames > 30;
      };
    },
  ],
  [
    'WAIT',
    scene => {
      // Half a second is thirty looks at sixty a second, and 29 leaves room for one that falls
      // beside it. A pause that is skipped shows 'Waited.' too early and never gathers enough.
      const text = label('');
      scene.shows(text).begins(text.write('Waits.'), pause(0.5), text.write('Waited.'));
      let frames = 0;
      return () => {
        if (reader.stage.sees('Waits.')) frames++;
        return reader.stage.sees('Waited.') && frames >= 29;
      };
    },
  ],
  [
    'SHOW_SCENE',
    leaves('7', scene => {
      const taken = scene.number();
      return [taken, openScene(child, [], [taken])];
    }),
  ],
  [
    'CLOSE_SCENE',
    scene => {
      // The proof is handed the scene that was shown, so it can still ask it about `isDispose`
      // after it has closed.
      scene.begins(pause(0.1), closeScene());
      return shown => shown.isDispose;
    },
  ],
  [
    'CALL_FUNCTION',
    leaves('8', scene => {
      const number = scene.number();
      return [number, number.set(4), double.call([number], [number])];
    }),
  ],
  [
    'RETURN',
    leaves('6', scene => {
      const number = scene.number();
      return [number, number.set(3), double.call([number], [number])];
    }),
  ],
  [
    'CALL_EVENT_LIST',
    leaves('5', scene => {
      const number = scene.number();
      // Nobody taps this label. Its tap script is the scene's only event list, and the script
      // calls it by id 1.
      scene.shows(label('', { tapped: [number.set(5)] }));
      return [number, sceneEvent(6031, 'call_event_list', { id: 1 })];
    }),
  ],
  [
    'CALL_BACK_INTERFACE',
    scene => {
      const called = label('');
      called.whenTapped(called.write('The shelf calls.'));
      scene.shows(called, shelfIn());
      return 'The shelf calls.';
    },
  ],
  [
    'CALL_SHOPWIN_EVENT_LIST',
    scene => {
      const placed = shelfIn();
      scene.shows(label(''), placed).begins(on(6033, placed, { id: 3 }, 'shopwinAlias'));
      return 'sold 1';
    },
  ],
  ['GET_VAR', passes(6040)],
  ['COMPARE_VAR', passes(60411)],
  ['COMMENTS', passes(6086)],
  ['Report', passes(7777)],
  ['SET_VAR', leaves('3', ({ number }, count = number()) => [count, count.set(3)])],
  ['SET_STRING', leaves('tea', ({ text }, drink = text()) => [drink, drink.set('tea')])],
  [
    'SET_OBJ',
    leaves('{"leaf":"green"}', scene => {
      // The copy is shown rather than `drink`, so the row proves two things: that a part of a
      // record can be set, and that a whole record can be copied.
      const [drink, copy] = [scene.record(), scene.record()];
      const leaf = scene.text();
      return [`{{${copy.path}}}`, leaf.set('green'), drink.part('leaf').copy(leaf), copy.copy(drink)];
    }),
  ],
  ['SET_LIST', lists('ab', () => [])],
  ['LIST_PUSH', lists('aba', (letters, first) => [letters.push(first)])],
  ['LIST_POP', lists('b', letters => [letters.pop(0)])],
  ['LIST_INSERT', lists('aab', (letters, first) => [letters.insert(first, 1)])],
  ['LIST_CLEAR', lists('', letters => [sceneEvent(6050, 'list_clear', { target: letters.path })])],
  [
    'SET_LENGTH',
    leaves('2', scene => {
      // `one` is never given a value, yet it takes up two places in the list, and the length
      // counts places.
      const letters = scene.list();
      const [one, length] = [scene.text(), scene.number()];
      const measure = sceneEvent(6048, 'list_len', { target: letters.path, len: length.path });
      return [length, letters.fill(one, one), measure];
    }),
  ],
  [
    'STR_SPLIT',
    leaves(JSON.stringify(['"a', 'b"']), scene => {
      // The expected pieces are `"a` and `b"`: the text is split together with its quotation
      // marks, so they stay on the outer pieces.
      const text = scene.text();
      const pieces = scene.list();
      const split = { target_obj: text.path, separator: ',', result: pieces.path };
      return [`{{${pieces.path}}}`, text.set('a,b'), sceneEvent(6049, 'str_split', split)];
    }),
  ],
  [
    'COMPARE_IF',
    leaves('2', ({ number }, count = number()) => [
      count,
      when(count.above(0), [count.set(1)], [count.set(2)]),
    ]),
  ],
  ['WHILE', leaves('4', ({ number }, count = number()) => [count, repeat(4, [count.add(1)])])],
  [
    'BREAK',
    leaves('1', ({ number }, count = number()) => [count, repeatForever([count.add(1), leaveLoop()])]),
  ],
  [
    'CONTUNUE',
    leaves('3', ({ number }, count = number()) => [
      count,
      repeat(3, [count.add(1), sceneEvent(6085, 'continue'), count.add(10)]),
    ]),
  ],
  [
    'MOVE',
    animates(
      pic => pic.moveTo({ x: 500 }),
      ({ x }) => x === 500,
    ),
  ],
  [
    'ALPHA_ANI',
    animates(
      pic => pic.fadeTo(0.5),
      ({ alpha }) => alpha === 0.5,
    ),
  ],
  [
    'ZOOM_ANI',
    animates(
      pic => pic.zoomTo(2),
      ({ width, x }) => width === 400 && x === 0,
    ),
  ],
  [
    'ROTATE_ANI',
    animates(
      pic => pic.turnTo(90),
      ({ rotate }) => rotate === 90,
    ),
  ],
  ['PLAY_BGM', runs(() => sounding(0).includes('song'), music(song))],
  ['PLAY_EFFECTSOUND', runs(() => sounding(4).includes('bell'), sound(bell))],
  [
    'AUDIO_EFFECT',
    runs(
      () => sounding(4).includes('gong'),
      sceneEvent(1024, 'audio', { state: 1, src: gong.key, volume: 50 }),
    ),
  ],
  ['BUY_GOODS', leaves('1', ({ number }, result = number()) => [result, stamp.buy(result)]), BOUGHT],
  [
    'QUERY_GOODS_INFO',
    scene => {
      // The purchase has to come before the query, and its dialog is closed by the row's tap. The
      // proof is only the beginning of the list, so whatever else an entry says about the goods
      // doesn't matter.
      const owned = scene.list();
      scene.shows(label(`{{${owned.path}}}`)).begins(stamp.buy(scene.number()), ownedGoods(owned));
      return '[{"id":"stamp"';
    },
    BOUGHT,
  ],
  [
    'WATCH_AD',
    scene => {
      // Each of the two scripts writes its own text, so the screen tells which was chosen. Here
      // the second one is expected.
      const outcome = label('');
      const [yes, no] = ['Seen.', 'There is none.'].map(text => [{ cmd_event: outcome.write(text) }]);
      const data = [{ sequence_list: yes }, { sequence_list: no }];
      scene.shows(outcome).begins(sceneEvent(6092, 'watch_ad', { data } as never));
      return 'There is none.';
    },
  ],
  [
    'EVENT_LOG',
    runs(
      () => told.some(({ funcName, data }) => funcName === 'showEventLog' && data.type === '等待事件'),
      sceneEvent(6095, 'event_log', { status: true }),
      pause(0.1),
    ),
  ],
  [
    'PRINT',
    runs(() => told.some(({ data }) => data.value === 'Look.'), sceneEvent(6996, 'print', { key: 'Look.' })),
  ],
  ['MESSAGE_BOX', runs('Look here.', sceneEvent(6999, 'message_box', { key: 'Look here.' }))],
  ['JUMP_STORY', runs(() => reader.line() === 'Cold feet.', goTo(river))],
];

/** An event that names its widget, which has a name only once the scene is written out. */
function on(code: Code, { change }: Widget, argv: object = {}, name = 'alias') {
  // The name is read through a getter, as asking for it now would be too early. `change('', '')`
  // makes an event that is thrown away, just to read the alias from it. The property has to be
  // enumerable, or it would be left out when the event is written as JSON.
  const event = sceneEvent(code, 'on', { ...argv });
  Object.defineProperty(event.argv, name, { enumerable: true, get: () => change('', '').argv.alias });
  return event;
}

/**
 * Here each `tell` runs, once. The tests later find the scene and its proof by the event's name,
 * so a name may stand in the table only once.
 */
const scenes = new Map(
  events.map(([name, tell]) => {
    const scene = work.scene(name);
    return [name, { scene, proof: tell(scene) }] as const;
  }),
);

beforeAll(async () => {
  // The size of the picture counts. DRAW_PIC expects a width of 200, and ZOOM_ANI doubles a
  // picture that lies at x 100: its middle stays at 200, so with a width of 400 it ends at x 0.
  reader = await openWork(work, {
    drawsOnDemand: true,
    files: { 'red.png': coloredPicture('#c33', 200, 100) },
  });
  const { engine } = reader;
  // From here on the setting for EVENT_LOG and PRINT is made: messages to the parent window land
  // in `told`. That list is never emptied, so a row must look for a message that no other row
  // causes.
  engine.SceneData.plat = PageKind.PREVIEW;
  engine.packageSettings.embeddingOrigin = EDITOR;
  windowInfo.parent = { postMessage: message => told.push(message as never) } as typeof windowInfo.parent;
  engine.SystemLog.instance.reciveMsg({ funcName: 'developSwitch', data: 'open' });
});
// The rows share one engine, and a scene left open by one of them would still be there for the
// next.
afterEach(() => reader.engine.SysMainManager.instance.reset());
afterAll(() => reader.close());

it('each event of the language has its row', () => {
  // Both sides are sorted the same way and compared as whole lists, so a missing row fails as
  // surely as one too many.
  const codes = events.map(([name]) => EventCode[name]);
  expect(codes.sort()).toEqual(EventConfig.map(({ code }) => code).sort());
});

// The `tell` of the row is ignored, as it has already run. A row with `taps` first waits for that
// text, since the button or dialog may take a while to appear.
it.each(events)('%s', async (name, _tell, taps) => {
  const { scene, proof } = scenes.get(name)!;
  const { instance } = reader.engine.SysMainManager;
  // The scene is shown directly, without a chapter that opens it, so no row depends on where the
  // story stands.
  const shown = instance.showScene(0, scene.code, [], [])!;
  shown.init();
  if (taps) {
    await reader.until(() => reader.stage.sees(taps));
    await reader.stage.tapText(taps);
  }
  await reader.until(
    () => (typeof proof === 'string' ? reader.stage.sees(proof) : proof(shown as never)),
    3000,
  );
});
