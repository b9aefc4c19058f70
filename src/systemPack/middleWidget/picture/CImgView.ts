import type { Attributes } from '../../interface/CultivateInterface';
import { Container } from '../Container';
import { UIBaseView } from '../UIBaseView';
import { ImgView } from './ImgView';

/** What taps have made of the picture: no layout sets it, but saves hold it. */
const STATUS = 'status';

/** The picture's properties behind the widget's attributes, in the order in which they are set. */
const PICTURE_PROPERTIES = new Map([
  ['normal', 'normal'],
  ['focused', 'focused'],
  ['pressed', 'pressed'],
  ['normalColor', 'normalColor'],
  ['hotArea', 'hotArea'],
  ['pressedColor', 'pressedColor'],
  ['se', 'se'],
  ['focusedColor', 'focusedColor'],
  ['alignHorizontal', 'horizontal'],
  ['alignVertical', 'vertical'],
  ['pic', 'src'],
  [STATUS, STATUS],
]);
const CENTRED = 1;

/** A container with one picture, whose attributes it takes as its own. It's complete whenever the picture is. */
export class CImgView extends Container {
  readonly imgView = new ImgView();

  constructor() {
    super();
    this.addChild(this.imgView);
    // The picture shows its states, and the tap goes on to the container.
    this.imgView.mouseThrough = true;
    this.imgView.addEventListener(UIBaseView.LOAD_COMPLETE, () => this.complete());
    this.imgView.addEventListener(UIBaseView.CHANGE_DATA, (change: unknown) =>
      this.dispatch(UIBaseView.CHANGE_DATA, change),
    );
  }

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    for (const key of PICTURE_PROPERTIES.keys()) {
      if (key !== STATUS || this.$isInit) this.setAttr(key, attributes[key]);
    }
  }

  override getProperty(name: string): unknown {
    const property = PICTURE_PROPERTIES.get(name);
    return property ? this.imgView.getProperty(property) : super.getProperty(name);
  }

  /** The picture can be put in the middle; nothing else moves it. */
  override setProperty(name: string, value: unknown): void {
    const property = PICTURE_PROPERTIES.get(name);
    if (!property) super.setProperty(name, value);
    else if (!name.startsWith('align')) this.imgView.setProperty(property, value);
    else if (Number(value) === CENTRED) this.imgView.setProperty(property, 0);
  }

  /** The picture comes later. */
  override addToStage(): void {}
}
