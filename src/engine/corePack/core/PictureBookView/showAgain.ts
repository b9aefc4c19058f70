/*
 * Rebuilds entries of a picture book's page from story commands. Texts and titles are filled in
 * first, and only then does the view add an entry for them. Whole nodes can be shown again too,
 * their commands going one by one through the same switch.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { fillTitles } from '../dispatch/choices';
import { fillText } from '../dispatch/storyText';
import type { PictureBookView } from './PictureBookView';

/** Puts what a command shows onto a page that is rebuilt, with the values that it showed there. */
export function showAgain(view: PictureBookView, command: BaseEvent, chapterId?: string): void {
  // Codes without a case, such as a background change, add nothing, so a node's whole command list
  // can be passed in.
  switch (command.code) {
    case ScriptCode.SHOW_TEXT: {
      const line = command as ShowText;
      if (line.isNullShow) return;
      fillText(line);
      view.addLine(line, chapterId);
      return;
    }
    case ScriptCode.SHOW_CG:
      fillText(command as ShowCG);
      view.show_cg(command as ShowCG);
      return;
    case ScriptCode.SHOW_ASIDE:
      fillText(command as ShowAside);
      view.show_aside(command as ShowAside);
      return;
    case ScriptCode.SHOW_TEXT_DIFF:
      fillTitles(command as ShowTextDiff);
      view.show_text_diff(command as ShowTextDiff);
  }
}

export function showNodes(view: PictureBookView, sids: readonly string[]): void {
  for (const sid of sids) {
    // A node that isn't found is passed over, and the ids give the order on the page.
    for (const command of view.viewCore.getCmd(sid)?.core ?? []) showAgain(view, command);
  }
}
