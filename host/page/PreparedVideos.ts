import { onGesture } from './onGesture';

/** A film that breaks off is still on show in one while it's asked for in another, and once more in a third. */
const PREPARED = 3;

/**
 * The elements in which films play. Phones let one have its sound only soon after a tap, unless its element was loaded
 * during one: such elements go from film to film.
 */
export class PreparedVideos {
  private readonly _prepared = new Set<HTMLVideoElement>();

  constructor() {
    onGesture(() => this._prepare());
  }

  take(): HTMLVideoElement {
    const [video = document.createElement('video')] = this._prepared;
    this._prepared.delete(video);
    return video;
  }

  /** Empties one that nobody looks at any more: else the browser goes on loading. */
  giveBack(video: HTMLVideoElement): void {
    video.removeAttribute('src');
    video.load();
    // What was refused its sound once would be so again.
    if (!video.muted) this._prepared.add(video);
  }

  private _prepare(): void {
    while (this._prepared.size < PREPARED) {
      const video = document.createElement('video');
      video.load();
      this._prepared.add(video);
    }
  }
}
