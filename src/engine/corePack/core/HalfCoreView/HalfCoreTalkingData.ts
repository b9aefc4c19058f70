import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { commandRegistry } from '../cmdEvent/commandRegistry';
import { type Comer, type ScreenPart, takenOff } from '../takenOff';
import { BaseDataStatus } from './BaseDataStatus';
import { CgAsideDataStatus } from './CgAsideDataStatus';
import { TalkDataStatus } from './TalkDataStatus';
import {
  type ChoiceRecord,
  type FiguresRecord,
  isBlank,
  type TalkCommand,
  type TalkLine,
  type TalkViewRecord,
} from './talkRecords';

const LEFT = 0;
const CENTER = 1;
const RIGHT = 2;
const BOX = 3;

/** What the dialogue part of a half-body or phone screen shows. It draws nothing; views follow its record. */
export class HalfCoreTalkingData {
  readonly left = new TalkDataStatus();
  readonly center = new TalkDataStatus();
  readonly right = new TalkDataStatus();
  /** The main character's box. */
  readonly box = new TalkDataStatus();
  readonly cg = new CgAsideDataStatus();
  readonly aside = new CgAsideDataStatus();
  /** The choice that waits for the reader. */
  readonly diff = new BaseDataStatus<ChoiceRecord>();

  talk(command: TalkCommand): void {
    if (command.code === ScriptCode.SHOW_TEXT) this.showText(command);
    else if (command.code === ScriptCode.SHOW_CG) this.showCG(command);
    else if (command.code === ScriptCode.SHOW_ASIDE) this.showAside(command);
    else if (command.code === ScriptCode.SHOW_TEXT_DIFF) this.showTextDiff(command);
  }

  showText(line: TalkLine): void {
    this._makeRoom('show_text');
    if (line.isNullShow) return;
    this.clearOnceSelf(line);
    const position = line.checkIsMain?.() ? BOX : line.status;
    if (position === LEFT) this._speakBeside(this.left, this.right, RIGHT, line);
    else if (position === RIGHT) this._speakBeside(this.right, this.left, LEFT, line);
    else if (position === CENTER) this._speakAlone(line);
    else if (position === BOX) {
      this.clearMsg();
      this.box.setTalkData(line);
    }
  }

  /** An illustration without a caption leaves the dialogue on show. */
  showCG(command: TalkCommand): void {
    this._makeRoom('show_cg', command.text);
    this.cg.show(command.text, command.sid, command.cgPic);
  }

  /** So does a narration without a text. */
  showAside(command: TalkCommand): void {
    this._makeRoom('show_aside', command.text);
    this.aside.show(command.text, command.sid, '', command);
  }

  showTextDiff(command: TalkCommand): void {
    this.diff.setData({ sid: command.sid, isCurrent: true });
    this.clearTextCurrent();
  }

  /** Lets figures go: 0 left, 1 centre, 2 right, 3 everybody, 4 the main character's box. */
  clear(exit: number): void {
    if (exit === 0 || exit === 3) this.left.clear();
    if (exit === 1 || exit === 3) this.center.clear();
    if (exit === 2 || exit === 3) this.right.clear();
    if (exit === 3 || exit === 4) this.box.clear();
  }

  /** Everybody leaves but the figure of one side. */
  leaveAlone(side: number): void {
    for (const other of [LEFT, CENTER, RIGHT]) if (other !== side) this.clear(other);
  }

  clear_diff(): void {
    this.diff.clear();
  }

  /** What has left the screen isn't told any more. */
  takeOff(parts: ReadonlySet<ScreenPart>): void {
    if (parts.has('illustration')) this.cg.clear();
    if (parts.has('narration')) this.aside.clear();
    if (parts.has('choice')) this.diff.clear();
    if (!parts.has('speech')) return;
    this.clearMsg();
    this.box.clear();
  }

  /** The figures stay without their texts. */
  clearMsg(): void {
    for (const place of this._places()) place.clearMsg();
  }

  clearTextCurrent(): void {
    for (const slot of [...this._places(), this.cg, this.aside]) slot.clearCurrent();
  }

  /** A role stands in one place only; lines without a role count as one role. */
  clearOnceSelf(line: TalkLine): void {
    for (const place of [this.left, this.right, this.center]) {
      if ((place.roleId ?? null) === (line.roleId ?? null)) place.clear();
    }
  }

  clearAll(): void {
    for (const slot of [...this._places(), this.cg, this.aside, this.diff]) slot.clear();
  }

  getTalkData(): TalkViewRecord {
    return {
      ...this.getExtendsData(),
      cg: this.cg.getData(),
      aside: this.aside.getData(),
      diff: this.diff.getData(),
    };
  }

  /** The figures alone, which cross into and out of child chapters. */
  getExtendsData(): FiguresRecord {
    return {
      left: this.left.getData(),
      right: this.right.getData(),
      center: this.center.getData(),
      box: this.box.getData(),
    };
  }

  /** Figures that the record lacks stay; an illustration, narration or choice that it lacks goes. */
  restore(record: TalkViewRecord): void {
    this.left.restore(record.left);
    this.right.restore(record.right);
    this.center.restore(record.center);
    this.box.restore(record.box);
    this.cg.setData(record.cg);
    this.aside.setData(record.aside);
    this.diff.setData(record.diff);
  }

  /** The oldest saves kept the last line of each figure in place of a record; null without them. */
  createVersion2DataByOld(
    figures: { _textEvent: CommandRecord }[] | null | undefined,
    core: BaseCore,
  ): TalkViewRecord | null {
    if (!figures) return null;
    const ShowText = commandRegistry.get(ScriptCode.SHOW_TEXT)!;
    for (const { _textEvent } of figures) this.talk(new ShowText(_textEvent, core));
    return this.getTalkData();
  }

  dispose(): void {
    this.clearAll();
  }

  /** Somebody in the centre steps aside for the speaker; otherwise the figure opposite listens. */
  private _speakBeside(place: TalkDataStatus, opposite: TalkDataStatus, side: number, line: TalkLine): void {
    const centred = this.center.getData();
    if (centred) opposite.setListenData({ ...centred, posStatus: side });
    else opposite.goToStatus(side, 'listen');
    this.center.clear();
    this.box.clear();
    place.setTalkData(line);
  }

  private _speakAlone(line: TalkLine): void {
    this.left.clear();
    this.right.clear();
    this.box.clear();
    this.center.setTalkData(line);
  }

  private _makeRoom(comer: Comer, text?: string | null): void {
    this.takeOff(takenOff(CoreType.HALFCORE, comer, { hasText: !isBlank(text) }));
  }

  private _places(): TalkDataStatus[] {
    return [this.left, this.right, this.center, this.box];
  }
}
