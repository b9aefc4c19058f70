import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { RoleList } from '../../file/RoleList';
import { RolesCardVI } from './RolesCardVI';

const STYLES = [
  { role_image_id: 'young', image_bean_id: '1' },
  { role_image_id: 'old', image_bean_id: '2' },
];
const role = (role_id: string, more = {}) => ({ role_id, role_name: role_id, role_type: 0, ...more });

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  fakeUpper({ fileMap: { getSrc: (key, _mood, size) => `${key}_${size}` } });
  RoleList.instance.init({
    roles: [
      role('plain', { image_style_list: STYLES }),
      role('told', { image_style_list: STYLES, role_story: { image_bean_id: '2' } }),
      role('strange', { image_style_list: STYLES, role_story: { image_bean_id: '9' } }),
      role('faceless'),
    ],
  });
});
afterEach(() => {
  RoleList.instance.dispose();
  fakeUpper({ fileMap: undefined });
  vi.restoreAllMocks();
});

it.each([
  ['plain', 0, 'young_m'],
  ['plain', 1, 'young_l'],
  ['told', 1, 'old_l'],
  ['strange', undefined, 'young_m'],
  ['faceless', 1, undefined],
  ['unknown', 1, undefined],
])('the card of the %s role, type %s, shows %s', (role_id, show_type, picture) => {
  const { assets, roleInfo } = new RolesCardVI({ code: 504, argv: { role_id, show_type } });
  expect(assets?.map(({ value }) => value)).toEqual(
    picture && [picture, expect.stringContaining('role-card')],
  );
  expect(roleInfo.role_id).toBe(role_id === 'unknown' ? '' : role_id);
});
