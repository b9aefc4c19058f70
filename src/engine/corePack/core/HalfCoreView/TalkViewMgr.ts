import { ScriptCode } from '../../../../../codec/ScriptCode';
import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { NqCommon } from '../../../sal/NqCommon';
import { NPromise } from '../../../utils/NPromise';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { UIDescription } from '../../file/UIData';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import { fillText } from '../dispatch/storyText';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { HalfCoreTalkingData } from './HalfCoreTalkingData';
import { NMainRole } from './NMainRole';
import { OtherRoleMgr, type StageFlags } from './OtherRoleMgr';
import { SpNMainRole } from './SpNMainRole';
import {
  type ChoiceRecord,
  type FigureFlags,
  isBlank,
  type OverlayRecord,
  type SpeakerRecord,
  type TalkCommand,
  type TalkViewRecord,
} from './talkRecords';

/** An illustration or narration that lies over the dialogue. */
interface Overlay {
  restore(record: OverlayRecord | null | undefined, core: BaseCore): void;
}

/** The view that the dialogue is a part of. */
export interface TalkViewOwner {
  readonly viewCore: BaseCore;
  readonly uiData: UIDescription;
  readonly diffButtonMgr: { restore(choice: ChoiceRecord, core: BaseCore, look: UIDescription): void };
  readonly current_cg: Overlay;
  readonly current_aside: Overlay;
}

/** Draws the dialogue of a half-body or phone screen: the figures and their box, and the main character's box. */
export class TalkViewMgr extends LSprite {
  readonly talkingData = new HalfCoreTalkingData();
  readonly otherRoleMgr: OtherRoleMgr;
  private readonly _mainRole: NMainRole;
  /** The command that ends once the reader goes on. */
  private _cmd: BaseEvent | null = null;
  /** The text of the line is there whole. */
  private _showComplete = false;
  /** Who types the line. */
  private _currentRole: NMainRole | OtherRoleMgr | null = null;
  private _renders = 0;

  constructor(
    private readonly _owner: TalkViewOwner,
    foreground?: LSprite | null,
    terms?: TermIntroductionList | null,
  ) {
    super();
    const core = _owner.viewCore;
    this.otherRoleMgr = new OtherRoleMgr(core, foreground, terms);
    this.otherRoleMgr.talkingData = this.talkingData;
    this.otherRoleMgr.talkView = this;
    this._mainRole = new (NqCommon.isSpecialShowShowUI ? SpNMainRole : NMainRole)(core, terms);
    this.addChild(this.otherRoleMgr);
    this.addChild(this._mainRole);
  }

  /** Tells a line. */
  talk(line: BaseEvent & TalkCommand): void {
    this.setCmd(line);
    this.talkData(line);
    this.renderView();
  }

  /** Takes a command in without drawing: illustrations, narrations and choices have views of their own. */
  talkData(command: TalkCommand): void {
    this.talkingData.talk(command);
  }

  /**
   * Draws a record; the result comes when its line is shown whole. In the live preview (`isLive`) the main
   * character waits for the figures to stand. After an exit (`isExit`) the line has been read: it's there whole at
   * once, and it's the exit that says how figures leave.
   */
  renderView(record = this.talkingData.getTalkData(), isLive = false, isExit = false): NPromise<void> {
    this._currentRole = null;
    this._showComplete = false;
    const render = ++this._renders;
    if (!isExit) this.otherRoleMgr.refreshCmd(record);
    return new NPromise(resolve => {
      const shown = () => {
        if (this._isDispose) return;
        // The story may have gone on to another line meanwhile.
        if (render === this._renders) this.talkFinish();
        resolve();
      };
      if (record.box) this._renderMain(record, record.box, isLive, isExit, shown);
      else this._renderOthers(record, isExit, shown);
    });
  }

  /** The line is shown whole. */
  talkFinish(): void {
    if (this._cmd) this._cmd.showComplete = true;
    this._showComplete = true;
  }

  /** The reader taps: the rest of the line comes, or the story goes on. */
  override click(): void {
    if (!this._showComplete) {
      this._currentRole?.showAllText();
      return;
    }
    this._currentRole?.setAutoSkipCallBack(null);
    if (this._cmd) this._cmd.finish = true;
  }

  /** Takes the speech boxes off the screen while something else plays there, or puts them back. */
  set isSpeechShown(isShown: boolean) {
    this._mainRole.isOnStage = isShown;
    this.otherRoleMgr.halfMsg.isOnStage = isShown;
  }

  clearEmotion(): void {
    EmotionFactory.instance.clearEmoij();
  }

  /** Makes room for an illustration or a narration; one without a text leaves the dialogue on show. */
  showCGAside({ text }: Pick<TalkCommand, 'text'>): NPromise<void> {
    return new NPromise(resolve => {
      if (isBlank(text)) {
        resolve();
        return;
      }
      // The line may still be on its way to the screen. Who was to leave with it, or before, does so all the same.
      this._renders++;
      this.otherRoleMgr.keepOnly(this.talkingData.getTalkData());
      this.otherRoleMgr.hideMsgBox();
      this.clearEmotion();
      this._mainRole.startFadeOut(resolve);
    });
  }

