import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type RoleEntry, RoleList } from './RoleList';

let warn: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => {
  RoleList.instance.dispose();
  vi.restoreAllMocks();
});

const role = (role_id: string, role_type: number | string, more: Partial<RoleEntry> = {}): RoleEntry => ({
  role_id,
  role_name: `name ${role_id}`,
  role_type,
  ...more,
});

function load(...roles: RoleEntry[]): RoleList {
  RoleList.instance.init({ roles });
  return RoleList.instance;
}

const cast = () => RoleList.instance.roleList.keys.join('');

it('the cast stands by type, with type 1 last, also after a refresh', () => {
  load(role('a', 2), role('b', 1), role('c', 0), role('d', 1), role('e', 3));
  expect(cast()).toBe('caebd');
  const list = load(role('f', 0), role('a', 3), role('g', 1));
  expect(cast()).toBe('cfaebdg');
  list.init({});
  list.init(null);
  expect(list.getAllRole()).toHaveLength(7);
});

it('finds the pictures of a role', () => {
  const list = load(
    role('a', 0, {
      image_style_list: [
        { role_image_id: 'img1', image_bean_id: '11', role_image_name: 'Fox', role_image_type: 1 },
        { role_image_id: 'img2', role_image_type: 0 },
        { role_image_id: 'img3', image_bean_id: '13', role_image_name: '', role_image_type: 0 },
      ],
    }),
    role('b', 2, { image_style_list: [{ role_image_id: 'img4', image_bean_id: '14' }] }),
    role('c', 2),
  );
  const ids = [undefined, '11', 'img1', 'img2'].map(id => list.getImageId('a', id)?.roleImageId);
  expect(ids).toEqual(['img1', 'img1', undefined, 'img2']);
  expect(list.getImageId('none')).toBeNull();
  expect(warn).not.toHaveBeenCalled();

  const byBean = (id: string, bean: string) => list.getImageIdByImageBeanId(id, bean);
  expect([
    byBean('a', '11'),
    byBean('a', '99'),
    byBean('b', '99'),
    byBean('c', '1'),
    byBean('none', '1'),
  ]).toEqual(['img1', 'img3', null, '', '']);
  const names = ['11', '13', '99'].map(bean => list.getImageNameByImageBeanId('a', bean));
  expect([...names, list.getImageNameByImageBeanId('none', '11')]).toEqual(['Fox', 'name a', 'name a', '']);
  expect(['11', '13', '99'].map(bean => list.getStyleNameByBeanId(bean))).toEqual(['Fox', '', '']);
});

it('reads ids and names that are numbers, or that the author has left out', () => {
  const nobody: unknown = null;
  const list = load(
    role('1', 0, { role_name: nobody as string, role_story: { title: 'Once', image_bean_id: '11' } }),
    role('2', '2', {
      role_id: 2 as unknown as string,
      role_name: 404 as unknown as string,
      image_style_list: [
        { role_image_id: 'img1', role_image_name: 'Uniform', role_image_type: '0' },
        { role_image_id: 'img2', image_bean_id: '', role_image_name: 'Coat' },
        {
          role_image_id: 'img3',
          image_bean_id: 11 as unknown as string,
          role_image_name: 7 as unknown as string,
        },
      ],
    }),
  );
  const named = (id: string, bean?: string) => list.getImageNameByImageBeanId(id, bean);
  expect([named('1', '11'), named('2', '11')]).toEqual(['', '7']);
  // Without an id in the material library there is no style to find.
  expect([undefined, ''].map(bean => named('2', bean))).toEqual(['404', '404']);
  expect([undefined, ''].map(bean => list.getStyleNameByBeanId(bean))).toEqual(['', '']);
  expect(list.getImageIdByImageBeanId('2', 'gone')).toBe('img1');
  expect(list.getRole('2')).toMatchObject({ role_id: '2', role_type: 2 });
});

it('pictures whose id in the material library is 0 have none, and each keeps its place', () => {
  const none = 0 as unknown as string;
  const list = load(
    role('1', 0, {
      role_story: { title: 'Once', image_bean_id: none },
      image_style_list: ['img1', 'img2'].map(role_image_id => ({
        role_image_id,
        image_bean_id: none,
        role_image_name: 'Uniform',
      })),
    }),
  );
  expect(['img1', 'img2'].map(id => list.getImageId('1', id)?.roleImageId)).toEqual(['img1', 'img2']);
  expect(list.getStyleNameByBeanId(list.getRole('1').role_story?.image_bean_id)).toBe('');
});

it('an unknown role is nobody', () => {
  const list = load(
    role('a', 0, { role_story: { title: '', content: 'Once' } }),
    role('b', 2, { role_story: {} }),
  );
  expect(['a', 'b', 'none'].map(id => list.getRole(id).showRoleStory)).toEqual([true, false, false]);
  expect(list.getRole('none')).toMatchObject({ role_id: '', role_name: '', role_type: 1 });
  expect(warn).toHaveBeenCalledWith('获取不到角色信息');
});
