import type { LSprite } from '../../root/LSprite';
import type { ChapterDetail } from '../createScript/chapterScript';
import type { BaseCore } from './BaseCore';
import type { CorePath } from './rebuild/readerPath';

/** What a core draws into. */
export type CoreCanvas = LSprite;

export type CoreClass = new (canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) => BaseCore;

/** The core class of each presentation mode. Bring-up fills it, so that nobody imports all modes at once. */
export const coreRegistry = new Map<number, CoreClass>();
