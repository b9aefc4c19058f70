/** What the engine knows of the page around it. */
export interface PageDocument {
  title: string;
  readonly hidden: boolean;
  addEventListener(type: string, listener: (event: KeyboardEvent) => void): void;
}

/** The way to the page's document, which only web hosts have. */
export class NqWeb {
  static get document(): PageDocument | undefined {
    return windowInfo.document;
  }
}
