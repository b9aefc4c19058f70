/** What was found wrong, with a code from which the caller chooses its way back. */
export interface Assertion {
  /** Negative; -2000 to -2999 belong to saving and loading. */
  readonly code: number;
  readonly msg: string;
}

/** Why a saved record doesn't fit the work. */
export class AssertCode {
  /** The record's chapter isn't a chapter of the work. */
  static readonly SAVE_DATA_CHAPTERID_ILLEGAL: Assertion = { code: -2000, msg: '章节id不合法' };
  /** The record's story node isn't valid. */
  static readonly SAVE_DATA_SID_ILLEGAL: Assertion = { code: -2001, msg: '存读档sid不合法' };
}
