/** Numbers that story files, the host and the services share. */
export class GloableStaticData {
  /** Frames that the message box waits after each character, by a line's speed from fastest to slowest. */
  readonly DRAW_TALK_SPEED: readonly number[] = [1, 3, 6, 9, 12];
  /** The reader's own text speed: slower lines, lines as they are, faster lines. */
  readonly DRAW_SPEED_TYPE_LOW = -1;
  readonly DRAW_SPEED_TYPE_CENTER = 0;
  readonly DRAW_SPEED_TYPE_FAST = 1;
  /** Kinds of goods: one that opens a story, one that changes values, a bundle of others. */
  readonly MALL_STORY_TYPE = 1;
  readonly MALL_VAR_TYPE = 2;
  readonly MALL_GIFT_TYPE = 3;
  readonly BUY_ITEM_RESULT_STATUS_SUCCESS = 1;
  readonly BUY_ITEM_RESULT_STATUS_FAIL = 2;
}

export const gloableStaticData = new GloableStaticData();
