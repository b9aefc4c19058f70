import { appBox } from './appBox';
import { byId, onPress } from './byId';

/** A reader's choice. */
const OPTION = {
  event_name: 'option',
  c_id: '1',
  c_name: '第一章',
  o_name: '打开门',
  s_id: '12',
  o_id: '1',
  p_id: '1',
  p_name: '雪夜邮局',
  hesitate_time: 12,
  is_free: '0',
};

onPress('report', () => {
  appBox().reportData(JSON.stringify(OPTION));
  byId<HTMLTextAreaElement>('text').value = JSON.stringify(OPTION, null, 2);
});
