/*
 * Puts display objects on a simulated stage and checks what can be seen, heard or measured there.
 * A new stage of 400 by 300 is opened before a test, with plain one-coloured pictures of 100 by 50
 * and a bare game whose list names two of them. A test hangs objects on the canvas, lets frames or
 * milliseconds pass, and then reads the objects' own numbers or the pixels of the stage. Tests
 * that need other files or another size close that stage and put their own into the shared
 * `stage`, so that the closing step afterwards still gets the right one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../tests/kit/coloredPicture';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { Game } from '../../works/writer/game/Game';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { BitmapFont } from './BitmapFont';
import { OBitmap } from './OBitmap';
import { OContainer } from './OContainer';
import type { ODisplayObject } from './ODisplayObject';
import { OFlowText } from './OFlowText';
import { ONButton } from './ONButton';
import { OScrollBar } from './OScrollBar';
import { OSlideContainer } from './OSlideContainer';
import { OText } from './OText';
import { Panel } from './Panel';

let stage: Stage;
beforeEach(async () => {
  const [red, blue, green] = ['#c33', '#33c', '#3c3'].map(colour => coloredPicture(colour, 100, 50));
  const files = { 'red.png': red, 'blue.png': blue, 'autojx.png': green };
  stage = await openStage({ width: 400, height: 300, files });
  // Red and blue can be had in two ways: by their plain address, or by a path of the work that the
  // list leads to the same file. Tests take the path when the entry in the list matters, as for
  // sizes told there.
  bareGame(stage, { files: { 'graphics/other/red.png': 'red.png', 'graphics/other/blue.png': 'blue.png' } });
});
afterEach(() => stage.close());

/**
 * The canvas becomes the parent directly, without a container between. The object is handed back
 * so that it can be made and shown in one expression.
 */
function show<T extends ODisplayObject>(object: T, index = 0): T {
  object.parent = rt.g;
  object.setIndex(index);
  return object;
}

/** Red, green and blue of a point, in the first digits. */
const colourAt = (x: number, y: number) => {
  // Four bytes a pixel, in rows of 400: the point 250, 110 begins at (110 * 400 + 250) * 4 =
  // 177000. The row length is fixed, so this holds for stages 400 wide.
  const at = (y * 400 + x) * 4;
  // Keeps the upper hex digit of each channel: 0xcc, 0x33, 0x33 become "c33", which reads like the
  // colours given to the pictures and forgives small differences from drawing.
  return [...stage.pixels().subarray(at, at + 3)].map(value => (value >> 4).toString(16)).join('');
};

describe('a display object', () => {
  it('says where its movements lead, and can be put there at once', async () => {
    const picture = show(new OBitmap('Graphics/Other/red.png'));
    await stage.frames(2);
    const done = vi.fn();
    picture.moveTo(200, 100, 1000, done);
    picture.rotateImage(90, 1000, 0, 0, false, 10);
    await stage.wait(100);
    // After a tenth of the way, x and y already name the goal, while the pixel there is still
    // black: the numbers tell where the picture is going, not where it is drawn.
    expect([picture.x, picture.y, colourAt(250, 110)]).toEqual([200, 100, '000']);
    // With its corner at 200, 100, a quarter turn lays the 100 by 50 picture over x 150 to 200 and
    // y 100 to 200. The point 205, 110 would be red without the turn.
    picture.stopToGoal();
    await stage.frames(2);
    // Turned around its corner: it hangs down from there, to the left.
    expect([colourAt(195, 195), colourAt(205, 110)]).toEqual(['c33', '000']);
    expect(picture.rotateType).toBe(10);
    // Outlasts the full second that the movement was given. Its callback stays silent, as a
    // movement cut short doesn't report an end.
    await stage.wait(1000);
    expect(done).not.toHaveBeenCalled();
  });

  it('tells its size as it is seen', async () => {
    const picture = show(new OBitmap('red.png'));
    await stage.frames(2);
    picture.setScale(0.5, 2);
    // 100 * 0.5 wide and 50 * 2 high: the scale is reckoned in, although width and height of the
    // picture itself are 100 and 50.
    expect(picture.getRect()).toEqual({ x: 0, y: 0, width: 50, height: 100 });
  });

  it('keeps touches from what lies below once it blocks them', async () => {
    const below = vi.fn();
    const ground = show(new OBitmap('red.png'));
    await stage.frames(2);
    ground.addEvent('click', below);
    const mask = show(new OContainer(400, 300), 5);
    mask.setSize(400, 300);
    // This tap falls through the mask, which lies above but doesn't block yet; the second one is
    // kept. A single call therefore proves both halves.
    await stage.tap(50, 25);
    mask.setBlockTouch(true);
    await stage.tap(50, 25);
    expect(below).toHaveBeenCalledOnce();
  });
});

