import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type AuthorsPage, authorsPage } from '../../../../../tests/kit/authorsPage';
import { type SceneScript, sceneScript } from '../../../../../tests/kit/scenes/sceneScript';
import type { SceneSound } from '../../../../engine/root/AudioMgr';
import { SystemRES } from '../../../assert/SystemRES';
import { SystemAudioManager } from '../../../audio/SystemAudioManager';
import { HTTPURL } from '../../../config';
import type { DebugAlert } from '../../../interface/CultivateInterface';
import { PageKind, SceneData } from '../../../SceneData';
import type { AnyEvent } from '../../EventFactory';
import { AudioBgmEvent } from '../sound/AudioBgmEvent';
import { AudioEffectEvent } from '../sound/AudioEffectEvent';
import { ListInsert } from '../values/ListInsert';
import { ListPop } from '../values/ListPop';
import { ListPush } from '../values/ListPush';
import { SetLength } from '../values/SetLength';
import { SetList } from '../values/SetList';
import { SetObj } from '../values/SetObj';
import { SetString } from '../values/SetString';
import { SetVar } from '../values/SetVar';
import { StrSplit } from '../values/StrSplit';
import { AlertEvent } from './AlertEvent';
import { EventLog } from './EventLog';
import { PrintEvent } from './PrintEvent';

let script: SceneScript;
let page: AuthorsPage;
let alerts: [DebugAlert, () => void][];

beforeEach(() => {
  script = sceneScript();
  alerts = [];
  // Keeps each message with its callback, so that a test decides when the author closes it.
  Object.assign(script.scene, {
    alert: (shown: DebugAlert, onClosed: () => void) => alerts.push([shown, onClosed]),
  });
  page = authorsPage();
  page.send({ funcName: 'developSwitch', data: 'open' });
  // Drops whatever the switch itself has sent, so that the first message a test finds comes from
  // its own script.
  page.messages.length = 0;
  SceneData.plat = PageKind.PREVIEW;
});
afterEach(() => {
  page.close();
  // The platform is static state and would otherwise carry over into later tests.
  SceneData.plat = 0;
});

const target = { c_type: 16, key: 'this.int-0' };
const two = { c_type: 5, c_value: 2 };
/**
 * In the log an element appears as its bare value, {"a":1}, without the c_value around it.
 */
const element = { c_value: { a: 1 } };

// Each row gives an event, its arguments, and the type, name and value of its log line. Events
// differ in the moment they describe: SetString shows its target still at 3, though 2 is assigned,
// while SetObj and ListPop show the result. ListInsert without an index puts the element at 2, the
// end of the list of two.
it.each<[new () => AnyEvent, object, unknown[]]>([
  [
    SetVar,
    { var_operate: target, key: 0, var_operated: two },
    ['变量操作', '', '操作数1 = {\n    系统变量:this.int-0:3\n}\n符号 = 0\n操作数2 = {\n    固定变量:2\n}'],
  ],
  [
    SetString,
    { var_operate: target, key: 4, var_operated: two },
    ['字符串操作', '', '操作数1 = {\n    系统变量:this.int-0:3\n}\n符号 = =\n操作数2 = {\n    固定变量:2\n}'],
  ],
  [
    SetObj,
    { source_obj: 'this.obj-0', target_obj: 'this.obj-1' },
    [
      '对象赋值',
      '',
      '需要被赋值的对象 = 系统变量：this.obj-1:{"b":2}\n赋值对象 = 系统变量：this.obj-0:{"b":2}',
    ],
  ],
  [
    SetList,
    { source_obj: ['this.int-0', 'this.int-0'], target_obj: 'this.list-1' },
    [
      '数组赋值',
      '',
      '需要被赋值的对象 = 系统变量：this.list-1:[3,3]\n赋值对象 = 系统变量：this.int-0,this.int-0:[3,3]',
    ],
  ],
  [ListPush, { target: 'this.list-0', obj: element }, ['数组尾部增加元素', 'this.list-0', '元素={"a":1}']],
  [ListPop, { target: 'this.list-0' }, ['数组删除元素', 'this.list-0', '删除元素索引=1\n删除后赋值=["x"]']],
  [
    ListInsert,
    { target: 'this.list-0', obj: element },
    ['数组插入', 'this.list-0', '插入元素索引=2\n插入\n元素={"a":1}'],
  ],
  [SetLength, { target: 'this.list-0', len: 'this.int-1' }, ['获取目标数组长度', 'this.int-1', '元素长度=2']],
  [
    StrSplit,
    { target_obj: 'this.int-0', separator: ',', howmany: 0, result: 'this.list-1' },
    ['分割字符串', 'this.int-0', '分割符=,\n返回数组长度=0\n返回数组=["3"]'],
  ],
  [
    AudioBgmEvent,
    { state: 2, src: 'x.mp3', volume: 50, time: 1 },
    [
      '播放音乐',
      null,
      `状态 = 暂停\n        资源 = ${HTTPURL.CDN_URL}x.mp3\n        音量 = 50\n        事件 = 1`,
    ],
  ],
])('%o is logged', (event, argv, [type, name, value]) => {
  const { store, run } = script;
  store.setValue('this.int-0', 3);
  store.setValue('this.obj-0', { b: 2 });
  store.setValue('this.list-0', ['x', 'y']);
  expect(run([event, argv])).toBe(true);
  // The same event without the log switched on must stay silent.
  expect(page.messages).toEqual([]);
  // The first run may have changed these variables; SetVar and ListPop write to them, for example,
  // and the expected lines need the starting values.
  store.setValue('this.int-0', 3);
  store.setValue('this.list-0', ['x', 'y']);
  // The switch stands in the same script, so it has to take effect for the very next event.
  run([EventLog, { status: true }], [event, argv]);
  const { data, funcName } = page.messages[0];
  expect([funcName, data]).toEqual(['showEventLog', { type, name, value, code: 1 }]);
});

