import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chapter } from '../../../tests/kit/chapters';
import { tokenOf } from '../../../tests/kit/fakeReader';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import type { Stage } from '../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { PlainCore } from '../../../tests/kit/views/PlainCore';
import { ToolMgr } from '../../preview/ToolMgr';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { NetworkMgr } from '../utils/NetworkMgr';
import { CoreMgrFun } from './CoreMgrFun';
import { ScriptDataMgr } from './createScript/ScriptDataMgr';
import { ProjectMgr } from './data/ProjectMgr';
import { UserMgr } from './data/UserMgr';

const { checkUrlLegal, uploadEnd, intervalSave } = CoreMgrFun;

let stage: Stage;
const { saveLoad } = upper;

beforeEach(async () => {
  stage = await openBareStage({ files: { add_opus_node: {} } });
  ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_SUPERVIEW;
});

afterEach(() => {
  UserMgr.clearToken();
  fakeUpper({ saveLoad: saveLoad, systemPack: undefined });
  NqCommon.cmd48JSON = undefined;
  NqCommon.isMPlat = false;
  ScriptDataMgr.dispose();
  closeBareStage(stage);
});

describe('the report of an ending', () => {
  const reports = () => stage.machine.network.requests.filter(({ url }) => url.endsWith('add_opus_node'));

  it("goes out for readers with a login, on the work's page and in the co-operation package", async () => {
    uploadEnd('end', 2);
    UserMgr.token = tokenOf('31');
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    uploadEnd('end', 2);
    await stage.frames();
    expect(reports()).toEqual([]);
    vi.spyOn(ToolMgr, 'GetPlat').mockReturnValue(ToolMgr.PEL_PREVIEW);
    ProjectMgr.wIndex = '77';
    uploadEnd('end', 2);
    uploadEnd('plain');
    vi.restoreAllMocks();
    await stage.frames();
    const [{ method, body }, plain] = reports();
    expect(String(plain.body)).toContain('end_type=0');
    expect([method.toLowerCase(), Object.fromEntries(new URLSearchParams(String(body)))]).toEqual([
      'post',
      { token: tokenOf('31'), uid: '31', opusId: '77', node: 'end', end_type: '2' },
    ]);
  });

  it.each([
    ['without a connection', 0],
    ['behind the login page of a network', 502],
  ])('is sent again until it arrives, and the reader hears nothing of it: %s', async (_case, status) => {
    closeBareStage(stage);
    let isAway = true;
    const arrived = vi.fn();
    stage = await openBareStage({
      answer({ url }) {
        if (!url.endsWith('add_opus_node')) return undefined;
        if (isAway && status) return status;
        if (isAway) throw new Error('no connection');
        arrived();
        return {};
      },
    });
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_SUPERVIEW;
    const announced = vi.fn();
    NetworkMgr.instance.watchErrorRequest(announced);
    UserMgr.token = tokenOf('31');
    uploadEnd('end', 2);
    await stage.wait(30_000);
    isAway = false;
    await stage.wait(120_000);
    NetworkMgr.instance.observe.removeWatch('errorrequest', announced);
    expect([arrived, announced].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  });
});

describe('the interval save', () => {
  const saveIntervalData = vi.fn();

  beforeEach(async () => {
    saveIntervalData.mockClear();
    const record = () => ({ viewData: {} });
    const getScreenShot = async (id: number) => `picture ${id}`;
    fakeUpper({
      saveLoad: {
        getCurrentData: record,
        getScreenShot,
        saveIntervalData,
      } as unknown as typeof saveLoad,
    });
    await CoreMgrFun.useCore(PlainCore, chapter('story', []), false, false);
  });

  const save = async () => {
    intervalSave();
    await stage.frames();
    return saveIntervalData.mock.calls.splice(0).flat();
  };

  it('carries a picture and the open system scenes', async () => {
    expect(await save()).toEqual([{ viewData: { src: 'picture 98' } }]);
    fakeUpper({
      systemPack: {
        isActive: () => true,
        update() {},
        save: () => ['shop'],
      },
    });
    expect(await save()).toEqual([{ viewData: { src: 'picture 98' }, caltivate: ['shop'] }]);
    fakeUpper({ systemPack: undefined });
  });

  it('is made where readers read, and not while the story is held', async () => {
    const pause = CoreMgrFun.parseGameView();
    expect(await save()).toEqual([]);
    CoreMgrFun.resumeGameView(pause);
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    expect(await save()).toEqual([]);
    NqCommon.isMPlat = true;
    expect(await save()).toHaveLength(1);
  });
});

it.each([
  ['https://a.example/door.png', true, true],
  ['https://a.example:81/door.png', true, false],
  ['http://b.example/door.png', true, false],
  ['//a.example/door.png', true, true],
  ['file:///door.png', true, true],
  ['data:image/png;base64,AA//BB', true, true],
  ['pictures/door.png', true, true],
  ['pictures//door.png', true, true],
  ['1_22', true, true],
  ['HTTPS://A.example/door.png', true, true],
  ['https://a.example@b.example/door.png', true, false],
  ['https://a.example.b.example/door.png', true, false],
  ['http:\\\\b.example\\door.png', true, false],
  ['http:b.example/door.png', true, false],
  ['/\\b.example/door.png', true, false],
  ['/\t/b.example/door.png', true, false],
  [' //b.example/door.png', true, false],
  ['//b.example\\@a.example/door.png', true, false],
])('%s may be loaded: %s without a list of hosts, %s with one', (url, before, after) => {
  expect(checkUrlLegal(url)).toBe(before);
  NqCommon.cmd48JSON = { domain: [] };
  expect(checkUrlLegal(url)).toBe(before);
  NqCommon.cmd48JSON = { domain: ['a.example'] };
  expect(checkUrlLegal(url)).toBe(after);
});
