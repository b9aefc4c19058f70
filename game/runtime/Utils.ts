import type { IMain } from '../interpreter/IMain';
import { BranchInfo } from '../interpreter/IndentRecords';
import { rt } from './globals';
import { int } from './int';
import { isMark, textMarks } from './textMarks';

/** Strings may name strings; beyond this depth a text counts as one that names itself. */
const DEEPEST = 20;
const HIDDEN = '□';

/** How authors write each code, in the order in which they're looked for. */
const WRITTEN: readonly (readonly [RegExp, mark: string])[] = [
  [/\|n/gi, textMarks.lineBreak],
  [/\\n/gi, textMarks.lineBreak],
  [/\/n/gi, textMarks.lineBreak],
  [/[\\/]w(\[\d+\])/gi, textMarks.wait],
  [/[\\/]c(\[\d+,\d+,\d+\])/gi, textMarks.colour],
  [/[\\/]s(\[\d+\])/gi, textMarks.speed],
  [/\\\|/g, textMarks.shortWait],
  [/\\\./g, textMarks.shorterWait],
  [/\\>/g, textMarks.end],
  [/\\=/g, textMarks.tap],
  [/[\\/]v(\[-*\d+\])/gi, textMarks.value],
  [/[\\/]x(\[-*\d+\])/gi, textMarks.exValue],
  [/[\\/]t(\[-*\d+\])/gi, textMarks.string],
  [/[\\/]k(\[-*\d+\])/gi, textMarks.hide],
];
/** Most texts have neither codes nor marks. */
const CODE_OR_MARK = /[\\/|\u00c8-\u00d3]/;
const BACKSLASH_CODES = /\\n|\\[wsvxtk]\[[\d| ]+\]|\\c\[[\d| ]+[,，][\d| ]+[,，][\d| ]+\]|\\[|.>=]/gi;
const LOGGED_CODES = /\|n|\\n|\\[ws]\[\d+\]|\\c\[\d+,\d+,\d+\]|\\[vxtk]\[-*\d+\]|\\[|.>=]/gi;
const REFERENCE = /\\[tvx]\[/;
/** What only the message box acts on. */
const DRAWING_MARKS = /[\u00c9-\u00cb](?=\[)|[\u00c8\u00cc-\u00cf]/g;

/** The codes in the texts of a story: line breaks, waits, colours, and the values that a text shows. */
export class Utils {
  /** Turns written codes into marks; arguments stay behind them. */
  TextAnalysis(text: string | undefined): string {
    let marked = text ?? '';
    if (!CODE_OR_MARK.test(marked)) return marked;
    for (const [written, mark] of WRITTEN)
      marked = marked.replace(
        written,
        (_, argument) => mark + (typeof argument === 'string' ? argument : ''),
      );
    return marked;
  }

  /** The text as it is shown, values put in; marks that the message box draws by stay. */
  madeString(text: string | undefined, depth = 0): string {
    if (!text || depth + 1 >= DEEPEST) return '';
    if (!CODE_OR_MARK.test(text)) return text;
    const shown = this._expand(this.TextAnalysis(text), depth + 1);
    // A code may only have come together through what was put in.
    if (REFERENCE.test(shown) && shown.includes(']')) {
      return shown === text ? shown : this.madeString(shown, depth + 1);
    }
    return shown.replace('\\', '/');
  }

  private _expand(marked: string, depth: number): string {
    const { vars, varsEx, string } = rt.tv.system;
    let shown = '';
    let rest = marked;
    const argument = () => {
      const [read, behind] = this.TextToTemp2(rest);
      rest = behind;
      return int(read);
    };
    while (rest) {
      const character = rest[0];
      rest = rest.slice(1);
      if (!isMark(character, rest[0])) shown += character;
      else if (character === textMarks.wait) argument();
      else if (character === textMarks.value) shown += vars.getVar(argument() - 1);
      else if (character === textMarks.exValue) shown += varsEx.getVar(argument() - 1);
      else if (character === textMarks.string) shown += this.madeString(string.getVar(argument() - 1), depth);
      else if (character === textMarks.hide) {
        const count = Math.max(0, argument() || 0);
        rest = rest.slice(count);
        shown += HIDDEN.repeat(count);
      } else shown += character;
    }
    return shown;
  }

  /** Plain text for a host element. */
  getShowText(text: string | undefined): string {
    return this.blockText(this.madeString(text, 1).replace(DRAWING_MARKS, ''));
  }

  /** Without the codes that are written with a backslash, and without the values that they name. */
  TextAnalysisNull(text: string): string {
    return text.replace(BACKSLASH_CODES, '');
  }

  /** For the log of lines; codes that are written with a slash stay. */
  TextAnalyRemove(text: string): string {
    return text.replace(LOGGED_CODES, '');
  }

  getStringisColor(text: string): boolean {
    return text.includes(textMarks.colour);
  }

  setStringNoColor(text: string): string {
    return text.replaceAll(textMarks.lineBreak, '\n');
  }

  /** Without anything that stands in brackets. */
  blockText(text: string): string {
    return text.replace(/\[[^\]]+\]/g, '');
  }

  /** Whether the story is already inside this very choice. */
  uniquerTextDif(story: IMain, choiceIndex: number[], finishIndex: number): boolean {
    return story.indentStack.some(
      block =>
        block instanceof BranchInfo &&
        block.choiceIndex.join() === choiceIndex.join() &&
        block.finishIndex === finishIndex,
    );
  }

  /** The argument in brackets that a text begins with, and what stands behind it. */
  TextToTemp2(text: string, open = '[', close = ']'): [argument: string, rest: string] {
    const start = text.indexOf(open);
    const end = text.indexOf(close);
    if (start < 0 || end < start) return ['', text];
    const argument = text.slice(start + 1, end);
    return [argument, text.slice(argument.length + 2)];
  }
}
