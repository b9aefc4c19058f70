import { readFileSync } from 'node:fs';
import { ScriptCode } from '../../../codec/ScriptCode';
import type { CommandRecord } from '../../../src/engine/corePack/createScript/chapterScript';
import { breakLines } from '../breakLines';
import type { Mode } from '../Chapter';

/** Where texts stand, as the looks of the modes describe it; design pixels, and percent of the font's size. */
interface TextRoom {
  max_width: number;
  max_height: number;
  font_size: number;
  line_spacing?: number;
  line_space?: number;
}

interface Look {
  main_role: { main_talk: TextRoom };
  other_role: { other_talk: TextRoom };
  role: { main_talk: TextRoom };
  aside: TextRoom;
  cg: TextRoom;
}

/** The modes whose texts have a box; in others they are as long as they are. */
const LOOKS: Partial<Record<Mode, string>> = { scene: 'half-body', bust: 'bust', phone: 'phone' };

const MAIN = 3;
const { SHOW_TEXT: SPEECH, SHOW_CG: ILLUSTRATION, SHOW_ASIDE: NARRATION } = ScriptCode;

/** What says how a text is shown, and the values in it. */
const MARK = /#[a-zA-Z]+\[[^\]]*\]|#v\{[^}]*\}|#[=>]/g;
const WIDE = /[\u2e80-\u9fff\uac00-\ud7af\uff00-\uffef]/;
/** Of the font's size; letters of narrow fonts. */
const NARROW = 0.46;

/** What has room where the texts of a mode stand. */
export class SpeechRoom {
  private readonly _look?: Look;

  constructor(private readonly _mode: Mode) {
    const name = LOOKS[_mode];
    const file = name && new URL(`../../../platform/ui/${name}.json`, import.meta.url);
    if (file) this._look = JSON.parse(readFileSync(file, 'utf8'));
  }

  /** Whether a text is longer than its box: the beginning scrolls away before its end has come. */
  isTooSmallFor({ code, argv }: CommandRecord): boolean {
    const room = this._roomOf(code, argv.status);
    if (!room) return false;
    const { max_width, max_height, font_size, line_spacing = 100, line_space = line_spacing } = room;
    const widthOf = (line: string) =>
      [...line].reduce((width, letter) => width + font_size * (WIDE.test(letter) ? 1 : NARROW), 0);
    const lines = breakLines(String(argv.text).replace(MARK, ''), max_width, widthOf).length;
    return lines > Math.round(max_height / ((font_size * line_space) / 100));
  }

  private _roomOf(code: number, side: number): TextRoom | undefined {
    const look = this._look;
    if (code === ILLUSTRATION) return look?.cg;
    if (code === NARRATION) return look?.aside;
    if (code !== SPEECH) return undefined;
    if (this._mode === 'bust') return look?.role.main_talk;
    return side === MAIN ? look?.main_role.main_talk : look?.other_role.other_talk;
  }
}
