/*
 * Checks which address `getUrl` gives for each form of portrait address, and whether it warns
 * about it.
 */
import { expect, it, vi } from 'vitest';
import { fakeHost } from '../../../../../tests/kit/fakeHost';
import { HTTPURL } from '../../../config/HTTPURL';
import { HeaderUrlCollector } from './HeaderUrlCollector';

// Each row has the address, the expected result and the number of warnings; an unknown form comes
// back unchanged, a missing one as an empty text.
it.each([
  ['https://pictures/face.png', 'https://pictures/face.png', 0],
  ['resource/face.png', `${HTTPURL.CDN_URL}resource/face.png?`, 0],
  ['//pictures/face.png?w=1', '//pictures/face.png?w=1?timeStamp=7', 0],
  ['face.png', 'face.png', 1],
  [undefined, '', 1],
])('%s is loaded from %s', (address, url, warnings) => {
  // A fixed clock makes the time stamp in the third row predictable.
  fakeHost({ SAL_wallTime: () => 7 });
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(HeaderUrlCollector.getUrl(address)).toBe(url);
  expect(log).toHaveBeenCalledTimes(warnings);
  log.mockRestore();
});
