import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import type { FrameType } from '../tool/LinkBase';
import type { RenderRecord } from './RenderRecord';
import type { ScreenState } from './ScreenState';

/** What a walk keeps of a node: at a key frame the whole screen, elsewhere its commands and the pictures. */
export class FrameRecord implements RenderRecord {
  readonly frameType: FrameType;
  readonly cmds: CommandRecord[];
  bg?: CommandRecord | null;
  fg?: CommandRecord | null;
  bgm?: CommandRecord[];
  private readonly _imgCmds: () => CommandRecord[];

  /** `talk` answers what the speech commands had put on the screen; only key frames have it. */
  constructor(
    readonly sid: string,
    screen: ScreenState<unknown>,
    public isShow = false,
    private readonly _talk?: () => unknown,
  ) {
    this.frameType = _talk ? 'KeyFrame' : 'CommonFrame';
    this.cmds = screen.cmds;
    this._imgCmds = screen.imgCmds.mark();
    if (!_talk) return;
    this.bg = screen.bg;
    this.fg = screen.fg;
    this.bgm = screen.bgm;
  }

  get imgCmds(): CommandRecord[] {
    return this._imgCmds();
  }

  get renderData(): unknown {
    return this._talk?.();
  }
}
