import type { VariableSnapshot } from '../../decodeChapterData/GloablData';
import { type KeptStates, PastStates } from '../../utils/PastStates';
import type { PastChoice } from '../core/rebuild/readerPath';

/** The choices on the page of a picture book as they were at an earlier moment. More may have been made there since. */
export const pastChoicesAt = (
  values?: VariableSnapshot,
  since?: KeptStates<PastChoice>,
): KeptStates<PastChoice> =>
  values?.pastChoices ?? new PastStates(since).first(values?.choicesMade ?? 0).kept;
