import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';

const LEVEL = 10_000;

/** Two pictures that explain the tabs of the save screen, one after the other; a tap leads on. */
export class SaveFileGuide extends OContainer {
  constructor() {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    const local = new OBitmap(paths.saveGuideLocal);
    const cloud = new OBitmap(paths.saveGuideCloud);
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
