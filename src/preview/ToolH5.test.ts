/*
 * Plays the embedding page for the bridge. Messages to the page are collected in `sent`, and
 * `receive` is the listener that the bridge registers, called directly with an origin and data of
 * the test's choice. The first group checks which text each request becomes and when nothing may
 * leave; the second checks which incoming messages change the engine's state, and which are
 * dropped with or without a line in the log.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeReader, fakeReader, tokenOf } from '../../tests/kit/fakeReader';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { NqCommon } from '../engine/sal/NqCommon';
import { packageSettings } from '../packageSettings';
import { ToolH5 } from './ToolH5';

const ORIGIN = 'https://stories.example';

let reader: FakeReader;
let sent: unknown[][];
let receive: (message: { origin: string; data: unknown }) => void;
const log = vi.spyOn(console, 'log');
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  reader = fakeReader();
  sent = [];
  log.mockReset().mockImplementation(() => {});
  error.mockReset().mockImplementation(() => {});
  packageSettings.embeddingOrigin = ORIGIN;
  windowInfo.parent = { postMessage: (...args) => void sent.push(args) };
  // Catches the listener instead of registering it, so no real window events are needed. It has to
  // be in place before the bridge is built, as the constructor starts to listen.
  vi.stubGlobal('addEventListener', (_name: string, listener: typeof receive) => {
    receive = listener;
  });
  new ToolH5();
});

afterEach(() => {
  packageSettings.embeddingOrigin = '';
  vi.unstubAllGlobals();
});

/**
 * Goes through JSON as a real message does, so `args` left undefined is missing from the text
 * altogether.
 */
const call = (func: string, args?: unknown, origin = ORIGIN) =>
  receive({ origin, data: JSON.stringify({ func, args }) });

describe('to the embedding page', () => {
  it.each([
    ['actLike', undefined, '{"func":"openLike","args":[]}'],
    ['actFavor', undefined, '{"func":"setFavor","args":[]}'],
    ['openShare', undefined, '{"func":"openShare","args":[]}'],
    ['openReward', undefined, '{"func":"openReward","args":[]}'],
    ['toLogin', undefined, '{"func":"toLogin","args":[]}'],
    ['openEndingComment', undefined, '{"func":"openComments","args":[]}'],
    ['openEndingShare', 'picture', '{"func":"openEndingCardShare","args":["picture"]}'],
    ['openShareEndingView', { screenShot: 'shot' }, '{"func":"openEndingCardShare","args":["shot"]}'],
  ])('%s is a message to its origin alone', (notice, argument, text) => {
    NqCommon.observer.notice(notice, argument);
    expect(sent).toEqual([[text, ORIGIN]]);
    expect(log).toHaveBeenCalledWith(`发送${text}`);
  });

  // Both cases change the surroundings after the bridge was built: page and origin are looked up
  // at each message, not kept from the start.
  it.each([
    ['without a page around the player', () => Object.assign(windowInfo, { parent: globalThis })],
    ['without an origin to trust', () => Object.assign(packageSettings, { embeddingOrigin: '' })],
  ])('%s nothing is sent or logged', (_case, arrange) => {
    arrange();
    NqCommon.observer.notice('actLike');
    expect([sent, log.mock.calls]).toEqual([[], []]);
  });

  it('a player who begins anew asks it once', () => {
    // The second bridge ends the watches of the first. If they stayed, one notice would send two
    // messages.
    new ToolH5();
    NqCommon.observer.notice('actLike');
    expect(sent).toHaveLength(1);
  });

  it('leads to its login page with the words of the notice', () => {
    NqCommon.observer.notice('noLogin', '登录后使用书签功能。');
    expect(reader.alerts[0][1]).toBe('登录后使用书签功能。');
    // Presses the dialog's button; until then nothing has been sent.
    reader.alerts[0][3]();
    expect(sent[0][0]).toBe('{"func":"toLogin","args":[]}');
  });
});

describe('from the embedding page', () => {
  it('sets the state of work, reader and flags', () => {
    call('setWorkInfo', [{ w_name: 'Snow', w_index: 12 }]);
    // An empty name and a missing index change nothing, so 'Snow' and '12' from the first message
    // remain.
    call('setWorkInfo', [{ w_name: '' }]);
    call('setUserInfo', [{ uid: '5', uname: 'fox', token: '' }]);
    call('setLike', [true]);
    expect([ProjectMgr.projectName, ProjectMgr.wIndex]).toEqual(['Snow', '12']);
    expect([UserMgr.userId, UserMgr.userName, NqCommon.bLike]).toEqual(['5', 'fox', true]);
    // The token is made for '6' while the message says '5', and the token wins. With the empty
    // token above, the plain `uid` stood.
    call('setUserInfo', [{ uid: '5', uname: 'fox', token: tokenOf('6') }]);
    expect(UserMgr.userId).toBe('6');
    expect(error).not.toHaveBeenCalled();
  });

  it('ignores other origins and what is no text', () => {
    call('setLike', [true], 'https://other.example');
    // The origin is right, but the data is an object and not text, so it is dropped before any
    // parsing.
    receive({ origin: ORIGIN, data: { func: 'setLike', args: [true] } });
    // This text is valid JSON for null. It names no function, so it ends quietly, without an error
    // in the log.
    receive({ origin: ORIGIN, data: 'null' });
    expect([NqCommon.bLike, error.mock.calls]).toEqual([false, []]);
  });

  // The first three names exist on the bridge but aren't in `offered`; the last is offered but
  // comes without a list of arguments. Each leaves one error and no other trace.
  it.each([
    ['sendMsg', ['text']],
    ['ready', []],
    ['constructor', []],
    ['setLike', undefined],
  ])('drops %s with %j, with a line in the log', (func, args) => {
    call(func, args);
    expect([NqCommon.bLike, sent, error.mock.calls.length]).toEqual([false, [], 1]);
  });

  it('keeps a broken message out of the log: it may hold a login', () => {
    receive({ origin: ORIGIN, data: 'secret' });
    expect(error.mock.calls.flat().join()).not.toContain('secret');
  });
});
