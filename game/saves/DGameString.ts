import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { placeOf } from './valueText';

/** Characters; strings that take each other up would grow without an end. */
const LONGEST = 10_000;

/** The story's strings by number. */
export class DGameString {
  private _texts = new Map<number, string>();

  getVar(id: number | string): string {
    return this._texts.get(placeOf(id)) ?? '';
  }

  setVar(id: number | string, value: unknown): void {
    const place = placeOf(id);
    if (place >= 0) this._texts.set(place, String(value).slice(0, LONGEST));
  }

  clearData(): void {
    this._texts.clear();
  }

  /** By number; the texts are encoded as in an address. */
  saveNewData(): Record<string, string> {
    const written = [...this._texts].filter(([, text]) => text !== '');
    return Object.fromEntries(written.map(([id, text]) => [id, encodeURIComponent(text)]));
  }

  loadNewData(texts: Record<string, string>): void {
    this.clearData();
    for (const [id, text] of Object.entries(texts)) {
      try {
        this.setVar(id, decodeURIComponent(text));
      } catch {
        host.SAL_log(`load string ${id} fail: ${text}`);
      }
    }
  }

  /** As old saves have them: how many, and each one's number and text. */
  loadData([count, ...parts]: readonly string[]): void {
    this.clearData();
    const pairs = Math.min(int(count) || 0, parts.length / 2);
    for (let at = 0; at < pairs; at++) this.setVar(parts[at * 2], parts[at * 2 + 1] ?? '');
  }
}
