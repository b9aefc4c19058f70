/*
 * Runs the stage in a drawn scene and judges it by pixels, saved frames and the state of its
 * layers. A test calls open(), which fills the shared scene and work, then tells events through
 * scene.play or scene.start and lets time pass before it looks. The stage is reached through
 * rt.tv, so open() has to come before anything is read from it. Layers, effects, the menu button
 * and saves that are loaded again are covered, and whatever scene is open at the end is closed by
 * afterEach.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { eventsOf } from '../../tests/kit/game/gameStory';
import { harbour, playerPictures } from '../../tests/kit/harbour';
import { says } from '../../works/writer/game/lines';
import { film, flash, Layer, shake, shakeOn, snow } from '../../works/writer/game/stage';
import { DChatItem } from '../data/DChatItem';
import { rt } from '../runtime/globals';
import { scenes } from '../runtime/scenes';
import { DCanvas, type SaveFrame } from '../saves/FrameInfo';
import { SFloatButton } from '../screens/SFloatButton';
import { CChatLayer } from './CChatLayer';

/**
 * Higher numbers lie above lower ones, so bay at 1 is behind keeper at 4 and the animations at 5
 * and 6. Some tests look layers up by these numbers, so they can't be changed here alone.
 */
const [bay, keeper, boats, lamp] = [1, 4, 5, 6].map(depth => new Layer(depth));

let scene: GameScene;
let work: ReturnType<typeof harbour>;

/**
 * Both animations are told in a story before the scene opens, so the opened game already names
 * them, though the tests play events of their own. The options are spread last: files given there
 * replace the player pictures instead of adding to them.
 */
async function open(width = 960, height = 540, options = {}): Promise<void> {
  work = harbour(width, height);
  const animations = [boats.play(work.boats, { sail: 'again' }), lamp.play(work.lamp, { blink: 'again' })];
  work.game.story('Evening').tells(...animations);
  scene = await GameScene.open(work.game, { files: playerPictures, ...options });
}

/** Red, green and blue of a point, in the first digits. */
const colourAt = (x: number, y: number) => {
  // Pixels lie row by row, four bytes each. At a width of 960, the point 5, 2 begins at (2 * 960 +
  // 5) * 4 = 7700.
  const at = (y * rt.gGameWidth + x) * 4;
  // Dropping the lower four bits leaves one hex digit per colour: 51, 102, 170 becomes '36a'.
  // Small differences in drawing mostly vanish, unless a value lies next to a multiple of 16.
  return [...scene.stage.pixels().subarray(at, at + 3)].map(value => (value >> 4).toString(16)).join('');
};

// Closes the scene opened last; a test that opens a second one has to close the first by itself.
afterEach(() => scene.close());

describe('the whole stage', () => {
  it.each([
    [960, 540, [922, 34]],
    [540, 960, [482, 30]],
  ])('shows itself %i by %i', async (width, height, [menuX, menuY]) => {
    await open(width, height);
    await scene.play(
      bay.show('Background/bay.svg'),
      keeper.show('Chara/keeper.svg', { x: 120, y: height - 300 }),
      boats.play(work.boats, { sail: 'again', fly: 'again' }, { x: 100, y: height / 2 }),
      lamp.play(work.lamp, { blink: 'again' }, { x: 20, y: 20 }),
      snow(2),
    );
    rt.hintMessage.setHint('缓存已满，清理下本地的缓存吧！');
    await scene.stage.wait(700);
    scene.stage.picture(`game-stage-${width}.png`);
    // The point lies on the menu button. Its place depends on the size of the stage, so the table
    // gives it for both.
    expect(colourAt(menuX, menuY)).toBe('36a');
    await scene.play(flash(2));
    await scene.stage.wait(300);
    scene.stage.picture(`game-stage-flash-${width}.png`);
    // 300 ms into a flash of two seconds most of its light is left, which lifts the dark corner to
    // digits between d and f.
    expect(colourAt(5, height - 5)).toMatch(/[d-f]{3}/);
    await scene.stage.wait(2000);
    // After 2300 ms the flash is over, and the corner has the colour of the bay again.
    expect(colourAt(5, height - 5)).toBe('245');
  });
});

