/*
 * Drives the scene calls of a real `Host` on a `NodeMachine` and judges them by pixels, sizes and
 * callbacks. Each test gets a fresh machine, host and 100 by 100 canvas in the shared `machine`,
 * `sal` and `canvas`, which the helpers read when they are called. A typical test builds elements,
 * lets `colorsAt` wait for loading, run one frame and read the surface, then compares colour
 * names. The navigator import binds nothing and comes first, so its effects are in place before
 * the other modules load.
 */
import '../node/navigator';
import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../tests/kit/coloredPicture';
import { Host } from '../Host';
import type { HostApi, HostElement } from '../HostApi';
import { NodeMachine } from '../node/NodeMachine';
import { makeCanvas, preparePixi } from '../node/pixiInNode';
import type { ButtonElement } from '../scene/ButtonElement';
import type { CanvasElement } from '../scene/CanvasElement';

/** 40 by 40 pixels: a blue edge of 10 around a green middle. */
function framedPicture(): Uint8Array {
  const canvas = makeCanvas(40, 40);
  const context = canvas.getContext('2d');
  context.fillStyle = '#00f';
  context.fillRect(0, 0, 40, 40);
  context.fillStyle = '#0f0';
  context.fillRect(10, 10, 20, 20);
  return canvas.toBuffer('image/png');
}

/** 40 by 40 pixels, opaque on the left half only. */
function halfMask(): Uint8Array {
  const canvas = makeCanvas(40, 40);
  // No fill style is set, so the canvas default of opaque black fills the left half and the right
  // half stays transparent.
  canvas.getContext('2d').fillRect(0, 0, 20, 40);
  return canvas.toBuffer('image/png');
}

/**
 * The addresses that can be loaded; one that is no key here, such as `missing.png`, ends in a
 * failure report.
 */
const files = {
  'framed.png': framedPicture(),
  'half.png': halfMask(),
  'red.png': coloredPicture('#f00', 20, 20),
  'wide.png': coloredPicture('#f00', 100, 10),
};

/**
 * Keyed by red, green, blue and alpha. A colour that is not listed comes back as its numbers, so a
 * failed comparison shows what was really drawn.
 */
const COLORS: Record<string, string> = {
  '0,0,0,0': '-',
  '255,0,0,255': 'red',
  '0,255,0,255': 'green',
  '0,0,255,255': 'blue',
  '0,0,0,255': 'black',
  '0,128,0,255': 'dark green',
};

let machine: NodeMachine;
let sal: HostApi;
let canvas: HostElement;

beforeAll(preparePixi);

/**
 * A second call within a test starts an empty scene: elements made before it belong to the former
 * host. `density` changes the pixels of the surface, while the canvas keeps its 100 by 100 units.
 */
async function open(density = 1): Promise<void> {
  machine = new NodeMachine({ files, density });
  sal = (await Host.create(machine)).api;
  canvas = sal.SAL_getCanvas('screen', true, 100, 100);
}

beforeEach(() => open());

/** Stretched pictures blend a little where colours meet. */
const clean = (channels: Uint8ClampedArray, density: number): number[] => {
  if (density === 1) return [...channels];
  // Pulls each channel to the nearest of 0, 128 and 255. A blended 250 is 1.96 steps of 127.5,
  // rounds to 2 and gives 255; 120 rounds to one step, 127.5, and gives 128, which keeps dark
  // green apart from green.
  const [red, green, blue, alpha] = [...channels].map(value =>
    Math.round((Math.round(value / 127.5) * 255) / 2),
  );
  // Where alpha rounds to 0, leftover colour in the other channels must not count as something
  // drawn.
  return alpha ? [red, green, blue, alpha] : [0, 0, 0, 0];
};

/** The colours of some points after everything has loaded and one frame was drawn. */
async function colorsAt(...points: [x: number, y: number][]): Promise<string[]> {
  await machine.settled();
  // Each call of this helper moves the clock on by exactly one frame, which the animation test
  // relies on to step.
  machine.clock.frame();
  const { density } = machine;
  const context = machine.surfaces[0].canvas.getContext('2d');
  return points.map(([x, y]) => {
    // Points are given in units of the work; at a density of 2, (15, 15) is read at pixel (30,
    // 30).
    const { data } = context.getImageData(x * density, y * density, 1, 1);
    const color = clean(data, density).join();
    return COLORS[color] ?? color;
  });
}

function show<T extends HostElement | undefined>(element: T, x = 0, y = 0): T {
  sal.SAL_addElement(canvas, element);
  sal.SAL_setPosition(element, x, y);
  return element;
}

