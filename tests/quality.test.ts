/*
 * Plays one work at two qualities and compares the screens pixel by pixel. `seenAt` builds the
 * work, opens it with pictures in two widths, and collects a screenshot after each tap until the
 * scene is open.
 */
import { expect, it } from 'vitest';
import { closeScene } from '../works/writer/Scene';
import { LayerPicture, openScene, perform } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { label, picture } from '../works/writer/widgets';
import { coloredPicture } from './kit/coloredPicture';
import { openWork } from './kit/WorkReader';

/** What is seen of a work that shows its pictures in many ways, each moment as one text. */
async function seenAt(quality: number): Promise<string[]> {
  const work = new Work('Frames');
  const [red, green, blue] = ['red.png', 'green.png', 'blue.png'].map(file => work.illustration(file));
  const room = work.scene('Room');
  room.shows(picture(red, { x: 300, y: 300 }), label('Leave', { y: 900, tapped: [closeScene()] }));
  work
    .chapter('Wall')
    .tells(
      'Nothing.',
      new LayerPicture(green, 12).show(100, 200),
      'Green.',
      perform(`show_sprite(5,'${blue.key}',0,0,2)`, 'move(5,100,800)', 'wait(2000)'),
      'Blue.',
      openScene(room),
    );
  const files = Object.fromEntries(
    [red, green, blue].flatMap((material, at) => {
      const color = ['#c00', '#0c0', '#00c'][at];
      const ofSize = (width: number, size: number) => [
        material.publishedName(material.files[0], width),
        coloredPicture(color, 200 * size, 100 * size),
      ];
      // Each picture exists as 200 by 100 for width 1080 and as 100 by 50 for width 540. An engine
      // that took the size of the file for the size on the screen would show them differently.
      return [ofSize(1080, 1), ofSize(540, 0.5)];
    }),
  );
  const reader = await openWork(work, { width: 540, height: 960, drawsOnDemand: true, files });
  reader.engine.NqCommon.setPix(quality);
  await reader.stage.frames(3);
  const seen: string[] = [];
  while (!reader.isInScene) {
    await reader.stage.tap(20, 300);
    await reader.stage.wait(500);
    // Taken after the tap, so the last one shows the scene itself.
    seen.push(reader.stage.pixels().toString('base64'));
  }
  reader.close();
  return seen;
}

it('pictures are as large as their author made them, at any quality', async () => {
  const [full, low] = [await seenAt(1080), await seenAt(540)];
  expect(full.length).toBeGreaterThan(2);
  // Comparing booleans names the moment that differs, such as the second of four, without printing
  // long base64 texts.
  expect(low.map((picture, at) => picture === full[at])).toEqual(full.map(() => true));
});
