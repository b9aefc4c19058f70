/*
 * Opens a page of saves in two ways, through the player's own menu and as a display tree built by
 * hand in PixiJS, and answers the median of how many times longer the player takes. The player has
 * to come first: the plain page borrows its host's painter, its loaded pictures and the frames of
 * its sprite sheet. In each round both get the same new rows, and one is closed before the other
 * is timed. Both timings end with a pixel read back, so the drawing itself counts.
 */
import { Container, Graphics, NineSliceSprite, Rectangle, Sprite, Text, Texture } from 'pixi.js';
import { Host } from '../host/Host';
import { pageMachine } from '../host/page/pageMachine';
import { SteppedClock } from '../host/time/SteppedClock';
import { HTTPURL } from '../src/engine/config/HTTPURL';
import { NqSceneDataManager } from '../src/engine/corePack/new/components/nq_scene/NqSceneDataManager';
import { Render } from '../src/engine/corePack/new/components/Render';
import { registerNq } from '../src/engine/corePack/new/components/registerNq';
import { NqMenuComponent } from '../src/engine/corePack/new/new_nq_menu/NqMenuComponent';
import type { NqList } from '../src/engine/corePack/new/new_nq_ui/NqList';
import type { SheetFrame } from '../src/engine/corePack/new/sprite_sheet/NqSpriteSheetData';
import { NqSpriteSheetMgr } from '../src/engine/corePack/new/sprite_sheet/NqSpriteSheetMgr';
import { SaveLoad } from '../src/engine/corePack/SaveLoad/SaveLoad';
import type { SaveRecord } from '../src/engine/corePack/SaveLoad/SaveRecord';
import { SALInterface } from '../src/systemPack/sal/SALInterface';
import { Tools } from '../src/systemPack/tool/Tools';
import { openMarkupCanvas } from '../tests/kit/views/markupCanvas';
import { median } from './Figure';

const WIDTH = 1080;
const HEIGHT = 1920;
const ROWS = 11;
/** Of promises, until the page has its saves; they are in memory. */
const MOST_TURNS = 100;
const ROUNDS = 40;
const WARM_UP = 10;
const INK = '#3a2f45';
const PALE_INK = '#675b6e';

/** As many different characters as the last lines of a few saves have. */
const CHARACTERS = 250;
const FIRST_IDEOGRAPH = 0x4e00;
const LINE = 40;

interface Row {
  title: string;
  text: string;
  time: string;
}

/** Rows whose characters nobody has drawn yet. */
function newRows(round: number): Row[] {
  // Rounds share no characters, so glyphs kept from an earlier one can't help. Round 2 starts at
  // 0x4e00 + 500 and ends 249 further on. Titles and texts take 46 characters a row, 506 in all,
  // so the 250 come round about twice.
  const first = FIRST_IDEOGRAPH + round * CHARACTERS;
  let written = 0;
  const write = (length: number) => {
    const codes = Array.from({ length }, (_, at) => first + ((written + at) % CHARACTERS));
    written += length;
    return String.fromCharCode(...codes);
  };
  return Array.from({ length: ROWS }, (_, row) => ({
    title: write(6),
    text: write(LINE),
    time: String(1.7e12 + row * 1e9),
  }));
}

/** Looks at a drawn pixel: a browser only notes down what it's told to draw until somebody does. */
const look = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;

function finish(canvas: HTMLCanvasElement): void {
  // The whole canvas is squeezed into this one pixel, so its value hangs on the entire picture.
  look.drawImage(canvas, 0, 0, 1, 1);
  look.getImageData(0, 0, 1, 1);
}

