/*
 * Opens articles on a bare stage and checks what a reader gets: the heights and pixels of the
 * page, the wait for a slow picture, the jumps made on leaving, the live preview and the
 * recording. Each test hands its nodes to `open`, which registers the chapter, starts an
 * ArticleCore and leaves it and its view in the shared variables that the helpers read. The role
 * and file singletons outlive a test, so they are filled before each one and emptied after it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  add,
  aside,
  chapter,
  choice,
  command,
  equals,
  jumpTo,
  line,
  type Node,
  node,
} from '../../../../../tests/kit/chapters';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import type { Stage } from '../../../../../tests/kit/Stage';
import { addChapters, closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { plainLook } from '../../../../../tests/kit/views/overlayStage';
import { CoreType } from '../../../config/CoreType';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { CoreMgrFun } from '../../CoreMgrFun';
import { CoreObserver } from '../../CoreObserver';
import { DataStore } from '../../data/DataStore';
import { FileMap } from '../../file/FileMap';
import { RoleList } from '../../file/RoleList';
import { getRequestUi } from '../../file/uiDescriptions';
import { ArticleBody } from './ArticleBody';
import { ArticleCore } from './ArticleCore';
import type { ArticleView } from './ArticleView';
import type { ArticleExpression } from './articleLook';

/** A line of text in the article, in pixels of a screen of 1080 by 1920. */
const LINE = 72;
/**
 * Within the 200 by 134 pixels at the left end of the header that take the tap for leaving.
 */
const BACK = { x: 20, y: 20 };

let stage: Stage;
/**
 * Set by `open` alone, so a test has to open a chapter before it uses these or any helper that
 * reads them.
 */
let core: ArticleCore;
let view: ArticleView;

beforeEach(async () => {
  const picture = (colour: string, width: number, height: number) => coloredPicture(colour, width, height);
  stage = await openBareStage({
    files: {
      'ui/article.json': plainLook(),
      'ui/article.png': picture('#456', 1100, 600),
      'wide.png': picture('#9bd', 1600, 300),
      'small.png': picture('#b56', 100, 100),
    },
  });
  await getRequestUi(CoreType.ARTICLE_CORE, 'c');
  const entryOf = (image_info_url: string) => ({ image_info_url });
  // `cg_gone` names a file that the stage doesn't have, so its picture fails to load.
  const local_map = {
    cg_wide: entryOf('wide.png'),
    cg_small: entryOf('small.png'),
    bgimg_small: entryOf('small.png'),
    cg_gone: entryOf('gone.png'),
  };
  RoleList.instance.init({ roles: [{ role_id: '1', role_name: 'Anna' }] } as never);
  FileMap.instance.init({ pc_desktop_data: { local_map } });
});

// Flags and singletons are shared by all tests: a `recordMode` left on would make the next page
// scroll and leave by itself. Restoring the mocks also gives `addPicture` and `console.warn` back.
afterEach(() => {
  vi.restoreAllMocks();
  NqCommon.recordMode = false;
  GloablData.instance.rebackTitle();
  DataStore.instance.dispose();
  FileMap.instance.dispose();
  RoleList.instance.dispose();
  closeBareStage(stage);
});

async function open(nodes: Node[], look: Omit<ArticleExpression, 's_id'> = {}): Promise<void> {
  const detail = chapter('c', nodes, { mode: CoreType.ARTICLE_CORE });
  // Before the core is built, because title, author and header style are taken from here.
  Object.assign(detail.chapter_expression, look);
  // Jumps can lead to 'next' and 'other'; an id such as 'gone', which isn't added, leads nowhere.
  addChapters(detail, chapter('next', []), chapter('other', []));
  GloablData.instance.addDetailForDic(detail);
  let isOpen = false;
  CoreMgrFun.useCore(ArticleCore, detail).then(() => {
    isOpen = true;
  });
  await stage.until(() => isOpen);
  core = CoreMgrFun.getCurrentCore() as ArticleCore;
  view = core.cmdMgr.viewMgr as ArticleView;
  // The body lays its items out through a deferred call and shows a picture only once it has
  // loaded, so places and pixels can't be read straight after opening.
  await stage.wait(1000);
}

const items = () => view.body.items ?? [];
const heights = () => items().map(({ itemHeight }) => Math.round(itemHeight));
const background = command(201, { res_id: 'bgimg_small', status: 1 });
const shows = (cg_id: string, text: string) => node(command(110, { cg_id, text }));

