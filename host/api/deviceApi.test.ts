/*
 * Runs the log, advert and message calls against a device built from the given functions, with an
 * array as the machine's log. Answers come on a later turn, so the tests first collect them, then
 * wait for `setImmediate` and compare both the answers and the logged lines.
 */
import { expect, it } from 'vitest';
import type { Host } from '../Host';
import type { Device } from '../Machine';
import { deviceApi } from './deviceApi';

function open(device: Device) {
  const log: string[] = [];
  const machine = { device, log: (line: string) => log.push(line) };
  return { api: deviceApi({ machine } as unknown as Host), log };
}

it('writes a readable line for each value', () => {
  const { api, log } = open({});
  const loop: Record<string, unknown> = {};
  // `JSON.stringify` throws on a record that contains itself, which leads to the `String` fallback
  // and its `[object Object]`.
  loop.self = loop;
  api.SAL_log('plain', ['slow', 3, { a: 1 }], new Error('lost'), undefined, loop);
  expect(log).toEqual(['plain', 'slow 3 {"a":1}', 'Error: lost', 'undefined', '[object Object]']);
});

it('answers an advert by the code of its request, after the call has returned', async () => {
  const { api } = open({ watchAdvert: mark => mark === 'whole' });
  const answers: unknown[] = [];
  const show = (mark: string) =>
    api.SAL_showADVideo(
      (_status, answer) => answers.push(['reward', answer.requestCode]),
      (_status, answer) => answers.push(['fail', answer.requestCode]),
      mark,
    );
  const codes = [show('whole'), show('half')];
  // The caller must hold both codes before an answer can name one of them.
  expect(answers).toEqual([]);
  await new Promise(setImmediate);
  expect(answers).toEqual([
    ['reward', codes[0]],
    ['fail', codes[1]],
  ]);
  expect(codes[0]).not.toBe(codes[1]);
});

it('hands messages to the app and calls back once, also when the app fails', async () => {
  const { api, log } = open({
    message: (type, data) => {
      if (type === 'broken') throw new Error('no app');
      return { type, data };
    },
  });
  // The last two are turned down before the app is asked, `null` because it parses but has no
  // `type`. The broken one is a proper message, so its failure is still called back, with
  // `undefined`.
  const texts = ['{"type":"login","data":{"a":1}}', '{"type":"broken"}', 'no message', 'null'];
  const answers: unknown[][] = texts.map(() => []);
  texts.forEach((text, at) => {
    api.SAL_sendMessage(text, (_status, answer) => answers[at].push(answer));
  });
  await new Promise(setImmediate);
  expect(answers).toEqual([[{ type: 'login', data: { a: 1 } }], [undefined], [], []]);
  expect(log).toEqual([
    'broken failed: Error: no app',
    'not a message to the app: no message',
    'not a message to the app: null',
  ]);
});
