import { rt } from '../runtime/globals';
import type { EventCommand } from './commands/EventCommand';
import { BranchInfo } from './IndentRecords';

/**
 * Notes on the story's stack that a choice is open: where each option begins, and where all of them end. Answers the
 * beginnings.
 */
export function openChoice({ data, main }: EventCommand, optionHead: number, choiceEnd: number): number[] {
  const { story, pos } = main;
  const end = main.placeAhead(choiceEnd, data.Indent);
  const last = end < 0 ? story.length : end;
  const first = pos + 1;
  const options = story
    .slice(first, last)
    .flatMap(({ Code, Indent }, at) =>
      Code === optionHead && Indent === data.Indent + 1 ? [first + at + 1] : [],
    );
  // A choice that is offered again is still open.
  if (!rt.utils.uniquerTextDif(main, options, end + 1))
    main.indentStack.push(new BranchInfo(options, end + 1));
  return options;
}
