import { dialogScale } from '../display/dialogPixels';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { rt } from '../runtime/globals';
import { paths } from '../runtime/ResPaths';

/** Pixels from the right edge, and from the top. */
const RIGHT = 60;
const LOCAL_Y = 30;
const CLOUD_Y = 100;

/** Two tabs at the edge of the save screen: what lies on the device, and what lies in the cloud. */
export class SaveTabs extends OContainer {
  private readonly _local: ONButton;
  private readonly _cloud: ONButton;

  constructor(onLocal: () => void, onCloud: () => void) {
    super();
    this._local = this._add(LOCAL_Y, onLocal);
    this._cloud = this._add(CLOUD_Y, onCloud);
  }

  private _add(y: number, onClick: () => void): ONButton {
    const scale = dialogScale();
    const tab = new ONButton();
    tab.setScale(scale, scale);
    tab.setPosition(rt.gGameWidth - Math.trunc(RIGHT * scale), Math.trunc(y * scale));
    tab.addClick(onClick);
    this.addChild(tab);
    return tab;
  }

  choose(isCloud: boolean): void {
    const local = isCloud ? paths.localSave : paths.localSaveFocus;
    const cloud = isCloud ? paths.cloudSaveFocus : paths.cloudSave;
    this._local.setInfo(local, local, '');
    this._cloud.setInfo(cloud, cloud, '');
  }
}
