import type { Mode } from '../../works/writer/Chapter';
import type { Author } from './Author';
import { article } from './article';
import { bust } from './bust';
import { chat } from './chat';
import { halfBody } from './halfBody';
import { phone } from './phone';
import { pictureBook } from './pictureBook';
import type { Phrase } from './Story';

export type Writes = (author: Author) => Phrase;

/** What the stories of a mode are told with. */
export interface StoryMode {
  name: Mode;
  /** People, pictures and sounds, by the names that the phrases use; see `Story`. */
  cast: Record<string, string>;
  /** Settings of a chapter: "background: wood". */
  settings(author: Author): string[];
  /** What waits to be read on. */
  lines: Writes[];
  /** What happens beside a line. */
  beside: Writes[];
}

/** Chapters of all these stand side by side in one story. */
export const modes: readonly StoryMode[] = [halfBody, phone, chat, bust, article, pictureBook];
