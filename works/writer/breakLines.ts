const IDEOGRAPH = '[\\u2e80-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef]';
const OPENING = '[(\\[“‘（《〈【『「]';
const CLOSING = '[)\\]”’…—，。！？、；：）》〉】』」]';
/** What stays on one line: a code of the text, a space, a word or an ideograph with the marks around it. */
const PIECE = new RegExp(
  [
    '\\\\[a-z]\\[[^\\]]*\\]',
    '\\s',
    `${OPENING}*(?:${IDEOGRAPH}|[^\\s\\\\\\u2e80-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef]+|\\\\)${CLOSING}*`,
    '[\\s\\S]',
  ].join('|'),
  'giu',
);

/** Breaks a text into lines that fit into a room; a word that is wider than the room is broken itself. */
export function breakLines(text: string, room: number, widthOf: (text: string) => number): string[] {
  const lines: string[] = [];
  for (const paragraph of text.split('\n')) {
    let line = '';
    let isBroken = false;
    const add = (piece: string) => {
      if (line && widthOf((line + piece).trimEnd()) > room) {
        lines.push(line.trimEnd());
        line = '';
        isBroken = true;
      }
      // Spaces at the beginning of a paragraph are its author's.
      line += isBroken && !line ? piece.trimStart() : piece;
    };
    for (const piece of paragraph.match(PIECE) ?? []) {
      if (widthOf(piece) > room) for (const letter of piece) add(letter);
      else add(piece);
    }
    lines.push(line);
  }
  return lines;
}
