import { CoreType } from '../../../config/CoreType';
import type { HalfCoreTalkingData } from '../../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { ShowText } from '../../cmd/ShowText';
import { FiguresDecode } from '../FiguresDecode';
import { ImageKind } from '../ImageCommands';
import type { ScreenState } from '../ScreenState';

/** The pictures that a role brings to its place, by position; the main character's box has none. */
const ROLE_PICTURES = [ImageKind.LEFT_ROLE, ImageKind.CENTER_ROLE, ImageKind.RIGHT_ROLE];

type HalfScreen = ScreenState<HalfCoreTalkingData>;

/** Follows the half-body scene. */
export class HalfViewDecode extends FiguresDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.HALFCORE);
  }

  override show_text(command: CommandRecord, { talkingData, imgCmds }: HalfScreen): void {
    if (command.cmd_type_ver === 'addtionEvent') {
      talkingData.clear_diff();
      return;
    }
    const line = new ShowText(command, CoreType.HALFCORE);
    talkingData.talk(line);
    const pictures = line.isNullShow ? undefined : ROLE_PICTURES[line.status];
    if (pictures) imgCmds.clear(pictures);
  }

  override show_cg(command: CommandRecord, screen: HalfScreen): void {
    super.show_cg(command, screen);
    screen.imgCmds.clear(ImageKind.ILLUSTRATION);
  }

  override role_fade_out(command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear(Number.parseInt(command.argv?.status, 10));
  }

  override compare_if(_command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear_diff();
  }

  override wait_operate(_command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear_diff();
  }
}
