import type { NeededFields } from '../../utils/checkFile';
import type { Operation } from '../core/cmdEvent/operations';
import type { ChapterExpression } from '../createScript/chapterScript';
import { ChapterTypeEnum } from './ChapterTypeEnum';

/** "chapterinfo.bin": the work's chapters, without their scripts. */
export interface ChapterListFile {
  chapter_list?: ChapterRecord[] | Record<string, ChapterRecord>;
}

export interface ChapterRecord {
  chapter_id: string | number;
  chapter_name?: string;
  /** See `ChapterTypeEnum`; an ordinary chapter unless it's given. */
  chapter_type?: number | string | null;
  chapter_expression: ChapterExpression;
  /** Keys of the file map. */
  chapter_bg_image?: string;
  chapter_bg_music?: string;
  /** 0: the background stands still during dialogue. */
  show_bg_move?: number | string | boolean;
  /** 0: roles come and go without animations. */
  show_animation?: number | string;
  end_setting?: EndSetting;
  pc_desktop_data?: { story_id?: number | string };
}

/** How an ending is reached, and what its page says. */
export interface EndSetting {
  /** 1: entered as soon as the conditions hold. */
  end_auto?: number;
  /** The conditions of the automatic ending. */
  end_cmd_list?: Operation[];
  /** Above 0: an option that leads here is offered under `end_condition_list`. */
  end_is_use_condition?: number;
  end_condition_list?: Operation[];
  end_type?: number | string;
  end_proiles?: string;
  /** The role whose head the share card shows. */
  end_role_id?: string;
}

/** What a chapter can't do without. */
export const NEEDED_OF_CHAPTER: NeededFields = {
  chapter_id: 'id',
  chapter_expression: { s_id: 'number' },
};

/** A chapter of the chapter table. */
export class ChapterInfoDetail {
  readonly show_bg_move: boolean;
  readonly show_animation: boolean;
  /** The presentation mode. */
  readonly expressionId: number;
  /** The mode's own settings. */
  readonly expression: ChapterExpression;
  readonly chapterType: number;
  /** All must hold before the chapter is entered as an ending or offered as an option. */
  readonly conditions: Operation[];
  readonly chapter_name: string;
  readonly chapter_id: string;
  /** The number by which the system package knows the chapter. */
  readonly num_id?: number | string;
  readonly endSetting?: EndSetting;
  readonly chapterBgImage?: string;
  readonly chapterBgMusic?: string;
  readonly sideBlack: boolean;
  readonly sideFadeOutAnimation: boolean;
  readonly centerFadeOutAnimation: boolean;

  constructor(readonly record: ChapterRecord) {
    const expression = record.chapter_expression;
    this.show_bg_move = record.show_bg_move == null || Number(record.show_bg_move) !== 0;
    this.show_animation = record.show_animation !== 0;
    this.expressionId = Number(expression.s_id);
    this.expression = expression;
    this.chapterType = Number(record.chapter_type ?? ChapterTypeEnum.NORMAL);
    this.conditions = conditionsOf(record.end_setting);
    this.chapter_name = String(record.chapter_name ?? '').replaceAll('\n', '');
    this.chapter_id = String(record.chapter_id);
    this.num_id = record.pc_desktop_data?.story_id;
    this.endSetting = record.end_setting;
    this.chapterBgImage = record.chapter_bg_image;
    this.chapterBgMusic = record.chapter_bg_music;
    this.sideBlack = Boolean(expression.sideBlack);
    this.sideFadeOutAnimation = Boolean(expression.sideFadeOutAnimation);
    this.centerFadeOutAnimation = Boolean(expression.centerFadeOutAnimation);
  }
}

/** The conditions of an offer take the places of those of the automatic ending. */
function conditionsOf(setting?: EndSetting): Operation[] {
  const conditions: Operation[] = [];
  if (setting?.end_auto) Object.assign(conditions, setting.end_cmd_list);
  if (setting?.end_is_use_condition) Object.assign(conditions, setting.end_condition_list);
  return conditions;
}
