/*
 * What the engine asks of objects that have no class yet. Whoever writes one takes its type out of here and names the
 * class in `upper` instead.
 */

/** Records the branches of a story as films. */
export interface Recorder {
  readonly isActive: boolean;
  init(): void;
  getCurNodeSid(): string | number | null | undefined;
  getStartSid(): string;
  getEndSid(): string;
  getSeleceIndex(branch: { sid: string | number; canChoose: number[] }): number;
  recordStart(done: () => void): void;
  recordEnd(done: () => void, isFinish?: boolean): void;
  restoreData(): void;
}
