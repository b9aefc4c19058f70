import { Tools } from '../../../tool/Tools';

/** The first key in a text for the author, such as "#v{this.int-0}"; it may hold other keys. */
export function boundKey(text: string): string | undefined {
  return Tools.SpecialSplitBineStr(text, '#v{', '}')[0];
}

/** The text with what stands at its key, as the author's log shows values. */
export function withValue(text: string, key: string, value: unknown): string {
  return text.replace(`#v{${key}}`, () => (value == null ? 'null' : Tools.formatMessage(value)));
}
