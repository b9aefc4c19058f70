/*
 * Checks what the shared reader and work objects take from an assignment and what they keep when
 * an empty value comes. Nothing resets them between tests, so each test assigns the values it
 * relies on.
 */
import { expect, it } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { ProjectMgr } from './ProjectMgr';
import { UserMgr } from './UserMgr';

it('a token tells user and report key; an empty one changes nothing', () => {
  // Only the first and third parts are used; the name and the extra fourth part are skipped.
  UserMgr.token = base64Encode('42:狐狸:key:more');
  expect([UserMgr.userId, UserMgr.privateKey]).toEqual(['42', 'key']);
  const { token } = UserMgr;
  UserMgr.token = '';
  UserMgr.token = undefined;
  expect(UserMgr.token).toBe(token);
  // With no third part the key becomes empty instead of keeping the previous reader's.
  UserMgr.token = base64Encode('43');
  expect([UserMgr.userId, UserMgr.privateKey]).toEqual(['43', '']);
});

it('a token that is taken again no longer counts as expired', () => {
  const [old, other] = [base64Encode('1:a:b'), base64Encode('2:a:b')];
  UserMgr.behindTokens = [old, other];
  UserMgr.token = old;
  expect([UserMgr.token, UserMgr.behindTokens]).toEqual([old, [other]]);
  // Clearing empties the token alone, so the user id stays.
  UserMgr.clearToken();
  expect([UserMgr.token, UserMgr.userId]).toEqual(['', '1']);
});

it('the work keeps its name when an empty one comes, and finds its material by it', () => {
  ProjectMgr.projectName = 'Snowy night';
  ProjectMgr.projectName = '';
  expect(ProjectMgr.localWorkPath).toBe('/Snowy night');
  ProjectMgr.localWorkPath = 'file:///works';
  expect(ProjectMgr.localWorkPath).toBe('file:///works/Snowy night');
});
