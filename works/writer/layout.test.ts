import { expect, it } from 'vitest';
import { Tools } from '../../src/systemPack/tool/Tools';
import { layoutText, widget } from './layout';

it('a layout is read as it was written', () => {
  const text = 'Tea & "cake" &lt; 3 <b>\nx = 1, &quot;';
  const layout = layoutText([widget('Container', { id: 4, alias: undefined }, widget('TextView', { text }))]);
  expect(Tools.xmlBase64ToJSON(layout).children).toEqual([
    { name: 'Container', attribute: { id: '4' }, children: [{ name: 'TextView', attribute: { text } }] },
  ]);
});