/**
 * A name other than these three gives opaque black.
 */
const color = (name: string) =>
  sal.SALColor(name === 'red' ? 255 : 0, name === 'green' ? 255 : 0, name === 'blue' ? 255 : 0, 255);
const box = (name: string, width = 20, height = 20) => sal.SALGraphic(0, [0, 0, width, height], color(name));
const sizeOf = (element: HostElement) => [
  sal.SAL_getElementWidth(element),
  sal.SAL_getElementHeight(element),
];

describe('what is drawn', () => {
  // The picture is still loading when a case stretches, clips or masks it, so the effect has to
  // hold for a size that arrives later.
  const picture = () => show(sal.SALSprite('framed.png'));

  // Points and colours belong together by position. In the inset case the top 10 rows stay as they
  // are and the other 30 are stretched over 60, so the green, 20 rows high, ends at 10 + 40 = 50:
  // y 45 is green and y 55 blue. The clip shows the source from (20, 10), so its point (11, 5) is
  // (31, 15) in the picture, on the blue edge.
  it.each<[name: string, build: () => void, points: [number, number][], colors: string[]]>([
    [
      'a stretched picture keeps its corners and edges',
      () => sal.SAL_ninePartDivide(picture(), [10, 10, 10, 10], 90, 60),
      [
        [9, 9],
        [15, 15],
        [70, 45],
        [85, 30],
        [89, 59],
        [91, 30],
      ],
      ['blue', 'green', 'green', 'blue', 'blue', '-'],
    ],
    [
      'insets come as top, bottom, left, right',
      () => sal.SAL_ninePartDivide(picture(), [10, 0, 0, 0], 40, 70),
      [
        [20, 5],
        [20, 11],
        [20, 45],
        [20, 55],
      ],
      ['blue', 'green', 'green', 'blue'],
    ],
    [
      'a clipped picture shows its rectangle at its own place',
      () => sal.SAL_setElementClip(picture(), 20, 10, 20, 10),
      [
        [0, 0],
        [9, 9],
        [11, 5],
        [21, 5],
        [5, 11],
      ],
      ['green', 'green', 'blue', '-', '-'],
    ],
    [
      'a mask leaves what is opaque in it, stretched over the picture',
      () => {
        const stretched = picture();
        sal.SAL_ninePartDivide(stretched, [10, 10, 10, 10], 80, 40);
        // The mask of 40 is stretched to the 80 of the picture, so its opaque half ends at x 40:
        // 35 stays and 45 goes.
        sal.SAL_setMask(stretched, 'half.png', {});
      },
      [
        [5, 5],
        [35, 20],
        [45, 20],
      ],
      ['blue', 'green', '-'],
    ],
    [
      'a shape in a clipping container takes a mask, too',
      () => {
        const area = show(sal.SALShowContainer(40, 40));
        sal.SAL_addElement(area, box('red', 90, 90));
        // The mask is fitted to the area of 40, not to the shape of 90, and therefore ends at x
        // 20. Fitted to the shape, it would end at 45 and leave (21, 10) red.
        sal.SAL_setMask(area, 'half.png', {});
      },
      [
        [10, 10],
        [21, 10],
        [10, 41],
      ],
      ['red', '-', '-'],
    ],
    [
      'a parallelogram leans within its box',
      () =>
        sal.SAL_setMask(picture(), { type: 'para', x: 0, y: 0, width: 40, height: 40, angle: 26.57 }, null),
      [
        [5, 2],
        [35, 2],
        [5, 37],
        [35, 37],
      ],
      ['-', 'blue', 'blue', '-'],
    ],
    [
      'a path reveals what its stroke covers, here a quarter from the top',
      () =>
        sal.SAL_setMask(picture(), {
          type: 'path',
          paths: [
            ['setSize', 40, 40],
            ['beginPath'],
            ['arc', 20, 20, 10, -90, 0, false],
            ['lineWidth', 20],
            ['strokeStyle', '#ffffff'],
            ['stroke'],
            ['eval', 'nothing'],
          ],
        }),
      [
        [25, 8],
        [32, 15],
        [15, 15],
        [25, 25],
      ],
      ['blue', 'blue', '-', '-'],
    ],
    [
      'a mask colour fills the shape of the picture, within the mask',
      () => {
        const half = show(sal.SALSprite('half.png'));
        const para = { type: 'para', x: 0, y: 20, width: 40, height: 20, angle: 0 } as const;
        // Red needs both the opaque left half of the picture and the lower half given by the mask:
        // (30, 30) lacks the first, (10, 10) the second.
        sal.SAL_setMask(half, para, { maskColor: [255, 0, 0, 255] });
      },
      [
        [10, 30],
        [30, 30],
        [10, 10],
      ],
      ['red', '-', '-'],
    ],
    [
      'a silhouette is black',
      () => sal.SAL_setMask(picture(), '', { type: 19, hue: 0, r: -255, g: -255, b: -255, gray: 0 }),
      [
        [5, 5],
        [20, 20],
        [41, 20],
      ],
      ['black', 'black', '-'],
    ],
    [
      'a shadowed picture is half as bright, and as before once the shadow goes',
      () => {
        // Minus a half leaves half of each channel, so the green middle goes from 255 to 128.
        const shadow = { type: 19, hue: 0, r: -0.5, g: -0.5, b: -0.5, gray: 0 };
        sal.SAL_setMask(picture(), '', shadow);
        const cleared = show(sal.SALSprite('framed.png'), 50, 0);
        sal.SAL_setMask(cleared, '', shadow);
        sal.SAL_setMask(cleared, '', null);
      },
      [
        [20, 20],
        [70, 20],
      ],
      ['dark green', 'green'],
    ],
    [
      'a sector grows clockwise from the top as its end angle falls',
      () => show(sal.SALGraphic(2, [40, 40, 40, 90, -30], color('red'))),
      [
        [50, 10],
        [75, 45],
        [40, 70],
        [30, 10],
      ],
      ['red', 'red', '-', '-'],
    ],
    [
      'a sector down to -270 degrees is a whole disc',
      () => show(sal.SALGraphic(2, [40, 40, 40, 90, -270], color('red'))),
      [
        [50, 10],
        [40, 70],
        [30, 10],
        [2, 2],
      ],
      ['red', 'red', 'red', '-'],
    ],
    [
      'a shifted container moves its children',
      () => {
        const list = show(sal.SALContainer(50, 50));
        sal.SAL_addElement(list, box('red'));
        sal.SAL_setContainerOffset(list, 0, -10);
        // Added after the shift and moved all the same: it lies from y -10 to -5, so (2, 2) shows
        // the red box, which now ends at y 10.
        sal.SAL_addElement(list, box('blue', 5, 5));
      },
      [
        [10, 5],
        [10, 11],
        [2, 2],
      ],
      ['red', '-', 'red'],
    ],
    [
      'a mirrored picture stays in its box',
      () => {
        const mirrored = picture();
        sal.SAL_setElementClip(mirrored, 20, 40);
        // The clip keeps 10 blue columns followed by 10 green ones. Mirrored within the same 20
        // units, green comes first: x 5 is green and x 15 blue.
        sal.SAL_setElementMirrorType(mirrored, 1);
      },
      [
        [5, 20],
        [15, 20],
        [21, 20],
      ],
      ['green', 'blue', '-'],
    ],
  ])('%s', async (_name, build, points, colors) => {
    build();
    expect(await colorsAt(...points)).toEqual(colors);
    // The same on a screen that is finer than the work.
    await open(2);
    // `open` has replaced the canvas, so the elements are made again; the points stay the same
    // because `colorsAt` scales them.
    build();
    expect(await colorsAt(...points)).toEqual(colors);
  });

  it('anchors and turns by a size that comes later, of pictures and containers', async () => {
    const anchored = sal.SALSprite('wide.png');
    // Puts the lower right corner at (100, 10), which can only be worked out once the width of 100
    // is known.
    sal.SAL_setElementAnchor(anchored, 1, 1);
    show(anchored, 100, 10);
    const turned = sal.SALSprite('wide.png');
    // Turns about the middle, which lies at (50, 50) for 100 by 10 placed at (0, 45). Upright, the
    // picture covers x 45 to 55 over the whole height, so (50, 95) is red and (30, 50) empty.
    sal.SAL_setRotate(turned, 90);
    show(turned, 0, 45);
    const group = show(sal.SALContainer(), 100, 100);
    sal.SAL_setElementAnchor(group, 1, 1);
    // Draws the group while it is still empty, so its anchor has to be applied anew when the box
    // comes. The box of 20 then covers 80 to 100: 85 is green and 75 empty.
    machine.clock.frame();
    sal.SAL_addElement(group, box('green'));

    expect(await colorsAt([5, 5], [50, 95], [30, 50], [85, 85], [75, 85])).toEqual([
      'red',
      'red',
      '-',
      'green',
      '-',
    ]);
  });

  it('recolours a shape and passes other content by', async () => {
    const shape = show(box('red'));
    // A bare text is no value from `SALColor`, so the shape keeps its red.
    sal.SAL_resetElement(shape, 'blue');
    expect(await colorsAt([5, 5])).toEqual(['red']);
    sal.SAL_resetElement(shape, color('blue'));
    expect(await colorsAt([5, 5])).toEqual(['blue']);
  });

  it.each([
    [0, [1, 2, 3]],
    [1, [1, 2, 3, 4, 5]],
    [2, [1, 2]],
    [3, [1, 2, 3]],
    [9, [1, 2, 3, 4]],
  ])('makes no shape of type %i from %j', (type, numbers) => {
    // Elsewhere here type 0 is drawn from four numbers and type 2 from five. With too few numbers
    // or an unknown type the result is `undefined`, not a throw.
    expect(sal.SALGraphic(type, numbers, color('red'))).toBeUndefined();
  });
});

