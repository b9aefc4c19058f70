/*
 * Checks which addresses `SystemRES` lets through and which pictures it asks the host to preload.
 * Each test gets a fresh `SystemRES` on a fake host, while `SceneData`, `upper` and `errAlert` are
 * shared and so are put back after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { blindHost, type FakeHost } from '../../../tests/kit/fakeHost';
import { environment } from '../../engine/config/environment';
import { SALInterface as engine } from '../../engine/sal/SALInterface';
import type { AlertClass } from '../interface/CultivateInterface';
import { PageKind, SceneData } from '../SceneData';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { SystemRES } from './SystemRES';

const ADDRESS = 'https://elsewhere.example/a.png';

let resources: SystemRES;
let host: FakeHost;
const errAlert = vi.fn();

beforeEach(() => {
  host = blindHost();
  SALInterface.init(engine);
  resources = new SystemRES();
  // An empty class will do: it's only checked for being there and handed on to `errAlert`.
  upper.normalAlert = class {} as AlertClass;
  upper.mainManager = { errAlert } as never;
});
afterEach(() => {
  SceneData.plat = 0;
  upper.mainManager = upper.normalAlert = undefined;
  errAlert.mockClear();
  vi.unstubAllGlobals();
});

it('refuses addresses that scenes may not load, and tells authors so', () => {
  const asked: string[] = [];
  const own = `${environment.pictures}dialog/back.png`;
  // As long as no handler is set, an address passes unasked, and undefined becomes the empty text.
  expect([resources.checkURLLegal(ADDRESS), resources.checkURLLegal(undefined)]).toEqual([ADDRESS, '']);
  resources.setCheckUrlLegalHandler(address => {
    asked.push(address);
    return false;
  });
  expect([ADDRESS, '', own].map(address => resources.checkURLLegal(address))).toEqual(['', '', own]);
  expect(errAlert).not.toHaveBeenCalled();
  SceneData.plat = PageKind.PREVIEW;
  resources.checkURLLegal(ADDRESS);
  expect(errAlert).toHaveBeenCalledWith(upper.normalAlert, { title: '非法路径', tipText: ADDRESS });
  upper.normalAlert = undefined;
  resources.checkURLLegal(ADDRESS);
  // The handler was asked once in each of the three rounds, never about the empty address or the
  // package's own. Only the second round told the author: the first wasn't in the preview, and the
  // third had no alert class.
  expect([asked, errAlert.mock.calls.length]).toEqual([[ADDRESS, ADDRESS, ADDRESS], 1]);
});

it('fetches what the host lacks, and calls back when it is there', () => {
  const done = vi.fn();
  // A picture with 0 uses is still held; only -1 means that it has to be fetched.
  const held: Record<string, number> = { 'held.png': 0 };
  vi.spyOn(SALInterface, 'SAL_getTextureUseage').mockImplementation(
    (_canvas, url) => held[url as string] ?? -1,
  );
  const addresses = ['', 'held.png', 'new.png'];
  resources.loadRES(addresses, done);
  // `loadRES` changes the caller's own array, so both lists have lost the empty and the held
  // address.
  expect([addresses, host.last('SAL_preload')[2]]).toEqual([['new.png'], ['new.png']]);
  const report = host.callback('SAL_preload');
  report(0.5);
  expect(done).not.toHaveBeenCalled();
  report(1);
  resources.loadRES(['held.png'], done);
  // One call came with progress 1, the other at once, as nothing was left to fetch.
  expect(done).toHaveBeenCalledTimes(2);
});
