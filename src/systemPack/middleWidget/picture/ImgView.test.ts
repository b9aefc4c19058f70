/*
 * Puts picture widgets on a 400 by 400 stage and judges them by the colours at chosen points, by
 * their properties and by how often they tell that they're loaded. A new stage is opened before
 * each test and closed after it; tests that need slow pictures or other files close it and open
 * their own in the same variable. Pictures arrive some frames after their address is set, so a
 * test sets attributes, lets frames or time pass, and then looks. The points mostly lie in pairs
 * on both sides of an expected edge, which proves size and place together. The address handler and
 * the pixel scale are shared by the whole program and are put back after the tests that change
 * them.
 */
import { createCanvas } from '@napi-rs/canvas';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { quietConsole } from '../../../../tests/kit/scenes/sceneScript';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import { SystemRES } from '../../assert/SystemRES';
import type { Attributes } from '../../interface/CultivateInterface';
import { SystemViewStatic } from '../../tool/SystemViewStatic';
import type { UIBaseView } from '../UIBaseView';
import { CImgView } from './CImgView';
import { ImgView } from './ImgView';

const SIDE = 400;
/**
 * Black counts as nothing, since the colour of a point is read without its opacity. A picture with
 * black in it couldn't be told from an empty place.
 */
const COLORS = { '#c00': 'red', '#0c0': 'green', '#00c': 'blue', '#000': 'nothing' };

/**
 * Tests that open a stage of their own replace this one, so stage and place must be taken from it
 * after that, not before.
 */
let opened: WidgetStage;

/** Green, with red in the upper left quarter. */
function cornerPicture(width = 40, height = 40): Uint8Array {
  // Red is half as wide and half as high, and is painted over the green. At 100 by 60 it covers 50
  // by 30; at 50 by 30 it covers 25 by 15, which is the same corner once doubled.
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.fillStyle = '#0c0';
  context.fillRect(0, 0, width, height);
  context.fillStyle = '#c00';
  context.fillRect(0, 0, width / 2, height / 2);
  return canvas.toBuffer('image/png');
}

beforeEach(async () => {
  opened = await openWidgetStage({
    width: SIDE,
    height: SIDE,
    files: {
      'red.png': coloredPicture('#c00', 100, 60),
      'green.png': coloredPicture('#0c0', 100, 60),
      'blue.png': coloredPicture('#00c', 40, 40),
      'corner.png': cornerPicture(),
    },
  });
});
afterEach(() => {
  // Keys are their own addresses again, so that 'red.png' finds the file of that name in the next
  // test.
  SystemRES.instance.setGetResourcePathHandler(key => key);
  opened.stage.close();
});

/** The colours at some points. */
function look(...points: [x: number, y: number][]): string[] {
  // The pixels are fetched once, so the points of one call belong to the same drawing.
  const pixels = opened.stage.pixels();
  return points.map(([x, y]) => {
    // Four bytes for each pixel, row after row: the point (10, 10) starts at (10 * 400 + 10) * 4 =
    // 16040. The fourth byte, the opacity, is dropped.
    const rgb = [...pixels.subarray((y * SIDE + x) * 4)].slice(0, 3);
    // Each channel is rounded to one hexadecimal digit: 204 / 17 = 12 gives c, and so does
    // anything from 196 to 212. Slight differences in drawing therefore don't matter. A colour
    // that isn't in the table comes back as its code, which makes a failing test readable.
    const code = `#${rgb.map(channel => Math.round(channel / 17).toString(16)).join('')}`;
    return COLORS[code as keyof typeof COLORS] ?? code;
  });
}

/** How often a widget has said that it's loaded. */
function loads(widget: UIBaseView): { count: number } {
  // An object rather than a number, because the count goes on after the return. It has to be asked
  // for before the first address is set, or that load is missed.
  const log = { count: 0 };
  widget.addEventListener('loadcomplete', () => log.count++);
  return log;
}