describe('the tree', () => {
  it('what a mask leaves of shapes follows whatever becomes of them', async () => {
    const area = show(sal.SALShowContainer(40, 40));
    const shape = box('red', 90, 90);
    sal.SAL_addElement(area, shape);
    sal.SAL_setMask(area, 'half.png', {});
    // The first two points lie in the opaque half of the mask, the third only in the area, the
    // fourth beyond both.
    const points: [number, number][] = [
      [5, 10],
      [15, 10],
      [30, 10],
      [45, 10],
    ];
    expect(await colorsAt(...points)).toEqual(['red', 'red', '-', '-']);
    sal.SAL_resetElement(shape, color('green'));
    expect(await colorsAt(...points)).toEqual(['green', 'green', '-', '-']);
    // Moves the shape under a mask that stays put: x 5 becomes empty, x 15 stays green and x 30
    // stays cut off.
    sal.SAL_setPosition(shape, 10, 0);
    expect(await colorsAt(...points)).toEqual(['-', 'green', '-', '-']);
    sal.SAL_setElementVisible(shape, false);
    expect(await colorsAt(...points)).toEqual(['-', '-', '-', '-']);
    sal.SAL_setElementVisible(shape, true);
    // An empty address ends the mask. x 30 appears, while x 45 is still cut off by the area
    // itself.
    sal.SAL_setMask(area, '', {});
    expect(await colorsAt(...points)).toEqual(['-', 'green', 'green', '-']);
  });

  it('a mask follows whatever comes into its area after it', async () => {
    const area = show(sal.SALShowContainer(40, 40));
    sal.SAL_addElement(area, box('red'));
    sal.SAL_setMask(area, 'half.png', {});
    // Draws the masked box once before the picture is added, so a mask that kept its first result
    // would fail the next check.
    expect(await colorsAt([5, 5])).toEqual(['red']);
    const picture = sal.SALSprite('framed.png');
    sal.SAL_addElement(area, picture);
    expect(await colorsAt([5, 5], [15, 15], [30, 15])).toEqual(['blue', 'green', '-']);
    // An invisible picture must give way to the box below it, which ends at 20 and so leaves (15,
    // 25) empty.
    sal.SAL_setElementOpacity(picture, 0);
    expect(await colorsAt([5, 5], [15, 25])).toEqual(['red', '-']);
    sal.SAL_destroyElement(picture);
    // With the area at 20 wide, the mask shrinks along and its opaque half ends at x 10: the box
    // is cut at 15 although it reaches 20.
    sal.SAL_setElementSize(area, 20, 40);
    expect(await colorsAt([5, 5], [15, 5])).toEqual(['red', '-']);
  });

  it('draws by index, equal ones in adding order', async () => {
    const red = show(box('red'));
    const blue = show(box('blue'));
    expect(await colorsAt([5, 5])).toEqual(['blue']);
    sal.SAL_setElementIndex(canvas, red, 5);
    // Added later, but without an index of its own, so it stays below the 5 of the red box.
    const green = show(box('green'));
    expect(await colorsAt([5, 5])).toEqual(['red']);
    sal.SAL_setElementIndex(canvas, green, 5);
    expect(await colorsAt([5, 5])).toEqual(['green']);
    sal.SAL_setElementIndex(canvas, green, -1);
    // Both now have -1, and red, which received it last, lies above green. Blue is hidden next so
    // that it cannot decide the colour, yet it still counts as one of the three elements.
    sal.SAL_setElementIndex(canvas, red, -1);
    sal.SAL_setElementVisible(blue, false);
    expect(await colorsAt([5, 5])).toEqual(['red']);
    expect(sal.SAL_getElementCount(canvas)).toBe(3);
  });

  it('takes an element from its former parent, and its children along when it is destroyed', async () => {
    const first = show(sal.SALContainer());
    const second = show(sal.SALContainer(), 50, 0);
    const child = box('red');
    sal.SAL_addElement(first, child);
    sal.SAL_addElement(second, child);
    // Neither this call nor the next may change the tree: a parent below its own child, or below
    // itself, would close a loop. The counts of 0 and 1 show that both were passed over.
    sal.SAL_addElement(child, second);
    sal.SAL_addElement(second, second);
    expect([sal.SAL_getElementCount(first), sal.SAL_getElementCount(second)]).toEqual([0, 1]);
    expect(await colorsAt([5, 5], [55, 5])).toEqual(['-', 'red']);
    sal.SAL_destroyElement(second);
    expect(await colorsAt([55, 5])).toEqual(['-']);
    // -1 is the answer for an element that is gone, so the child went with its parent.
    expect(sal.SAL_getElementWidth(child)).toBe(-1);
  });

  it('measures a container to the farthest edge of its children, hidden ones included', () => {
    const outer = sal.SALContainer(500, 500);
    const inner = sal.SALContainer();
    const child = box('red');
    sal.SAL_addElement(outer, inner);
    sal.SAL_setPosition(inner, 10, 10);
    // The 500 given at creation does not count; the empty inner container at (10, 10) puts the
    // farthest edge at 10.
    expect(sizeOf(outer)).toEqual([10, 10]);
    sal.SAL_addElement(inner, child);
    expect(sizeOf(outer)).toEqual([30, 30]);
    sal.SAL_setPosition(child, 5, 0);
    sal.SAL_setElementScale(child, 2, 1);
    sal.SAL_setElementAnchor(child, 1, 1);
    sal.SAL_setElementVisible(child, false);
    sal.SAL_setContainerOffset(inner, 100, 100);
    // Across, 10 + 5 + 2 * 20 = 55; down, 10 + 20 = 30. Position and scale count, while the
    // anchor, the visibility and the offset of 100 do not.
    expect(sizeOf(outer)).toEqual([55, 30]);
    const text = sal.SALText('');
    sal.SAL_addElement(inner, text);
    // Asks for the size before the text grows, so a measure kept from this moment would fail the
    // next check.
    sizeOf(outer);
    sal.SAL_resetElement(text, 'a text that is wider than the box beside it');
    expect(sal.SAL_getElementWidth(outer)).toBe(10 + sal.SAL_getElementWidth(text));
    sal.SAL_destroyElement(text);
    sal.SAL_destroyElement(child);
    expect(sizeOf(outer)).toEqual([10, 10]);
    sal.SAL_setElementScale(outer, 3, 2);
    // The current size includes the element's own scale: 10 * 3 and 10 * 2.
    expect([sal.SAL_getElementCurWidth(outer), sal.SAL_getElementCurHeight(outer)]).toEqual([30, 20]);
  });

  it('accepts absent, destroyed, foreign and inert elements everywhere', () => {
    const destroyed = sal.SALContainer();
    sal.SAL_destroyElement(destroyed);
    let parent: unknown = null;
    // Has hardly a method beyond these two, so a call that expects more of an element must cope
    // with their absence.
    const inert = {
      kind: 'shape',
      destroy() {},
      setContainer: (container: unknown) => {
        parent = container;
      },
    };
    // The `^` binds only the first alternative: a name is taken if it starts with one of the verbs
    // and has `El` later on, or if it contains `Pos` or `Mask` anywhere.
    const functions = Object.entries(sal).filter(([name]) =>
      /^SAL_(set|get|add|remove|reset|nine|dest)\w*El|Pos|Mask/.test(name),
    );
    // Keeps the loop below from passing with next to nothing to call, should the names stop
    // matching the pattern.
    expect(functions.length).toBeGreaterThan(15);
    for (const element of [null, undefined, destroyed, inert]) {
      // The element is handed over twice, so it also stands in for a parent or a child where a
      // call takes two.
      for (const [, call] of functions) (call as (...values: unknown[]) => unknown)(element, element, 1, 1);
      sal.SAL_addElement(canvas, element);
      expect(sal.SAL_getElementPosX(element)).toBe(-1);
    }
    expect(parent).toBe(canvas);
    expect(sal.SAL_getElementCount(canvas)).toBe(0);
  });
});

