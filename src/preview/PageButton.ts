/** A titled button that lies over the page, for trying things out by hand. Its place is in the page's own pixels. */
export class PageButton {
  readonly element: HTMLButtonElement = windowInfo.document.createElement('button');

  constructor(title: string) {
    this.element.textContent = title;
    Object.assign(this.element.style, {
      position: 'fixed',
      zIndex: '1000',
      minHeight: '44px',
      padding: '0 12px',
    });
  }

  set click(press: () => void) {
    this.element.onclick = press;
  }

  set x(pixels: number) {
    this.element.style.left = `${pixels}px`;
  }

  set y(pixels: number) {
    this.element.style.top = `${pixels}px`;
  }
}
