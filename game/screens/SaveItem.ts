import type { DSaveData } from '../data/screenRecords';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import type { SlotHeader } from '../saves/saveFile';

/** Works may bring a font for this screen alone. */
export const SAVE_FONT = 'font/saveload.list';
const NO_DATE = '----/--/-- --:--';

/** A text in the font of the save screen. */
export function saveText(text: string): OText {
  const shown = new OText(text, true, rt.tv.data.System.FontSize);
  shown.setBitmapFont(SAVE_FONT);
  return shown;
}

/** A slot of the save screen: a button, and over it the picture, date and story of the save. */
export class SaveItem extends OContainer {
  readonly btn: ONButton;
  readonly image: OBitmap;
  /** The date. */
  readonly text1: OText;
  /** The name of the story. */
  readonly text2 = saveText('');

  constructor(
    private readonly _look: DSaveData,
    pictures: [normal: string, pressed: string],
  ) {
    super();
    this.btn = new ONButton(...pictures);
    this.image = new OBitmap('', () => this._fitPicture());
    this.text1 = saveText(_look.showDate ? NO_DATE : '');
    for (const part of [this.btn, this.image, this.text1, this.text2]) this.addChild(part);
    this.image.setPosition(_look.picX, _look.picY);
    this.text1.setPosition(_look.dateX, _look.dateY);
    this.text2.setPosition(_look.nameX, _look.nameY);
  }

  show([date, story, picture]: SlotHeader): void {
    const { showDate, showMapName, showMinPic } = this._look;
    if (showDate) this.text1.setText(date);
    if (showMapName) this.text2.setText(story);
    if (showMinPic) this.image.setUrl(picture);
  }

  private _fitPicture(): void {
    const scaled = (length: number) => Math.floor((length * this._look.zoom) / 100);
    this.image.setSize(scaled(rt.gGameWidth), scaled(rt.gGameHeight));
  }
}
