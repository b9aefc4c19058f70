import type { PlayingVideo, VideoRequest } from '../Machine';

/** One HTML video from the request to its end. It stands nowhere on the page: the host draws its pictures. */
export class PageVideo implements PlayingVideo {
  private readonly _video = document.createElement('video');
  private _over = false;

  constructor(private readonly _request: VideoRequest) {
    const video = this._video;
    // Else WebGL may not draw pictures of another server.
    video.crossOrigin = 'anonymous';
    // Phones would open a player of their own.
    video.playsInline = true;
    video.addEventListener('loadeddata', () => {
      if (!this._over) _request.onPicture(video);
    });
    video.addEventListener('ended', () => this._end());
    video.addEventListener('error', () => this._end(video.error?.message || 'unknown format'));
    document.addEventListener('visibilitychange', this._onVisibility);
    video.src = _request.url;
    void this._play();
  }

  stop(): void {
    if (!this._over) this._leave();
    this._video.removeAttribute('src');
    // Without this the browser goes on loading.
    this._video.load();
  }

  /** A browser that refuses sound before the reader's first tap plays it in silence. */
  private async _play(): Promise<void> {
    const video = this._video;
    try {
      await video.play();
    } catch (error) {
      // Anything else was an interruption, or comes as the video's own error.
      if ((error as Error).name !== 'NotAllowedError') return;
      if (video.muted) {
        this._end('the browser refuses it');
        return;
      }
      video.muted = true;
      await this._play();
    }
  }

  private readonly _onVisibility = (): void => {
    if (document.visibilityState === 'hidden') this._video.pause();
    else void this._play();
  };

  /** The video stays, since its last picture is still on show. */
  private _end(failure?: string): void {
    if (this._over) return;
    this._leave();
    this._request.onEnd(failure);
  }

  private _leave(): void {
    this._over = true;
    this._video.pause();
    document.removeEventListener('visibilitychange', this._onVisibility);
  }
}
