import type { LDisplayObject } from '../../root/LDisplayObject';
import type { ChapterFade } from '../CoreObserver';
import type { CoreClass } from '../core/coreRegistry';
import type { ChapterDetail } from '../createScript/chapterScript';
import type { NqSceneParser } from '../new/components/nq_scene/NqSceneParser';
import type { StoryChange } from '../StoryChange';
import type { ValueBarRecord } from './workInfo';

/** What run modes and loader need of the stage and of later layers, beyond what a core needs; see `upper`. */
export interface LoaderServices {
  coreMgrFun: {
    /** Builds the stage on the host's canvas. */
    main(canvasId: string): void;
    /** The node at which the next core starts, and the option to take there. */
    startRun(sid?: string | null, selectIndex?: number): void;
    getCoreClass(mode: number): CoreClass | undefined;
    /** Swaps the core behind the curtain; done once the new one has started. */
    useCore(
      coreClass: CoreClass,
      detail: ChapterDetail,
      isRead: boolean,
      isAuto: boolean,
      fade: ChapterFade,
      isDelayDisposeCore: boolean,
      change: StoryChange,
    ): PromiseLike<unknown>;
    /** Whether anything holds the story. */
    checkParseGame(): boolean;
    /** Back to the start of the work. */
    rebackTitle(): void;
    initAutoEndChapter(): void;
    /** Whether the automatic save was restored. */
    checkAutoLoadData(): PromiseLike<boolean>;
    /** Fetches the pictures of a system scene; the main one's unless told otherwise. */
    preloadSystemScene(sceneCode?: string | number): void;
    /** Starts the system package with the data at hand. */
    initSceneView(): void;
    initProgress(): void;
    initSceneButton(settings: unknown): void;
  };
  coreMgr: {
    /** The root of the display tree, once the stage stands. */
    MLCanvas?: { addChild(child: LDisplayObject): void } | null;
    /** Covers the stage until the work is there. */
    loadingView?: unknown;
    topLayer?: { registClickEffect(type?: number): void } | null;
  };
  dataProgressMgr: { isOpenPlay: boolean; progressData?: ValueBarRecord | null };
  /** Draws the scenes of the markup UI. */
  sceneRender: { loadSource(scene: NqSceneParser, done: () => void): void };
  videoMgr: { init(): void };
  /** Shows what an author is writing. */
  renderDataMgr: { platInit?(plat: number): void };
}