describe('pictures', () => {
  let reports: string[];
  // Both callbacks write to `reports`, so its length is the number of answers of all sprites in a
  // test.
  const sprite = (url = '') =>
    sal.SALSprite(
      url,
      () => reports.push('loaded'),
      () => reports.push('failed'),
    );

  beforeEach(() => {
    reports = [];
  });

  it('reports once for each address, after the call, and never for an empty one or a destroyed element', async () => {
    const shown = sprite('red.png');
    sal.SAL_resetElement(shown, 'missing.png');
    sal.SAL_resetElement(shown, 'red.png');
    expect(reports).toEqual([]);
    await machine.settled();
    // Sorted, because the order in which the addresses finish is no part of the rule. Three
    // addresses give three reports, even though the first two were replaced before they loaded.
    expect(reports.sort()).toEqual(['failed', 'loaded', 'loaded']);
    expect(machine.lines).toEqual([expect.stringContaining('missing.png')]);
    expect(sizeOf(shown)).toEqual([20, 20]);

    sal.SAL_resetElement(shown, 'red.png');
    // The picture is already held, yet its report still waits for a later turn.
    expect(reports).toHaveLength(3);
    await machine.settled();
    expect(reports).toHaveLength(4);

    sal.SAL_resetElement(shown, '');
    expect(sizeOf(shown)).toEqual([0, 0]);
    // Destroyed before its report is due, which must silence it: the count stays at 4.
    sal.SAL_destroyElement(sprite('red.png'));
    await machine.settled();
    expect(reports).toHaveLength(4);
  });

  it('shows a held picture at once, and the latest address whichever loads last', async () => {
    const first = sprite('red.png');
    await machine.settled();
    // Starts a load that ends after the address has gone back to the held red picture. When it
    // arrives it must not replace the newer choice, so the size is 20 by 20 before and after
    // settling.
    sal.SAL_resetElement(first, 'wide.png');
    sal.SAL_resetElement(first, 'red.png');
    expect(sizeOf(first)).toEqual([20, 20]);
    await machine.settled();
    expect(sizeOf(first)).toEqual([20, 20]);
    // Reads its size without waiting, which shows that the overtaken picture was loaded and kept.
    expect(sizeOf(sprite('wide.png'))).toEqual([100, 10]);
  });

  it('measures the stretched size; a size set alone ends with the next address', async () => {
    const divided = sprite('red.png');
    sal.SAL_ninePartDivide(divided, [1, 1, 1, 1], 60, 50);
    const sized = sprite('red.png');
    sal.SAL_setElementSize(sized, 60, 50);
    // A stretched size does not count before there is a picture to stretch.
    expect(sizeOf(divided)).toEqual([0, 0]);
    await machine.settled();
    expect([sizeOf(divided), sizeOf(sized)]).toEqual([
      [60, 50],
      [60, 50],
    ]);
    // Without insets the picture returns to its own 20 by 20. The other sprite loses its set size
    // through the new address and takes the 100 by 10 of that picture.
    sal.SAL_ninePartDivide(divided, null);
    sal.SAL_resetElement(sized, 'wide.png');
    await machine.settled();
    expect([sizeOf(divided), sizeOf(sized)]).toEqual([
      [20, 20],
      [100, 10],
    ]);
  });

  it('frees what nobody shows, and nothing else', async () => {
    const shown = show(sprite('red.png'));
    sal.SAL_setMask(shown, 'half.png', {});
    const gone = sprite('wide.png');
    await machine.settled();
    sal.SAL_destroyElement(gone);
    sal.SAL_manualGC(canvas, 0);
    // A held picture would give its size at once; 0 by 0 means that it was freed and has to load
    // again.
    expect(sizeOf(sprite('wide.png'))).toEqual([0, 0]);
    // The mask is in use as well and must survive: stretched over 20, it ends at x 10, so 5 is red
    // and 15 empty.
    expect(await colorsAt([5, 5], [15, 5])).toEqual(['red', '-']);
  });
});

