import type { RoundScreen } from '../../corePack/core/rebuild/readerPath';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import type { FrameType } from '../tool/LinkBase';
import type { Scenery } from './Scenery';

/** The screen at a node, from which a view builds it without playing the story up to there. */
export interface RenderRecord extends Scenery {
  sid: string;
  frameType: FrameType;
  /** Readers may be led back here. */
  isShow: boolean;
  /** The side commands from the nearest key frame on. */
  cmds: CommandRecord[];
  /** What the mode's speech commands have put on the screen; absent when that's nothing. */
  renderData?: unknown;
  /** The image commands that led to the pictures on show; some may be of pictures that have gone. */
  imgCmds: CommandRecord[];
}

/** What goes with the reader into a child chapter and back. Only within one view that is more than the scenery. */
export type CarriedScreen = Partial<RoundScreen>;
