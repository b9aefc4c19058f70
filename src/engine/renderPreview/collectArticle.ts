import { ScriptCode } from '../../../codec/ScriptCode';
import { isOf, type ShownNodes } from './ShownNodes';

const { SHOW_TEXT_DIFF, COMPARE_IF, SHOW_ASIDE, SHOW_CG, SHOW_TEXT } = ScriptCode;
const TEXTS = 20;

/** An article: the last texts of the page, with the choices among them. */
export function collectArticle(shown: ShownNodes): void {
  let texts = 0;
  for (const entry of shown.before()) {
    if (texts === TEXTS) return;
    const isText = isOf(entry, SHOW_ASIDE, SHOW_CG, SHOW_TEXT);
    if (isText || isOf(entry, SHOW_TEXT_DIFF, COMPARE_IF)) shown.add(entry);
    if (isText) texts++;
  }
}