  /** Lets figures go: 0 left, 1 centre, 2 right, 3 everybody, 4 the main character's box. */
  fadeOutRole(exit: number | string, isRedrawn = false): NPromise<void> {
    this.clearEmotion();
    this.talkingData.clear(Number.parseInt(String(exit), 10));
    if (!isRedrawn) return new NPromise(resolve => resolve());
    return this.renderView(undefined, false, true);
  }

  clearAll(): void {
    this.clearEmotion();
    this.talkingData.clearAll();
  }

  /** Shades the figures behind a narration. */
  setShadow(flags?: FigureFlags | null): void {
    if (!flags) return;
    if (flags.isUseBlackDefault) this.otherRoleMgr.useBlackDefault();
    else if (flags.show_black) this.otherRoleMgr.showShadow();
    else this.otherRoleMgr.hideShadow();
  }

  setFadeInData(flags: StageFlags): void {
    this.otherRoleMgr.setFadeInData(flags);
  }

  setFadeOutData(flags: StageFlags): void {
    this.otherRoleMgr.setFadeOutData(flags);
  }

  // Saves

  save(): TalkViewRecord {
    return this.talkingData.getTalkData();
  }

  /** The command that the screen belongs to. A line takes the reader's taps from now on. */
  setCmd(command: BaseEvent | null): void {
    this._cmd = command;
    if (command?.code === ScriptCode.SHOW_TEXT) command.onTap = () => this.click();
  }

  /** Puts a saved screen back; the next tap goes on. */
  restore(record?: TalkViewRecord | null): NPromise<void> {
    if (record) this.talkingData.restore(record);
    const core = this._owner.viewCore;
    const screen = this.talkingData.getTalkData();
    this.setCmd(core.current_cmd);
    return new NPromise(resolve => {
      this.otherRoleMgr.restore(screen).then(() => {
        if (this._isDispose) return;
        this._mainRole.restore(screen.box);
        if (screen.diff?.isCurrent) this.restoreChoice(screen.diff);
        if (hasText(this._cmd)) fillText(this._cmd);
        this._owner.current_cg.restore(screen.cg, core);
        this._owner.current_aside.restore(screen.aside, core);
        this.talkFinish();
        resolve();
      });
    });
  }

  /** Offers a choice, or the chapters that may follow a line, once more. */
  restoreChoice(choice: ChoiceRecord): void {
    const core = this._owner.viewCore;
    const node = core.getCmd(choice.sid ?? '');
    if (node?.core?.[0]?.code === ScriptCode.SHOW_TEXT_DIFF) {
      this._owner.diffButtonMgr.restore(choice, core, this._owner.uiData);
    } else if (node?.getAfterChapterList) core.cmdMgr.switch_chapter_list(node.getAfterChapterList);
  }

  createVersion2DataByOld(
    figures: { _textEvent: CommandRecord }[] | null | undefined,
    core: BaseCore,
  ): TalkViewRecord | null {
    return this.talkingData.createVersion2DataByOld(figures, core);
  }

  private _renderMain(
    record: TalkViewRecord,
    line: SpeakerRecord,
    isLive: boolean,
    isShowAll: boolean,
    shown: () => void,
  ): void {
    const others = this.otherRoleMgr;
    this._mainRole.talkBackType = line.talkBackType;
    others.hideMsgBox();
    others.isWaitTalk = false;
    const speak = () => {
      this._currentRole = this._mainRole;
      others.lastTalkData = null;
      this._mainRole.talk(line, isShowAll).then(shown);
    };
    if (isLive) others.talk({ ...record, box: null }, isShowAll, true).then(speak);
    else {
      this._goesOnByItself(this._mainRole);
      others.talk(record, isShowAll);
      speak();
    }
  }

  private _renderOthers(record: TalkViewRecord, isShowAll: boolean, shown: () => void): void {
    const others = this.otherRoleMgr;
    others.isWaitTalk = true;
    this._currentRole = others;
    this._goesOnByItself(others);
    const render = this._renders;
    this._mainRole.clear().then(() => {
      // Fast-forward may have brought the next line while the box faded out.
      if (render !== this._renders) shown();
      else if (!this._isDispose) others.talk(record, isShowAll).then(shown);
    });
  }

  /** A text may ask to go on without a tap. */
  private _goesOnByItself(speaker: NMainRole | OtherRoleMgr): void {
    const line = this._cmd;
    speaker.setAutoSkipCallBack(() => {
      if (line !== this._cmd) return;
      this._showComplete = true;
      this.click();
    });
  }
}

function hasText(command: BaseEvent | null): command is BaseEvent & { text: string } {
  return command !== null && 'text' in command && Boolean(command.text);
}
