/*
 * Checks which install page a user agent leads to, with the configured pages swapped for plain
 * names and the navigator stubbed.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { environment } from '../config/environment';
import { ClientCheckUtil } from './ClientCheckUtil';

const pages = environment.installPage;

afterEach(() => {
  environment.installPage = pages;
});

// The lower-case messenger row names an Android device and still gets the iOS page, because the
// messenger is checked before Android.
it.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)', 'ios'],
  ['Mozilla/5.0 (iPad; U; CPU OS 4_3 like Mac OS X)', 'ios'],
  ['Mozilla/5.0 (Linux; Android 14) micromessenger/8', 'ios'],
  ['Mozilla/5.0 (Linux; Android 14)', 'android'],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15)', 'other'],
  ['', 'android'],
])('"%s" is sent to the %s page', (userAgent, page) => {
  environment.installPage = { android: 'android', ios: 'ios', other: 'other' };
  vi.stubGlobal('navigator', { userAgent });
  expect(ClientCheckUtil.getClientJumpUrl()).toBe(page);
});
