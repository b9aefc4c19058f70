import { halfBody } from './halfBody';
import type { StoryMode } from './modes';

/** A call in which people talk as in the half-body scene. Nobody stands there, so pictures and exits change nothing. */
export const phone: StoryMode = {
  ...halfBody,
  name: 'phone',
  settings: author => {
    const caller = author.oneOf(['fox', 'owl', 'ann']);
    const face = author.once(4) ? ', is_show_phone_face: 0' : '';
    return [
      ...halfBody.settings(author),
      `look: { roles: [{ role_id: ${caller}.id }], tip_text: '#'${face} }`,
    ];
  },
};
