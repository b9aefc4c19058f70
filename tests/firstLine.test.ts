import { expect, it } from 'vitest';
import { snowyNight } from '../works/snowyNight';
import { openWork } from './kit/WorkReader';

it('fetches what the first line doesn’t need once the reader has had it', async () => {
  const reader = await openWork(snowyNight);
  const later = [
    'ui/menu.png',
    'engine/bubble/frame-1.png',
    'engine/quick-skip/ring.png',
    'engine/term/panel.png',
  ];
  const fetched = () =>
    later.filter(file => reader.stage.machine.network.requests.some(({ url }) => url.endsWith(file)));
  await reader.until(() => reader.sees('雪下了三天。'));
  expect(fetched()).toEqual([]);
  await reader.tap();
  expect(fetched()).toEqual(later);
  reader.close();
});
