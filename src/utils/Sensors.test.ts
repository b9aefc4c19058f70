/*
 * Checks which calls reach the analytics client, with the clock, page and client globals stubbed
 * before each test. Nothing runs the provider's script here, so calls stay in a queue on the
 * global client, where the tests read them by operation. The first instance made in a test creates
 * that queue, so it must exist before anything is read.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { base64Encode } from '../../codec/base64';
import { environment } from '../engine/config/environment';
import { Sensors } from './Sensors';

type Kept = [operation: string, values: unknown[]];

const { analytics } = environment;
const defaults = { ...analytics };
let scripts: { src: string; integrity: string }[];

/** The calls that wait for the provider's script. */
function kept(operation: string): unknown[][] {
  const { queue } = (globalThis as unknown as { sensors: { queue: Kept[] } }).sensors;
  return queue.filter(([name]) => name === operation).map(([, values]) => values);
}

beforeEach(() => {
  Object.assign(analytics, defaults);
  scripts = [];
  const page = {
    createElement: () => ({}),
    getElementsByTagName: () => [{ before: (script: (typeof scripts)[0]) => scripts.push(script) }],
  };
  vi.stubGlobal('windowInfo', { document: page });
  vi.stubGlobal('SAL_wallTime', () => 5000);
  vi.stubGlobal('sensors', undefined);
  // With a marker left from an earlier test the loader would return at once, and no queue would be
  // made.
  vi.stubGlobal(analytics.loadMarker, undefined);
});

describe('the provider script', () => {
  it.each([
    ['', 'sha384-x', 0],
    ['https://sdk.example/a.js', '', 0],
    ['http://sdk.example/a.js', 'sha384-x', 0],
    ['https://sdk.example/a.js', 'sha384-x', 1],
  ])('at "%s" with integrity "%s" is loaded %i times', (script, integrity, times) => {
    Object.assign(analytics, { script, integrity });
    new Sensors().init();
    expect(scripts).toHaveLength(times);
    if (times) expect(scripts[0]).toMatchObject({ src: script, integrity });
    // Constructor and init both ask for automatic tracking, and both calls are kept even when the
    // script is refused. The marker holds the loading to one script.
    expect(kept('quick')).toEqual([['autoTrack'], ['autoTrack']]);
  });
});

it('a term is told whether or not loading steps are recorded', () => {
  const sensors = new Sensors();
  sensors.allowed = false;
  sensors.gindex = '7';
  sensors.uploadTerm({ term_name: 'fox', is_open: 1, event_duration: 3000 });
  expect(kept('track').map(([name, properties]) => [name, properties])).toEqual([
    ['item_event', { gindex: '7', gname: '', item_title: 'fox', is_open: 1, event_duration: 3000 }],
  ]);
});

it('loading steps go out in order, then the whole start', () => {
  const sensors = new Sensors();
  const step = {
    event_no: 3,
    is_cache: 0,
    event_duration: 9,
    file_size: -1,
    is_local_load: 0,
    is_new_start: 1,
  };
  // One of these three records counts: null is ignored, and so is a step while recording is off.
  // So get_values stays empty.
  sensors.track('get_filemap', step);
  sensors.track('get_values', null);
  sensors.allowed = false;
  sensors.track('get_values', step);
  expect(sensors.checkCouldUpload()).toBe(true);
  sensors.runSensors(4000);

  const events = kept('track');
  const run = { loading_oneid: sensors.one_id, load_gindex: '', load_gname: '' };
  expect(events).toHaveLength(12);
  // The slice cuts off the third value, a callback.
  expect(events[0].slice(0, 2)).toEqual(['get_workinfo', run]);
  expect(events[2].slice(0, 2)).toEqual(['get_filemap', { ...step, ...run }]);
  // The duration is 5000 - 4000; event_no is a constant that happens to be equal.
  const whole = { event_no: 1000, event_duration: 1000, ...run };
  expect(events[11].slice(0, 2)).toEqual(['loading_event_time', whole]);

  sensors.clearSensor();
  expect(sensors.checkCouldUpload()).toBe(false);
  sensors.runSensors(4000);
  // Clearing removes even the step names, so this run adds just the closing event: 12 + 1.
  expect(kept('track')).toHaveLength(13);
});

it('only the user id of a token is told', () => {
  const sensors = new Sensors();
  sensors.uid = '';
  expect(kept('logout')).toEqual([]);
  sensors.uid = base64Encode('42:fox:key');
  expect([kept('logout'), kept('login')]).toEqual([[[]], [['42']]]);
});
