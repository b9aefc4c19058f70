import { byId, onPress } from './byId';

const KEY = 'key_1';

onPress('write', () => {
  localStorage.setItem(KEY, '1'.repeat(17));
  byId('stored').textContent = `${KEY} = ${localStorage.getItem(KEY)}`;
});
