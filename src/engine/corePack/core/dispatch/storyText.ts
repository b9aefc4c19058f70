import { replaceVTX, type TextValues } from '../../../utils/textCodes';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowText } from '../cmdEvent/ShowText';
import { valuesFor } from '../rebuild/toldValues';

/** Characters of a speaker's name that every speech box has room for. */
const NAME_LENGTH = 15;

/** Names with codes in them as the roles have them: a line may be spoken again when the values have changed. */
const codedNames = new WeakMap<ShowText, string>();

/** The text with values in it; unless others are given, with those of the story now. */
export function storyText(text: string | null | undefined, values?: TextValues | null): string {
  return replaceVTX(text ?? '', values);
}

/** A speaker's name with values in it, cut to what speech boxes have room for. */
export function speakerName(coded: string, values?: TextValues | null): string {
  const name = storyText(coded, values);
  return name.length > NAME_LENGTH ? [...name].slice(0, NAME_LENGTH).join('') : name;
}

/** Puts values into the text of a command as its script has it, and into its speaker's name. */
export function fillText(event: BaseEvent & { text: string }, isAgain?: boolean): void {
  const values = valuesFor(event, isAgain);
  event.values = values;
  event.text = storyText(event.argv?.text, values);
  const line = event as ShowText;
  const coded = codedNames.get(line) ?? line.roleImageName;
  if (!coded) return;
  if (coded.includes('#')) codedNames.set(line, coded);
  line.roleImageName = speakerName(coded, values);
}
