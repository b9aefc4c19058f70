import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import type { BustTalkRecord } from '../../../corePack/core/BustCoreView/bustTalk';
import { sideOf } from '../../../corePack/core/BustCoreView/speakerSides';
import { ChangeBg } from '../../../corePack/core/cmdEvent/ChangeBg';
import type { ScreenPart } from '../../../corePack/core/takenOff';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { isSilent } from '../../cmd/ShowText';
import { ADecodeViewBase } from '../ADecodeViewBase';
import { keepsPicture } from '../joinedBackground';
import type { ScreenState } from '../ScreenState';

type BustScreen = ScreenState<BustTalkRecord>;

/** The parts of the screen that commands bring. */
const PARTS: Readonly<Record<number, ScreenPart | undefined>> = {
  [ScriptCode.SHOW_TEXT]: 'speech',
  [ScriptCode.SHOW_CG]: 'illustration',
  [ScriptCode.SHOW_ASIDE]: 'narration',
  [ScriptCode.SHOW_TEXT_DIFF]: 'choice',
};

/** Follows the bust dialogue: one speaker at a time, and a background that moves with the speakers. */
export class BustViewDecode extends ADecodeViewBase<BustTalkRecord> {
  constructor(chapterId: string) {
    super(chapterId, CoreType.BUSTCORE);
  }

  protected override createTalk(kept?: BustTalkRecord): BustTalkRecord {
    return { said: [], ...kept };
  }

  protected override keepTalk(talk: BustTalkRecord): () => BustTalkRecord {
    const kept = { ...talk };
    return () => kept;
  }

  protected override getExtendRenderData(talk: BustTalkRecord): BustTalkRecord {
    return { ...talk, said: talk.said.filter(({ code }) => PARTS[code] === 'speech') };
  }

  override show_text(command: CommandRecord, screen: BustScreen): void {
    if (isSilent(command)) return;
    const talk = screen.talkingData;
    const side = sideOf(command.argv);
    if (talk.side !== undefined && talk.side !== side) talk.background = side;
    talk.side = side;
    this._show(command, screen);
  }

  override show_aside(command: CommandRecord, screen: BustScreen): void {
    this._show(command, screen);
  }

  override show_cg(command: CommandRecord, screen: BustScreen): void {
    this._show(command, screen);
  }

  override show_text_diff(command: CommandRecord, screen: BustScreen): void {
    this._show(command, screen);
  }

  /** A new picture stands in the middle, one that stays where it was moved, unless the camera takes it elsewhere. */
  override change_bg(command: CommandRecord, screen: BustScreen): void {
    const stays = keepsPicture(screen.bg, command) && !new ChangeBg(command).movesSideways;
    if (!stays) screen.talkingData.background = undefined;
  }

  protected override takeOff(parts: ReadonlySet<ScreenPart>, screen: BustScreen): void {
    super.takeOff(parts, screen);
    const talk = screen.talkingData;
    talk.said = talk.said.filter(({ code }) => !parts.has(PARTS[code]!));
  }

  private _show(command: CommandRecord, { talkingData: talk }: BustScreen): void {
    talk.said = [...talk.said.filter(({ code }) => code !== command.code), command];
  }
}