describe('the page', () => {
  // Fourteen letters of a title stand on a line, and twenty of a sender
  it.each([
    ['whole', 28, 20, false],
    ['cut', 29, 21, true],
  ])('has a title of two lines and a sender of one: %s', async (_name, titled, sent, isCut) => {
    // Style 4 has a header without a text, so an ellipsis can only come from the body. The list is
    // 1000 pixels wide: 14 title letters of 70 take 980, and 20 sender letters of 48 take 960. The
    // 29th and the 21st letter each start a line too many.
    await open([], { title: '题'.repeat(titled), author: '人'.repeat(sent), topStyle: 4 });
    // Two title lines of 70 * 1.5 = 105 pixels make 210, whether or not the title was cut.
    expect([heights(), stage.sees('...')]).toEqual([[210, LINE], isCut]);
  });

  // The heights leave out the title, which is the first item. A hidden text keeps its item at
  // height 0, whereas a silent line adds none; a picture that fails still keeps its band of 500.
  it.each<[string, Node, number[]]>([
    ['a line of dialogue below its speaker', line('Hello'), [LINE, LINE]],
    ['blank lines as high as written ones', aside('\n\n\n'), [3 * LINE]],
    ['an empty text as one line', aside(''), [LINE]],
    ['no room for a hidden text', aside('#hHidden'), [0]],
    ['a band for a picture of any size, and its caption', shows('cg_wide', 'Sea'), [500, LINE]],
    ['the band of a picture that is gone', shows('cg_gone', 'Sea'), [500, LINE]],
    ['no silent line', { ...line(''), cmd_event: { code: 100, argv: {}, cmd_type_ver: 'addtionEvent' } }, []],
  ])('has %s', async (_name, told, expected) => {
    await open([told], { title: 'T' });
    expect(heights().slice(1)).toEqual(expected);
  });

  // The two shapes need opposite cuts. At 1600 by 300 the height decides: scaled by 5/3 the
  // picture is about 2667 wide and loses its sides. At 100 by 100 the width decides: scaled by 10
  // it is 1000 high and loses half of that.
  it.each(['cg_wide', 'cg_small'])('fills the band of %s', async picture => {
    await open([shows(picture, '')], { title: 'T' });
    const { width, height } = windowInfo;
    const top = Math.round((view.body.y + items()[1].y) * height);
    // Paper is nearly white. The brightest channel of the two pictures is 221, so none of their
    // pixels passes for it.
    const isPaper = (x: number, y: number) => {
      const at = (y * width + x) * 4;
      return stage
        .pixels()
        .subarray(at, at + 3)
        .every(channel => channel > 240);
    };
    // The band reaches from 40 to 1040 across and is 500 high; these points lie just inside its
    // corners.
    const corners = [
      [42, top + 3],
      [width - 43, top + 3],
      [42, top + 496],
      [width - 43, top + 496],
    ];
    expect([corners.map(([x, y]) => isPaper(x, y)), isPaper(width / 2, top + 504)]).toEqual([
      [false, false, false, false],
      true,
    ]);
  });

  it('centres a caption of one line, unless it says where it stands', async () => {
    await open([
      shows('cg_small', 'Sea'),
      shows('cg_small', '#p[l]Sea'),
      shows('cg_small', 'Sea '.repeat(40)),
    ]);
    // The first item comes before those of the nodes; then pictures and captions alternate, which
    // puts the captions at 2, 4 and 6.
    const captions = items().filter((_, at) => at > 0 && at % 2 === 0);
    expect(captions.map(({ childList }) => childList[0].x > 0)).toEqual([true, false, false]);
  });

  it('can be read to its end while options are on show', async () => {
    // Thirty lines of 72 pixels take 2160, more than the screen's 1920, so the last one can't be
    // in sight at first.
    await open([
      ...Array.from({ length: 30 }, (_, at) => aside(`Line ${at}.`)),
      choice({ Stay: [aside('Thanks.')], Go: [] }),
    ]);
    const seen = () => stage.texts().some(text => text.includes('Line 29.'));
    expect([stage.sees('Stay'), seen()]).toEqual([true, false]);
    for (let drags = 0; drags < 6; drags++) {
      await stage.press(540, 700);
      for (let y = 700; y >= 200; y -= 100) await stage.move(540, y);
      await stage.wait(400);
      await stage.release(540, 200);
    }
    expect(seen()).toBe(true);
    const last = items().at(-1)!;
    // The scroll position is negative further down the page, so adding it moves the item up to
    // where it is seen. All terms are fractions of the screen's height.
    const bottom =
      view.body.y + view.body.srcollViewY + last.y + last.itemHeight / WindowStatic.SCREEN_HEIGHT;
    expect(bottom).toBeLessThan(view.body.y + view.body.contentHeight / WindowStatic.SCREEN_HEIGHT);
    await stage.tapText('Stay');
    await stage.wait(500);
    expect([core.isWhole, seen(), stage.sees('Thanks.')]).toEqual([true, true, true]);
  });
});

