import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import type { ScriptLine } from '../../../corePack/core/cmdEvent/exScript';
import type { HalfCoreTalkingData } from '../../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import { takenOff } from '../../../corePack/core/takenOff';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { isSilent, ShowText } from '../../cmd/ShowText';
import { FiguresDecode } from '../FiguresDecode';
import { isImageCommand, ROLE_KINDS } from '../ImageCommands';
import type { ScreenState } from '../ScreenState';

type HalfScreen = ScreenState<HalfCoreTalkingData>;

/** Follows the half-body scene. */
export class HalfViewDecode extends FiguresDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.HALFCORE);
  }

  override show_text(command: CommandRecord, screen: HalfScreen): void {
    if (isSilent(command)) return;
    const { talkingData } = screen;
    const before = standing(talkingData);
    talkingData.talk(new ShowText(command, CoreType.HALFCORE));
    // Who stays changes while the line is told, if that takes any time.
    const after = standing(talkingData);
    for (const change of screen.cmds) {
      const place = takesTime(change) ? ROLE_KINDS.indexOf(Number(change.argv.type)) : -1;
      if (before[place] && before[place] === after[place]) screen.imgCmds.push(change);
    }
  }

  override role_fade_out(command: CommandRecord, screen: HalfScreen): void {
    screen.talkingData.clear(Number.parseInt(command.argv?.status, 10));
  }

  protected override perform(line: ScriptLine, screen: HalfScreen): void {
    super.perform(line, screen);
    if (line.call !== 'half_core_move') return;
    this.takeOff(takenOff(this.coreType, 'half_move_to'), screen);
    screen.talkingData.leaveAlone(Number(line.values[0]));
  }
}

function takesTime({ code, argv }: CommandRecord): boolean {
  return isImageCommand(code) && code !== ScriptCode.MIRROR_IMAGE && Number(argv.time?.c_value) > 0;
}

/** The roles on the left, in the centre and on the right. */
function standing({ left, center, right }: HalfCoreTalkingData): (string | null | undefined)[] {
  return [left, center, right].map(({ roleId }) => roleId);
}
