/** A script or a layout at work, as its author would look for it: "scene 3, tap1, event 2". */
interface Place {
  readonly place: string;
}

/** Tells authors in the console what is wrong with their scenes, and where. */
export class AuthorLog {
  /** What is being run or built; absent in between. */
  static at?: Place;
  /** Scripts that run in every frame would tell the same again and again. */
  private static _told = new Set<string>();

  static tell(...message: unknown[]): void {
    const { at } = AuthorLog;
    // The host's log takes one value a line.
    const text = (at ? [...message, `(${at.place})`] : message).join(' ');
    if (AuthorLog._told.has(text)) return;
    AuthorLog._told.add(text);
    console.error(text);
  }

  /** What is told meanwhile is about this place. */
  static within(place: Place, act: () => void): void {
    const around = AuthorLog.at;
    AuthorLog.at = place;
    try {
      act();
    } finally {
      AuthorLog.at = around;
    }
  }

  /** The work may have been mended. */
  static forget(): void {
    AuthorLog._told.clear();
  }
}
