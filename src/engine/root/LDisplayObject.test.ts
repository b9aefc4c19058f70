/*
 * Checks the display node against a fake host that records every message it gets, mostly by
 * comparing the exact list of messages that a change sends. Each test begins with a new host and
 * screen, builds a small tree, empties the record with `take`, acts, and then compares what was
 * sent with what the node remembers. Ends of animations are played by hand, by calling the
 * callback that the node gave to the host. The order of creation matters throughout, since
 * containers are named by number from 1 in each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { blindHost, type FakeHost } from '../../../tests/kit/fakeHost';
import { LDisplayObject } from './LDisplayObject';
import { Tween } from './Tween';
import { TweenMgr } from './TweenMgr';
import { WindowStatic } from './WindowStatic';

let host: FakeHost;

/**
 * Tests that need another screen or measured sizes call this again, which replaces the host that
 * `beforeEach` made. They must do so before they make nodes.
 */
function start(answers = {}, width = 1080, height = 1920): void {
  host = blindHost(answers, width, height);
  // Comes after the new host, so that scales and margins fit the size just given.
  WindowStatic.reset();
}

/** New nodes, each inside the one before. */
function nested(count: number): LDisplayObject[] {
  // Made from the outside in: the outermost node is `container 1`, its child `container 2`, and so
  // on.
  const nodes = Array.from({ length: count }, () => new LDisplayObject());
  for (let i = 1; i < count; i++) nodes[i - 1].addChild(nodes[i]);
  // Drops the messages of building, so that a test sees just its own.
  host.take();
  return nodes;
}

beforeEach(() => start());
afterEach(() => vi.unstubAllGlobals());

describe('placement', () => {
  it('sends nothing for a new node but its container', () => {
    new LDisplayObject(100, 50);
    expect(host.take()).toEqual([['SALContainer', 100, 50]]);
  });

  // On 1536 by 2048 the scale is 2048 / 1920 = 16/15. A width of 1080 then takes 1152 pixels,
  // which leaves 192 at each side, or 192 / 1536 = 0.125. An offset of 0 still brings that margin,
  // 0.1 + 0.125 = 0.225; only null leaves it out.
  it.each([
    { inner: null, useDiff: true, x: 0.1 },
    { inner: 0, useDiff: true, x: 0.225 },
    { inner: 100, useDiff: true, x: 0.1 + (100 * 16) / 15 / 1536 + 0.125 },
    { inner: 100, useDiff: false, x: 0.1 + (100 * 16) / 15 / 1536 },
  ])('adds the inner offset $inner and, with one, the margin ($useDiff)', ({ inner, useDiff, x }) => {
    start({}, 1536, 2048);
    const node = new LDisplayObject();
    node.innerX = inner;
    node.isUseInnerDiff = useDiff;
    // The two setters above have each sent a position already.
    host.take();
    node.x = 0.1;
    expect(host.take()).toEqual([['SAL_setPosition', 'container 1', expect.closeTo(x, 10), 0]]);
    expect(node.relayX).toBeCloseTo(x, 10);
  });

  it('places a node by its parent: from the far edges and the middle', () => {
    // Every element measures 200 by 300 here. In a parent of 1080 by 960 that leaves 880 and 660
    // pixels free; the distances are fractions of the screen, so these are divided by 1080 and
    // 1920, not by the parent's size.
    start({ SAL_getElementWidth: () => 200, SAL_getElementHeight: () => 300 });
    const [parent, child] = nested(2);
    parent.resizeWidthHeight(1080, 960);
    child.right = 0.1;
    expect(child.x).toBeCloseTo(880 / 1080 - 0.1, 10);
    expect(child.right).toBeCloseTo(0.1, 10);
    child.bottom = 0.2;
    expect(child.y).toBeCloseTo(660 / 1920 - 0.2, 10);
    child.middleLR = 0.05;
    expect(child.x).toBeCloseTo(440 / 1080 + 0.05, 10);
    child.middleTB = 0;
    expect(child.y).toBeCloseTo(330 / 1920, 10);
    expect([child.middleLR, child.middleTB]).toEqual([expect.closeTo(0.05, 10), expect.closeTo(0, 10)]);
  });

  it('answers where a node is on the screen, and its box', () => {
    start({ SAL_getElementWidth: () => 200, SAL_getElementHeight: () => 100 });
    const [top, parent, child] = nested(3);
    top.y = 0.5;
    parent.x = 0.2;
    child.x = 0.1;
    child.innerX = 54;
    // Bare positions only: (0.1 + 0.2) * 1080 = 324. The inner offset of 54 is missing here but
    // counts in `getScreenX`, which adds 54 / 1080 = 0.05 and gets 0.35.
    expect(child.localToGlobal()).toEqual({ x: expect.closeTo(324, 8), y: 960 });
    expect(child.getScreenX()).toBeCloseTo(0.35, 10);
    child.x = 0.5;
    child.setAnchor(0.5, 0);
    child.myScaleY = 2;
    // The anchor shifts the box by half its width, 0.5 * 1080 - 0.5 * 200 = 440, and the second
    // factor doubles the height of 100.
    expect(child.getRange()).toEqual({ x: 440, y: 0, w: 200, h: 200 });
  });

  it('spreads positions by the gathered scale, however often', () => {
    const [parent, child] = nested(2);
    child.x = 0.1;
    child.innerY = 10;
    parent.scale = 2;
    child.scaleX = 3;
    // The second pass must start from the position as given, 0.1 * 2 * 3 = 0.6, and not from the
    // result of the first, which would make it 3.6.
    for (let i = 0; i < 2; i++) parent.reDrawXYScale();
    expect(child.x).toBeCloseTo(0.6, 10);
    expect(child.innerY).toBe(20);
  });
});

