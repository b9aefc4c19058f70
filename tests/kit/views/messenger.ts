/*
 * Sets up a chat work whose pictures are drawn on the spot as SVG, so a test needs no image files.
 * The drawn files go into the game first, and the contacts then refer to them by bare name, such
 * as `lin.svg` for `Graphics/face/lin.svg`. A caller gets the game, two people, a centred notice
 * and a way to derive further contacts from these.
 */
import { Chat, type Contact, type ContactSettings } from '../../../works/writer/game/chat';
import { Game, type GameSettings } from '../../../works/writer/game/Game';
import { playerPictures } from '../harbour';
import { svg } from '../svg';

/**
 * The second colour paints both the hair and the shoulders, so two colours are enough to tell
 * people apart.
 */
const face = (colour: string, hair: string) =>
  svg(
    120,
    120,
    `<rect width="120" height="120" rx="14" fill="${colour}"/><circle cx="60" cy="56" r="26" fill="#f1c9a5"/>
<path d="M32 52q28-48 56 0q-28-16-56 0z" fill="${hair}"/><path d="M16 120q6-38 44-38t44 38z" fill="${hair}"/>`,
  );

/** Rounded, with a corner that points to the face; 14 pixels on its side, 28 above and 10 elsewhere don't stretch. */
const bubble = (colour: string, isRight = false) => {
  // The body covers x from 6 to 40 and the tip touches x = 0 at y = 19. The tip spans y from 13 to
  // 25, inside the 28 rows that keep their shape, so a tall bubble doesn't distort it.
  const shape = `<rect x="6" width="34" height="44" rx="8" fill="${colour}"/><path d="M7 13L0 19l7 6z" fill="${colour}"/>`;
  // Mirroring sends x to 40 - x: the tip moves from 0 to 40 and the body to 0 up to 34. Without
  // the shift by 40 the shape would lie left of the picture.
  return svg(40, 44, isRight ? `<g transform="translate(40 0) scale(-1 1)">${shape}</g>` : shape);
};

/**
 * Positions are percentages, so one drawing fits any size. The frame runs along the edge, so a
 * picture that is cropped loses part of it.
 */
const photo = (width: number, height: number) =>
  svg(
    width,
    height,
    `<rect width="100%" height="100%" fill="#f2a65a"/><circle cx="30%" cy="30%" r="12%" fill="#fff3d0"/>
<rect y="62%" width="100%" height="38%" fill="#2f5d7c"/><rect width="100%" height="100%" fill="none" stroke="#822" stroke-width="6"/>`,
  );

/** The pictures that the player itself brings to a chat. */
export const chatPictures = {
  ...playerPictures,
  'res/chat/headBaseMap.png': svg(64, 64, '<rect width="64" height="64" rx="8" fill="#d9d9d9"/>'),
  'res/chat/left-20.png': svg(
    40,
    40,
    '<path d="M8 14v12M16 10q8 10 0 20M24 6q12 14 0 28" fill="none" stroke="#333" stroke-width="4"/>',
  ),
  'res/chat/right-20.png': svg(
    40,
    40,
    '<path d="M32 14v12M24 10q-8 10 0 20M16 6q-12 14 0 28" fill="none" stroke="#333" stroke-width="4"/>',
  ),
  'res/autoSave/mask.png': svg(8, 8, '<rect width="8" height="8" fill="#000" opacity="0.7"/>'),
};

/** People who write to each other, in a work of any size and version. */
export function messenger(width = 1280, height = 720, settings: GameSettings = {}) {
  // `settings` comes after the size and may replace it, but before `files`, which stays as given
  // here. The page is drawn with the parameters, so a size belongs there.
  const game = new Game('Messenger', {
    width,
    height,
    ...settings,
    files: {
      'Graphics/Background/page.svg': svg(width, height, '<rect width="100%" height="100%" fill="#ededed"/>'),
      'Graphics/face/lin.svg': face('#7aa6c2', '#3a2b2b'),
      'Graphics/face/me.svg': face('#c98b6b', '#222b45'),
      'Graphics/UI/white.svg': bubble('#ffffff'),
      'Graphics/UI/green.svg': bubble('#95ec69', true),
      'Graphics/UI/grey.svg': svg(24, 24, '<rect width="24" height="24" rx="4" fill="#d4d4d4"/>'),
      'Graphics/chat/small.svg': photo(400, 300),
      'Graphics/chat/large.svg': photo(1600, 1200),
      'Graphics/chat/tall.svg': photo(120, 320),
      'Audio/Voice/hello.mp3': 'hello',
      'Audio/se/pop.mp3': 'pop',
    },
  });
  // The order is top, bottom, left, right; the side with the tip needs 14 and the other 10.
  const edges = (left: number, right: number) => [28, 10, left, right] as const;
  // Padding has the same order. The side with the tip gets 20 instead of 14, which makes up for
  // the 6 pixels that the tip takes.
  const look: ContactSettings = { faceSize: 64, size: 24, nameSize: 18, padding: [12, 12, 20, 14] };
  const lin = game.contact('Lin', { ...look, face: 'lin.svg', bubble: 'white.svg', edges: edges(14, 10) });
  const me = game.contact('Me', {
    ...look,
    side: 'right',
    face: 'me.svg',
    bubble: 'green.svg',
    edges: edges(10, 14),
    padding: [12, 12, 14, 20],
  });
  const notice = game.contact('', {
    side: 'middle',
    bubble: 'grey.svg',
    edges: [4, 4, 4, 4],
    size: 16,
    padding: [4, 4, 10, 10],
  });
  // Changes win over the settings of `like`, key by key: with just a new `face`, a contact keeps
  // Lin's bubble, edges and padding. An array is replaced whole.
  const add = (name: string, changes: ContactSettings, like: Contact = lin) =>
    game.contact(name, { ...like.settings, ...changes });
  return { game, lin, me, notice, add, chat: new Chat(3) };
}