describe('a picture', () => {
  it('has the size that the list of compressed files tells', async () => {
    // Sizes in the list count only at this quality; without it, the picture would be measured at
    // its real 100 by 50.
    rt.quality = '31';
    Object.assign(rt.fileList.get('graphics/other/red.png')!, { obj: { w: 200, h: 150 } });
    const picture = new OBitmap('Graphics/Other/red.png');
    await stage.frames(2);
    expect([picture.width, picture.height]).toEqual([200, 150]);
    // No size is told for this address, so the real one has to come back. The 200 by 150 of the
    // picture before mustn't stick.
    picture.setUrl('blue.png');
    await stage.frames(2);
    expect([picture.width, picture.height]).toEqual([100, 50]);
  });

  it('keeps the size that its owner has given it', async () => {
    rt.quality = '31';
    Object.assign(rt.fileList.get('graphics/other/red.png')!, { obj: { w: 200, h: 150 } });
    // On its way at first, then held.
    for (let times = 0; times < 2; times++) {
      // One gets its size plainly and the other with a grid. Both ways count as the owner's wish
      // and must outlast the 200 by 150 that the list tells when the picture arrives.
      const [picture, frame] = [0, 1].map(() => new OBitmap('Graphics/Other/red.png'));
      picture.setSize(40, 30);
      frame.setSizeGrid([4, 4, 4, 4], 60, 50);
      await stage.frames(2);
      expect([picture, frame].map(({ width, height }) => [width, height])).toEqual([
        [40, 30],
        [60, 50],
      ]);
    }
  });

  it('fails at once when the work lacks it, and loads nothing twice', async () => {
    const [loaded, failed] = [vi.fn(), vi.fn()];
    const picture = new OBitmap('graphics/other/none.png', loaded, failed);
    // No frame has passed yet: a path that the list lacks is reported before the constructor
    // returns.
    expect(failed).toHaveBeenCalledOnce();
    // The second round asks for the address that is already shown, so `loaded` isn't called again.
    for (let times = 0; times < 2; times++) {
      picture.setUrl('red.png');
      await stage.frames(2);
    }
    expect(loaded).toHaveBeenCalledOnce();
  });

  describe('that gets lost', () => {
    let isLost: boolean;
    beforeEach(() => {
      isLost = true;
      const { network } = stage.machine;
      // Kept and bound before the spy takes its place; otherwise passing a request on would call
      // the spy again without end.
      const send = network.send.bind(network);
      vi.spyOn(network, 'send').mockImplementation(async request => {
        // Clearing `isLost` brings the connection back without touching the pictures, so whatever
        // appears afterwards was asked for again by the player itself.
        if (isLost && request.url === 'red.png') throw new Error('no connection');
        return send(request);
      });
    });

    it('is asked for until it comes, and has the size that was wanted', async () => {
      const picture = show(new OBitmap('red.png'));
      picture.setSize(200, 100);
      await stage.wait(5000);
      // The point 150, 80 lies outside the picture's own 100 by 50 but inside the wanted 200 by
      // 100. Red there later proves that the picture came and that its size was kept.
      expect(colourAt(150, 80)).toBe('000');
      isLost = false;
      await stage.wait(5000);
      expect(colourAt(150, 80)).toBe('c33');
    });

    it('turns around the point that was meant as soon as it comes', async () => {
      const picture = show(new OBitmap('red.png'));
      picture.setPosition(200, 100);
      // The turn takes a millisecond and is over while the picture still has no size. It has to be
      // put right on arrival, to cover the same x 150 to 200 and y 100 to 200 as a picture that
      // was there from the start.
      picture.rotateImage(90, 1, 0, 0, false, 10);
      isLost = false;
      await stage.wait(2000);
      expect([colourAt(195, 195), colourAt(205, 110)]).toEqual(['c33', '000']);
    });

    it('leaves a button that can be tapped, in the colours of the player', async () => {
      const tapped = vi.fn();
      const button = show(new ONButton('red.png', 'red.png', 'Go'));
      // Filtering by transparency is on although there are no pixels to judge by yet. The tap on
      // the label has to count all the same.
      button.setTransparencyFiltering(true);
      button.addClick(tapped);
      await stage.wait(100);
      await stage.tapText('Go');
      expect(tapped).toHaveBeenCalledOnce();
      isLost = false;
      await stage.wait(2000);
      expect([button.width, colourAt(2, 2)]).toEqual([100, 'c33']);
    });

    it('is forgotten with whatever showed it', async () => {
      const holder = new OContainer();
      holder.addChild(new OBitmap('red.png'));
      const picture = new OBitmap('red.png');
      // Two ways to lose interest in the red picture: here its owner shows another one instead,
      // and above its container is disposed with it inside.
      picture.setUrl('blue.png');
      await stage.frames(5);
      holder.dispose();
      picture.dispose();
      const { requests } = stage.machine.network;
      // Counted after both are gone. With the connection back, one more attempt within the next
      // five seconds would raise the number.
      const before = requests.length;
      isLost = false;
      await stage.wait(5000);
      expect(requests.length).toBe(before);
    });
  });

  it('that the host holds is measured before the call is over', async () => {
    show(new OBitmap('red.png'));
    await stage.frames(2);
    // The width is read in the same expression that makes the picture, with no frame between. That
    // works because the first picture has already brought the file to the host.
    expect(new OBitmap('red.png').width).toBe(100);
  });
});

