import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../../corePack/createScript/chapterScript';
import { ScriptCode } from '../../../corePack/createScript/ScriptCode';
import { type CommandList, ListViewDecode } from '../ListViewDecode';
import type { ScreenState } from '../ScreenState';

type BustScreen = ScreenState<CommandList>;

/** Follows the bust dialogue: one line, illustration or narration at a time, and a choice beside it. */
export class BustViewDecode extends ListViewDecode {
  constructor(chapterId: string) {
    super(chapterId, CoreType.BUSTCORE);
  }

  protected override getExtendRenderData(talk: CommandList): CommandRecord[] {
    return talk.read().filter(isLine);
  }

  override show_text(command: CommandRecord, screen: BustScreen): void {
    if (command.cmd_type_ver !== 'addtionEvent') this._showAlone(command, screen);
  }

  override show_aside(command: CommandRecord, screen: BustScreen): void {
    this._showAlone(command, screen);
  }

  override show_cg(command: CommandRecord, screen: BustScreen): void {
    this._showAlone(command, screen);
  }

  override show_text_diff(command: CommandRecord, { talkingData }: BustScreen): void {
    talkingData.keep(each => each.code !== ScriptCode.SHOW_TEXT_DIFF);
    talkingData.push(command);
  }

  override role_fade_out(_command: CommandRecord, { talkingData }: BustScreen): void {
    talkingData.keep(each => !isLine(each));
  }

  private _showAlone(command: CommandRecord, screen: BustScreen): void {
    screen.talkingData = this.createTalk([command]);
  }
}

const isLine = (command: CommandRecord) => command.code === ScriptCode.SHOW_TEXT;
