import type { ChapterExpression } from '../../createScript/chapterScript';

/** Red, green, blue and alpha, from 0 to 255. */
export type ArticleColour = readonly number[];

/**
 * What an article reads of its chapter's expression; every setting may be absent. Options are drawn with the mode's
 * interface description, which needs "diff_text" (`ChoiceLook`) and "animation" (`ChoiceTimes`) for that alone.
 */
export interface ArticleExpression extends ChapterExpression {
  /** Whose post page the header looks like: 1 Weibo, 2 Weixin, 3 Zhihu, 4 QQ. */
  topStyle?: number;
  /** Whose the footer looks like; 2 is none. */
  bottomStyle?: number;
  title?: string;
  /** The sender; without one there is no sender's line. */
  author?: string;
  titleColor?: ArticleColour;
  authorNameColor?: ArticleColour;
  dialogueNameColor?: ArticleColour;
  dialogueColor?: ArticleColour;
  /** Of narrations and of what stands below pictures. */
  asideColor?: ArticleColour;
  /** 1 shows speakers with their heads. */
  showDialogueCover?: number;
}
