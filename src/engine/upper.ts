/**
 * Objects of higher layers that lower ones need while they run. Each is put here when it comes to life, so that
 * no base module imports what stands above it. This file imports types only; an absent object means that its
 * feature is off, and callers ask with `?.`.
 */
export interface Upper {
  /** Tells the network indicator of slow and ended loads. */
  networkMgr?: { sendSlowNetWork(id: number, state: unknown): void };
  /** The reader's read marks. */
  skipReadData?: { uploadData(): void; getBackSid(): void; clearAllRole(): void };
}

export const upper: Upper = {};