it('snow falls as soon as its picture comes', async () => {
  let isLost = true;
  // Throwing plays a broken connection for the snow picture; undefined leaves a request to the
  // scene's usual answer.
  const answer = ({ url }: { url: string }) => {
    if (isLost && url.endsWith('snow.png')) throw new Error('no connection');
    return undefined;
  };
  await open(960, 540, { answer });
  // moves() compares the whole stage, so the menu is taken out of the comparison first.
  rt.tv.canvas.menuIsShow(false);
  const moves = async () => {
    const before = scene.stage.pixels();
    await scene.stage.wait(100);
    return !scene.stage.pixels().equals(before);
  };
  // The stage keeps the type in weatherType while the picture is missing. Once it comes, the
  // callback that CMain gave to wantPicture starts the weather again with that type.
  await scene.play(snow(5));
  await scene.stage.wait(500);
  expect(await moves()).toBe(false);
  isLost = false;
  // Leaves time for the picture to be fetched after all; the test itself doesn't start the snow a
  // second time.
  await scene.stage.wait(3000);
  expect(await moves()).toBe(true);
});

describe('a save', () => {
  // Going through JSON leaves what a stored save would hold, and cuts it off from the live
  // objects, so later changes on the stage can't alter it.
  const save = (): SaveFrame => {
    const frame = rt.operationFrame.DeParseFrameInfo(1, true);
    return JSON.parse(JSON.stringify(frame));
  };
  // Resolves when ParseFrameInfo calls back. The tests below don't await it: they let the stage
  // run for a while and then look.
  const load = (frame: SaveFrame) => new Promise<void>(done => rt.operationFrame.ParseFrameInfo(frame, done));
  const message = (content: string) => Object.assign(new DChatItem(), { type: 1, characterID: 1, content });

  it('has an animation whose file is still missing, and which shows itself when it comes', async () => {
    let isLost = true;
    const answer = ({ url }: { url: string }) => {
      if (isLost && url.endsWith('boats.oaf2')) throw new Error('no connection');
      return undefined;
    };
    const show = () => scene.play(boats.play(work.boats, { anchored: 'again' }, { x: 100, y: 100 }));
    const look = async () => {
      rt.tv.canvas.menuIsShow(false);
      await scene.stage.wait(200);
      return scene.stage.pixels();
    };
    await open(960, 540, { answer });
    await show();
    const missing = await look();
    // The save is made and loaded while the file is still missing, so it has to hold the animation
    // without ever having shown it.
    load(save());
    isLost = false;
    await scene.stage.wait(10_000);
    const late = await look();
    expect(late.equals(missing)).toBe(false);
    // afterEach will close just the second scene, so this one ends here.
    scene.close();

    // The second scene has the file from the start and serves as the measure: the late animation
    // has to look exactly like it.
    await open();
    await show();
    expect((await look()).equals(late)).toBe(true);
  });

  it.each([106, 104])('brings back where everything was going, in works of version %i', async version => {
    await open();
    // Set before the chat is placed and saved, because the layer of a chat depends on the age of
    // the work.
    rt.tv.DataVer = version;
    const { canvas } = rt.tv;
    await scene.play(
      bay.show('Background/bay.svg'),
      keeper.show('Chara/keeper.svg', { x: 120, y: 240 }),
      new Layer(7).show('Oafs/boat.svg', { x: 500, y: 300, mirror: true }),
      new Layer(8).show('Chara/keeper.svg', { x: 700, y: 200, scale: 50 }),
      boats.play(work.boats, { anchored: 'again', dive: 'once' }, { x: 100, y: 100, mirror: true }),
      lamp.play(work.lamp, { off: 'again' }, { x: 20, y: 20 }),
      keeper.moveTo({ x: 300, y: 200, scale: 115, opacity: 130 }, 1),
      new Layer(7).turnTo(120, 1, { x: 10, y: 40 }),
      boats.moveTo({ x: 500, y: 60, scale: 80, mirror: true }, 1),
      boats.turnTo(20, 1),
    );
    // Chat 3 lies on layer 3 in newer works. In older ones OLD_CHAT_START is added, 3 + 200 = 203,
    // the same sum as in chatDepth().
    const chat = canvas.putLayer(
      version === 104 ? 203 : 3,
      new CChatLayer({ id: 3, startX: 700, startY: 60, width: 160, height: 100, opacity: 1 } as never),
    );
    const bubbles = [message('one'), message('two')];
    for (const bubble of bubbles) canvas.addChatData(3, bubble);
    chat.addChatItemList(bubbles);
    canvas.addChatData('12', message('heard by nobody'));
    canvas.sFloatButton = new SFloatButton();
    canvas.sFloatButton.showButtonByIndex(1, true);
    // The movements take one second, so the save below falls into the middle of them.
    await scene.stage.wait(400);
    // The speaker stands out while a line is told.
    const [line] = eventsOf(says('Keeper', 'Ahoy.', { stepsForward: 8 }));
    canvas.message[1].Talk(line.Argv);
    await scene.stage.frames();

    const saved = save();
    // The line was told past the running story, so a load won't tell it again. It has to be gone
    // from the first picture too, or the two could never match.
    canvas.message[1].TerminateMessage();
    canvas.message[1].msgBoxFadeOut();
    // Brings all movements to their goals. The picture taken now shows where things were going,
    // and that is what the loaded save is measured by.
    await scene.stage.wait(1000);
    scene.stage.picture(`game-stage-saved-${version}.png`);
    const before = scene.stage.pixels();
    scene.close();

    // Late pictures make sure that the load copes with layers whose pictures aren't there yet.
    await open(960, 540, { pictureDelay: 100 });
    rt.tv.DataVer = version;
    // What earlier stories have loaded is fetched again.
    rt.tv.oaf2Data.clear();
    load(saved);
    await scene.stage.wait(500);
    // The first picture has the menu button on it, so it's shown here as well before the
    // comparison.
    rt.tv.canvas.menuIsShow(true);
    await scene.stage.frames();
    scene.stage.picture(`game-stage-loaded-${version}.png`);
    expect(scene.stage.pixels().equals(before)).toBe(true);
    const { chatData } = rt.tv.canvas;
    // The chats come in the order in which they were first written to. The id '12' was given as a
    // string and counts as the number 12; its message is kept although no layer shows that chat.
    expect([...chatData.values()].map(each => each.map(item => item.content))).toEqual([
      ['one', 'two'],
      ['heard by nobody'],
    ]);
    // What plays once is over; all else is saved as it was.
    const { Canvas, OAF2 } = saved;
    // The boats are first in the list, and their last action is the dive that played once. It has
    // ended since the save, so it's taken out of what is expected.
    if (OAF2) OAF2.OafDataList[0].actionType.pop();
    expect(save()).toMatchObject({ Canvas, OAF2 });
  });

  it('leaves out the message that is being sent: it is sent again', async () => {
    await open();
    for (const text of ['one', 'two']) rt.tv.canvas.addChatData(3, message(text));
    // Makes sending to chat 3 the current event. As finish() says false, the save must take the
    // newest message, 'two', as still under way and leave it out.
    rt.tv.inter.loadEvent([{ Code: 221, Indent: 0, Argv: ['3'] }]);
    Object.assign(rt.tv.inter, { pos: 0, event: { finish: () => false } });
    expect(save().Canvas.chatNewInfo[3].data).toMatchObject([{ message: 'one' }]);
  });

  it('of other players may list its pictures one by one', async () => {
    await open();
    // Numbers and flags may be strings here: X '10.5' is cut to 10, Mirror '1' counts as true, and
    // an opacity of 127 becomes 127 / 255.
    const picture = { id: 9, path: 'graphics/chara/keeper.svg', X: '10.5', Y: 20, Opacity: 127, Mirror: '1' };
    const unknown = { ...picture, id: 2, path: 'graphics/none.png' };
    // A zoom is in percent, so 50 becomes a scale of 0.5. The null and the picture that the work
    // lacks must leave no layer behind.
    const Layers = JSON.stringify([null, { ...picture, ZoomX: 50, ZoomY: 100 }, unknown]);
    rt.tv.canvas.loadCloudData({ ...new DCanvas(), Layers });
    const [restored, ...others] = Object.values(rt.tv.canvas.GamePictrue);
    expect(others).toEqual([]);
    expect(restored).toMatchObject({ x: 10, y: 20, alpha: 127 / 255, scale_x: 0.5, mirror: true });
  });
});

