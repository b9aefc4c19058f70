/*
 * Checks the overlay of reading figures from outside: what it counts while hidden, and which
 * messages from the editor's page it obeys. The stubbed window function captures the message
 * listener, so a test calls `listen` with an origin and data in place of a real page. Results are
 * read from the texts on the stage, the layer's `visible` and `NqCommon.isQuickSkip`.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { packageSettings } from '../../../packageSettings';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { CoreMgr } from '../CoreMgr';
import { CoreObserver } from '../CoreObserver';
import { QuickCircle } from '../customUI/QuickCircle';

const EDITOR = 'https://editor.example';

let stage: Stage;
let listen: (message: object) => void;

beforeEach(async () => {
  packageSettings.embeddingOrigin = EDITOR;
  // Must be stubbed before the stage opens, since the layer starts hearing messages in its
  // constructor. The last listener wins, whatever its type.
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
  // Comes after second 30 and before second 100, so those rows show 345 and 345 + 12000 = 12345.
  // The live row ends at 40 + 61 + 1 = 102 seconds.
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
    // Broken JSON, then valid JSON that holds no command: none may throw or show the layer.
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

  it('has the key of fast-forward, which repeats itself', async () => {
    const ring = new QuickCircle();
    const hold = async (keys: object) => {
      for (let at = 0; at < 10; at++) {
        key({ ...keys, keyType: 'keydown' });
        await stage.wait(150);
      }
      return NqCommon.isQuickSkip;
    };
    // An order without key data has to be passed over, as `_press` would fail to take it apart.
    order({ data: { funcName: 'keyBoardEvents' } });
    expect([await hold({ keyCode: 65 }), await hold({ keyCode: 90, ctrlKey: true })]).toEqual([false, false]);
    // The second round also shows that a release lets the key be pressed again.
    for (const end of [{ keyCode: 90, keyType: 'keyup' }, { keyType: 'blur' }]) {
      expect(await hold({ keyCode: 90 })).toBe(true);
      key(end);
      expect(NqCommon.isQuickSkip).toBe(false);
    }
    ring.dispose();
  });
});
