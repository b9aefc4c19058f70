/*
 * Checks which elements hear a pointer, and what they hear, by building scenes through the host's
 * functions and sending presses, moves and wheel turns to a stage. Listeners write a line into the
 * shared `heard`, which tests compare whole or empty between two looks. A new stage is opened
 * before each test and closed after it; the groups for fingers and for the dragging wheel replace
 * it with one of other options. Elements added later lie over earlier ones, so the order of the
 * `box` calls matters.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { HostApi, HostElement, HostTouch } from '../HostApi';

let stage: Stage;
let host: HostApi;
/** What was heard since the last look: the element's name and the kind of touch. */
let heard: string[];

beforeEach(async () => {
  stage = await openStage({ width: 600, height: 600 });
  host = stage.host.api;
  heard = [];
});

afterEach(() => stage.close());

function listen(element: HostElement, name: string): void {
  // Gives a listener that writes, for example, 'high down' when it is called.
  const note = (kind: string) => () => heard.push(`${name} ${kind}`);
  host.SAL_addClick(element, note('click'));
  host.SAL_addTouchDown(element, note('down'));
  host.SAL_addTouchUp(element, note('up'));
  host.SAL_addTouchMove(element, note('move'));
  host.SAL_addTouchCancel(element, note('cancel'));
}

/** A container that listens, on the canvas unless told otherwise. */
function box(name: string, x: number, y: number, size = 100, parent = stage.canvas): HostElement {
  const element = host.SALContainer(size, size);
  host.SAL_setPosition(element, x, y);
  host.SAL_addElement(parent, element);
  // Without a name the box has no listeners, so a test can place a silent one or add its own.
  if (name) listen(element, name);
  return element;
}

function rectangle(parent: HostElement, x: number, y: number, size: number): HostElement {
  const shape = host.SALGraphic(0, [0, 0, size, size], host.SALColor(255, 0, 0, 255))!;
  host.SAL_setPosition(shape, x, y);
  host.SAL_addElement(parent, shape);
  return shape;
}

/** The elements that hear a press at a point. */
async function pressed(x: number, y: number): Promise<string> {
  heard = [];
  await stage.press(x, y);
  await stage.release(x, y);
  return heard
    .filter(line => line.endsWith(' down'))
    .map(line => line.slice(0, -5))
    .join(' ');
}

