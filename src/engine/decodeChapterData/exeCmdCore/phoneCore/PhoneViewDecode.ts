import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import { commandRegistry } from '../../../corePack/core/cmdEvent/commandRegistry';
import type { HalfCoreTalkingData } from '../../../corePack/core/HalfCoreView/HalfCoreTalkingData';
import type { TalkLine } from '../../../corePack/core/HalfCoreView/talkRecords';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { isSilent } from '../../cmd/ShowText';
import { FiguresDecode } from '../FiguresDecode';
import type { ScreenState } from '../ScreenState';

/** A line without a core is told its mode, which decides where the two parties stand. */
type LineClass = new (record: CommandRecord, core: null, coreType: number) => TalkLine;

/** Follows a phone call: one party in the box, the other in the centre. */
export class PhoneViewDecode extends FiguresDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.PHONE_CORE);
  }

  override show_text(command: CommandRecord, { talkingData }: ScreenState<HalfCoreTalkingData>): void {
    if (isSilent(command)) return;
    const Line = commandRegistry.get(ScriptCode.SHOW_TEXT) as unknown as LineClass;
    const line = new Line(command, null, CoreType.PHONE_CORE);
    line.sid = command.sid;
    talkingData.talk(line);
  }
}
