import type { HostElement } from '../../../host/HostApi';
import { FRAME } from '../../../host/time/SteppedClock';
import { Timer } from '../../../src/engine/root/Timer';
import { SALInterface as engine } from '../../../src/engine/sal/SALInterface';
import { SALInterface } from '../../../src/systemPack/sal/SALInterface';
import { SystemViewStatic } from '../../../src/systemPack/tool/SystemViewStatic';

/** A canvas for the markup UI on the host that is there, in Node or in a page; its frames step the engine's clock. */
export function openMarkupCanvas(): HostElement {
  const canvas = engine.SAL_getCanvas('stage', true, windowInfo.width, windowInfo.height);
  SALInterface.init(engine);
  SystemViewStatic.onResize();
  const clock = Timer.instance;
  clock.stop();
  clock.start();
  let time = 0;
  engine.SAL_globalUpdate(canvas, () => {
    time += FRAME;
    clock.update(time);
  });
  return canvas;
}
