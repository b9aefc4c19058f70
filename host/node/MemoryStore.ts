import type { TextStore } from '../Machine';

/** Keeps texts as long as it lives; hand the same one to the next host to go on where the last one ended. */
export class MemoryStore implements TextStore {
  private readonly _texts: Map<string, string>;

  constructor(texts: Record<string, string> = {}) {
    this._texts = new Map(Object.entries(texts));
  }

  get(key: string): string | null {
    return this._texts.get(key) ?? null;
  }

  set(key: string, text: string): void {
    this._texts.set(key, text);
  }

  remove(key: string): void {
    this._texts.delete(key);
  }

  clear(): void {
    this._texts.clear();
  }

  keys(): string[] {
    return [...this._texts.keys()];
  }
}
