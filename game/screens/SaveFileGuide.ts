import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { whenMeasured } from '../display/whenMeasured';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';

const LEVEL = 10_000;

/** Two pictures that explain the tabs of the save screen, one after the other; a tap leads on. */
export class SaveFileGuide extends OContainer {
  /** Shows nothing in works whose size has no such pictures: what isn't seen would only take taps. */
  static show(isWanted: () => boolean, shown: (guide: SaveFileGuide) => void): void {
    const pictures = [paths.saveGuideLocal, paths.saveGuideCloud].map(address => new OBitmap(address));
    whenMeasured(pictures, () => {
      if (isWanted() && pictures.every(({ width }) => width > 0)) shown(new SaveFileGuide(pictures));
      else for (const picture of pictures) picture.dispose();
    });
  }

  private constructor([local, cloud]: OBitmap[]) {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    this.addChild(local);
    this.addChild(cloud);
    cloud.setVisible(false);
    this.addEvent('click', () => {
      if (cloud.visible) this.dispose();
      local.setVisible(false);
      cloud.setVisible(true);
    });
  }
}