describe('frames', () => {
  it.each([
    [60, 60],
    [20, 20],
    [0, 0],
  ])('calls the player at a rate of %i', (rate, calls) => {
    let count = 0;
    sal.SAL_globalUpdate(canvas, () => count++);
    sal.SAL_setFPS(canvas, rate);
    // Sixty clock frames are one second, so the count equals the rate; at 20, one frame in three
    // calls the player.
    for (let i = 0; i < 60; i++) machine.clock.frame();
    expect(count).toBe(calls);
    sal.SAL_setFPS(canvas, 60);
    // The return from a slower rate, or from 0, has to show in the very next frame.
    machine.clock.frame();
    expect(count).toBe(calls + 1);
    sal.SAL_globalUpdate(canvas, null);
    machine.clock.frame();
    expect(count).toBe(calls + 1);
  });

  it.each([
    [120, 60],
    [60, 60],
    [30, 60],
    [15, 60],
    // Six frames for a picture are the most.
    [5, 30],
  ])(
    'calls the player for each frame that is due where a device draws %i pictures a second',
    (pictures, calls) => {
      let count = 0;
      sal.SAL_globalUpdate(canvas, () => count++);
      // After two seconds of pictures the time jumps by five seconds. Made up for in full, that
      // would be 300 more calls; the limit for each picture allows six.
      const pause = (picture: number) => (picture > 2 * pictures ? 5000 : 0);
      for (let picture = 0; picture < 3 * pictures; picture++) {
        (canvas as CanvasElement).frame((1000 * picture) / pictures + pause(picture));
      }
      // The average over three seconds may be off by less than 3, which leaves room for the burst
      // after the pause: about 5 extra calls, or 1.7 a second. At 5 pictures, twelve frames are
      // due each time and six are run, hence 30.
      expect(Math.abs(count / 3 - calls)).toBeLessThan(3);
    },
  );

  it('has one frame for each picture of a usual screen, however late the page hears of it, also after a pause', () => {
    let count = 0;
    sal.SAL_globalUpdate(canvas, () => count++);
    const framesAt = (picture: number) => {
      const before = count;
      // Up to 4 milliseconds of delay in a repeating pattern; it must not move a frame into a
      // neighbouring picture.
      const late = [0, 3, 1, 0, 4][picture % 5];
      (canvas as CanvasElement).frame((1000 * picture) / 59.94 + late);
      return count - before;
    };
    // The jump of 100 pictures halfway is the pause. By time alone, 3000 pictures at 59.94 a
    // second last 50.05 seconds and hold about 3003 frames at 60, so a few pictures would get two.
    const pictures = Array.from({ length: 3000 }, (_, at) => (at < 1500 ? at : at + 100));
    // Keeps only the pictures that did not get exactly one frame. The single one expected is the
    // first after the pause, with six.
    const others = pictures.map(framesAt).flatMap((frames, at) => (frames === 1 ? [] : [[at, frames]]));
    expect(others).toEqual([[1500, 6]]);
  });

  it('draws although the player fails', async () => {
    show(box('red'));
    sal.SAL_globalUpdate(canvas, () => {
      throw new Error('lost');
    });
    expect(() => machine.clock.frame()).toThrow('lost');
    sal.SAL_globalUpdate(canvas, null);
    // Read straight from the surface: `colorsAt` would run another frame and hide whether the
    // failed one was drawn.
    expect(machine.surfaces[0].canvas.getContext('2d').getImageData(5, 5, 1, 1).data[0]).toBe(255);
  });
});

