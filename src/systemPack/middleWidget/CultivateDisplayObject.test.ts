/*
 * Runs display nodes on a real stage and checks them from both sides: by what their properties
 * answer, and by the pixels drawn and the taps that arrive. Trees are built from `square` nodes
 * under `root`, with plain nodes as holders between. The stage is new for each test, so no nodes
 * or listeners carry over.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { SALInterface } from '../sal/SALInterface';
import { CultivateDisplayObject } from './CultivateDisplayObject';

let opened: WidgetStage;
let root: CultivateDisplayObject;

beforeEach(async () => {
  opened = await openWidgetStage({ width: 400, height: 800 });
  root = opened.root;
});
afterEach(() => opened.stage.close());

/** A node with a square of 100 pixels in it. */
function square(parent = root): CultivateDisplayObject {
  const node = new CultivateDisplayObject();
  const color = SALInterface.SALColor(255, 0, 0, 255);
  // The graphic goes straight into the node's element and not into `childList`, so it counts as
  // measured content but not as a child.
  SALInterface.SAL_addElement(node.node, SALInterface.SALGraphic(0, [0, 0, 100, 100], color));
  parent.addChild(node);
  return node;
}

/**
 * Four bytes a pixel, in rows of 400, the width of the stage: (12, 0) begins at byte 48. The slice
 * drops the opacity.
 */
const colorAt = (x: number, y: number) => [...opened.stage.pixels().subarray((y * 400 + x) * 4)].slice(0, 3);
const RED = [255, 0, 0];
const BLACK = [0, 0, 0];

describe('CultivateDisplayObject', () => {
  it('takes numbers as texts, and hides what says so', () => {
    const node = square();
    node.x = '12';
    node.y = '';
    node.scale = '2';
    expect([node.x, node.y, node.scaleX, node.width]).toEqual([12, 0, 2, 200]);
    expect(colorAt(12, 0)).toEqual(RED);
    // The empty text hides because `Number('')` is 0, while 'yes' gives NaN, which isn't 0, and
    // shows. The last value hides, which the pixel below relies on.
    const seen = [0, 'yes', '0', '1', '', true, 'false'].map(visible => {
      node.visible = visible;
      return node.visible;
    });
    expect(seen).toEqual([false, true, false, true, false, true, false]);
    expect(colorAt(12, 0)).toEqual(BLACK);
  });

  it('is as large as its content until it has a size, measured again when something in it has moved', () => {
    const holder = new CultivateDisplayObject();
    root.addChild(holder);
    const inner = new CultivateDisplayObject();
    holder.addChild(inner);
    const leaf = square(inner);
    expect(holder.width).toBe(100);
    // The move marks `inner` and then `holder` as stale, so the next reading measures again: 30 +
    // 100.
    leaf.x = 30;
    expect(holder.width).toBe(130);
    holder.width = 50;
    holder.scaleX = -2;
    // The width is 50 times 2, as the sign of the scale doesn't count. No height was given, so it
    // is still measured from the content.
    expect([holder.width, holder.height]).toEqual([100, 100]);
  });

  it('belongs to one parent, and lies on top of those that were added before', () => {
    const [one, other] = [new CultivateDisplayObject(), new CultivateDisplayObject()];
    const child = square(one);
    const sibling = square(one);
    // Adding a child again to its own parent only moves it to the end, without a 'remove' event.
    one.addChild(child);
    expect(one.childList).toEqual([sibling, child]);
    let removals = 0;
    child.addEventListener('remove', () => removals++);
    other.addChild(child);
    one.dispose();
    expect([removals, child.isDispose, sibling.isDispose, other.childList]).toEqual([
      1,
      false,
      true,
      [child],
    ]);
    // The second removal. The child still names `other` as its parent, so adding it back
    // dispatches nothing; disposing `other` brings the third, and disposing it twice changes
    // nothing.
    other.removeChild(child);
    other.addChild(child);
    expect(other.childList).toEqual([child]);
    other.dispose();
    other.dispose();
    expect([removals, child.isDispose, child.childList.length]).toEqual([3, true, 0]);
  });

  it('tells those above of an event, from the inside out', () => {
    const log: unknown[] = [];
    const holder = new CultivateDisplayObject();
    root.addChild(holder);
    const child = square(holder);
    // The listeners are added in another order than the nodes are nested, so the log shows that
    // nesting decides.
    for (const [name, node] of Object.entries({ root, child, holder })) {
      node.addEventListener('select', data => log.push(name, data));
    }
    child.dispatchWith('select', 3);
    expect(log).toEqual(['child', 3, 'holder', 3, 'root', 3]);
  });

  it('lets taps through or stops them, and forgets its listeners', async () => {
    const taps: string[] = [];
    const below = square();
    below.click(() => taps.push('below'));
    const above = square();
    await opened.stage.tap(50, 50);
    // A new node lets taps through until this is set, though `mouseThrough` reads false from the
    // start. The second tap therefore stops here and leaves no entry.
    above.mouseThrough = false;
    await opened.stage.tap(50, 50);
    above.click(() => taps.push('above'));
    await opened.stage.tap(50, 50);
    // The fourth tap now reaches both squares, 'above' first; once the listeners are gone, the
    // fifth reaches only 'below'.
    above.mouseThrough = true;
    await opened.stage.tap(50, 50);
    above.removeAllEvent();
    await opened.stage.tap(50, 50);
    expect(taps).toEqual(['below', 'above', 'above', 'below', 'below']);
  });

  it('shows its children only within its size once it has changed its node, and is still tapped', async () => {
    const tapped = vi.fn();
    const holder = new CultivateDisplayObject();
    holder.click(tapped);
    root.addChild(holder);
    square(holder);
    holder.width = 40;
    holder.height = 100;
    // A size alone cuts nothing off: the square still shows at 60, beyond the width of 40.
    expect(colorAt(60, 50)).toEqual(RED);
    holder.changeNode();
    expect([colorAt(20, 50), colorAt(60, 50)]).toEqual([RED, BLACK]);
    // The listener was added to the former element, so this tap arrives only because `changeNode`
    // registers it on the new one. The tap at 60 falls outside.
    await opened.stage.tap(20, 50);
    await opened.stage.tap(60, 50);
    expect(tapped).toHaveBeenCalledTimes(1);
  });
});
