/*
 * Checks what the sound events take from their records: volume, fade time and status for music and
 * effects, and the address that is queued for fetching, for voices too. A fake file map turns keys
 * into addresses, and the reader's volume is a shared static that is put back to 80 after each
 * test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { HTTPURL } from '../../../config/HTTPURL';
import { NqCommon } from '../../../sal/NqCommon';
import { PlayBgmVl } from './PlayBgmVl';
import { PlaySeVl } from './PlaySeVl';
import { PlayVoiceVl } from './PlayVoiceVl';

beforeEach(() => {
  // No key gives null and the key gone gives an empty text; neither leads to an asset by itself.
  // Other keys get an address.
  fakeUpper({ fileMap: { getSrc: key => (key ? (key === 'gone' ? '' : `${key}.mp3`) : null) } });
});
afterEach(() => {
  fakeUpper({ fileMap: undefined });
  NqCommon.voiceVolume = 80;
});

// The number 0 is falsy and hands over to the reader's volume, while the text '0' is truthy and is
// parsed to silence. Times lose their fraction before they're multiplied: '1.5' gives 1, then
// 1000.
it.each([
  ['its own volume and fade', { volume: '60', often_index: -1, time: '2' }, 60, 2000],
  ['whole numbers only', { volume: 12.7, often_index: '-1', time: '1.5' }, 12, 1000],
  ['silence, as a text', { volume: '0', often_index: -1, time: '0.5' }, 0, 0],
  ["the reader's volume for 0", { volume: 0, often_index: -1 }, 70, 0],
  ["the reader's volume for a preset", { volume: '60', often_index: 3, time: '' }, 70, 0],
  [
    "the reader's volume and no fade for what is no number",
    { volume: 'x', often_index: -1, time: 'x' },
    70,
    0,
  ],
])('music and effects have %s', (_, settings, vol, time) => {
  // Must be set before the sounds are made, because the constructor copies it into vol.
  NqCommon.voiceVolume = 70;
  for (const Sound of [PlayBgmVl, PlaySeVl]) {
    const sound = new Sound({ code: 301, argv: { res_id: 'song', status: '', ...settings } });
    expect([sound.vol, sound.time, sound.status]).toEqual([vol, time, '']);
  }
});

const voice = (argv: object, pc_desktop_data?: Record<string, unknown>) =>
  new PlayVoiceVl({ code: 303, argv, pc_desktop_data });

it('a sound is found by its address or its key, and fetched ahead', () => {
  const sounds = [
    new PlayBgmVl({ code: 301, argv: { res_id: 'song' } }),
    new PlayBgmVl({ code: 301, argv: { res_id: 'song', bgm_url: 'other.mp3' } }),
    new PlaySeVl({ code: 302, argv: { res_id: '', soundUrl: 'door.mp3' } }),
    new PlaySeVl({ code: 302, argv: { res_id: 'gone' } }),
    voice({ url: 'a.mp3' }, { resId: 'b' }),
    voice({}, { resId: 'b', url: 'c.mp3' }),
    voice({}, { resId: '', url: 'c.mp3' }),
    voice({ res_id: 'song' }),
  ];
  // For voices, argv.url wins over resId, resId wins over the url beside it, and a res_id in argv
  // isn't used.
  const addresses = [
    'song.mp3',
    'other.mp3',
    'door.mp3',
    undefined,
    `${HTTPURL.CDN_URL}a.mp3`,
    'b.mp3',
    `${HTTPURL.CDN_URL}c.mp3`,
    undefined,
  ];
  expect(sounds.map(({ assets }) => assets?.[0])).toEqual(
    addresses.map(value => value && { type: 'sound', value }),
  );
});
