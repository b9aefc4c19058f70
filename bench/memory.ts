import { LCanvas } from '../src/engine/root/LCanvas';
import { LSprite } from '../src/engine/root/LSprite';
import { host } from '../src/engine/sal/host';
import { coloredPicture } from '../tests/kit/coloredPicture';
import { openStage } from '../tests/kit/Stage';
import type { Figure } from './Figure';

const FRAMES = 10_000;
const NODES_A_FRAME = 5;
/** Code and caches settle first. */
const WARM_UP = 2_000;
const MEGABYTE = 2 ** 20;

/** Heap in megabytes once everything unused is gone; the benchmark starts Node with a callable collector. */
function usedMemory(): number {
  globalThis.gc!();
  return process.memoryUsage().heapUsed / MEGABYTE;
}

/** How many megabytes 10,000 frames leave behind in which nodes are made, shown and disposed. */
export async function measureMemory(): Promise<Figure[]> {
  const stage = await openStage({ files: { 'leaf.png': coloredPicture('#284', 20, 20) } });
  const root = new LCanvas('stage', windowInfo.width, windowInfo.height);
  let nodes: LSprite[] = [];
  const run = async (frames: number) => {
    for (let frame = 0; frame < frames; frame++) {
      for (const node of nodes) node.dispose();
      nodes = Array.from({ length: NODES_A_FRAME }, (_, at) => {
        const node = new LSprite();
        node.src = 'leaf.png';
        node.x = at / NODES_A_FRAME;
        root.addChild(node);
        host.SAL_addClick(node.container, () => node.dispose());
        return node;
      });
      await stage.frames();
    }
  };
  await run(WARM_UP);
  const before = usedMemory();
  await run(FRAMES);
  const growth = usedMemory() - before;
  stage.close();
  return [
    {
      name: `${FRAMES} frames with nodes made and disposed leave behind`,
      value: growth,
      bound: 0.3,
      unit: ' MB',
    },
  ];
}
