import type { CommandArguments } from '../../createScript/chapterScript';

/** How a line treats the figures beside the speaker. */
export interface FigureFlags {
  /** The other figures are shaded as their chapter says; otherwise `show_black` decides. */
  isUseBlackDefault?: boolean | null;
  show_black?: boolean | null;
  /** Figures come and go as their chapter says; otherwise `show_ani` decides whether that is animated. */
  isChapterAni?: boolean | null;
  show_ani?: boolean | null;
}

/** A figure, or the main character's box, with the line that it spoke last. */
export interface SpeakerRecord extends FigureFlags {
  /** The text isn't shown. */
  hideMsg: boolean;
  /** It holds what the current command shows. */
  isCurrent: boolean;
  sid?: string | null;
  roleId?: string | null;
  talkStatus: 'talk' | 'listen';
  /** The style of the speech box. */
  talkBackType?: number | null;
  imageBeanId?: string | null;
  moodId?: number | null;
  /** Where the line put the figure: 0 left, 1 centre, 2 right, 3 the main character's box. */
  status?: number | null;
  text?: string | null;
  name?: string | null;
  rolePic?: string | null;
  /** Where the figure stands now, which differs once it has stepped aside. */
  posStatus?: number | null;
  bubbleSrc?: string | null;
  bubbleExpIndex?: number | null;
  emoijAnimType?: number | null;
  isBlack?: number | boolean | null;
  text_pos?: number | null;
}

/** An illustration with its caption, or a narration. */
export interface OverlayRecord extends FigureFlags {
  hideMsg: boolean;
  isCurrent: boolean;
  text?: string | null;
  sid?: string | null;
  cgSrc?: string | null;
}

/** A choice that waits for the reader. */
export interface ChoiceRecord {
  sid?: string | null;
  isCurrent: boolean;
}

/** Who stands where. */
export interface FiguresRecord {
  left?: SpeakerRecord | null;
  right?: SpeakerRecord | null;
  center?: SpeakerRecord | null;
  box?: SpeakerRecord | null;
}

/** All that the dialogue part of the screen shows, as saves keep it. */
export interface TalkViewRecord extends FiguresRecord {
  cg?: OverlayRecord | null;
  aside?: OverlayRecord | null;
  diff?: ChoiceRecord | null;
}

/** What the talk state reads of any command. */
export interface TalkCommand {
  code: number;
  sid?: string | null;
  argv: CommandArguments;
  text?: string | null;
  /** The address of an illustration. */
  cgPic?: string | null;
}

/** What the talk state reads of a dialogue line. */
export interface TalkLine extends TalkCommand, FigureFlags {
  /** The line only carries the side commands of its node. */
  isNullShow?: boolean;
  roleId?: string | null;
  imageId?: string | null;
  moodId?: number | null;
  roleImageName?: string | null;
  status?: number | null;
  rolePic?: string | null;
  bubbleSrc?: string | null;
  bubbleExpIndex?: number | null;
  emoijAnimType?: number | null;
  isBlack?: number | boolean | null;
  text_pos?: number | null;
  /** Whether the main character speaks, wherever the line would stand. */
  checkIsMain?(): boolean;
}

export function isBlank(text?: string | null): boolean {
  return !text?.trim();
}

/** Who speaks a line, and how. */
export function speakerOf(line: TalkLine): SpeakerRecord {
  return {
    hideMsg: isBlank(line.text),
    isCurrent: true,
    sid: line.sid,
    roleId: line.roleId,
    talkStatus: 'talk',
    talkBackType: line.argv?.talk_back_index,
    imageBeanId: line.imageId,
    moodId: line.moodId,
    status: line.status,
    text: line.text,
    name: line.roleImageName,
    rolePic: line.rolePic,
    posStatus: line.status,
    bubbleSrc: line.bubbleSrc,
    bubbleExpIndex: line.bubbleExpIndex,
    emoijAnimType: line.emoijAnimType,
    isBlack: line.isBlack,
    isUseBlackDefault: line.isUseBlackDefault,
    show_black: line.show_black,
    show_ani: line.show_ani,
    isChapterAni: line.isChapterAni,
    text_pos: line.text_pos,
  };
}