describe('properties', () => {
  it('tells a z-index to the host only once there is a parent', () => {
    const parent = new LDisplayObject();
    const child = new LDisplayObject();
    child.zIndex = 3;
    parent.addChild(child);
    expect(host.take('SAL_setElementIndex')).toEqual([]);
    // The same value again: the setter doesn't compare, so this is how to send an index that was
    // set before there was a parent.
    child.zIndex = 3;
    expect(host.take()).toEqual([['SAL_setElementIndex', 'container 1', 'container 2', 3]]);
  });

  it('sends visibility when it changes, and both factors of a scale', () => {
    const [node] = nested(1);
    // Becomes true, which a new node is already, so nothing is sent.
    node.visible = 1;
    node.visible = false;
    node.setVisible(false);
    expect(host.take()).toEqual([['SAL_setElementVisible', 'container 1', false]]);
    node.myScaleX = 0.5;
    node.scale = 2;
    // `scale` sets the vertical factor first and then the horizontal one, with a message for each.
    // Only the last has both: 2 * 0.5 = 1 across and 2 down.
    expect(host.take().at(-1)).toEqual(['SAL_setElementScale', 'container 1', 1, 2]);
  });

  it('turns every descendant', () => {
    const [top, , last] = nested(3);
    top.rotation = 30;
    expect(last.rotation).toBe(30);
    // Each node turns its children before it sends its own angle, so the innermost comes first.
    expect(host.take().map(([, element, angle]) => [element, angle])).toEqual([
      ['container 3', 30],
      ['container 2', 30],
      ['container 1', 30],
    ]);
  });

  it('remembers a size without width or height, but never sends it', () => {
    const [node] = nested(1);
    node.resizeWidthHeight(0, 50);
    expect(node.containerHeight).toBe(50);
    expect(host.take()).toEqual([]);
  });
});

