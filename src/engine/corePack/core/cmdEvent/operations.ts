/** Changes and conditions of story values, as the script writes them. */

/** Where an operand's value comes from. */
export const OperandSource = {
  NONE: -1,
  SYSTEM: 0,
  NUMBER: 1,
  SYSTEM_TEXT: 2,
  STRING: 3,
  /** The operand's own value, as it stands. */
  FIXED: 4,
  /** The operand's own value as a whole number. */
  WHOLE_NUMBER: 5,
  /** Whole numbers between bars; the value lies between the smallest and the largest. */
  RANDOM: 6,
  TIPPED_CRYSTALS: 7,
  IS_FAVOURITE: 9,
  IS_SHARED: 10,
  NETWORK_TIME: 11,
  ENDINGS_REACHED: 12,
  IS_ENDING_REACHED: 13,
  LIBRARY_TEXT: 14,
  /** The system value that the value bar shows. */
  VALUE_BAR: 15,
  PATH: 16,
  /** Kept across replays. */
  KEPT_NUMBER: 17,
  DEVICE_TIME: 18,
  TOTAL_CURRENCY: 21,
  GIVEN_CURRENCY: 22,
  WORK_CURRENCY: 23,
  FLOWERS: 25,
} as const;

export interface Operand {
  c_type: number;
  /** An index, a constant, a range or a part of a time, as the source needs it. */
  c_value?: number | string;
  /** The path of a value, for that source only. */
  key?: string;
}

export interface Operation {
  /** See `DataOperator.getDataType`. */
  type: number;
  /** The target of a change, the left side of a condition. */
  var_operate: Operand;
  var_operated: Operand;
}

/** What carries conditions: an option, a loop, a jump, an ending. Without any it always holds. */
export interface ConditionHolder {
  conditions?: Operation[] | null;
}
