/*
 * Checks that `SystemErrorWatch` passes alerts on only while it's open, and words them by the kind
 * of mistake. The `upper` fields and the watch's instance outlive a test, so all are reset after
 * each one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { packageRoot } from '../../../../tests/kit/scenes/packageRoot';
import { type AlertClass, CErrorType } from '../../interface/CultivateInterface';
import { upper } from '../../upper';
import { SystemErrorWatch } from './SystemErrorWatch';

afterEach(() => {
  upper.mainManager = undefined;
  upper.normalAlert = undefined;
  // The open state belongs to the instance, so the next test starts with a closed watch.
  SystemErrorWatch.instance.dispose();
});

it('shows authors what is missing, each in an alert of its own', () => {
  const errAlert = vi.fn();
  const Alert = class {} as unknown as AlertClass;
  packageRoot({ errAlert });
  upper.normalAlert = Alert;
  const watch = SystemErrorWatch.instance;
  const showMissing = () => watch.show(CErrorType.FUNC_ERROR, { type: '函数', id: 12 });
  showMissing();
  // An alert class is set by now, so only the closed watch holds this one back.
  expect(errAlert).not.toHaveBeenCalled();
  watch.open();
  showMissing();
  watch.show(CErrorType.CREATE_NODE_ERROR, { type: '橱窗', id: 'hat' });
  expect(errAlert.mock.calls).toEqual([
    [Alert, { title: '未找到函数', tipText: '函数编号12' }],
    [Alert, { title: '未找到橱窗控件', tipText: '控件编号hat' }],
  ]);
});