describe('a layer', () => {
  const layer = (depth: number) => rt.tv.canvas.GamePictrue[depth]!;

  it('is hurried to where its movements lead, and stays there', async () => {
    await open();
    await scene.play(
      keeper.show('Chara/keeper.svg', { x: 100, y: 100 }),
      keeper.moveTo({ x: 300, y: 100 }, 5),
      keeper.turnTo(180, 5),
    );
    await scene.stage.wait(500);
    // The keeper is 180 wide and has moved about 20 of 200 by now, so he ends near 300 and doesn't
    // reach 390 yet. At his goal, 390 is his middle.
    expect(colourAt(390, 370)).toBe('000');
    rt.onTouchLong = true;
    await scene.stage.frames(2);
    // Upside down: the hair is near the lower edge.
    expect(colourAt(390, 370)).toBe('223');
    // Begun while the screen is still held, this movement must jump to its end as well: 600 + 90 =
    // 690.
    await scene.play(keeper.moveTo({ x: 600, y: 100 }, 5));
    rt.onTouchLong = false;
    // Time after the release would show a movement that runs on or falls back.
    await scene.stage.wait(200);
    expect([colourAt(690, 370), colourAt(390, 370)]).toEqual(['223', '000']);
  });

  it('shows a new picture upright from its first frame on', async () => {
    await open();
    await scene.play(keeper.show('Oafs/boat.svg', { x: 400, y: 200 }), keeper.turnTo(180, 0));
    await scene.stage.wait(50);
    // Its hull is above now.
    expect(colourAt(480, 215)).toBe('fed');
    // Started without waiting, so that the very first frame can be checked. An angle left over
    // from the old picture would show the hull here.
    scene.start(keeper.show('Oafs/boat.svg', { x: 400, y: 200 }));
    await scene.stage.frames();
    expect(colourAt(480, 215)).toBe('000');
  });

  it('holds the story up until its picture has come, and gets none that nobody wants any more', async () => {
    await open(960, 540, { pictureDelay: 300 });
    scene.start(keeper.show('Chara/keeper.svg'), bay.show('Background/bay.svg'));
    await scene.stage.wait(200);
    // The story stands at its first event until the keeper's picture arrives after 300 ms. At 400
    // ms it's at the second, which waits for the bay in turn.
    expect(rt.tv.inter.pos).toBe(0);
    await scene.stage.wait(200);
    expect([rt.tv.inter.pos, layer(4).width]).toEqual([1, 180]);
    // A new story takes over while the bay's picture is on its way. It would arrive within the
    // next 400 ms, and must not make a layer then.
    scene.start(keeper.hide());
    await scene.stage.wait(400);
    expect(Object.keys(rt.tv.canvas.GamePictrue)).toEqual([]);
  });

  it('goes on without pictures that the work lacks, and passes over impossible numbers', async () => {
    await open();
    await scene.play(
      keeper.show('Chara/keeper.svg'),
      keeper.show('Chara/nobody.svg'),
      new Layer(-1).show('Chara/keeper.svg'),
      new Layer(2).moveTo({ x: 5 }, 1),
      boats.play({ ...work.boats, file: 'Oafs/lost.oaf2' } as never, {}, { instead: 'Oafs/boat.svg' }),
      new Layer(4e9).show('Chara/keeper.svg', { x: 600 }),
    );
    // The picture that isn't there leaves layer 4 in place but empty. Layer -1 and the movement of
    // the bare layer 2 make nothing. 4e9 is still a valid array index, as it's below 2 ** 32 - 1.
    expect(Object.keys(rt.tv.canvas.GamePictrue)).toEqual(['4', '5', '4000000000']);
    await scene.stage.frames(2);
    expect([colourAt(90, 200), colourAt(45, 40)]).toEqual(['000', 'fed']);
  });

  it('takes its picture and place from the story where that names them', async () => {
    await open();
    const { vars, string } = rt.tv.system;
    vars.setVar(work.x.index, 40);
    vars.setVar(work.y.index, 60);
    string.setVar(work.name.index, '../Chara/keeper.svg');
    await scene.play(keeper.show(work.name, { x: work.x, y: work.y }));
    // The name is put behind the folder Graphics/Other/, which is why the string needs '../' to
    // reach another one.
    expect(layer(4)).toMatchObject({ x: 40, y: 60, url: 'Graphics/Other/../Chara/keeper.svg' });
  });
});

