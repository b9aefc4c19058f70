/** How a chat entry that carries a command comes up. */
export class BaseEventConfig {
  constructor(
    /** No sound when the entry appears. */
    readonly mute = false,
    /** Whether it enters with its animation. */
    readonly anim = true,
  ) {}
}

let historyConfig: BaseEventConfig | undefined;

export class EventConfig {
  /** For entries of the pulled-down history: silent and at once. */
  static get HISTORY_CFG(): BaseEventConfig {
    historyConfig ??= new BaseEventConfig(true, false);
    return historyConfig;
  }
}
