import { CoreType } from '../../../config/CoreType';
import { upper } from '../../../upper';
import type { CommandRecord } from '../../createScript/chapterScript';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import type { ConditionHolder, Operation } from './operations';

/** A chapter that the list can lead to. */
export interface JumpEntry extends ConditionHolder {
  title?: string;
  /** Empty when the work doesn't have the chapter. */
  chapterId: string;
  conditions: Operation[];
  /** The jump. */
  sequence_list: CommandRecord[];
}

/** How long the curtain takes unless the author says otherwise, in milliseconds. */
const USUAL_FADE = 800;

/** Jumps to one of several chapters: the reader's choice, or the first whose conditions hold. */
export class SwitchChapterList extends BaseEvent {
  /** The chapters, with the names and conditions that the chapter table has for them. */
  readonly data: JumpEntry[];
  /** The entry that was taken; -1: none. */
  selectIndex = -1;
  /** A recording has taken that entry; no condition has. */
  isRecorded = false;
  readonly fadeInTime: number;
  readonly fadeOutTime: number;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    const { data, fade_in_time, fade_out_time } = this.argv;
    this.data = ((data ?? []) as JumpEntry[]).map(describe);
    this.fadeInTime = this._fadeOf(fade_in_time);
    this.fadeOutTime = this._fadeOf(fade_out_time);
  }

  /** The entries as those see them who test conditions. */
  get conditionItem(): JumpEntry[] {
    return this.data;
  }

  /** 1: the reader chooses. */
  get isFreeSelect(): number | undefined {
    return this.argv.is_free_select;
  }

  /** The reader is told when an ending is near. */
  get showEndChapterTip(): boolean {
    return Boolean(this.argv.is_show_end_chapter_tips);
  }

  /** 0: the curtain takes its usual time, and none before a chat. */
  get effectType(): number {
    return this.argv.effect_type ?? 0;
  }

  get isPlotIndependent(): number | undefined {
    return this.argv.is_plotIndependent;
  }

  /** Whether an entry leads to an ending of which the reader is told. */
  checkTipEndChapter(index: number): boolean {
    const chapterId = this.data[index]?.chapterId;
    if (!chapterId || !this.showEndChapterTip) return false;
    return upper.chapterInfoList?.getChapterInfo(chapterId)?.chapterType === ChapterTypeEnum.ENDING;
  }

  getFadeInTimeByCoreType(coreType: number): number {
    return this._isAtOnce(coreType) ? 0 : this.fadeInTime;
  }

  getFadeOutTimeByCoreType(coreType: number): number {
    return this._isAtOnce(coreType) ? 0 : this.fadeOutTime;
  }

  private _isAtOnce(coreType: number): boolean {
    return this.effectType === 0 && coreType === CoreType.CHATCORE;
  }

  private _fadeOf(seconds: unknown): number {
    const time = this.effectType === 0 || seconds == null ? Number.NaN : Number(seconds) * 1000;
    return Number.isNaN(time) ? USUAL_FADE : time;
  }
}

/** An entry, filled up from the chapter table; the script keeps its own. */
function describe(entry: JumpEntry): JumpEntry {
  const described = { ...entry, chapterId: '', conditions: entry.conditions ?? [] };
  for (const { argv } of entry.sequence_list ?? []) {
    const target = argv?.id && upper.chapterInfoList?.getChapterInfo(argv.id);
    if (!target) continue;
    described.chapterId = argv.id;
    described.title = target.chapter_name;
    if (target.endSetting) {
      const isConditional = (target.endSetting.end_is_use_condition ?? 0) > 0;
      described.conditions = (isConditional && target.conditions) || [];
    }
    break;
  }
  return described;
}