describe('host actions', () => {
  it('keeps the target of a move and a zoom when the host has ended them, of a fade never', () => {
    const [node] = nested(1);
    const done = vi.fn();
    node.moveTo(0.5, 0.25, 300, done);
    expect(host.calls).toEqual([
      ['SALAction', { type: 'moveTo', targetX: 540, targetY: 480, duration: 300 }],
      ['SAL_runAction', 'container 1', expect.objectContaining({ type: 'moveTo' }), expect.any(Function)],
    ]);
    // Until the host reports the end, the node still gives its old position.
    expect(node.x).toBe(0);
    host.callback('SAL_runAction')();
    expect([node.x, node.y]).toEqual([0.5, 0.25]);

    node.scaleXYTo(2, 3, 300, done);
    host.callback('SAL_runAction')();
    expect([node.scaleX, node.scaleY]).toEqual([2, 3]);

    node.fadeTo(0.5, 300, done);
    host.callback('SAL_runAction')();
    expect(node.alpha).toBe(1);
    expect(done).toHaveBeenCalledTimes(3);
    // The targets were written to the fields, past the setters, so nothing repeats what the host
    // has already shown.
    expect(host.take('SAL_setPosition', 'SAL_setElementScale', 'SAL_setElementOpacity')).toEqual([]);
  });

  it('sets the target at once when there is no time, and still runs the action', () => {
    const [node] = nested(1);
    const done = vi.fn();
    node.fadeTo(0.5, 0, done);
    expect(node.alpha).toBe(0.5);
    // The setter's message goes out before the action, and the callback still waits for the host
    // even without any duration.
    expect(host.calls.map(([name]) => name)).toEqual(['SAL_setElementOpacity', 'SALAction', 'SAL_runAction']);
    expect(done).not.toHaveBeenCalled();
    host.callback('SAL_runAction')();
    expect(done).toHaveBeenCalledOnce();
  });

  it('runs groups and sequences of made actions', () => {
    const [node] = nested(1);
    const group = node.getGroup([node.getFadeToAct(0, 100), node.getScaleToAct(2, 100)]);
    node.runActSequence(node.getSequence([group]));
    expect(host.take('SAL_runAction')[0][2]).toEqual({
      type: 'sequence',
      actions: [
        {
          type: 'group',
          actions: [
            { type: 'fadeTo', opacity: 0, duration: 100 },
            { type: 'zoomTo', targetX: 2, targetY: 2, duration: 100 },
          ],
        },
      ],
    });
  });
});

