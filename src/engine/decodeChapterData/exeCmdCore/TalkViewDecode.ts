import type { TalkCommand } from '../../corePack/core/HalfCoreView/talkRecords';
import type { ScreenPart } from '../../corePack/core/takenOff';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { upper } from '../../upper';
import { ADecodeViewBase } from './ADecodeViewBase';
import type { ScreenState } from './ScreenState';

/** What a decoder needs of a model of the talk on its screen. */
interface TalkModel {
  talk(command: TalkCommand): void;
  takeOff(parts: ReadonlySet<ScreenPart>): void;
}

/** A mode whose speech commands change a model of who says what, as the mode's own screen does. */
export abstract class TalkViewDecode<T extends TalkModel> extends ADecodeViewBase<T> {
  override show_text_diff(command: CommandRecord, screen: ScreenState<T>): void {
    screen.talkingData.talk(talkCommand(command));
  }

  override show_aside(command: CommandRecord, screen: ScreenState<T>): void {
    screen.talkingData.talk(talkCommand(command));
  }

  override show_cg(command: CommandRecord, screen: ScreenState<T>): void {
    screen.talkingData.talk({ ...talkCommand(command), cgPic: upper.fileMap?.getSrc(command.argv?.cg_id) });
  }

  protected override takeOff(parts: ReadonlySet<ScreenPart>, screen: ScreenState<T>): void {
    super.takeOff(parts, screen);
    screen.talkingData.takeOff(parts);
  }
}

function talkCommand({ code, sid, argv }: CommandRecord): TalkCommand {
  return { code, sid, argv, text: argv?.text ?? '' };
}
