/*
 * Drives the menu from outside, through notices on the two buses that it watches, and reads the
 * result from its flags and its current page. Each test gets a fresh stage and a menu over a scene
 * of empty templates, since only the opening and closing of pages matters here.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../tests/kit/views/markup';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { CustomFunc } from '../../customMenuUI/func/CustomFunc';
import { NqMenuComponent } from './NqMenuComponent';

let opened: MarkupStage;
let menu: NqMenuComponent;

beforeEach(async () => {
  opened = await openMarkupStage();
  const pages = ['menu_view', 'save_file_view', 'read_file_view', 'back_chose_view', 'role_story_view'];
  const components = pages.map(name => `<templete componentName="${name}"/>`).join('');
  menu = opened.show(new NqMenuComponent());
  menu.init(registerMarkup('nq_menu', { components }));
});
afterEach(() => {
  menu.dispose();
  opened.stage.close();
});

/**
 * The first value is true only when isShow, visible and disableQuick all agree; a false doesn't
 * tell which of them failed.
 */
const state = () => [menu.isShow && menu.visible && NqCommon.disableQuick, menu.menuView.curPageInfo.name];
const ask = (name: string, ...args: unknown[]) => CustomFunc.instance.observe.notice(name, ...args);

it('opens the pages that are asked for, and closes with all of them', () => {
  expect(state()).toEqual([false, '']);
  menu.showMenu();
  expect(state()).toEqual([true, 'menu_view']);
  ask('store_back_view', 1);
  const choices = menu.menuView.curPageInfo.page!;
  ask('showview', 'showSave');
  expect([state(), choices.isDispose]).toEqual([[true, 'save_file_view'], false]);
  // Neither 1 nor 0, so it's ignored and the save page stays.
  ask('store_back_view', 2);
  ask('showview', 'showRead');
  expect(state()).toEqual([true, 'read_file_view']);
  ask('store_back_view');
  // Without an argument the request counts as 0 and closes the menu. The choices, cached until
  // now, go too.
  expect([state(), choices.isDispose, NqCommon.disableQuick]).toEqual([[false, ''], true, false]);
});

it('hands a role on to his page, also when that is open already', () => {
  const asked = vi.fn();
  ask('showview', { type: 'showRoleStore', data: { roleId: 3 } });
  // The listener comes after role 3 was handed over, so it hears just role 4, and only if the open
  // page was kept rather than built anew.
  menu.menuView.curPageInfo.page!.addEventListener('checkoutRoleDetail', asked);
  PublicWatch.instance.observe.notice('checkoutRoleDetail', { roleId: 4 });
  expect([state(), asked.mock.calls]).toEqual([[true, 'role_story_view'], [[{ roleId: 4 }]]]);
});

it('hears nothing any more once it is gone', () => {
  // The afterEach calls dispose() on this menu a second time.
  menu.dispose();
  ask('showview', 'showSave');
  expect(menu.isShow).toBe(false);
});
