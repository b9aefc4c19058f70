import { pause, when } from '../writer/flow';
import { closeScene, type Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';

const PANES = [0, 1, 2].flatMap(row => [0, 1].map(column => ({ x: 80 + column * 470, y: 370 + row * 494 })));

/** A frozen window: whoever wipes all its panes sees who has been there. */
export function frozenWindow(work: Work): Scene {
  const scene = work.scene('窗户');
  const [frost, wipe] = [work.illustration('frost.svg'), work.sound('wipe.mp3')];
  const wiped = scene.number();
  const hint = label('擦一擦。', { x: 80, y: 190, w: 940, size: 60, align: 'center' });
  const panes = PANES.map(place => {
    const isClear = scene.number();
    const pane = group({ ...place, w: 470, h: 494, gesture: 'wipe' }, picture(frost));
    return pane.whenTapped(
      when(isClear.is(0), [
        isClear.set(1),
        wiped.add(1),
        sound(wipe),
        pane.fadeTo(0, 380),
        hint.fadeTo(0, 300),
      ]),
    );
  });
  return scene
    .shows(
      picture(work.illustration('outside.svg'), { x: -400, y: -200, zoom: 1.5834 }),
      ...panes,
      picture(work.illustration('sash.svg'), { x: -400, y: -200, isPassedThrough: true }),
      hint,
    )
    .goesOn(when(wiped.is(PANES.length), [pause(2.6), closeScene()]));
}
