import { environment } from '../engine/config/environment';

/** What the story engine hands the package beside its scenes. */
export class Common {
  private static _stopQuick?: () => void;

  static setStopQuickCallBack(callback: () => void): void {
    Common._stopQuick = callback;
  }

  /** Ends the story's quick skip, for an event that is meant to; those that there are leave that to the story. */
  static runStopQuick(): void {
    Common._stopQuick?.();
  }
}

export class HTTPURL {
  /** Where sounds lie that the work's file map doesn't know. */
  static CDN_URL = environment.cdn;
}