describe('a touch', () => {
  it('goes from the top down to the first element that blocks it', async () => {
    box('low', 0, 0);
    const middle = box('middle', 0, 0);
    const high = box('high', 0, 0);
    box('', 0, 0);
    // The unnamed box lies on top but has no listeners, so it doesn't keep the touch from the one
    // below.
    expect(await pressed(50, 50)).toBe('high');
    host.SAL_setElementBlockTouch(high, false);
    // Now `high` hears the press and lets it through; `middle` still blocks, so `low` hears
    // nothing.
    expect(await pressed(50, 50)).toBe('high middle');
    host.SAL_setElementMouseEnable(high, false);
    host.SAL_setElementVisible(middle, false);
    expect(await pressed(50, 50)).toBe('low');
    host.SAL_setElementIndex(stage.canvas, high, -1);
    host.SAL_setElementMouseEnable(high, true);
    // `high` hears touches again and still lets them through. On top it would give 'high low';
    // 'low' alone shows that the index -1 has put it underneath.
    expect(await pressed(50, 50)).toBe('low');
  });

  it('reaches the children of an untouchable container, but not those of a hidden one', async () => {
    const outer = box('outer', 0, 0, 200);
    box('inner', 0, 0, 50, outer);
    expect(await pressed(20, 20)).toBe('inner');
    expect(await pressed(150, 150)).toBe('outer');
    host.SAL_setElementMouseEnable(outer, false);
    // Switching off the outer container's own touches leaves its child in reach, while the place
    // beside the child now has nobody to hear.
    expect(await pressed(20, 20)).toBe('inner');
    expect(await pressed(150, 150)).toBe('');
    host.SAL_setElementVisible(outer, false);
    expect(await pressed(20, 20)).toBe('');
  });

  it('hits turned, scaled, mirrored and shifted elements where they are seen', async () => {
    const turned = box('turned', 300, 300);
    rectangle(turned, 0, 0, 100);
    host.SAL_setRotate(turned, 90, 0, 0);
    await stage.frames();
    // Turned by 90 degrees about its own corner at (300, 300), the square covers x from 200 to 300
    // and y from 300 to 400. The second point lies where it would be without the turn.
    expect(await pressed(250, 350)).toBe('turned');
    expect(await pressed(350, 350)).toBe('');

    const parent = host.SALContainer();
    host.SAL_setElementScale(parent, 2, 0.5);
    host.SAL_setContainerOffset(parent, 10, 0);
    host.SAL_addElement(stage.canvas, parent);
    box('scaled', 0, 0, 100, parent);
    // The offset is scaled along with the child: x runs from (0 + 10) * 2 = 20 to (100 + 10) * 2 =
    // 220, and y from 0 to 50. The points tried lie just inside the far corner, just left of the
    // box and just below it.
    expect(await pressed(219, 49)).toBe('scaled');
    expect(await pressed(19, 10)).toBe('');
    expect(await pressed(100, 60)).toBe('');
  });

  it('is taken by the set size of a container, else by what it shows', async () => {
    const shown = host.SALContainer();
    listen(shown, 'shown');
    host.SAL_addElement(stage.canvas, shown);
    rectangle(shown, 100, 100, 50);
    // No size is set yet, so the container is hit where its rectangle is, from 100 to 150, and not
    // in the empty space before it.
    expect(await pressed(120, 120)).toBe('shown');
    expect(await pressed(20, 20)).toBe('');
    host.SAL_setElementSize(shown, 40, 40);
    // The set size replaces the drawn extent instead of adding to it: the rectangle is still shown
    // here but no longer counts.
    expect(await pressed(120, 120)).toBe('');
    expect(await pressed(20, 20)).toBe('shown');
  });

  it('does not reach what a fixed area cuts off', async () => {
    const area = host.SALShowContainer(100, 100);
    host.SAL_addElement(stage.canvas, area);
    box('cut', 50, 50, 100, area);
    expect(await pressed(90, 90)).toBe('cut');
    // The point is inside the box, which reaches to 150, but outside the area of 100 by 100 that
    // holds it.
    expect(await pressed(120, 120)).toBe('');
  });

  it('clicks where it was pressed and released without leaving', async () => {
    box('a', 0, 0);
    box('b', 100, 0);
    await stage.tap(50, 50);
    // `splice(0)` returns all lines and empties the list, so the next part starts afresh.
    expect(heard.splice(0)).toEqual(['a down', 'a up', 'a click']);

    await stage.press(50, 50);
    await stage.move(60, 50);
    await stage.move(150, 50);
    await stage.release(150, 50);
    // Leaving `a` cancels its touch. `b` hears the rest but no click, as it wasn't pressed.
    expect(heard.splice(0)).toEqual(['a down', 'a move', 'a cancel', 'b move', 'b up']);

    await stage.press(50, 50);
    await stage.move(150, 50);
    await stage.move(50, 50);
    await stage.release(50, 50);
    // Coming back before the release doesn't restore the click that was lost by leaving.
    expect(heard.splice(0)).not.toContain('a click');

    await stage.press(50, 50);
    // The cancel goes straight to the stage's surface. It ends the press, so the move after it is
    // not heard, although it is over the same box.
    stage.machine.surfaces[0].point('cancel', { x: 50, y: 50 });
    expect(heard.splice(0)).toEqual(['a down', 'a cancel']);
    await stage.move(50, 50);
    expect(heard).toEqual([]);
  });

  it('tells a pointer that comes and goes without a press, but no moves', async () => {
    const target = box('a', 0, 0);
    host.SAL_addTouchEnter(target, () => heard.push('a enter'));
    // The four moves go from outside to inside, within, and out again. The step from 50 to 60
    // tells nothing, because no button is down.
    for (const x of [150, 50, 60, 150]) await stage.move(x, 50);
    expect(heard).toEqual(['a enter', 'a cancel']);
  });

  it('calls every listener of its kind in adding order, with the caller as receiver and the parameter first', async () => {
    const target = box('', 0, 0);
    const calls: unknown[] = [];
    const caller = { name: 'caller' };
    // A plain function and not an arrow, since an arrow would hide the receiver that is checked
    // here.
    function note(this: unknown, ...values: unknown[]): void {
      calls.push([this, ...values]);
    }
    host.SAL_addTouchDown(target, note, 'parameter', caller);
    host.SAL_addTouchDown(target, note);
    await stage.press(5, 6);
    const touch = { x: 5, y: 6 };
    // The touch comes last. The listener added without a parameter gets the touch alone, with no
    // empty place before it, and without a caller its receiver is undefined.
    expect(calls.splice(0)).toEqual([
      [caller, 'parameter', touch],
      [undefined, touch],
    ]);
    // A caller that doesn't match removes nothing; the next line, with the right one, takes away
    // the first listener and leaves the second.
    host.SAL_removeTouchDown(target, note, { name: 'somebody else' });
    host.SAL_removeTouchDown(target, note, caller);
    await stage.press(5, 6);
    expect(calls.splice(0)).toEqual([[undefined, touch]]);
    host.SAL_removeAllTouchEvent(target);
    await stage.press(5, 6);
    expect(calls).toEqual([]);
    host.SAL_addTouchDown(target, note, undefined, caller);
    // A removal that names no caller also takes a listener that was added with one.
    host.SAL_removeTouchDown(target, note);
    await stage.press(5, 6);
    expect(calls).toEqual([]);
  });

  it('survives listeners that destroy what it still has to reach', async () => {
    const low = box('low', 0, 0);
    const high = box('high', 0, 0);
    host.SAL_setElementBlockTouch(high, false);
    host.SAL_addTouchDown(high, () => host.SAL_destroyElement(low));
    host.SAL_addTouchUp(high, () => host.SAL_destroyElement(high));
    await stage.tap(50, 50);
    // `low` is destroyed while the press is still on its way down to it. `high` goes in its own
    // release, so the click that would follow isn't told.
    expect(heard).toEqual(['high down', 'high up']);
  });

  it.each([
    ['picture', (url: string) => host.SALSprite(url)],
    ['button', (url: string) => host.SALButton(url, '', 'Open')],
  ])('passes through the transparent pixels of a %s that filters them', async (_kind, make) => {
    const ring = host.SALContainer();
    rectangle(ring, 50, 0, 50);
    host.SAL_addElement(stage.canvas, ring);
    await stage.frames();
    // The captured picture is clear on its left and red from x = 50 to 100, so (20, 20) falls on a
    // transparent pixel and (70, 20) on a filled one.
    const picture = make(host.SAL_getCapture(ring, 600, 600));
    host.SAL_destroyElement(ring);
    host.SAL_addElement(stage.canvas, picture);
    listen(picture, 'picture');
    await stage.frames();
    // Without the filter the transparent part is hit like the rest.
    expect(await pressed(20, 20)).toBe('picture');
    host.SAL_setTransparencyFiltering(picture, true);
    expect(await pressed(20, 20)).toBe('');
    expect(await pressed(70, 20)).toBe('picture');
  });
});

