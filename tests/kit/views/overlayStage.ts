/*
 * Plays chapter nodes in a view that shows just choices, illustrations and narrations. One set of
 * rectangles serves both the look and the atlas painted for it, so the two agree. Opening a stage
 * comes first, then the list of illustrations, then the core, which makes its own view and hands
 * it to the command manager. The caller gets the stage, core and view once the core is open.
 */
import { createCanvas } from '@napi-rs/canvas';
import { CoreMgrFun } from '../../../src/engine/corePack/CoreMgrFun';
import { BaseCmdMgr } from '../../../src/engine/corePack/core/BaseCmdMgr';
import { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import { BaseView } from '../../../src/engine/corePack/core/BaseView';
import type { ShowAside } from '../../../src/engine/corePack/core/cmdEvent/ShowAside';
import type { ShowCG } from '../../../src/engine/corePack/core/cmdEvent/ShowCG';
import type { ShowTextDiff } from '../../../src/engine/corePack/core/cmdEvent/ShowTextDiff';
import type { CoreCanvas } from '../../../src/engine/corePack/core/coreRegistry';
import type { ChoiceLook } from '../../../src/engine/corePack/core/ExButton/choiceLook';
import { ExButtonViewMgr } from '../../../src/engine/corePack/core/ExButton/ExButtonViewMgr';
import type { CorePath } from '../../../src/engine/corePack/core/rebuild/readerPath';
import type { BandLook } from '../../../src/engine/corePack/core/ShowCG/bandLook';
import { CommonShowAsideView } from '../../../src/engine/corePack/core/ShowCG/CommonShowAsideView';
import { CommonShowCGView } from '../../../src/engine/corePack/core/ShowCG/CommonShowCGView';
import type { ViewManager } from '../../../src/engine/corePack/core/ViewManager';
import type { ChapterDetail } from '../../../src/engine/corePack/createScript/chapterScript';
import { FileMap } from '../../../src/engine/corePack/file/FileMap';
import type { UIDescription } from '../../../src/engine/corePack/file/UIData';
import { TermIntroductionList } from '../../../src/engine/root/TermIntroductionList';
import { WindowStatic } from '../../../src/engine/root/WindowStatic';
import { NqCommon } from '../../../src/engine/sal/NqCommon';
import { chapter, type Node } from '../chapters';
import { coloredPicture } from '../coloredPicture';
import type { Stage, StageOptions } from '../Stage';
import { openBareStage } from './bareStage';

/**
 * Pairs a rectangle of the atlas with a place, 0, 0 if none is given. For example, `part(200, 240,
 * 140, 70, { x: 740, y: 20 })` cuts 140 by 70 pixels at 200, 240 and has 740, 20 as its own x and
 * y.
 */
const part = (x: number, y: number, w: number, h: number, at = { x: 0, y: 0 }) => ({
  ...at,
  src: { x, y, w, h },
});

/**
 * The `src` rectangles must not overlap and must stay within the 900 by 360 pixels of
 * `plainAtlas`. Two backgrounds take the rows from 0 to 110 and from 120 to 230; the small parts
 * share the row from 240 to 350, the last of them ending at x = 580.
 */
const choiceLook: ChoiceLook = {
  viewport: { x: 90, min_y: 900, w: 900, max_h: 600 },
  space: 30,
  padding_top: 0,
  show_se: 'options.mp3',
  diff_text_area: [0, 0, 900, 110],
  font_size: 42,
  font_color: [40, 40, 60],
  bg_src0: part(0, 0, 900, 110),
  bg_src1: part(0, 120, 900, 110),
  progress0: { ...part(0, 240, 80, 110), size_grid_group: [20, 20, 20, 20] },
  progress1: { ...part(100, 240, 80, 110), size_grid_group: [20, 20, 20, 20] },
  proportion_src0: part(200, 240, 140, 70, { x: 740, y: 20 }),
  proportion_src1: part(360, 240, 140, 70, { x: 740, y: 20 }),
  proportion: { x: 770, y: 34, font_size: 34, font_color: [255, 255, 255] },
  fingerprint: part(520, 240, 60, 60, { x: 20, y: 25 }),
};

/**
 * Illustrations and narrations both start from these values, each with its own clone, so a change
 * to one doesn't reach the other.
 */
const bandLook: BandLook = {
  area: { top: 40 },
  font_size: 42,
  font_color: [255, 255, 255],
  max_width: 900,
  max_height: 800,
  line_space: 150,
  pos_y: { top: 0.1, middle: 0.5, bottom: 0.9 },
};

/** A plain look, with the keys that choices, illustrations and narrations read. */
export const plainLook = (): UIDescription => ({
  pic_src: 'ui/plain.png',
  diff_text: structuredClone(choiceLook),
  cg: structuredClone(bandLook),
  aside: structuredClone(bandLook),
  animation: {
    ...{ ExButtonMoveTime: 200, ExButtonArrowTime: 400 },
    ...{ asideScaleFrame: 10, asideFadeOutTime: 300, asideQuickFadeOutTime: 0 },
    ...{ cgScaleFrame: 10, cgQuickFadeOutTime: 0 },
  },
});

/** The atlas of the plain look. */
export function plainAtlas(): Uint8Array {
  // Large enough for the rectangles of `choiceLook`: the widest is 900 and the lowest ends at 350.
  // What lies between them stays transparent.
  const canvas = createCanvas(900, 360);
  const context = canvas.getContext('2d');
  // Reads just `src`, so an entry of the look can be passed as it is and its place on the screen
  // doesn't matter. The radius of 20 equals the `size_grid_group` of the progress bars, which
  // keeps their round corners out of the part that stretches.
  const box = (colour: string, { src }: { src: { x: number; y: number; w: number; h: number } }) => {
    context.fillStyle = colour;
    context.beginPath();
    context.roundRect(src.x, src.y, src.w, src.h, 20);
    context.fill();
  };
  // Each part has a colour of its own, so a screenshot tells which one was drawn.
  box('#eee', choiceLook.bg_src0);
  box('#fc9', choiceLook.bg_src1);
  box('#bcd', choiceLook.progress0);
  box('#f96', choiceLook.progress1);
  box('#68a', choiceLook.proportion_src0);
  box('#c52', choiceLook.proportion_src1);
  box('#284', choiceLook.fingerprint);
  return canvas.toBuffer('image/png');
}

/** A view with nothing but choices, illustrations and narrations. */
export class OverlayView extends BaseView implements ViewManager {
  /**
   * A fresh copy for each view. Fields like this one are set before the body of the constructor
   * goes on after `super`, which is why the views made there can already take `ui` and `terms`.
   */
  readonly ui = plainLook();
  readonly terms = new TermIntroductionList();
  readonly choices = new ExButtonViewMgr();
  readonly cg: CommonShowCGView;
  readonly aside: CommonShowAsideView;

  constructor(readonly viewCore: BaseCore) {
    super(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    // Both get this view as their first argument and share one list of terms. Unlike the terms and
    // the choices, they aren't added as children here.
    this.cg = new CommonShowCGView(this, this.ui, this.terms);
    this.aside = new CommonShowAsideView(this, this.ui, this.terms);
    this.addChild(this.terms);
    this.addChild(this.choices);
  }

  show_text_diff(choice: ShowTextDiff): void {
    this.choices.show_text_diff(choice, this.ui);
  }

  /**
   * The narration starts to fade and nobody waits for it. The illustration's own fade is waited
   * for, so an old picture is done fading before the new one is shown.
   */
  show_cg(picture: ShowCG): void {
    this.aside.fadeOut();
    this.cg.fadeOut().then(() => this.cg.showCG(picture));
  }

  /**
   * Waits for the illustration to fade, so that the narration doesn't start over it.
   */
  show_aside(aside: ShowAside): void {
    this.cg.fadeOut().then(() => this.aside.showAside(aside));
  }

  /**
   * `ViewManager` asks for these. This view keeps no state for a save, so there is nothing to
   * write or bring back.
   */
  update(): void {}
  save(): void {}
  restore(): undefined {}
  restoreRealData(): void {}
}

class OverlayCore extends BaseCore {
  readonly view: OverlayView;

  /**
   * The order counts: the command manager takes the view, so the view must exist by then, and the
   * chapter's data is decoded once both are in place.
   */
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, detail.chapter_expression.s_id, way);
    this.view = new OverlayView(this);
    canvas.addChild(this.view);
    this._cmdMgr = new BaseCmdMgr(this.view);
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }
}