describe('the tree', () => {
  it('takes a child from its former parent', () => {
    const [former, child] = nested(2);
    const parent = new LDisplayObject();
    host.take();
    parent.addChild(child);
    expect(host.take()).toEqual([
      ['SAL_removeElement', 'container 1', 'container 2'],
      ['SAL_addElement', 'container 3', 'container 2'],
    ]);
    // The child has left the former parent's list, so disposing that parent no longer reaches it.
    former.dispose();
    expect(child._isDispose).toBe(false);
    parent.removeChild(child, false);
    // Detaching leaves the link to the parent in place. A later `addChild` elsewhere then asks
    // this parent to remove the child, which does nothing as it's no longer listed.
    expect(child.parent).toBe(parent);
    expect(parent.childList).toEqual([]);
  });

  it('disposes children first, then leaves the parent, then ends its container', () => {
    const [parent, node, child] = nested(3);
    node.dispose();
    node.dispose();
    expect(host.take()).toEqual([
      ['SAL_removeElement', 'container 2', 'container 3'],
      ['SAL_destroyElement', 'container 3'],
      ['SAL_removeElement', 'container 1', 'container 2'],
      ['SAL_destroyElement', 'container 2'],
    ]);
    expect([parent._isDispose, node._isDispose, child._isDispose]).toEqual([false, true, true]);
  });

  it('empties itself of all children, whatever order they go in', () => {
    const parent = new LDisplayObject();
    const children = [1, 2, 3].map(() => new LDisplayObject());
    for (const child of children) parent.addChild(child);
    // Each disposed child takes itself out of the list, so the walk needs a copy: on the live
    // list, the second child would move into the first place and be skipped.
    parent.removeAllChild();
    expect(children.every(child => child._isDispose)).toBe(true);
    expect(parent.childList).toEqual([]);
  });

  it('sends nothing and calls nobody back once disposed', () => {
    const node = new LDisplayObject();
    const other = new LDisplayObject();
    const done = vi.fn();
    Tween.get(node)?.to({ x: 1 }, 100);
    node.dispose();
    expect(TweenMgr.hasTween(node)).toBe(false);
    host.take();
    // Position and opacity are still stored after the end, but no longer sent; the last line of
    // the test reads them back.
    node.x = 0.5;
    node.innerY = 3;
    node.isUseInnerDiff = false;
    node.scale = 2;
    node.alpha = 0.5;
    node.visible = false;
    node.zIndex = 1;
    node.mirror = 1;
    node.rotation = 20;
    node.offsetX = 0.1;
    node.setAnchor(1, 1);
    node.resizeWidthHeight(10, 10);
    node.addChild(other);
    node.removeChild(other);
    node.removeAllChild();
    node.disposeChild();
    node.fadeTo(0, 0, done);
    node.moveTo(0, 0, 0, done);
    node.scaleTo(1, 0, done);
    node.scaleRespectiveTo(1, 1, 10, done);
    node.__update();
    expect(host.take()).toEqual([]);
    expect([node.x, node.alpha, node._isDispose]).toEqual([0.5, 0.5, true]);
  });

  it('shows a touch to the ancestors that care, outermost first', () => {
    const [top, middle, parent, child] = nested(4);
    const seen: string[] = [];
    Object.assign(top, { _tdown: () => seen.push('top') });
    Object.assign(parent, { _tdown: () => seen.push('parent') });
    Object.assign(child, { _tdown: () => seen.push('child') });
    child.bubblingTDown({ x: 1, y: 2 });
    // The node that was touched isn't among its own ancestors, so its handler stays silent;
    // `middle` has none and is passed over.
    expect(seen).toEqual(['top', 'parent']);
    expect(middle._isDispose).toBe(false);
  });
});

describe('the frame walk', () => {
  // Notes its name after its children have had their frame, then acts, so a test can change the
  // tree in the middle of a walk.
  class Walker extends LDisplayObject {
    constructor(
      readonly name: string,
      private readonly _seen: string[],
      private readonly _act: () => void = () => {},
    ) {
      super();
    }

    override __update(): void {
      super.__update();
      this._seen.push(this.name);
      this._act();
    }
  }

  it('holds through nodes that come and go', () => {
    const seen: string[] = [];
    const top = new LDisplayObject();
    const late = new Walker('late', seen);
    const gone = new Walker('gone', seen);
    const detached = new Walker('detached', seen);
    const first = new Walker('first', seen, () => {
      top.addChild(late);
      top.removeChild(gone);
      top.removeChild(detached, false);
    });
    first.addChild(new Walker('inner', seen));
    for (const child of [first, gone, detached, new Walker('last', seen)]) top.addChild(child);
    top.__update();
    // The walk goes by the children as they stood at its start. `late` isn't among them, `gone` is
    // skipped because it's disposed, and `detached` still gets this frame because it's alive.
    expect(seen).toEqual(['inner', 'first', 'detached', 'last']);
  });

  it('goes on in the next frame after a failure', () => {
    const seen: string[] = [];
    const top = new LDisplayObject();
    const inner = new LDisplayObject();
    let fails = true;
    top.addChild(inner);
    inner.addChild(
      new Walker('a', seen, () => {
        if (fails) throw new Error('broken view');
      }),
    );
    top.addChild(new Walker('b', seen));
    // The error passes through two levels of the walk, `inner` and `top`, and each must give back
    // its stretch of the shared list on the way out. `b` gets no turn in this frame.
    expect(() => top.__update()).toThrow('broken view');
    fails = false;
    top.__update();
    expect(seen).toEqual(['a', 'a', 'b']);
  });
});