describe('src', () => {
  it('loads each address that it is given, and tells so, also of an empty one and of one that fails', async () => {
    const { stage, place } = opened;
    const picture = new ImgView();
    const log = loads(picture);
    place(picture);
    const counts: number[] = [];
    // The address that repeats, the missing file and the empty ones must each add one to the
    // count, just as a good picture does: whoever waits for a widget would otherwise wait forever.
    for (const src of ['', 'red.png', 'red.png', 'missing.png', 'blue.png', '', undefined]) {
      picture.src = src;
      // Setting the address alone tells nothing yet; the notice comes in the frames that follow.
      expect(log.count).toBe(counts.length);
      await stage.frames(3);
      counts.push(log.count);
    }
    expect(counts).toEqual([1, 2, 3, 4, 5, 6, 7]);
    // With the address empty the picture is off the screen, yet the size told is still that of
    // blue.png, the last one that loaded.
    expect([picture.src, picture.upSrc, picture.getTextureInfo()]).toEqual([
      '',
      '',
      { _width: 40, _height: 40 },
    ]);
    expect(look([10, 10])).toEqual(['nothing']);
  });

  it("finds the work's pictures by their keys, and a role's by size and mood, too", () => {
    const asked: unknown[] = [];
    const error = quietConsole('error');
    // The parts between the double bars arrive as arguments of their own: 'roleImg7||m||3' is
    // asked for as 'roleImg7', 'm' and '3'. An empty answer means that there is no such picture;
    // then the key itself stays as the address and one error is logged.
    SystemRES.instance.setGetResourcePathHandler((...key) => {
      asked.push(key);
      return key[0] === 'unknown' ? '' : 'red.png';
    });
    const picture = new ImgView();
    const shown = ['door', 'roleImg7||m||3', 'roleImg7', 'unknown'].map(src => {
      picture.src = src;
      return picture.src;
    });
    expect(shown).toEqual(['red.png', 'red.png', 'red.png', 'unknown']);
    expect(error.mock.calls).toEqual([['the work has no picture "unknown"']]);
    error.mockRestore();
    expect(asked).toEqual([
      ['door', undefined, undefined],
      ['roleImg7', 'm', '3'],
      ['roleImg7', undefined, undefined],
      ['unknown', undefined, undefined],
    ]);
  });

  it('is waited for some seconds at most, and shown all the same', async () => {
    opened.stage.close();
    const files = { 'red.png': coloredPicture('#c00', 100, 60) };
    // The picture takes 20 seconds, longer than the widget is waited for.
    opened = await openWidgetStage({ width: SIDE, height: SIDE, files, pictureDelay: 20_000 });
    const { stage, place } = opened;
    const picture = new ImgView();
    const log = loads(picture);
    place(picture, { src: 'red.png' });
    await stage.wait(2000);
    const counts = [log.count];
    await stage.wait(4000);
    counts.push(log.count);
    // After 2 seconds nothing is told; after 6 the widget counts as loaded, though its place is
    // still empty.
    expect([...counts, ...look([10, 10])]).toEqual([0, 1, 'nothing']);
    await stage.wait(15_000);
    // At 21 seconds the picture has come after all: it is drawn, and the load is told a second
    // time.
    expect([log.count, ...look([10, 10])]).toEqual([2, 'red']);
  });

  it('is placed by its own size once that is known', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView(), { src: 'red.png' });
    // Both are set before the size is known, one as a text and one as a number. For 100 by 60 the
    // middle is (400 - 100) / 2 = 150 and the bottom 400 - 60 = 340; for 40 by 40 they are 180 and
    // 360, so the place must be worked out again with each picture.
    picture.alignHorizontal = '1';
    picture.alignVertical = 2;
    await stage.frames(3);
    expect([picture.x, picture.y]).toEqual([150, 340]);
    picture.src = 'blue.png';
    await stage.frames(3);
    expect([picture.x, picture.y]).toEqual([180, 360]);
  });
});

