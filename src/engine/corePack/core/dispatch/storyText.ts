import { replaceVTX } from '../../../utils/textCodes';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowText } from '../cmdEvent/ShowText';

/** Characters of a speaker's name that every speech box has room for. */
const NAME_LENGTH = 15;

/** Names with codes in them as the roles have them: a line may be spoken again when the values have changed. */
const codedNames = new WeakMap<ShowText, string>();

/** Whose values a text shows; without a store of its own, those of the story now. */
type Moment = Partial<Pick<BaseCore, 'buttonDataStore'>>;

/** The text with the story's values in it, or with those of the earlier moment that the core shows. */
export function storyText(text: string | null | undefined, core?: Moment | null): string {
  return replaceVTX(text ?? '', core?.buttonDataStore ?? undefined);
}

/** A speaker's name with the story's values in it, cut to what speech boxes have room for. */
export function speakerName(coded: string, core?: Moment | null): string {
  const name = storyText(coded, core);
  return name.length > NAME_LENGTH ? [...name].slice(0, NAME_LENGTH).join('') : name;
}

/** Puts the story's values into a text as its script has it. */
export function fillText(event: BaseEvent & { text: string }): void {
  event.text = storyText(event.argv?.text, event.core);
}

export function fillName(line: ShowText): void {
  const coded = codedNames.get(line) ?? line.roleImageName;
  if (!coded) return;
  if (coded.includes('#')) codedNames.set(line, coded);
  line.roleImageName = speakerName(coded, line.core);
}
