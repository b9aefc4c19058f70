/*
 * Drives `BaseSocket` against a fake `WebSocket` that lists every instance made, so a test can
 * fire a socket's handlers by hand and check what was sent, closed or opened anew.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { BaseSocket } from './BaseSocket';

class FakeSocket {
  static made: FakeSocket[] = [];
  onopen!: (event: unknown) => void;
  onmessage!: (event: unknown) => void;
  onclose!: () => void;
  onerror!: () => void;
  send = vi.fn();
  close = vi.fn();

  constructor(readonly url: string) {
    FakeSocket.made.push(this);
  }
}

beforeEach(() => {
  FakeSocket.made = [];
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

it('texts go out as they are, everything else as JSON', () => {
  const link = new BaseSocket();
  link.init('ws://recorder.example/');
  link.sendData('plain');
  link.sendData({ type: 1 });
  expect(FakeSocket.made[0].send.mock.calls).toEqual([['plain'], ['{"type":1}']]);
});

it('an error opens the same address again, and the old socket no longer counts', () => {
  const link = new BaseSocket();
  link.init('ws://recorder.example/');
  const [first] = FakeSocket.made;
  // Some sockets tell of an error once more when they're closed.
  first.close.mockImplementation(() => first.onerror());
  first.onopen({});
  first.onerror();
  expect(link.isActive).toBe(false);
  const second = FakeSocket.made[1];
  expect([first.close.mock.calls.length, second.url]).toEqual([1, 'ws://recorder.example/']);

  // The late close and error of the first socket come after its successor has opened. Both
  // handlers compare their own socket with the current one, so the link stays active and no third
  // socket is made.
  second.onopen({});
  first.onclose();
  first.onerror();
  expect([link.isActive, FakeSocket.made.length]).toEqual([true, 2]);
  second.onclose();
  expect(link.isActive).toBe(false);
});
