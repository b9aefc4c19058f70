import { expect, it, vi } from 'vitest';
import { openStage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { LightningView } from './LightningView';

it('flashes over a view and fades, quickly in fast-forward, with one node for each view', async () => {
  const stage = await openStage();
  const root = new LCanvas('player', 1080, 1920);
  const [view, other] = [new LSprite(), new LSprite()];
  root.addChild(view);
  root.addChild(other);
  const done = vi.fn();
  const flash = (on: LSprite) =>
    LightningView.getInstance().showLightning(on, { color: '#ffffff', time: 500 }, done);

  flash(view);
  const [node] = view.childList;
  expect([node.visible, node.alpha]).toEqual([true, 1]);
  await stage.wait(450);
  expect(done).not.toHaveBeenCalled();
  await stage.wait(100);
  expect([node.visible, done.mock.calls.length]).toEqual([false, 1]);

  NqCommon.isQuickSkip = true;
  flash(view);
  await stage.wait(120);
  NqCommon.isQuickSkip = false;
  expect([view.childList, done.mock.calls.length]).toEqual([[node], 2]);

  flash(other);
  expect([view.childList, other.childList.length]).toEqual([[], 1]);
  root.dispose();
  stage.close();
});