it('a message holds the script until the author has closed it', () => {
  const { store, run, interpreter } = script;
  store.setValue('this.int-0', 1);
  store.setValue('this.list-0', ['first', 'second']);
  // The second text has a key within a key: this.int-0 is 1, and the whole then leads to "first".
  // In the third, the first key has no value and becomes "null", while the second key stays in the
  // text as it is, because just one is replaced.
  const texts = ['hello', 'x #v{this.list-0-#v{this.int-0}} y', '#v{this.p.in-3} #v{this.int-0}'];
  // False, since the first message already holds the script.
  expect(run(...texts.map((key): [typeof AlertEvent, object] => [AlertEvent, { key }]))).toBe(false);
  // Closing a message lets the next update reach the one after it, so the count grows by one in
  // each round.
  for (const at of [0, 1, 2]) {
    interpreter.onUpdate();
    expect(alerts).toHaveLength(at + 1);
    alerts[at][1]();
  }
  interpreter.onUpdate();
  expect(interpreter.finish).toBe(true);
  expect(alerts.map(([{ nameType, name, value }]) => [nameType, name, value])).toEqual([
    ['常量', '常量', 'hello'],
    ['显示数组元素', '', 'x first y'],
    ['', '', 'null #v{this.int-0}'],
  ]);

  // On another platform both events finish at once: there are still three messages, and nothing
  // was printed.
  SceneData.plat = PageKind.DETAIL;
  expect(run([AlertEvent, { key: 'hello' }], [PrintEvent, { key: 'hello' }])).toBe(true);
  expect([alerts.length, page.messages.length]).toEqual([3, 0]);
});

it('prints references as what they stand for', () => {
  const { store, run } = script;
  // Gives the list a name, which the printed line must carry.
  store.registRootData([], [], { list: { 0: { alias: 'Bag' } } });
  store.setValue('this.obj-0', { hp: { data: 3, annotation: 'health' }, name: 'fox' });
  // A reference to this.obj-0 with an hp of its own, and with a field that its source lacks.
  const own = { sourceKey: 'this.obj-0', hp: 5, more: 1 };
  store.setValue('this.list-0', [own]);
  store.setValue('this.obj-1', own);
  run([PrintEvent, { key: 'Bag: #v{this.list-0}' }], [PrintEvent, { key: '#v{this.obj-1}' }]);
  const lines = page.messages.map(({ data }) => data as { name: string; value: string });
  expect(lines[0]).toMatchObject({ type: 'Bag: #v{this.list-0}', name: 'Bag' });
  // The value is the reference's own 5 instead of the source's 3, but the note "health" comes from
  // the source.
  expect(lines[0].value).toContain('hp : 5 // health');
  // Within a list a reference is shown with the fields of its source, so "more" is left out; one
  // that stands alone keeps it, as the last check shows.
  expect(lines[0].value).not.toContain('more');
  expect(lines[1].value).toContain('more : 1');
});

it('hands sounds to the story, with an address and a volume', () => {
  const sounds: SceneSound[] = [];
  SystemAudioManager.instance.init(sound => sounds.push(sound));
  // The handler has an address for "song" alone; the effect's path is expected behind the CDN
  // address instead.
  SystemRES.instance.setGetResourcePathHandler(key => (key === 'song' ? '//cdn/song.mp3' : ''));
  const { run } = script;
  // The state may be text or a number. A volume of 50 becomes 0.5, and "loud", which is no number,
  // becomes 1. The last event has no state, and its time of 1 makes it a fade-out.
  run(
    [AudioBgmEvent, { state: '1', src: 'song', volume: 50, time: 2 }],
    [AudioEffectEvent, { state: 1, src: 'se/hit.mp3', volume: 'loud' }],
    [AudioEffectEvent, { src: 'se/hit.mp3', time: 1 }],
  );
  const effect = `${HTTPURL.CDN_URL}se/hit.mp3`;
  expect(sounds).toEqual([
    { key: 'play', type: 0, url: '//cdn/song.mp3', volume: 0.5, loop: true, resetPlay: false, time: 2 },
    { key: 'play', type: 4, url: effect, volume: 1, loop: false, resetPlay: true },
    { key: 'fadeStop', type: 4, time: 1 },
  ]);
  vi.unstubAllGlobals();
});
