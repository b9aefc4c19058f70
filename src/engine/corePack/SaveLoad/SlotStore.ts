import type { SaveRecord } from './SaveRecord';
import { unpackJson } from './SlotCodec';

/** The reader's bookmarks by slot. */
export type Slots = (SaveRecord | null)[];

export interface SlotContent {
  UserSave: Slots;
  /** The save that is made every few minutes of reading; a file may say nothing of it. */
  intervalSave?: SaveRecord | null;
}

/** Where a slot file lies. It fails when the file can't be had: what is unread isn't empty. */
export interface SlotStore {
  /** Null when there is no file, or none that makes sense. */
  read(): Promise<SlotContent | null>;
  write(text: string): Promise<void>;
}

/** Files may hold anything in place of a save. */
export const isRecord = (save: unknown): save is SaveRecord =>
  typeof save === 'object' && save !== null && !Array.isArray(save);

/** What a file's text says: the slots alone, or the interval save beside them. Null for any other text. */
export function contentOf(text?: string | null): SlotContent | null {
  const content = unpackJson<Slots | SlotContent>(text);
  if (!content || !(Array.isArray(content) || 'UserSave' in content || 'intervalSave' in content))
    return null;
  const { UserSave, intervalSave } = Array.isArray(content) ? { UserSave: content } : content;
  return {
    UserSave: Array.isArray(UserSave) ? UserSave : [],
    intervalSave: isRecord(intervalSave) ? intervalSave : intervalSave && null,
  };
}
