import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import type { FrameType } from '../tool/LinkBase';
import type { RenderRecord } from './RenderRecord';
import { Scenery } from './Scenery';
import type { ScreenState } from './ScreenState';

/** What a walk keeps of a node: at a key frame the whole screen, elsewhere its commands and the pictures. */
export class FrameRecord extends Scenery implements RenderRecord {
  readonly frameType: FrameType;
  readonly cmds: CommandRecord[];
  private readonly _imgCmds: () => CommandRecord[];

  /** `talk` answers what the speech commands had put on the screen; only key frames have it. */
  constructor(
    readonly sid: string,
    screen: ScreenState<unknown>,
    public isShow = false,
    private readonly _talk?: () => unknown,
  ) {
    super(_talk && screen);
    this.frameType = _talk ? 'KeyFrame' : 'CommonFrame';
    this.cmds = screen.cmds;
    this._imgCmds = screen.imgCmds.mark();
  }

  get imgCmds(): CommandRecord[] {
    return this._imgCmds();
  }

  get renderData(): unknown {
    return this._talk?.();
  }
}