describe('effects', () => {
  const isShaken = async (frames: number) => {
    const seen: boolean[] = [];
    for (let i = 0; i < frames; i++) {
      await scene.stage.frames();
      seen.push(rt.tv.canvas.viewport.x !== 0);
    }
    return seen;
  };

  it('shake for their time, or until they are stopped', async () => {
    await open();
    // Four frames at 60 a second. The first passes with the event itself, two more are seen
    // shaken, and the fourth is at rest.
    await scene.play(shake(4 / 60, 5, 5));
    // It began with the event, and its last frame is still.
    expect(await isShaken(4)).toEqual([true, true, false, false]);
    await scene.play(shakeOn(5, 5));
    // A swing passes through 0 at times, so not all 40 frames need to count as shaken.
    expect((await isShaken(40)).filter(Boolean).length).toBeGreaterThan(30);
    expect(Math.abs(rt.tv.canvas.viewport.x)).toBeLessThan(15);
    rt.tv.canvas.stopShack();
    expect(await isShaken(3)).toEqual([false, false, false]);
  });

  it('end with the scene: no video, flash or fade goes on over the next one', async () => {
    await open(960, 540, { videos: { 'film.mp4': 5000 } });
    rt.fileList.set('graphics/film.mp4', { url: () => 'film.mp4' } as never);
    const { canvas } = rt.tv;
    // Not awaited, because the film holds the story up for five seconds.
    scene.start(film('film.mp4', { x: 0, y: 0, width: 960, height: 540 }));
    await scene.stage.wait(200);
    expect(rt.tv.inter.isFinish()).toBe(false);
    canvas.startWeather(3);
    await scene.play(flash(5));
    canvas.clear();
    expect(scene.stage.host.canvases[0].children.filter(each => each.kind === 'video')).toEqual([]);
    await scene.play(bay.show('Background/bay.svg'));
    await scene.stage.wait(100);
    // A flash of five seconds would still brighten this corner if clear() hadn't stopped it.
    expect([colourAt(5, 535), canvas.weatherType]).toEqual(['245', 0]);
  });

  it('fade the scene out, and close what was asked at their end', async () => {
    await open();
    await scene.play(bay.show('Background/bay.svg'));
    const { canvas } = rt.tv;
    canvas.TextChoice.setupChoice([{ text: 'Ahoy', index: 0 }]);
    canvas.fadeOut();
    // Without a number, fadeOut() takes 30 frames, which is 500 ms. The choice closes at the end
    // of its fade: still open at 450 ms, closed at 550.
    await scene.stage.wait(450);
    expect(canvas.TextChoice.isFinish()).toBe(false);
    await scene.stage.wait(100);
    expect([canvas.TextChoice.isFinish(), colourAt(5, 535)]).toEqual([true, '000']);
  });
});