describe('captures', () => {
  it('draws the given elements in list order, where they stand, and leaves the scene as it was', async () => {
    const group = show(sal.SALContainer(), 50, 0);
    const red = box('red');
    const blue = box('blue');
    sal.SAL_addElement(group, red);
    sal.SAL_addElement(group, blue);
    const hidden = show(box('green', 50, 50));
    sal.SAL_setElementVisible(hidden, false);

    // The canvas of 100 is scaled to 50, so the boxes at x 50 to 70 appear at 25 to 35, and y 0 to
    // 10 lands at 50 to 60 here. Red is last in the list and lies on top, while the scene keeps
    // blue on top at (55, 5). The hidden box would have coloured (20, 55).
    const capture = show(sal.SALSprite(sal.SAL_getCapture([blue, red, null, hidden], 50, 50)), 0, 50);
    expect(await colorsAt([30, 55], [20, 55], [30, 65], [55, 5])).toEqual(['red', '-', '-', 'blue']);
    expect(sizeOf(capture)).toEqual([50, 50]);
    // A capture without width has no picture and gives an empty address.
    expect(sal.SAL_getCapture(canvas, 0, 50)).toBe('');
  });

  it('takes pictures where they stand, and leaves them there, drawn before or not', async () => {
    const show60 = async () => {
      const picture = show(sal.SALSprite('red.png'), 60, 0);
      await machine.settled();
      return picture;
    };
    const first = await show60();
    // Taken before any frame has drawn the picture; the second capture follows a frame, and both
    // must find it at x 60.
    const unseen = sal.SAL_getCapture(first, 100, 100);
    expect(await colorsAt([65, 5], [5, 5])).toEqual(['red', '-']);
    const seen = sal.SAL_getCapture(first, 100, 100);
    expect(await colorsAt([65, 5], [5, 5])).toEqual(['red', '-']);
    sal.SAL_setPosition(first, 0, 60);
    expect(await colorsAt([65, 5], [5, 65])).toEqual(['-', 'red']);
    // With the original gone, the red at (65, 5) can only come from a capture.
    sal.SAL_destroyElement(first);
    for (const capture of [unseen, seen]) {
      const shown = show(sal.SALSprite(capture));
      expect(await colorsAt([65, 5], [5, 5])).toEqual(['red', '-']);
      // Removed before the next round, or the first capture would answer for the second.
      sal.SAL_destroyElement(shown);
    }
  });

  it('leaves hidden what has faded away', async () => {
    const faded = show(sal.SALContainer());
    sal.SAL_addElement(faded, box('red'));
    sal.SAL_setElementOpacity(faded, 0);
    expect(await colorsAt([5, 5])).toEqual(['-']);
    sal.SAL_getCapture(faded, 100, 100);
    // Taking the capture must not bring the faded container back into view.
    expect(await colorsAt([5, 5])).toEqual(['-']);
  });

  it('keeps pictures without transparent parts small', () => {
    show(box('red', 100, 100));
    // The box covers the whole canvas, so no pixel needs an alpha channel and the shorter format
    // will do.
    expect(sal.SAL_getCapture(canvas, 50, 50)).toMatch(/^data:image\/jpeg;base64,/);
  });
});

