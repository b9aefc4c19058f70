import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { blindHost, type FakeHost } from '../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { LSprite } from './LSprite';
import { WindowStatic } from './WindowStatic';

let host: FakeHost;
let sprite: LSprite;
/** Ends a load of the picture element made last. */
let loaded: () => void;
let failed: () => void;
let events: unknown[];

function made(): LSprite {
  sprite = new LSprite();
  [loaded, failed] = [host.callback('SALSprite', 0), host.callback('SALSprite', 1)];
  events = [];
  sprite.addEventListener(LSprite.LOAD_COMPLETE, (data: unknown) => events.push(data ?? 'loaded'));
  sprite.addEventListener(LSprite.LOAD_ERROR, () => events.push('failed'));
  return sprite;
}

/** Frames of the stage. */
function frames(count: number): void {
  for (let i = 0; i < count; i++) sprite.__update();
}

beforeEach(() => {
  host = blindHost({ SAL_getElementWidth: () => 300, SAL_getElementHeight: () => 200 });
  WindowStatic.reset();
  made();
  host.take();
});
afterEach(() => {
  vi.unstubAllGlobals();
  fakeUpper({ networkMgr: undefined });
});

describe('loading', () => {
  it('loads at every address, also the same one', () => {
    sprite.src = 'a.png';
    expect(sprite.loadComplete).toBe(false);
    loaded();
    expect([sprite.relayWdith, sprite.relayHeight]).toEqual([300, 200]);
    sprite.src = 'a.png';
    expect(sprite.loadComplete).toBe(true);
    loaded();
    expect(events).toEqual(['loaded', 'loaded']);
    expect(host.take('SAL_resetElement')).toEqual([
      ['SAL_resetElement', 'sprite 1', 'a.png'],
      ['SAL_resetElement', 'sprite 1', 'a.png'],
    ]);
  });

  it('tells a cleared picture and a failed one apart', () => {
    loaded();
    expect(events).toEqual([]);
    sprite.src = '';
    expect([events, sprite.loadComplete, sprite.src]).toEqual([[[false]], true, '']);
    sprite.src = 'none.png';
    failed();
    expect([events, sprite.loadComplete]).toEqual([[[false], 'failed'], true]);
  });

  it('reports a slow load, and its end, under the same id', () => {
    const sendSlowNetWork = vi.fn();
    fakeUpper({ networkMgr: { sendSlowNetWork } });
    sprite.src = 'a.png';
    expect(host.calls.find(([name]) => name === 'SAL_setTimeout')).toEqual([
      'SAL_setTimeout',
      expect.any(Function),
      1500,
    ]);
    host.callback('SAL_setTimeout')();
    loaded();
    expect(sendSlowNetWork.mock.calls).toEqual([
      [sprite.$id, 0],
      [sprite.$id, sprite],
      [sprite.$id, 0],
    ]);
  });

  it('cuts a rectangle out of an atlas, and answers at once for the one it shows', () => {
    sprite.setAtlas('ui.png', [10, 20, 30, 40]);
    [loaded, failed] = [host.callback('SALSprite', 0), host.callback('SALSprite', 1)];
    sprite.setAtlas('ui.png', [10, 20, 30, 40]);
    loaded = host.callback('SALSprite');
    expect(events).toEqual([]);
    loaded();
    expect([sprite.relayWdith, sprite.relayHeight, sprite.loadComplete]).toEqual([30, 40, true]);
    host.take('SAL_setElementClip');
    sprite.setAtlas('ui.png', [10, 20, 30, 40]);
    expect(events).toEqual(['loaded', 'loaded']);
    expect(host.take('SALSprite')).toEqual([]);
  });

  it('clips the atlas by width and height first', () => {
    sprite.setAtlas('ui.png', [10, 20, 30, 40]);
    host.callback('SALSprite')();
    expect(host.take('SAL_destroyElement', 'SAL_setElementClip')).toEqual([
      ['SAL_destroyElement', 'sprite 1'],
      ['SAL_setElementClip', 'sprite 2', 30, 40, 10, 20],
    ]);
  });

  it('goes on without an atlas that is late: only the first part that is cut from it waits', () => {
    const cut = (part: LSprite) => {
      part.setAtlas('late.png', [10, 20, 30, 40]);
      return host.last('SAL_setTimeout')[2];
    };
    expect(cut(sprite)).toBe(5000);
    loaded = host.callback('SALSprite');
    host.callback('SAL_setTimeout')();
    expect([events, cut(new LSprite())]).toEqual([['failed'], 0]);
    loaded();
    expect([events, cut(new LSprite())]).toEqual([['failed', 'loaded'], 5000]);
  });

  it('ends from the inside out, and leaves host and indicator alone from then on', () => {
    sprite.src = 'a.png';
    sprite.addChild(new LSprite());
    host.take();
    sprite.dispose();
    const changes = host.take().filter(([name]) => name !== 'SAL_clearTimeout');
    expect(changes).toEqual([
      ['SAL_removeElement', 'container 1', 'container 2'],
      ['SAL_destroyElement', 'sprite 2'],
      ['SAL_destroyElement', 'container 2'],
      ['SAL_destroyElement', 'sprite 1'],
      ['SAL_destroyElement', 'container 1'],
    ]);
    sprite.src = 'b.png';
    sprite.setAtlas('ui.png', [0, 0, 1, 1]);
    sprite.drawRect(1, 1, '#000000');
    sprite.setAnchor(1, 1);
    sprite.mirror = 1;
    sprite.rotateTo(90);
    loaded();
    failed();
    expect(host.take()).toEqual([]);
    expect(events).toEqual([]);
  });
});

