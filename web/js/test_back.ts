import { byId, onPress } from './byId';

let presses = 0;
onPress('add', () => {
  byId<HTMLInputElement>('text').value = String(++presses);
});
