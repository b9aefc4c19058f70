/*
 * Queues the images of a role's card while the command is built: the constructor looks the role
 * up, has pictureOf choose a style's picture, then pushes that address and the atlas behind it. A
 * role without styles pushes neither.
 */
import { STATIC_RES } from '../../../resources/STATIC_RES';
import { upper } from '../../../upper';
import type { CommandRecord } from '../../createScript/chapterScript';
import { type Role, RoleList } from '../../file/RoleList';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

const ATLAS = 'engine/roleCard/角色出场图集ui.png';

/** Introduces a role with a card. */
export class RolesCardVI extends BaseEvent {
  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    const picture = RolesCardVI.pictureOf(this.roleInfo, Boolean(this.argv.show_type));
    if (picture === null) return;
    this.pushAssets(picture);
    this.pushAssets(STATIC_RES.get(ATLAS));
  }

  /** The address of the picture on a role's card, large or small; null for a role without pictures. */
  static pictureOf({ image_style_list: styles, role_story }: Role, isLarge: boolean): string | null {
    if (!styles?.length) return null;
    // The style that the role's story names comes before the first one, but only if the first has
    // an image id. A bean id that no style carries falls back on the first as well.
    const beanId = styles[0].role_image_id && role_story?.image_bean_id;
    const told = beanId ? styles.find(({ image_bean_id }) => image_bean_id === beanId) : undefined;
    const { role_image_id } = told ?? styles[0];
    return upper.fileMap?.getSrc(role_image_id, 0, isLarge ? 'l' : 'm') ?? '';
  }

  get roleInfo(): Role {
    return RoleList.instance.getRole(this.argv.role_id);
  }
}
