import type { ArticleExpression } from '../../src/engine/corePack/core/ArticleCore/articleLook';
import type { ChapterSettings } from './Chapter';
import type { Role } from './Role';
import { plainSigns } from './script';

/*
 * What a chapter looks like in its mode: `work.chapter('Tuesday', { mode: 'chat', look: chat('Neighbours (186)') })`.
 */

type Look = NonNullable<ChapterSettings['look']>;

/** What stands above the messages; the name of the chapter doesn't. */
export const chat = (title: string): Look => ({ nav_title: title });

/** Who is at the other end, and how the call stands. */
export const call = (caller: Role, state: string): Look => ({
  roles: [{ role_id: caller.id, image_id: caller.settings.picture?.key }],
  tip_text: state,
});

/** Speakers of a picture book have their faces beside their names. */
export const pictureBook: Look = { show_face: 1 };

const INK = [58, 47, 69, 255];
const PALE_INK = [123, 111, 128, 255];

/** What the bars around a post look like. */
const SITES = { square: 1, letter: 2, answers: 3, friends: 4 } as const;

export interface PostSettings {
  title: string;
  author: string;
  site?: keyof typeof SITES;
}

/** A post; what people say in it are its comments. Readers leave it by the arrow above it, which is their way on, too. */
export const post = ({ title, author, site = 'square' }: PostSettings): Look =>
  ({
    title: plainSigns(title),
    author: plainSigns(author),
    topStyle: SITES[site],
    bottomStyle: SITES[site],
    showDialogueCover: 1,
    titleColor: INK,
    authorNameColor: PALE_INK,
    asideColor: INK,
    dialogueNameColor: PALE_INK,
    dialogueColor: INK,
  }) satisfies Omit<ArticleExpression, 's_id'>;
