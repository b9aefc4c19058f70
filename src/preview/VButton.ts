import { PageButton } from './PageButton';

/** A button for tests by hand. It shows itself on the page at once, and is only told things, never asked. */
export class VButton {
  private readonly _button: PageButton;

  constructor(title: string) {
    this._button = new PageButton(title);
    windowInfo.document.body.append(this._button.element);
  }

  set click(press: () => void) {
    this._button.click = press;
  }

  set x(pixels: number) {
    this._button.x = pixels;
  }

  set y(pixels: number) {
    this._button.y = pixels;
  }
}