describe('a finger', () => {
  const FINGER = 80;

  beforeEach(async () => {
    // The outer hook has already opened a stage, which must be closed before `stage` is set to
    // another. `host` has to be taken anew as well, or it would still belong to the closed one.
    stage.close();
    const files = { 'small.png': coloredPicture('#a52', 30, 30) };
    stage = await openStage({ width: 600, height: 600, files });
    host = stage.host.api;
  });

  /** Small ones: 30 by 30 pixels. */
  async function button(name: string, x: number, y: number, parent = stage.canvas): Promise<HostElement> {
    const element = host.SALButton('small.png', '', '');
    host.SAL_setPosition(element, x, y);
    host.SAL_addElement(parent, element);
    host.SAL_addClick(element, () => heard.push(name));
    await stage.frames();
    return element;
  }

  async function tapped(x: number, y: number, finger = FINGER): Promise<string> {
    heard = [];
    const [surface] = stage.machine.surfaces;
    // Both points are sent without waiting in between, so a call is finished when it returns its
    // promise. Several calls can therefore share `heard` without mixing their lines.
    for (const kind of ['down', 'up'] as const) surface.point(kind, { x, y }, finger);
    return heard.join();
  }

  it('reaches a button that is smaller than itself, a mouse only what is under it', async () => {
    await button('small', 100, 100);
    // The button covers 100 to 130 both ways. A finger reaches it from 20 pixels away, also past
    // its corner, but not from 30; with a size of 0 even the 20 are too far.
    expect(await tapped(80, 115)).toBe('small');
    expect(await tapped(150, 150)).toBe('small');
    expect(await tapped(70, 115)).toBe('');
    expect(await tapped(80, 115, 0)).toBe('');
  });

  it.each([
    ['wide and flat one', 6, 1],
    ['high and narrow one', 1, 6],
  ])('reaches a %s at its long sides, and not beyond its ends', async (_kind, across, down) => {
    const flat = await button('flat', 100, 100);
    host.SAL_setElementScale(flat, across, down);
    const [width, height] = [30 * across, 30 * down];
    const sides = [tapped(100 + width / 2, 85), tapped(100 + width / 2, 115 + height)];
    const ends = [tapped(85, 100 + height / 2), tapped(115 + width, 100 + height / 2)];
    const isFlat = across > down;
    expect(await Promise.all(isFlat ? sides : ends)).toEqual(['flat', 'flat']);
    expect(await Promise.all(isFlat ? ends : sides)).toEqual(['', '']);
  });

  it('takes the nearest of two, and none through what lies over them', async () => {
    await button('left', 100, 100);
    const right = await button('right', 150, 100);
    // The buttons end at 130 and begin at 150. At 138 the left one is nearer, 8 pixels against 12;
    // at 143 the right one, 7 against 13; 128 is inside the left.
    expect([await tapped(138, 115), await tapped(143, 115), await tapped(128, 115)]).toEqual([
      'left',
      'right',
      'left',
    ]);
    host.SAL_setElementMouseEnable(right, false);
    // The right button is 1 pixel away but no longer takes touches, so the left one is reached
    // over 19.
    expect(await tapped(149, 115)).toBe('left');
    box('panel', 0, 0, 600);
    expect(await tapped(115, 115)).toContain('panel');
  });

  it('reads on beside a button that is large enough', async () => {
    box('ground', 0, 0, 600);
    const large = await button('large', 100, 100);
    host.SAL_setElementScale(large, 3, 3);
    // Scaled to 90 pixels the button gets no help, and 5 pixels beside it the touch goes to the
    // ground. At 60 pixels it is still reached from the same point.
    expect(await tapped(95, 115)).toContain('ground');
    host.SAL_setElementScale(large, 2, 2);
    expect(await tapped(95, 115)).toBe('large');
  });
});