it('plays an animation frame by frame, once or over and over', async () => {
  const part = {
    posX: 0,
    posY: 0,
    width: -1,
    height: -1,
    zoomX: 1,
    zoomY: 1,
    rotate: 0,
    opacity: 1,
    mirrorType: 0,
  };
  // The empty middle frame shows nothing, so a step that is skipped or made twice changes the
  // colours read below.
  const frames = [[{ ...part, picPath: 'red.png' }], null, [{ ...part, picPath: 'framed.png', posX: 50 }]];
  let loaded = 0;
  const animation = show(
    sal.SALAnimation(JSON.stringify({ width: 90, height: 40, loop: 0, frames }), () => loaded++),
  );
  await machine.settled();
  // One report for the whole animation, although its frames use two pictures.
  expect([loaded, ...sizeOf(animation)]).toEqual([1, 90, 40]);
  sal.SAL_setAnimationPlay(animation, false);
  // Stopped, the animation stays on its first frame although the clock moves on.
  expect(await colorsAt([5, 5], [55, 5])).toEqual(['red', '-']);
  sal.SAL_setAnimationPlay(animation, true);
  expect(await colorsAt([5, 5], [55, 5])).toEqual(['-', '-']);
  expect(await colorsAt([5, 5], [55, 5])).toEqual(['-', 'blue']);
  // The last frame stays when an animation that plays once has ended.
  expect(await colorsAt([5, 5], [55, 5])).toEqual(['-', 'blue']);
  // Now the step after the last frame leads back to the first.
  sal.SAL_resetElement(animation, { playType: 1 });
  expect(await colorsAt([5, 5], [55, 5])).toEqual(['red', '-']);
});

