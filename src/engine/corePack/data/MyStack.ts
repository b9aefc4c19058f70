/** The live preview's refresh messages: they come faster than a work is loaded, and only the newest counts. */
export class MyStack<T = unknown> {
  /** The waiting messages, oldest first. */
  content: T[] = [];
  /** The message that is being applied. */
  curData?: T;

  add(message: T): void {
    this.content.push(message);
  }

  getLength(): number {
    return this.content.length;
  }

  /** Takes the newest waiting message to be applied. */
  refreshCurData(): T | undefined {
    this.curData = this.content.pop();
    return this.curData;
  }

  clearCurData(): void {
    this.curData = undefined;
  }

  clearStack(): void {
    this.content = [];
  }
}