describe('a picture of the work in fewer pixels', () => {
  /** Half as large; the author's numbers are for 100 by 60, with a red corner of 50 by 30. */
  const files = { bgImg_1_1080: [100, 60], bgImg_1_540: [50, 30] };

  function choose(width: number): void {
    // For a width of 540 the scale is 2, and the file of 50 by 30 has to appear as 100 by 60.
    SystemViewStatic.USE_PIX_SCALE = 1080 / width;
    const address = `bgImg_1_${width}`;
    // The second function tells by the ending whether an address is a picture in the chosen width.
    // 'green.png' isn't, so the scale mustn't touch it.
    SystemRES.instance.setGetResourcePathHandler(
      key => (key === 'bgImg_1' ? address : ''),
      found => found.endsWith(`_${width}`),
    );
  }

  beforeEach(async () => {
    // The outer setup has run already, so its stage is closed before another takes its place.
    opened.stage.close();
    const pictures = Object.entries(files).map(([name, size]) => [name, cornerPicture(...size)]);
    opened = await openWidgetStage({
      width: SIDE,
      height: SIDE,
      pictureDelay: 50,
      files: { ...Object.fromEntries(pictures), 'green.png': coloredPicture('#0c0', 100, 60) },
    });
  });
  afterEach(() => {
    SystemViewStatic.USE_PIX_SCALE = 1;
  });

  // The points are in the author's numbers. Stretched evenly to 200 by 120, the red would reach
  // 100 pixels to the right; green at (55, 25) shows that the first 60 columns kept their width.
  // The part cut out at (40, 20) holds just the last 10 by 10 pixels of the red, hence red at (5,
  // 5) and green at (15, 5).
  it.each<[string, Attributes, [number, number][], string]>([
    [
      'has its full size',
      {},
      [
        [45, 25],
        [55, 25],
        [95, 55],
        [105, 55],
      ],
      'red green green nothing',
    ],
    [
      'keeps its borders where it is stretched',
      { w: 200, h: 120, scale9Grid: '60,20,40,10' },
      [
        [55, 25],
        [45, 25],
        [195, 115],
        [205, 115],
      ],
      'green red green nothing',
    ],
    [
      'shows the part that was cut out',
      { isRectShown: 'true', r_x: 40, r_y: 20, r_w: 40, r_h: 20 },
      [
        [5, 5],
        [15, 5],
        [35, 15],
        [45, 15],
      ],
      'red green green nothing',
    ],
  ])('%s', async (_what, attributes, points, colors) => {
    const { stage, place } = opened;
    for (const width of [1080, 540]) {
      choose(width);
      const picture = place(new ImgView(), { src: 'bgImg_1', ...attributes });
      if (attributes.scale9Grid) picture.scale9Grid = attributes.scale9Grid;
      await stage.wait(100);
      expect(look(...points)).toEqual(colors.split(' '));
      expect(picture.getTextureInfo()).toEqual(
        attributes.r_w ? { _width: 40, _height: 20 } : { _width: 100, _height: 60 },
      );
      // Left on the stage, the picture of the first width would still colour the points if the
      // second one failed to come.
      picture.dispose();
    }
  });

  it('leaves the one before as it is until it comes; others have one size', async () => {
    const { stage, place } = opened;
    choose(1080);
    const picture = place(new ImgView(), { src: 'bgImg_1' });
    await stage.wait(100);
    choose(540);
    picture.src = 'bgImg_1';
    // The scale is 2 by now, but the picture on show is still the full one. Were it doubled at
    // once, it would be 200 wide and (105, 55) green.
    expect([picture.width, look([95, 55], [105, 55])]).toEqual([100, ['green', 'nothing']]);
    await stage.wait(100);
    expect([picture.width, look([95, 55], [105, 55])]).toEqual([100, ['green', 'nothing']]);
    // Going back and forth shows that the scale doesn't stick to the widget: green.png doubled
    // would also colour (105, 55).
    for (const src of ['green.png', 'bgImg_1', 'green.png']) {
      picture.src = src;
      await stage.wait(100);
      expect(look([95, 55], [105, 55])).toEqual(['green', 'nothing']);
    }
  });
});

