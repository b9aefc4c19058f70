import { CoreType } from '../../../config/CoreType';
import type { HalfCoreTalkingData } from '../../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { ShowText } from '../../cmd/ShowText';
import { FiguresDecode } from '../FiguresDecode';
import { type ImageCommands, ImageKind, isImageCommand } from '../ImageCommands';
import type { ScreenState } from '../ScreenState';

const ROLES: readonly number[] = [ImageKind.LEFT_ROLE, ImageKind.CENTER_ROLE, ImageKind.RIGHT_ROLE];

type HalfScreen = ScreenState<HalfCoreTalkingData>;

/** Follows the half-body scene. */
export class HalfViewDecode extends FiguresDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.HALFCORE);
  }

  override show_text(command: CommandRecord, screen: HalfScreen): void {
    const { talkingData } = screen;
    if (command.cmd_type_ver === 'addtionEvent') {
      talkingData.clear_diff();
      return;
    }
    const line = new ShowText(command, CoreType.HALFCORE);
    const before = standing(talkingData);
    talkingData.talk(line);
    if (line.isNullShow) return;
    putBack(screen.imgCmds);
    // Who stays changes while the line is told, if that takes any time.
    const after = standing(talkingData);
    for (const change of screen.cmds) {
      const place = isImageCommand(change.code) ? ROLES.indexOf(Number(change.argv.type)) : -1;
      const stays = before[place] && before[place] === after[place];
      if (stays && Number(change.argv.time?.c_value)) screen.imgCmds.push(change);
    }
  }

  override show_cg(command: CommandRecord, screen: HalfScreen): void {
    super.show_cg(command, screen);
    screen.imgCmds.clear(ImageKind.ILLUSTRATION);
  }

  override role_fade_out(command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear(Number.parseInt(command.argv?.status, 10));
    putBack(screen.imgCmds);
  }

  override compare_if(_command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear_diff();
  }

  override wait_operate(_command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear_diff();
  }
}

/** With each line, and when one of them leaves, all roles take their places again. */
function putBack(imgCmds: ImageCommands): void {
  for (const kind of ROLES) imgCmds.clear(kind);
}

/** The roles on the left, in the centre and on the right. */
function standing({ left, center, right }: HalfCoreTalkingData): (string | null | undefined)[] {
  return [left, center, right].map(({ roleId }) => roleId);
}