export interface OverlayStage {
  stage: Stage;
  core: BaseCore;
  view: OverlayView;
}

/** Plays nodes in the plain look. The files "cg_*.png" are illustrations, by their names. Close it with `closeBareStage`. */
export async function playOverlays(nodes: Node[], options: StageOptions = {}): Promise<OverlayStage> {
  // The caller's files come last and can replace a default one, such as the atlas. The merged set
  // is then passed after `...options`, or else `options.files` would push the defaults out.
  const files = {
    'ui/plain.png': plainAtlas(),
    'dialog/rectangle.png': coloredPicture('#000a', 12, 60),
    'term/card.png': coloredPicture('#335', 750, 242),
    'dialog/white.png': coloredPicture('#fff', 40, 24),
    ...options.files,
  };
  const stage = await openBareStage({ ...options, files });
  // The name must begin with the prefix: `cg_sea.png` counts, `ui/cg_sea.png` doesn't. Each one is
  // entered under its name with that same name as its address, so a node can refer to it directly.
  const illustrations = Object.keys(files).filter(name => name.startsWith('cg_'));
  FileMap.instance.init({
    pc_desktop_data: {
      local_map: Object.fromEntries(illustrations.map(name => [name, { image_info_url: name }])),
    },
  });
  // The first text is there to be seen.
  NqCommon.isUseFadeScenceAni = false;
  // The flag turns the promise into something that `stage.until` can check. It's set just when the
  // core has opened, so a core that fails to open leaves it false.
  let isOpen = false;
  CoreMgrFun.useCore(OverlayCore, chapter('c', nodes)).then(() => {
    isOpen = true;
  });
  await stage.until(() => isOpen);
  // The current core is the one opened above, so the cast holds and gives access to its `view`.
  const core = CoreMgrFun.getCurrentCore() as OverlayCore;
  return { stage, core, view: core.view };
}