describe('touches', () => {
  /** The picture or colour after each press and release of two taps. */
  async function tapTwice(attributes: Attributes): Promise<string[]> {
    const { stage, place } = opened;
    const picture = place(new ImgView(), { w: 100, h: 60, ...attributes });
    // The name of the file if there is an address, else the colour on the screen. 'blue.png' gives
    // blue without waiting for the load.
    const shown = () => picture.src.split('.')[0] || look([10, 10])[0];
    await stage.frames(3);
    const seen: string[] = [];
    for (let tap = 0; tap < 2; tap++) {
      await stage.press(10, 10);
      seen.push(shown());
      await stage.release(10, 10);
      seen.push(shown());
    }
    return seen;
  }

  // Each text reads press, release, press, release. Every second release takes the focus away
  // again: with a focused picture the first tap ends in green and the second in red. A focused
  // colour goes the same way, and leaves nothing behind where there is no normal picture.
  it.each<[string, Attributes, string]>([
    ['a focused picture', { normal: 'red.png', focused: 'green.png' }, 'red green green red'],
    ['a pressed picture', { normal: 'red.png', pressed: 'blue.png' }, 'blue red blue red'],
    ['a pressed picture over a plain one', { src: 'red.png', pressed: 'blue.png' }, 'blue red blue red'],
    [
      'a pressed picture and a focused colour',
      { src: '', pressed: 'blue.png', focusedColor: '#cc0000' },
      'blue red blue nothing',
    ],
    ['colours', { normalColor: '#cc0000', pressedColor: '#0000cc' }, 'blue red blue red'],
    ['a normal colour alone', { normalColor: '#cc0000' }, 'nothing nothing nothing nothing'],
    ['no hot area', { hotarea: '0', pressedColor: '#0000cc' }, 'nothing nothing nothing nothing'],
    [
      'no hot area, but a picture',
      { hotArea: '0', normal: 'red.png', pressed: 'blue.png' },
      'blue red blue red',
    ],
  ])('shows %s', async (_, attributes, seen) => {
    expect(await tapTwice(attributes)).toEqual(seen.split(' '));
  });
});