describe('a slow picture', () => {
  let arrive: () => void;
  beforeEach(() => {
    // Adds no item and only keeps the callback, so the picture counts as loaded exactly when a
    // test calls `arrive`.
    vi.spyOn(ArticleBody.prototype, 'addPicture').mockImplementation((_source, _address, loaded) => {
      arrive = loaded!;
    });
  });

  it('holds the rest of the page, and nobody can leave before that is there', async () => {
    await open([aside('One.'), aside('Two.', background), aside('Three.')]);
    expect([stage.sees('One.'), stage.sees('Two.')]).toEqual([true, false]);
    await stage.tap(BACK.x, BACK.y);
    await stage.wait(200);
    expect(core._finish).toBe(false);
    arrive();
    await stage.frames(2);
    expect([stage.sees('Three.'), core.isWhole]).toEqual([true, true]);
    await stage.tap(BACK.x, BACK.y);
    await stage.frames(2);
    expect(core._finish).toBe(true);
  });

  it('comes to nothing when the page has been left', async () => {
    await open([aside('Two.', background)]);
    // The callback outlives the view. Fast-forward is a static flag, so switching it on this late
    // would also reach whatever core comes next.
    view.dispose();
    arrive();
    expect(NqCommon.isQuickSkip).toBe(false);
  });
});

describe('jumps', () => {
  const changes: string[] = [];
  beforeEach(() => {
    changes.length = 0;
    CoreObserver.instance.watchChapterChange(chapterId => void changes.push(String(chapterId)));
  });
  afterEach(() => CoreObserver.instance.dispose());

  // The condition goes on the first target of the list: the jump is made only if value 1 equals
  // `value`.
  const jumpIf = (value: number, id: string) => {
    const jump = jumpTo([id]);
    jump.argv.data[0].conditions = [equals(1, value)];
    return jump;
  };
  // The second tap must change nothing: `ArticleEnd.start` returns at once while the page is being
  // left.
  const leave = async () => {
    await stage.tap(BACK.x, BACK.y);
    await stage.tap(BACK.x, BACK.y);
    await stage.wait(300);
  };

  it('wait until the reader leaves, and then know the values of their places', async () => {
    // Value 1 is 0 at A, 1 at B and 2 at C. A's jump fails with 0 and B's succeeds with 1; with
    // the final 2 neither would be made.
    await open([
      aside('A.', jumpIf(1, 'next')),
      aside('B.', add(1, 1), jumpIf(1, 'other')),
      aside('C.', add(1, 1)),
    ]);
    expect([changes, stage.sees('C.')]).toEqual([[], true]);
    await leave();
    expect(changes).toEqual(['other']);
  });

  it('that lead nowhere let the chapter end', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Three ways to fail: a single jump to an unknown chapter, a condition that isn't met, and a
    // list whose only target is unknown. After the last one the queue is empty and the chapter
    // finishes.
    await open([
      aside('A.', command(116, { id: 'gone' })),
      aside('B.', jumpIf(7, 'next')),
      aside('C.', jumpTo(['gone'])),
    ]);
    await leave();
    expect([changes, core._finish]).toEqual([[], true]);
  });

  it('are offered over the page where the reader chooses', async () => {
    await open([aside('A.', jumpTo(['next', 'other'], { is_free_select: 1 })), aside('B.')]);
    expect(stage.sees('other')).toBe(false);
    await leave();
    await stage.tapText('other');
    await stage.wait(500);
    expect(changes).toEqual(['other']);
  });
});

describe('the live preview', () => {
  const lines = Array.from({ length: 60 }, (_, at) => aside(`Line ${at + 1}.`));
  const sids = (count: number) => Array.from({ length: count }, (_, at) => `c-${at + 1}`);
  // Names the nodes up to `number` and puts the focus on the last of them; what follows it on the
  // page is the view's own addition.
  const pointAt = async (number: number) => {
    core.cmdMgr.restoreRealData({ data: { sidArr: sids(number), focusSid: `c-${number}` } });
    await stage.frames(3);
  };

  // Up to 20 lines follow the one in focus: 2 gives 22, 30 gives 50, and 60 stays at 60 because
  // there are no more.
  it.each([
    [2, 'the top', 22],
    [30, 'the middle', 50],
    [60, 'the end', 60],
  ])('shows line %d, at %s', async (number, place, count) => {
    await open(lines);
    NqCommon.isRealView = true;
    await pointAt(number);
    expect(items().filter(({ itemHeight }) => itemHeight === LINE)).toHaveLength(count);
    const height = view.body.contentHeight / WindowStatic.SCREEN_HEIGHT;
    // How far down the visible part of the list the line begins: 0 at its upper edge, 1 at its
    // lower one.
    const at = (view.body.topOf(`c-${number}`) + view.body.srcollViewY) / height;
    if (place === 'the middle') expect(at).toBeCloseTo(0.5);
    else
      expect(place === 'the top' ? view.body.srcollViewY : Math.round(at)).toBe(place === 'the top' ? 0 : 1);
    await stage.tap(BACK.x, BACK.y);
    await stage.frames(3);
    expect(core._finish).toBe(false);
  });
});

it('scrolls to its end and leaves by itself while it is recorded', async () => {
  // Has to be set before opening: the core looks at it once, when everything is on the page, to
  // decide whether the view follows the recorder.
  NqCommon.recordMode = true;
  await open(Array.from({ length: 40 }, (_, at) => aside(`Line ${at}.`)));
  await stage.until(() => stage.sees('Line 39.'), 20_000);
  expect(core._finish).toBe(false);
  await stage.until(() => core._finish, 5000);
});