it('a button plays its sound before it is heard, and can be silenced', async () => {
  const log: string[] = [];
  const sound = { FileName: { toString: () => 'tick.mp3' }, Volume: 60 };
  Object.assign(rt.tv.data.System, { SEClick: sound });
  rt.oaudio = { playSE: () => log.push('sound') } as never;
  const button = show(new ONButton('red.png', 'blue.png', 'Go'));
  await stage.frames(2);
  const click = (what: string) => log.push(what);
  button.addClick(click, 'go');
  await stage.tapText('Go');
  // With its listener gone, the button doesn't play the sound either: the second tap adds nothing
  // to the log.
  button.removeClick(click);
  await stage.tapText('Go');
  expect(log).toEqual(['sound', 'go']);
});

describe('a list', () => {
  // A view 100 high with one item of 50 whose lower edge lies at `height`. With 300 it can be
  // moved by 200, with 80 not at all.
  const list = (height: number) => {
    const slide = show(new OSlideContainer(100, 100));
    const item = new OBitmap('red.png');
    slide.addChild(item);
    item.setPosition(0, height - 50);
    return slide;
  };

  it('is dragged within its items, glides on, and says that it was dragged', async () => {
    const slide = list(300);
    await stage.frames(2);
    const frame = async () => {
      slide.update();
      await stage.frames();
    };
    // Set by hand before the finger goes down; the drag has to clear it, as the check after the
    // moves shows.
    rt.onTouchDown = true;
    await stage.press(50, 90);
    for (const y of [80, 70, 60]) {
      await stage.move(50, y);
      await frame();
    }
    // From 90 to 60 the finger goes up by 30, and the list follows one to one.
    expect([slide.currentOffsetY, slide.hasMoved, rt.onTouchDown]).toEqual([-30, true, false]);
    await stage.release(50, 60);
    for (let i = 0; i < 30; i++) await frame();
    // Thirty updates after the release have carried it 105 further, still short of its limit of
    // -200.
    expect(slide.currentOffsetY).toBe(-30 - 105);
    // Far too much on purpose: the offset stops at 100 - 300 = -200, where the last item meets the
    // lower edge.
    slide.touchScrollBar(0, -900);
    expect(slide.currentOffsetY).toBe(-200);
    // A tap without a move takes the mark back, so that a click after a drag can be told from the
    // drag itself.
    await stage.tap(50, 50);
    expect(slide.hasMoved).toBe(false);
  });

  it('that has room for its items stays, and shows nothing beyond its edge', async () => {
    const slide = list(80);
    await stage.frames(2);
    slide.touchScrollBar(0, -50);
    expect(slide.currentOffsetY).toBe(0);
    // The item now spans y 80 to 130 in a view that ends at 100: it's red at 90 and cut off at
    // 110.
    (slide.childList[0] as OBitmap).setPosition(0, 80);
    await stage.frames();
    expect([colourAt(10, 90), colourAt(10, 110)]).toEqual(['c33', '000']);
  });
});

it('a bar fills up to its value, and takes another while it is held', async () => {
  const bar = show(new OScrollBar('red.png', 'graphics/other/blue.png', 30, 100, true));
  await stage.frames(3);
  // A value of 30 out of 100 fills 30 of the 100 pixels: blue at 25, the red ground at 35.
  expect([colourAt(25, 10), colourAt(35, 10)]).toEqual(['33c', 'c33']);
  // Nobody holds the bar, so the value is refused. After the press the same call is accepted, and
  // 120 is cut down to the maximum of 100.
  expect(bar.updateValue(50)).toBe(false);
  await stage.press(20, 10);
  expect(bar.updateValue(120)).toBe(true);
  bar.update();
  await stage.frames();
  expect([bar.value, colourAt(95, 10)]).toEqual([100, '33c']);
  const late = new OScrollBar('red.png', 'blue.png', 1, 1);
  // Hidden before its pictures have come; their arrival mustn't make it visible again.
  late.setVisible(false);
  await stage.frames(3);
  expect(late.visible).toBe(false);
});

