import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { closeBareStage, openBareStage } from '../../../../tests/kit/bareStage';
import type { Stage } from '../../../../tests/kit/Stage';
import { packageSettings } from '../../../packageSettings';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { CoreMgr } from '../CoreMgr';
import { CoreObserver } from '../CoreObserver';

const EDITOR = 'https://editor.example';

let stage: Stage;
let listen: (message: object) => void;

beforeEach(async () => {
  packageSettings.embeddingOrigin = EDITOR;
  vi.stubGlobal('addEventListener', (_type: string, listener: typeof listen) => {
    listen = listener;
  });
  vi.stubGlobal('removeEventListener', () => {});
  stage = await openBareStage();
});

afterEach(() => {
  packageSettings.embeddingOrigin = '';
  closeBareStage(stage);
  vi.unstubAllGlobals();
});

const layer = () => CoreMgr.instance.debugViewLayer!;

it('counts time and characters while it is hidden, with the figures of some moments', async () => {
  const read = (count: number) => PublicWatch.instance.observe.notice(PublicWatch.ADD_TEXT_NUMBER, count);
  read(345);
  await stage.wait(40_000);
  read(12_000);
  await stage.wait(61_000);
  expect(stage.texts()).toEqual([]);
  layer().showDebugger(true);
  await stage.wait(1000);
  expect(stage.texts()).toEqual([
    '阅读时长',
    '阅读字数',
    '102秒(实时)',
    '12345字(实时)',
    '30秒',
    '345字',
    '100秒',
    '12345字',
  ]);
  stage.picture('figures.png');
});

describe('the editor', () => {
  const order = (data: unknown, origin = EDITOR) => listen({ origin, data });
  const key = (data: object) => order(JSON.stringify({ funcName: 'keyBoardEvents', data }));

  it('shows and hides the figures, and nobody else does', () => {
    const toast = vi.fn();
    CoreObserver.instance.watchToast(toast);
    const open = { data: { funcName: 'showTextCountView', data: 'open' } };
    order(open, 'https://other.example');
    order(open, '');
    for (const text of ['{', 'null', '3']) order(text);
    expect(layer().visible).toBe(false);
    order(open);
    expect([layer().visible, toast.mock.calls]).toEqual([
      true,
      [['手机端长按屏幕左上角1.5秒开启统计信息', 4000, '']],
    ]);
    order({ data: { funcName: 'showTextCountView', data: 'close' } });
    expect(layer().visible).toBe(false);
    for (const isShown of [true, false]) {
      key({ ctrlKey: true, keyCode: 84, keyType: 'keydown' });
      expect(layer().visible).toBe(isShown);
    }
  });

  it('has the key of fast-forward', () => {
    const start = vi.spyOn(NqCommon, 'setQuickSkipStart').mockImplementation(() => {});
    const end = vi.spyOn(NqCommon, 'setQuickSkipEnd').mockImplementation(() => {});
    key({ keyCode: 90, keyType: 'keydown' });
    key({ keyCode: 65, keyType: 'keydown' });
    key({ ctrlKey: true, keyCode: 90, keyType: 'keydown' });
    order({ data: { funcName: 'keyBoardEvents' } });
    expect([start.mock.calls.length, end.mock.calls.length]).toEqual([1, 0]);
    key({ keyCode: 90, keyType: 'keyup' });
    key({ keyType: 'blur' });
    expect(end).toHaveBeenCalledTimes(2);
    start.mockRestore();
    end.mockRestore();
  });
});