it('stretches each new picture before others measure it', () => {
  sprite.sizeGrid([1, 2, 3, 4], 500, 60);
  sprite.cancelSizeGrid();
  sprite.setSizeGridArray([5, 6, 7, 8]);
  sprite.src = 'a.png';
  sprite.addEventListener(LSprite.LOAD_COMPLETE, () => events.push(host.calls.at(-1)?.[0]));
  loaded();
  expect(host.take('SAL_ninePartDivide')).toEqual([
    ['SAL_ninePartDivide', 'sprite 1', [3, 4, 1, 2], 500, 60],
    ['SAL_ninePartDivide', 'sprite 1', undefined, 0, 0],
    ['SAL_ninePartDivide', 'sprite 1', [7, 8, 5, 6], 500, 60],
  ]);
  expect(events.at(-1)).toBe('SAL_ninePartDivide');
});

describe('shapes', () => {
  it.each<[string, () => void, unknown[], unknown[] | null]>([
    [
      'a bar',
      () => sprite.drawGraphic('#ff8000', 90, 10, 1, 'rect', 0, -30),
      [0, [-30, 0, 90, 10], '255 128 0 255'],
      [90, 10],
    ],
    [
      'a rounded bar',
      () => sprite.drawGraphic([1, 2, 3, 4], 90, 10, 1, 'roundRectangle', 5),
      [4, [0, 0, 90, 10, 5], '1 2 3 4'],
      [90, 10],
    ],
    [
      'a sector',
      () => sprite.drawCircle(20, 90, -270, '#ff800080'),
      [2, [20, 20, 20, 90, -270], '255 128 0 128'],
      [40, 40],
    ],
    [
      'a rounded box',
      () => sprite.drawBorderRadiusRect(4, 50, 30, [1, 2, 3]),
      [4, [0, 0, 50, 30, 4], '1 2 3 255'],
      null,
    ],
    ['a line', () => sprite.drawOneLine(70, 2, [1, 2, 3]), [3, [0, 0, 70, 0], '1 2 3 255'], null],
    ['a box', () => sprite.drawRect(50, 30, [1, 2, 3]), [0, [0, 0, 50, 30], '1 2 3 255'], null],
  ])('draws %s in place of the picture', (_, draw, graphic, box) => {
    draw();
    expect(host.calls.filter(([name]) => name === 'SALGraphic')).toEqual([['SALGraphic', ...graphic]]);
    expect(host.take('SAL_destroyElement', 'SALShowContainer')).toEqual([
      ...(box ? [['SALShowContainer', ...box]] : []),
      ['SAL_destroyElement', 'sprite 1'],
    ]);
    expect(sprite.dom).toBe(box ? 'showcontainer 1' : 'graphic 1');
  });
});