describe('a flowing text', () => {
  it('breaks and colours its characters one by one', () => {
    const text = new OFlowText('');
    // Measured rather than written down, so that the places below hold whatever width the host's
    // font has.
    const [character] = [new OText('字', false, 20).textWidth];
    text.size = 20;
    text.setTextLineHeight(1.5);
    // Room for three characters and a half, so the fourth goes to the next line. Lines are 1.5 *
    // 20 = 30 apart, and three of them make the height of 90. The colour code takes no room.
    text.maxWidth = character * 3.5;
    text.setText('一二\\c[255,0,0]三四\\n五');
    expect(text.childList.map(each => [(each as OText).x, (each as OText).y])).toEqual([
      [0, 0],
      [character, 0],
      [character * 2, 0],
      [0, 30],
      [0, 60],
    ]);
    expect([text.textWidth, text.textHeight]).toEqual([Math.round(character * 3), 90]);
    // The emoji is two units of a JavaScript string; splitting by units would give two broken
    // children instead of one.
    text.setText('\\c[0,0,0]😀');
    expect(text.childList.map(each => (each as OText).text)).toEqual(['😀']);
    text.setText('六');
    expect(text.childList).toHaveLength(1);
    expect(text.mainText?.text).toBe('六');
  });

  it('knows no pauses', () => {
    // Codes for pauses vanish from the text together with their arguments, and the letters around
    // them close up.
    expect(new OFlowText('a\\s[3]b\\|c\\=').mainText?.text).toBe('abc');
  });
});

describe('the font of a work', () => {
  const load = () => new Promise<void>(done => BitmapFont.getInstance().init(done));

  it('is read, measured and drawn', async () => {
    const game = new Game('Letters');
    game.story('One').tells('灯塔 A');
    // The bare game gets its list from these keys, in lower case like the paths of the first
    // stage.
    const files = Object.fromEntries(
      Object.entries(game.files).map(([path, content]) => [path.toLowerCase(), content]),
    );
    stage.close();
    stage = await openStage({ width: 400, height: 300, files });
    bareGame(stage, { files: Object.keys(files) });
    const loaded = load();
    await stage.frames(5);
    await loaded;
    const font = BitmapFont.getInstance();
    expect(font.fontHeight).toBeGreaterThan(10);
    // The player's own measure and the host's must agree, as texts in this font are laid out by
    // the first and drawn by the second.
    expect(font.getTextWidth('灯塔')).toBe(host.SAL_getTextSize(host.SALText('灯塔', null, true))[0]);
    // A character that the story doesn't use has no width here, rather than a guessed one.
    expect(font.getTextWidth('囧')).toBe(0);
    show(new OText('灯塔 A', true));
    await stage.frames(2);
    stage.picture('game-font.png');
    expect(stage.pixels().some(value => value > 0)).toBe(true);
  });

  it("that is missing leaves texts in the host's own", async () => {
    // Loading has to call back even when there is no font to be had; otherwise this line would
    // wait until the test runs out of time.
    await load();
    expect(BitmapFont.getInstance().fontHeight).toBeGreaterThan(10);
  });
});

describe('a panel', () => {
  // The last number is the shorter side divided by 540: 720 / 540 = 4/3 and 1080 / 540 = 2.
  it.each([
    [540, 960, 1],
    [1280, 720, 4 / 3],
    [1080, 1920, 2],
  ])(
    'is as large as it has to be in a work of %i by %i, and keeps touches until it closes',
    async (...size) => {
      const [width, height, scale] = size;
      stage.close();
      stage = await openStage({ width, height, files: { 'autojx.png': coloredPicture('#c93', 145, 46) } });
      bareGame(stage);
      const below = vi.fn();
      // Listens on the canvas itself, beneath the panel, to hear taps that get past it.
      stage.host.api.SAL_addClick(stage.canvas, below);
      const panel = new Panel(360, 220);
      const text = panel.addText('Bought.', -40);
      const button = panel.addButton('lit', 'Fine', [-72, 40, 145, 46], () => panel.dispose());
      panel.showAt(10);
      await stage.frames(30);
      // The button is placed at 40 with a height of 46, so its lower edge belongs at 86. In the
      // work of 1280 by 720 its top is floor(360 + 53.3) = 413, and (360 + 114.7 - 413) / (4/3) =
      // 46.25, which rounds to 46.
      const bottom = (height / 2 + 86 * scale - button.y) / scale;
      expect([text.size / scale, button.width / scale, bottom].map(Math.round)).toEqual([20, 145, 46]);
      // Near the corner of the screen and far outside the panel's 360 by 220: there the shade has
      // to hold the tap back.
      await stage.tap(5, 5);
      expect(below).not.toHaveBeenCalled();
      await stage.tapText('Fine');
      expect(stage.sees('Bought.')).toBe(false);
    },
  );
});