it('shows the pressed picture of a button while it is held', async () => {
  const button = show(sal.SALButton('framed.png', 'red.png', ''));
  await machine.settled();
  expect(sizeOf(button)).toEqual([40, 40]);
  // (5, 5) lies on the blue edge of the normal picture and inside the red one, so the colour tells
  // which of them is shown.
  machine.surfaces[0].point('down', { x: 5, y: 5 });
  expect(await colorsAt([5, 5])).toEqual(['red']);
  machine.surfaces[0].point('up', { x: 5, y: 5 });
  expect(await colorsAt([5, 5])).toEqual(['blue']);
});

it.each([0, 0.5])(
  'fits a button anchored at %d to the picture that comes: caption and surroundings',
  async anchor => {
    const around = sal.SALContainer();
    const button = sal.SALButton('framed.png', '', 'a') as ButtonElement;
    sal.SAL_addElement(around, button);
    show(around);
    sal.SAL_setElementAnchor(button, anchor, anchor);
    // The container has been measured before the picture arrives and must then grow to 40 without
    // another call.
    expect(sizeOf(around)).toEqual([0, 0]);
    await machine.settled();
    expect(sizeOf(around)).toEqual([40, 40]);
    machine.clock.frame();
    const { caption } = button;
    // The caption is centred in the picture whatever the anchor: 10 wide, it would start at (40 -
    // 10) / 2 = 15. Rounding keeps an odd width on a whole unit.
    expect([caption.x, caption.y]).toEqual([
      Math.round((40 - caption.width) / 2),
      Math.round((40 - caption.height) / 2),
    ]);
  },
);
