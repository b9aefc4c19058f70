/*
 * Builds a modal shop scene with a row for each ware, in which a tap on the price pays from the
 * shared purse and marks the ware as bought. The numbers live outside the scene, so what was
 * bought earlier is marked again whenever the scene begins.
 */
import { when } from '../writer/flow';
import type { Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Part } from '../writer/script';
import type { NumberValue } from '../writer/values';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';
import { type AppFrame, AppScreen } from './AppScreen';

export interface Ware {
  name: string;
  remark: string;
  price: number;
  picture: string;
  /** Becomes 1 once it's bought. */
  bought: NumberValue;
}

/** What a neighbour sells to the whole house, for what is left in the reader's purse. */
export function neighboursShop(
  work: Work,
  frame: AppFrame,
  purse: NumberValue,
  wares: readonly Ware[],
): Scene {
  const scene = work.scene('孙姐优选', { isModal: true });
  const [coin, refused] = [work.sound('coin.mp3'), work.sound('refused.mp3')];
  const [shelf, tag] = [work.illustration('shelf.svg'), work.illustration('price.svg')];
  const counter = label('今天下单，明天不一定到。', { x: 70, y: 1800, w: 960, size: 42, align: 'center' });
  // One check for each ware, gathered here to run when the scene begins.
  const sold: Part[] = [];
  const rows = wares.map(({ name, remark, price, picture: file, bought }, at) => {
    const item = picture(work.illustration(file), { x: 36, y: 40 });
    const cost = label(`¥${price}`, { x: 20, y: 122, w: 210, size: 44, align: 'center' });
    const face = picture(tag, { x: 20, y: 98 });
    const button = group({ x: 736, w: 264, h: 300 }, face, cost);
    // Shared by the purchase and by the scene's start, so a ware looks the same right after it's
    // bought and on a later visit.
    const isSold = [cost.write('已买'), cost.change('fontColor', '#a4452d'), face.fadeTo(0.2, 200)];
    // The ware is asked about before the purse, so a second tap costs nothing. With 5 in the purse
    // and a price of 8, nothing is taken and bought stays as it was.
    button.whenTapped(
      button.zoomTo(1, 240, { from: 0.88 }),
      when(
        bought.is(1),
        [counter.write('一户一件。邻居也要。'), sound(refused)],
        [
          when(
            purse.atLeast(price),
            [
              purse.take(price),
              bought.set(1),
              sound(coin),
              item.zoomTo(1, 420, { from: 1.25 }),
              counter.write(`${name}，放你家门口了。`),
              ...isSold,
            ],
            [sound(refused), counter.write('零钱不够。孙姐说可以赊，但是会在群里接龙。')],
          ),
        ],
      ),
    );
    sold.push(when(bought.is(1), isSold));
    return group(
      { x: 50, y: 480 + at * 324, w: 1000, h: 300 },
      picture(shelf),
      item,
      label(name, { x: 290, y: 78, w: 440, size: 52, ink: '#262140' }),
      label(remark, { x: 290, y: 158, w: 440, size: 36, ink: '#7b6f80' }),
      button,
    );
  });
  const page = new AppScreen(
    scene,
    frame,
    { title: '孙姐优选', ground: '#f4775a' },
    label(`零钱 ¥${purse}`, { x: 70, y: 330, size: 64 }),
    ...rows,
    counter,
  );
  // The marks go first, so the page comes in with bought wares already marked.
  return scene.begins(...sold, ...page.comes);
}