describe('a mouse', () => {
  it('hovers between the presses and drags during them', async () => {
    const element = box('box', 0, 0);
    const hover = () => heard.push('box hover');
    host.SAL_addTouchHover!(element, hover);
    await stage.move(20, 20);
    await stage.press(20, 20);
    await stage.move(30, 30);
    await stage.release(30, 30);
    await stage.move(500, 500);
    host.SAL_removeTouchHover!(element, hover);
    await stage.move(40, 40);
    // The move before the press and the one during it are told as different kinds. Leaving the box
    // after the release adds nothing, nor does the last move, whose listener is gone.
    expect(heard).toEqual(['box hover', 'box down', 'box move', 'box up', 'box click']);
  });

  it('tells the turns of its wheel until nobody listens', async () => {
    const turns: number[] = [];
    const listener = (amount: number) => turns.push(amount);
    host.SAL_addWheel!(stage.canvas, listener);
    await stage.turnWheel(1);
    host.SAL_removeWheel!(stage.canvas, listener);
    await stage.turnWheel(-1);
    expect(turns).toEqual([1]);
  });

  describe('whose wheel drags', () => {
    beforeEach(async () => {
      stage.close();
      stage = await openStage({ width: 600, height: 600, dragsByWheel: true });
      host = stage.host.api;
    });

    /** How far the drag went that was heard. */
    function wayOn(element: HostElement): () => number {
      // A press sets both ends, so the way is 0 until a move follows and starts again with each
      // new touch. It is below 0 when the drag goes up.
      let [from, to] = [0, 0];
      host.SAL_addTouchDown(element, ({ y }: HostTouch) => {
        from = to = y;
      });
      host.SAL_addTouchMove(element, ({ y }: HostTouch) => {
        to = y;
      });
      return () => to - from;
    }

    it('moves what is under it bit by bit, with one touch that ends some time after the last turn', async () => {
      const way = wayOn(box('list', 0, 0, 600));
      for (const amount of [-1, -0.01, -1]) await stage.turnWheel(amount, 50, 50);
      // Right after the turns only a part of the way has been gone; the rest follows while time
      // passes.
      expect(way()).toBeGreaterThan(-500);
      await stage.wait(300);
      // The turns add up to -2.01, and each whole one moves by 300 pixels, which makes -603. The
      // tiny turn counts by its share.
      expect(way()).toBeCloseTo(-603);
      // Three turns give a single press, so they all belong to one touch.
      expect(heard.filter(line => line !== 'list move')).toEqual(['list down']);
      await stage.wait(400);
      // The touch ends with a cancel and not a release, so the list gets no click from it.
      expect(heard.at(-1)).toBe('list cancel');
    });

    it('presses nothing, and leaves alone what a finger holds', async () => {
      box('list', 0, 0, 600);
      const button = host.SALContainer(100, 100);
      host.SAL_addElement(stage.canvas, button);
      for (const add of [host.SAL_addClick, host.SAL_addTouchDown, host.SAL_addTouchUp])
        add(button, () => heard.push('button'));
      await stage.turnWheel(1, 50, 50);
      await stage.wait(500);
      // The button listens for presses and clicks but not for moves, and the wheel over it makes
      // neither it nor the list below hear anything.
      expect(heard).toEqual([]);
      await stage.turnWheel(1, 300, 300);
      await stage.press(300, 300);
      // A real press ends the touch that the wheel still holds before it begins its own.
      expect(heard.slice(-2)).toEqual(['list cancel', 'list down']);
      await stage.turnWheel(1, 300, 300);
      await stage.wait(500);
      // While the press is held, the wheel adds no move and no cancel, so its press stays the last
      // line.
      expect(heard.at(-1)).toBe('list down');
    });

    it('takes hold anew of what has come over the other', async () => {
      box('low', 0, 0, 600);
      await stage.turnWheel(1, 50, 50);
      box('high', 0, 0, 600);
      heard = [];
      await stage.turnWheel(1, 50, 50);
      // The old touch is given up first. The new one then begins on the box that now lies on top,
      // and the turn moves that one.
      expect(heard).toEqual(['low cancel', 'high down', 'high move']);
    });
  });
});