it('keeps silhouette and shadow apart', () => {
  const filters = () =>
    host.take('SAL_setMask').map(([, , , filter]) => (filter as { r: number } | undefined)?.r);
  sprite.shadowMode = true;
  sprite.shadowMode = true;
  sprite.setTextureColor([0, 0, 0]);
  sprite.shadowMode = false;
  expect([filters(), sprite.shadowMode]).toEqual([[-0.5, -255], true]);
  sprite.clearTextureColor();
  sprite.clearTextureColor();
  sprite.shadowMode = true;
  sprite.shadowMode = false;
  expect(filters()).toEqual([undefined, undefined]);
});

it('has one click handler, however often it is switched on', () => {
  const seen: unknown[] = [];
  sprite.addEventListener(LSprite.CLICK, (touch: unknown) => seen.push(touch));
  sprite.mouseEnable = true;
  sprite.mouseEnable = true;
  const calls = host.take('SAL_addClick', 'SAL_removeClick');
  expect(calls.map(([name]) => name)).toEqual([
    'SAL_removeClick',
    'SAL_addClick',
    'SAL_removeClick',
    'SAL_addClick',
  ]);
  const [, element, callback, parameter, caller] = calls[3];
  expect([element, parameter, caller, callback]).toEqual(['container 1', undefined, sprite, calls[2][2]]);
  (callback as (touch: unknown) => void).call(caller, 'touch');
  expect(seen).toEqual(['touch']);
  sprite.mouseEnable = false;
  expect(host.take().map(([name]) => name)).toEqual(['SAL_removeClick', 'SAL_setElementMouseEnable']);
});

it('tells where it is during a move', () => {
  vi.unstubAllGlobals();
  host = blindHost({ SAL_getElementPosX: () => 270, SAL_getElementPosY: () => 960 });
  made();
  const done = vi.fn();
  sprite.moveTo(1, 1, 500);
  sprite.moveTo(0.5, 1, 500, done);
  frames(1);
  expect([sprite.x, sprite.y]).toEqual([0.25, 0.5]);
  host.callback('SAL_runAction')();
  expect(done).toHaveBeenCalledOnce();
  frames(1);
  expect([sprite.x, sprite.y]).toEqual([0.5, 1]);
});

describe('the sprite sheet', () => {
  /** The corners of the frames shown. */
  const shown = () => host.take('SAL_setElementClip').map(([, , , , x, y]) => `${x ?? 0},${y ?? 0}`);

  it.each([
    { revert: false, order: ['0,0', '0,20', '10,0', '10,20'] },
    { revert: true, order: ['0,0', '10,0', '20,0', '0,20'] },
  ])('plays in order (revert $revert) up to its count', ({ revert, order }) => {
    const done = vi.fn();
    sprite.initClipAnimation(10, 20, 3, 2, 4, revert);
    shown();
    sprite.runAnimation(1, 2, 0, done);
    frames(5);
    expect(done).not.toHaveBeenCalled();
    frames(3);
    expect(shown()).toEqual(order);
    expect(done).toHaveBeenCalledOnce();
  });

  it('goes on from where it ended, and calls back at once past its end', () => {
    const done = vi.fn();
    sprite.runAnimation(1, 1, 0, done);
    expect(done).toHaveBeenCalledOnce();
    sprite.initClipAnimation(10, 10, 5, 1);
    sprite.runAnimation(0.5, 1);
    frames(9);
    shown();
    sprite.runAnimation(1, 1);
    frames(9);
    expect(shown()).toEqual(['20,0', '30,0', '40,0']);
  });

  it('loops, beginning later rounds after the start frame', () => {
    sprite.initClipAnimation(10, 10, 3, 1);
    shown();
    sprite.runAnimation(1, 1, 0, null, true);
    frames(4);
    expect(shown()).toEqual(['0,0', '10,0', '20,0', '10,0', '20,0']);
  });
});

