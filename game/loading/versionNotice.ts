import { Panel } from '../display/Panel';

const LEVEL = 110_000;
const LINES = ['您的APP版本过低，可能会导致无法', '在线看，为避免影响正常体验，', '请更新APP后再试~'];
const SPACING = 1.2;

/** Tells the reader that his app is too old. */
export function showVersionNotice(): void {
  const notice = new Panel(360, 260);
  notice.addLines(LINES, -52, SPACING);
  notice.addButton('lit', '好的', [-72, 64, 145, 46], () => notice.dispose());
  notice.showAt(LEVEL);
}