describe('drawing', () => {
  it('stretches a picture to the widget, and knows its own size all the same', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView(), { w: 200, h: 100, src: 'red.png' });
    const sent = stage.record();
    picture.scale9Grid = '10,20,30,10';
    // The first two arguments are left out. The borders arrive with the last pair of the text in
    // front, followed by the size to fill.
    expect(sent.calls.at(-1)?.slice(2)).toEqual([[30, 10, 10, 20], 200, 100]);
    picture.scale9Grid = '1,2';
    picture.scale9Grid = 'a,b,c,d';
    picture.scale9Grid = '10,20,30,10';
    await stage.frames(3);
    expect(picture.getTextureInfo()).toEqual({ _width: 100, _height: 60 });
    picture.w = 300;
    expect(look([250, 90], [310, 90])).toEqual(['red', 'nothing']);
    picture.zoom = 0.5;
    picture.setScale9Grid();
    // Half of 300 by 100 is 150 by 50, so the edges lie between 140 and 160 across and between 40
    // and 60 down.
    expect(look([140, 40], [160, 40], [140, 60])).toEqual(['red', 'nothing', 'nothing']);
    picture.zoom = 1;
    picture.cancelScale9Grid();
    expect(look([90, 50], [110, 50])).toEqual(['red', 'nothing']);
    picture.overspread = '1';
    expect(look([390, 390])).toEqual(['red']);
  });

  it.each([
    ['0', [5, 5]],
    ['1', [35, 5]],
    ['2', [5, 35]],
    ['3', [35, 35]],
  ])('is mirrored by type %s', async (mirrorType, corner) => {
    const { stage, place } = opened;
    place(new ImgView(), { src: 'corner.png', mirrorType });
    await stage.frames(3);
    // The corners stand in the order of the types, so the place of the red one is the type itself.
    // Without red the index is -1 and the comparison fails.
    const corners: [number, number][] = [
      [5, 5],
      [35, 5],
      [5, 35],
      [35, 35],
    ];
    expect(corners[look(...corners).indexOf('red')]).toEqual(corner);
  });

  it('turns about its anchor', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView(), { src: 'red.png', x: 200, y: 200 });
    await stage.frames(3);
    expect(look([250, 230], [190, 190])).toEqual(['red', 'nothing']);
    picture.rotate = 90;
    // Turned about its upper left corner at (200, 200), the picture covers 140 to 200 across and
    // 200 to 300 down.
    expect(look([170, 290], [250, 230])).toEqual(['red', 'nothing']);
    picture.setAnchor(0.5, 0.5);
    picture.rotate = 90;
    // With the anchor in its middle it covers 170 to 230 across and 150 to 250 down. Not turned,
    // it would give the opposite answer at both points.
    expect(look([200, 160], [160, 200])).toEqual(['red', 'nothing']);
    picture.rotateAni(180, 100, true);
    picture.rotateAni(180, 100, true);
    picture.stopRotateTween();
    await stage.wait(50);
    expect(picture.rotate).toBeGreaterThan(90);
    picture.dispose();
    await stage.frames(3);
  });

  it('shows a part of the picture once all of it is told', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView(), {
      src: 'red.png',
      isRectShown: 'true',
      r_x: 0,
      r_y: 0,
      r_w: 50,
      r_h: 40,
    });
    await stage.frames(3);
    expect(look([45, 35], [55, 35], [45, 45])).toEqual(['red', 'nothing', 'nothing']);
    picture.r_w = 0;
    picture.isRectShown = 'maybe';
    picture.r_w = 80;
    picture.isRectShown = 'false';
    picture.r_w = 20;
    // The part is still 80 wide: 'maybe' didn't switch it off, 'false' didn't bring back the whole
    // picture, which would colour (85, 35), and the width of 20 set after that changed nothing.
    expect(look([75, 35], [85, 35])).toEqual(['red', 'nothing']);
  });

  it('shows one frame of a larger picture, beneath its children', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView());
    place(new ImgView(), { src: 'blue.png' }, picture);
    const answers: unknown[] = [];
    picture.addEventListener('loadcomplete', (...loaded: unknown[]) => answers.push(loaded));
    await stage.frames(3);
    picture.setAtlas('red.png', [10, 10, 60, 30]);
    await stage.frames(3);
    picture.setAtlas('red.png', [10, 10, 60, 30]);
    picture.setAtlas('missing.png', [0, 0, 5, 5]);
    expect(look([10, 10], [50, 10])).toEqual(['blue', 'nothing']);
    await stage.frames(3);
    // A first load answers with true, the same frame asked for again with no argument at all, and
    // a missing picture with false.
    expect(answers).toEqual([[true], [], [false]]);
  });

  it('is revealed along an arc, as soon as it has a size', async () => {
    const { stage, place } = opened;
    const picture = place(new ImgView(), { src: 'blue.png' });
    // A quarter of a circle, clockwise from the top, 20 pixels wide
    picture.setMask(0, [0, 1, 90, 20]);
    await stage.frames(3);
    expect(look([34, 14], [6, 14], [20, 20])).toEqual(['blue', 'nothing', 'nothing']);
    picture.setMask(0, [1, -1, 90, 20]);
    expect(look([34, 6], [6, 34], [6, 6])).toEqual(['blue', 'blue', 'nothing']);
  });
});

describe('CImgView', () => {
  it('takes the attributes of its picture, and the taps', async () => {
    const { stage, scene, place } = opened;
    const widget = new CImgView();
    const log = loads(widget);
    place(widget, {
      w: '300',
      h: '60',
      normal: 'red.png',
      pic: 'green.png',
      alignHorizontal: '1',
      clickEvents: 'buy',
    });
    await stage.frames(3);
    // The picture keeps 0 for the middle, not the 1 of the attribute. Its pic is set after normal,
    // so green is what stays.
    expect([log.count, widget.getProperty('pic'), widget.getProperty('alignHorizontal')]).toEqual([
      2,
      'green.png',
      0,
    ]);
    // In the middle of 300 pixels a picture of 100 covers 100 to 200.
    expect(look([90, 10], [110, 10], [190, 10])).toEqual(['nothing', 'green', 'green']);
    // The tap hits the picture, which lets it through to the container that has the event.
    await stage.tap(150, 30);
    expect(scene.taps).toEqual(['buy']);
    widget.setAttr('pic', 'missing.png');
    await stage.frames(3);
    // A picture that fails completes the container too.
    expect(log.count).toBe(3);
  });
});