describe('turning', () => {
  it.each([
    { time: 2, turns: 2 },
    { time: 400, turns: 1 },
    { time: 0, turns: 0 },
    { time: -1, turns: 5 },
  ])('turns $turns times in five frames when asked for $time', ({ time, turns }) => {
    sprite.rotateAnimation(10, time, 30);
    frames(5);
    expect(sprite.rotation).toBe(30 + turns * 10);
    sprite.stopRotateAnimation();
    frames(1);
    expect(host.take('SAL_setRotate')).toHaveLength(turns);
  });

  it('leaves a turn by the host to the host', () => {
    sprite.rotateTo(90, 0.2, 0.3, 500, true);
    expect(host.take('SALAction')).toEqual([
      ['SALAction', { type: 'rotateTo', targetX: 0.2, targetY: 0.3, loop: true, duration: 500, angle: 90 }],
    ]);
    expect(sprite.rotation).toBe(0);
  });
});

describe('growing', () => {
  const insets = [1, 1, 1, 1];
  const sizes = () => host.take('SAL_ninePartDivide').map(([, , , width, height]) => [width, height]);

  it('goes from the loaded size to the target in equal steps', () => {
    const done = vi.fn();
    sprite.src = 'a.png';
    loaded();
    sprite.sizeGridTo(insets, 330, 230, 3, done);
    frames(3);
    expect(sizes()).toEqual([
      [310, 210],
      [320, 220],
      [330, 230],
    ]);
    expect(done).not.toHaveBeenCalled();
    frames(2);
    expect(sizes()).toEqual([[330, 230]]);
    expect(done).toHaveBeenCalledOnce();
  });

  it('is there at once with no frames, and lets its callback begin the next one', () => {
    const [dropped, last] = [vi.fn(), vi.fn()];
    sprite.sizeGridTo(insets, 9, 9, 5, dropped);
    sprite.sizeGridTo(insets, 10, 10, 0, () => sprite.sizeGridTo(insets, 20, 20, 1, last));
    frames(2);
    expect(sizes()).toEqual([
      [10, 10],
      [20, 20],
      [20, 20],
    ]);
    expect([dropped.mock.calls.length, last.mock.calls.length]).toEqual([0, 1]);
  });
});

describe('painting', () => {
  /** The picture's touch handlers, as the host would call them. */
  function touches(): Record<'down' | 'move' | 'up', (x: number, y: number) => void> {
    const handler = (name: string) => {
      const [, , callback, , caller] = host.last(name);
      return (x: number, y: number) => (callback as (touch: unknown) => void).call(caller, { x, y });
    };
    return {
      down: handler('SAL_addTouchDown'),
      move: handler('SAL_addTouchMove'),
      up: handler('SAL_addTouchUp'),
    };
  }

  it('is scratched off when most is gone, asked at every 21st move', () => {
    const done = vi.fn();
    let filled = 60;
    vi.unstubAllGlobals();
    host = blindHost({ SAL_getElementWidth: () => 9, SAL_getElementHeight: () => 9 });
    made();
    vi.spyOn(sprite, 'maskfilledPercentage', 'get').mockImplementation(() => filled);
    sprite.paintEffect(10, null, done);
    const { down, move, up } = touches();
    move(0, 0);
    down(0, 0);
    for (let i = 0; i < 21; i++) move(i, i);
    filled = 61;
    for (let i = 0; i < 20; i++) move(i, i);
    up(0, 0);
    expect(done).not.toHaveBeenCalled();
    down(0, 0);
    move(0, 0);
    expect(done).toHaveBeenCalledOnce();
    expect(host.calls.at(-1)).toEqual(['SAL_setElementMouseEnable', 'sprite 1', false]);
  });

  it('with a pen ends when the finger lifts', () => {
    const done = vi.fn();
    sprite.paintEffect(10, {}, done);
    const { down, move, up } = touches();
    down(0, 0);
    for (let i = 0; i < 30; i++) move(i, i);
    expect(done).not.toHaveBeenCalled();
    up(0, 0);
    expect(done).toHaveBeenCalledOnce();
  });
});