describe('the menu button', () => {
  const opened: string[] = [];
  class Screen {
    readonly kind: string;
    constructor(index?: number) {
      this.kind = index === undefined ? 'SMenu' : `SCUI ${index}`;
      opened.push(this.kind);
    }
    update() {}
  }

  it('opens the menu once, and shows while a story runs', async () => {
    await open();
    // These record which screen was opened and do nothing else. The empty update() is there
    // because an open screen is updated with the frames.
    Object.assign(scenes, { SMenu: Screen, SCUI: Screen });
    const { canvas, inter, scene: story } = rt.tv;
    expect(canvas.menuShow).toBe(false);
    inter.loadEvent([]);
    inter.isCanRun = false;
    await scene.stage.frames(2);
    await scene.stage.tap(920, 50);
    // The menu is already open after the tap, so this second click must not open another.
    canvas.clickMenu();
    // splice(0) empties the list as well, so the next check sees just what is opened from here on.
    expect(opened.splice(0)).toEqual(['SMenu']);
    rt.tv.scene = story;
    await scene.stage.frames();
    Object.assign(rt.tv.data.System, { MenuIndex: 0, Cuis: [{ isEmpty: false }] });
    canvas.clickMenu();
    expect(opened).toEqual(['SCUI 0']);
    // Hiding and showing again applies the setting: the button at the top is gone, while what
    // stands below it remains.
    Object.assign(rt.tv.data.System, { ShowSystemMenu: false });
    canvas.menuIsShow(false);
    canvas.menuIsShow(true);
    await scene.stage.frames();
    expect([colourAt(922, 34), colourAt(922, 104)]).toEqual(['000', 'a53']);
  });

  it("has the platform's menu beside it, whose end finds out who reads now", async () => {
    await open();
    let close = () => {};
    // Keeps the callback, so the test decides when the platform's menu closes.
    vi.stubGlobal('SAL_openMenu', (callback: () => void) => {
      close = callback;
    });
    const look = vi.spyOn(rt.account, 'refreshUserData');
    rt.tv.canvas.menuIsShow(true);
    await scene.stage.frames(2);
    await scene.stage.tap(920, 120);
    close();
    expect(look).toHaveBeenCalledOnce();
    // A new object that inherits everything from the old one: it works the same but isn't the same
    // game, so a menu opened in the earlier one must no longer ask for the reader.
    rt.tv = Object.create(rt.tv);
    close();
    expect(look).toHaveBeenCalledOnce();
    vi.unstubAllGlobals();
  });
});
