import type { IncomingHttpHeaders } from 'node:http';
import { expect, it } from 'vitest';
import { services } from '../game/services/addresses';
import { environment } from '../src/engine/config/environment';
import { HTTPURL } from '../src/engine/config/HTTPURL';
import { newPlatform } from '../tests/kit/testPlatform';

const PAGE = '/index.html';
const SAVE = HTTPURL.ADD_INFO;
const ORDER = `${HTTPURL.BUY_GOODS}?goods_id=1`;
const PAY = `${HTTPURL.PEL_HOME_URL}pay`;
const SHOT = `http://${services.cloud}/archive/7/1/pic_0.jpeg`;
const CODE = environment.looks.workCode;

const own = { host: 'localhost:8081', 'sec-fetch-site': 'same-origin', 'sec-fetch-dest': 'empty' };
const picture = { ...own, 'sec-fetch-dest': 'image' };
const link = { ...own, 'sec-fetch-dest': 'document' };
const typed = { ...link, 'sec-fetch-site': 'none' };
const elsewhere = { ...own, 'sec-fetch-site': 'cross-site' };

it.each<[string, IncomingHttpHeaders, string[], string[]]>([
  ['programs that are no browsers', {}, [PAGE, SAVE, ORDER, PAY, SHOT, CODE], []],
  ['the player', { ...own, origin: 'http://localhost:8081' }, [PAGE, SAVE, ORDER, SHOT, CODE], []],
  ['the player by number', { ...own, host: '127.0.0.1:80' }, [PAGE, SAVE, ORDER], []],
  ['the player by its long number', { ...own, host: '[::1]' }, [PAGE, SAVE, ORDER], []],
  ['a name that leads here', { ...own, host: 'evil.example:8081' }, [], [PAGE, SAVE, ORDER]],
  ['a name that begins like this machine', { ...own, host: 'localhost.evil.example' }, [], [PAGE, SAVE]],
  ['a page of another site', elsewhere, [PAGE], [SAVE, ORDER, PAY, SHOT]],
  ['one at another port', { ...own, 'sec-fetch-site': 'same-site' }, [PAGE], [SAVE, ORDER]],
  ['a form of an old browser', { host: own.host, origin: 'http://evil.example' }, [PAGE], [SAVE, ORDER]],
  ['a page without a site', { host: own.host, origin: 'null' }, [PAGE], [SAVE, ORDER]],
  ['a picture', picture, [PAGE, SHOT, CODE], [ORDER, PAY]],
  ['a picture of a story', { ...own, accept: 'image/*' }, [PAGE, SHOT, CODE], [ORDER, PAY]],
  ['a sound of a story', { ...own, accept: 'audio/*' }, [PAGE], [ORDER, PAY]],
  ['a film of a story', { ...own, 'sec-fetch-dest': 'video' }, [PAGE], [ORDER, PAY]],
  ['a link', link, [PAGE, PAY], [ORDER, SAVE]],
  ['the line of the address', typed, [PAGE, PAY], [ORDER]],
  ['an editor that shows the page', { ...elsewhere, 'sec-fetch-dest': 'iframe' }, [PAGE], [ORDER, PAY]],
])('%s gets what it may', (_who, headers, answered, refused) => {
  const platform = newPlatform();
  const isRefused = (address: string) => {
    const { pathname, search } = new URL(address, 'http://localhost:8080');
    const method = address === SAVE ? 'POST' : 'GET';
    return platform.refusal(method, pathname + search, headers) !== undefined;
  };
  expect(answered.filter(isRefused)).toEqual([]);
  expect(refused.filter(isRefused)).toEqual(refused);
});