/** The page as the player has it. */
async function openPlayer() {
  const clock = new SteppedClock();
  const host = await Host.create({ ...pageMachine(), clock });
  host.install();
  globalThis.windowInfo = { width: WIDTH, height: HEIGHT, plat: 'h5' };
  const stage = openMarkupCanvas();
  registerNq();
  const markup = await (await fetch('/ui/scenes/nq_menu.xml')).text();
  const scene = NqSceneDataManager.registScene(
    Tools.stringToXml(markup.replaceAll('{cdn}', HTTPURL.CDN_URL)),
  );
  await new Promise<void>(resolve => Render.loadSource(scene, resolve));
  const [ground, sheet] = await Promise.all(
    ['menu.png', 'scenes/sheet.png'].map(name => host.pictures.load(`${HTTPURL.CDN_URL}ui/${name}`)),
  );
  const menu = new NqMenuComponent();
  SALInterface.SAL_addElement(stage, menu.node);
  menu.init(scene);
  menu.show();
  const { canvas } = host.canvases[0].surface;
  const open = async (rows: Row[]) => {
    const saves = rows.map(({ title, text, time }) => ({
      viewData: { title, word: text, time },
      playBackArr: [{ text }],
    })) as unknown as SaveRecord[];
    // The first row becomes the interval save and the other ten the user's; together they make the
    // 11 items awaited below.
    const [intervalSave, ...UserSave] = saves;
    await SaveLoad.instance.saveDataToServer({ UserSave, intervalSave });
    const start = performance.now();
    menu.menuView.dispatch('change_page', 'save_file_view');
    const list = menu.menuView.curPageInfo.page!.getProperty('fileList') as NqList;
    // Gives way to promises alone: no timer or browser frame gets to run in between. After 100
    // turns it stops waiting and leaves the verdict to the check below.
    for (let turns = 0; list.numItems < ROWS && turns < MOST_TURNS; turns++) await null;
    clock.drawFrame();
    finish(canvas);
    const time = performance.now() - start;
    // Checked once the time is taken. Rows stand 380 apart, so the eleventh has to be at 10 * 380
    // = 3800; an empty list gives undefined and throws as well.
    if (list.getAllItem().at(-1)?.y !== (ROWS - 1) * 380) throw new Error('the page is not complete');
    return time;
  };
  const close = () => {
    // Closing is drawn to its end here, so that its work doesn't fall into the plain page's time.
    menu.menuView.closeAll();
    clock.drawFrame();
    finish(canvas);
  };
  return { host, ground, sheet, open, close };
}

type Player = Awaited<ReturnType<typeof openPlayer>>;

/** The same page, written for PixiJS alone. Its pictures are there. */
function openPlain({ host, ground, sheet }: Player) {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: WIDTH, height: HEIGHT });
  document.body.append(canvas);
  host.painter.open(canvas);
  const frame = (name: string) => {
    const { x, y, w, h } = NqSpriteSheetMgr.getSprite('menu', name)!.source as SheetFrame;
    return new Texture({ source: sheet.source, frame: new Rectangle(x, y, w, h) });
  };
  const [back, card, picture, pill] = ['back', 'card', 'no-picture', 'button'].map(frame);
  // Without a width the text isn't wrapped. A save's 40 characters have no spaces between them and
  // would run to about 1520 pixels at size 38, so it takes breakWords to fit them into 528.
  const write = (text: string, x: number, y: number, fontSize: number, fill: string, width = 0) => {
    const style = { fontSize, fill, wordWrap: width > 0, wordWrapWidth: width, breakWords: true };
    const label = new Text({ text, style });
    label.position.set(x, y);
    return label;
  };
  const place = (sprite: Container, x: number, y: number) => {
    sprite.position.set(x, y);
    return sprite;
  };
  const stage = new Container();
  return {
    open(rows: Row[]): number {
      const start = performance.now();
      const list = new Container({ x: 48, y: 230 });
      // The shape is a child of the list as well as its mask, so both share coordinates. It leaves
      // 1920 - 230 = 1690 pixels, which cuts the fifth row, at 1520; the six after it are built
      // all the same.
      list.mask = list.addChild(new Graphics().rect(0, 0, 984, HEIGHT - 230).fill('#fff'));
      rows.forEach(({ title, text, time }, at) => {
        const row = new Container({ y: at * 380 });
        const insets = { leftWidth: 60, rightWidth: 60, topHeight: 60, bottomHeight: 60 };
        row.addChild(
          new NineSliceSprite({ texture: card, ...insets, width: 984, height: 360 }),
          place(new Sprite(picture), 36, 36),
          write(title, 228, 32, 44, INK),
          write(text, 228, 98, 38, PALE_INK, 528),
          write(time, 228, 282, 38, PALE_INK),
          place(new Sprite(pill), 784, 114),
          write('覆盖', 820, 152, 44, '#fff'),
        );
        list.addChild(row);
      });
      stage.addChild(
        new Sprite(ground),
        write('存档', 484, 95, 56, '#fff'),
        place(new Sprite(back), 30, 64),
        list,
      );
      host.painter.draw(stage, canvas);
      finish(canvas);
      return performance.now() - start;
    },
    close(): void {
      // Labels and shapes go with their parents, but without the texture option the ground and the
      // sheet stay for the next round.
      for (const each of stage.removeChildren()) each.destroy({ children: true });
      host.painter.draw(stage, canvas);
      finish(canvas);
    },
  };
}

/** How much longer the page of saves takes to open than the same page in bare PixiJS. */
export async function measureSavePage(): Promise<number> {
  const player = await openPlayer();
  const plain = openPlain(player);
  const ratios: number[] = [];
  for (let round = 0; round < WARM_UP + ROUNDS; round++) {
    const rows = newRows(round);
    const time = await player.open(rows);
    player.close();
    const alone = plain.open(rows);
    plain.close();
    // The first ten rounds run in full but don't count.
    if (round >= WARM_UP) ratios.push(time / alone);
  }
  return median(ratios);
}
