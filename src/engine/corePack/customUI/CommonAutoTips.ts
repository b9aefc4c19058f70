/** Counts the nodes that start while the prompt to go back to the beginning is open. */
export class CommonAutoTips {
  /** -1 once the prompt has had its time. */
  static eventTimes = 0;
}
