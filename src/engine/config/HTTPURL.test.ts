import { afterEach, describe, expect, it } from 'vitest';
import { HTTPURL } from './HTTPURL';
import { RedirectRequestUrl } from './RedirectRequestUrl';

const builtIn = { ...HTTPURL };

afterEach(() => {
  Object.assign(HTTPURL, builtIn);
  RedirectRequestUrl.instance.dispose();
});

it('every address is whole, and only the one that its service wants so holds a double slash', () => {
  const { CDN_PATH_URL, WORK_DETAILS, ...addresses } = HTTPURL;
  for (const address of Object.values(addresses)) expect(address).toMatch(/^https?:\/\/[^/]+(\/[^/]+)*\/?$/);
  expect(HTTPURL.ADD_INFO).toMatch(/\/apitool\/v2\/web\/gameAccessInfo\/save$/);
  expect(WORK_DETAILS).toContain('/community//v1/');
  expect(CDN_PATH_URL).toBe('resource/v3/project/');
});

describe('the address catalogue', () => {
  it('replaces what it names and leaves everything else', () => {
    const catalogue = RedirectRequestUrl.instance;
    catalogue.initURL({
      nq_cdn_host_name: 'https://cdn.example',
      nq_apimaterial: 'https://material.example',
      apitool_accessFile_save_v2: 'https://save.example/v2',
      apitool_accessFile_getRecentGameAccessInfo_v2: '',
      unknown: 'https://nobody.example',
    });
    catalogue.reset();
    expect(HTTPURL).toEqual({
      ...builtIn,
      CDN_URL: 'https://cdn.example/',
      NQ_MATERIAL_HOST: 'https://material.example/',
      GET_DEFAULT_ROLE: 'https://material.example/api/material/catalog/goods/700570',
      ADD_INFO: 'https://save.example/v2',
    });
  });

  it('is asked anew after it was dropped', () => {
    RedirectRequestUrl.instance.initURL({ nq_api_host_name: 'https://api.example/' });
    RedirectRequestUrl.instance.dispose();
    expect(RedirectRequestUrl.instance.fields.NQ_API).toBe('nq_api_host_name');
    RedirectRequestUrl.instance.initURL(undefined);
    RedirectRequestUrl.instance.reset();
    expect(HTTPURL).toEqual(builtIn);
  });
});
