/** One step of a tween. */
export interface TweenEvent {
  readonly finish: boolean;
  /** Kind tag: a target runs at most one step of a kind side by side with others. */
  readonly type?: string;
  /** Runs the step for `delta` ms and answers the time left over, or nothing while it waits. */
  exe(target: object, delta: number): number | undefined;
  /** Completes the step at once. */
  end(target: object): void;
  /** Prepares the step to run again. */
  reset(): void;
  dispose(): void;
}

/** A tween changes properties by name; which ones a target has is between the caller and the target. */
export type TweenProps = Record<string, number>;
