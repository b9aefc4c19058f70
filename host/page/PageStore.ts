import type { TextStore } from '../Machine';

/** The page's own storage; it throws by itself when it's full. */
export class PageStore implements TextStore {
  get(key: string): string | null {
    return localStorage.getItem(key);
  }

  set(key: string, text: string): void {
    localStorage.setItem(key, text);
  }

  remove(key: string): void {
    localStorage.removeItem(key);
  }

  clear(): void {
    localStorage.clear();
  }

  keys(): string[] {
    return Object.keys(localStorage);
  }
}
