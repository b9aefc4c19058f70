import { Dictionary } from '../../../lib/Dictionary';
import { upper } from '../../upper';
import { checkFile, soundEntries } from '../../utils/checkFile';
import { findLast } from '../../utils/lists';
import type { Operation } from '../core/cmdEvent/operations';
import { textOf } from '../data/storyValues';

/** "rolelist.bin": the cast of a work. */
export interface RoleListFile {
  roles?: RoleEntry[];
}

export interface RoleEntry {
  role_id: string;
  role_name: string;
  /** 0 is the main character; type 1 stands last in the cast. */
  role_type: number | string;
  role_desc?: string;
  role_story?: RoleStory | null;
  image_style_list?: RoleImageEntry[] | null;
}

/** A side story about a role. */
export interface RoleStory {
  title?: string;
  content?: string;
  /** The picture beside the story. */
  image_bean_id?: string;
  chapter_id?: string;
  /** All must hold before the story can be read. */
  conditions?: Operation[];
}

export interface RoleImageEntry {
  /** Key of the file map. */
  role_image_id: string;
  /** The picture's id in the material library. */
  image_bean_id?: string;
  /** Shown in place of the role's name. */
  role_image_name?: string;
  /** 0: the role's default picture. */
  role_image_type?: number | string;
}

export interface RoleImage {
  roleImageType?: number;
  roleImageId: string;
  roleImageBeanId?: string;
}

export interface Role {
  showRoleStory: boolean;
  role_id: string;
  role_story?: RoleStory | null;
  role_name: string;
  image_style_list?: RoleImageEntry[] | null;
  role_type: number;
  role_desc?: string;
  /** By id in the material library, or by key of the file map for pictures without one. */
  img_list: Dictionary<RoleImage>;
}

const FILE = 'rolelist.bin';
const LAST_TYPE = 1;

const noRole = (): Role => ({
  showRoleStory: false,
  role_id: '',
  role_name: '',
  role_type: LAST_TYPE,
  role_desc: '',
  img_list: new Dictionary(),
});

/** The cast, in the order in which it's shown. */
export class RoleList {
  private static _instance?: RoleList;
  readonly roleList = new Dictionary<Role>();

  static get instance(): RoleList {
    RoleList._instance ??= upper.roleList = new RoleList();
    return RoleList._instance;
  }

  /** Adds the roles of a file; one that is already there is replaced, one that the file lacks stays. */
  init(file?: RoleListFile | null): void {
    if (!file?.roles) return;
    const entries = soundEntries(FILE, 'roles', file.roles, checkRole);
    for (const entry of inOrder(entries)) this.addRole(entry.role_id, readRole(entry));
    const roles = inOrder(this.roleList.values);
    this.roleList.clear();
    for (const role of roles) this.addRole(role.role_id, role);
  }

  addRole(key: string, role: Role): void {
    this.roleList.insert(key, role);
  }

  /** The role; one without a name or pictures for an unknown id. */
  getRole(roleId: string): Role {
    return this._find(roleId) ?? noRole();
  }

  getAllRole(): Role[] {
    return this.roleList.values;
  }

  /** A picture by its id in the material library (by its own where it has none), or the role's first. */
  getImageId(roleId: string, imageId?: string | null): RoleImage | null {
    const images = this.roleList.getValue(roleId)?.img_list;
    return (imageId ? images?.getValue(imageId) : images?.getValueByIndex(0)) ?? null;
  }

  /** The key of the picture to show for an id of the material library; null when there is none to fall back on. */
  getImageIdByImageBeanId(roleId: string, beanId: string): string | null {
    const images = this._find(roleId)?.img_list;
    if (!images?.length) return '';
    const image = images.getValue(beanId);
    if (image?.roleImageId) return image.roleImageId;
    const fits = images.values.find(({ roleImageBeanId: id }) => id && id === String(beanId));
    return (fits ?? findLast(images.values, ({ roleImageType }) => roleImageType === 0))?.roleImageId ?? null;
  }

  /** The name to show with a picture: the picture's own, or the role's. */
  getImageNameByImageBeanId(roleId: string, beanId?: string): string {
    const role = this._find(roleId);
    return role ? styleOf(role, beanId)?.role_image_name || role.role_name : '';
  }

  /** The name of a picture, whosever it is; may be empty. */
  getStyleNameByBeanId(beanId?: string): string {
    const styles = this.roleList.values.map(role => styleOf(role, beanId));
    return findLast(styles, style => style)?.role_image_name ?? '';
  }

  /** The next use starts with an empty cast. */
  dispose(): void {
    if (RoleList._instance !== this) return;
    RoleList._instance = undefined;
    upper.roleList = undefined;
  }

  private _find(roleId: string): Role | undefined {
    const role = this.roleList.getValue(roleId);
    if (!role) console.warn('获取不到角色信息');
    return role;
  }
}

/** Pictures may lack an id in the material library; without one there is no style to find. */
const styleOf = (role: Role, beanId?: string) =>
  beanId ? role.image_style_list?.find(({ image_bean_id }) => image_bean_id === String(beanId)) : undefined;

function inOrder<T extends { role_type: number | string }>(roles: T[]): T[] {
  const rank = ({ role_type }: T) =>
    Number(role_type) === LAST_TYPE ? Number.MAX_VALUE : Number(role_type) || 0;
  return [...roles].sort((one, other) => rank(one) - rank(other));
}

function checkRole(file: string, place: string, role: RoleEntry): boolean {
  if (!checkFile(file, place, role, { role_id: 'id' })) return false;
  role.image_style_list = soundEntries(file, `${place}.image_style_list`, role.image_style_list, {});
  return true;
}

function readRole(entry: RoleEntry): Role {
  const { role_id, role_name, role_type, role_desc } = withTexts(entry, 'role_id', 'role_name', 'role_desc');
  const role_story =
    entry.role_story && withBeanId(withTexts(entry.role_story, 'title', 'content', 'chapter_id'));
  const image_style_list = entry.image_style_list?.map(image =>
    withBeanId(withTexts(image, 'role_image_name')),
  );
  const img_list = new Dictionary<RoleImage>();
  for (const image of image_style_list ?? []) {
    img_list.insert(image.image_bean_id || image.role_image_id, {
      roleImageType: typeIn(image.role_image_type),
      roleImageId: image.role_image_id,
      roleImageBeanId: image.image_bean_id,
    });
  }
  const showRoleStory = Boolean(role_story?.content || role_story?.title);
  return {
    showRoleStory,
    role_id,
    role_story,
    role_name,
    image_style_list,
    role_type: typeIn(role_type),
    role_desc,
    img_list,
  };
}

/** A type that is missing is none, not 0. */
const typeIn = (type?: number | string | null) => Number(type ?? Number.NaN);

/** A copy in which these fields are texts. Files have numbers there, too, and null for what an author has left out. */
function withTexts<T extends object>(record: T, ...names: (keyof T)[]): T {
  return { ...record, ...Object.fromEntries(names.map(name => [name, textOf(record[name])])) };
}

/** A copy whose id in the material library is a text; 0 stands for none. */
function withBeanId<T extends { image_bean_id?: string }>(record: T): T {
  return { ...record, image_bean_id: textOf(record.image_bean_id || '') };
}
