import type { PlayingVideo, VideoRequest } from '../Machine';
import type { PreparedVideos } from './PreparedVideos';

/** Seconds until a film that was lost on the way is asked for again. */
const PAUSE = 2;
/** The same while nothing has been seen of one that the server has: the browser may be unable to play it. */
const SHORT_PAUSE = 1;
/** Seconds without any sign of it after which it counts as lost, at first. */
const SILENCE = 8;
/** Seconds without any sign of it after which nobody waits any more. */
const LONGEST = 24;

/** A film that breaks off so often within a second of its own isn't lost, but broken. */
const MOST_BREAKS = 3;

/** Codes from here on speak of the server's troubles, not of the film. */
const SERVER_FAILED = 500;

/**
 * One film from the request to its end. It stands nowhere on the page: the host draws its pictures. What gets lost on the
 * way is asked for again and goes on where it broke off; the last picture stays meanwhile.
 */
export class PageVideo implements PlayingVideo {
  /** What plays, or is to play. */
  private _video: HTMLVideoElement;
  /** What the host has pictures of. */
  private _shown: HTMLVideoElement | undefined;
  private _isOver = false;
  /** Seconds of the film that have been seen. */
  private _place = 0;
  /** Pictures that were there a second ago. */
  private _pictures = 0;
  /** Nothing has come for some seconds, though there's more. */
  private _isStalled = false;
  private _breaks = 0;
  private _brokeAt = 0;
  /** Seconds since the last sign of it. */
  private _silence = 0;
  /** Seconds until it's asked for again, unless something comes. */
  private _untilAsked = SILENCE;
  private readonly _watch = setInterval(() => this._wait(), 1000);

  constructor(
    private readonly _request: VideoRequest,
    private readonly _videos: PreparedVideos,
  ) {
    document.addEventListener('visibilitychange', this._onVisibility);
    addEventListener('online', this._onOnline);
    this._video = this._ask();
  }

  stop(): void {
    this._leave();
    this._videos.giveBack(this._video);
    if (this._shown && this._shown !== this._video) this._videos.giveBack(this._shown);
  }

  private _ask(): HTMLVideoElement {
    const video = this._videos.take();
    // Whoever had the element before hears no more of it.
    const hear = (event: 'progress' | 'stalled' | 'loadeddata' | 'ended' | 'error', act: () => void) => {
      video[`on${event}`] = () => {
        if (!this._isOver && this._video === video) act();
      };
    };
    // Else WebGL may not draw pictures of another server.
    video.crossOrigin = 'anonymous';
    // Phones would open a player of their own.
    video.playsInline = true;
    hear('progress', () => {
      this._isStalled = false;
      this._lives();
    });
    hear('stalled', () => {
      this._isStalled = true;
      if (this._pictures > 0) this._untilAsked = Math.min(this._untilAsked, PAUSE);
    });
    hear('loadeddata', () => this._show(video));
    hear('ended', () => this._end());
    hear('error', () => void this._breakOff(video));
    const { url } = this._request;
    // Told by `currentTime` before anything has come, Safari's engine may stay there.
    video.src = this._place > 0 ? `${url}#t=${this._place}` : url;
    this._isStalled = false;
    this._pictures = 0;
    // A server may take its time: each request gets more of it.
    this._untilAsked = this._silence + SILENCE;
    void this._play(video);
    return video;
  }

  private _askAgain(): void {
    const former = this._video;
    former.pause();
    this._video = this._ask();
    if (former !== this._shown) this._videos.giveBack(former);
  }

  private _show(video: HTMLVideoElement): void {
    const former = this._shown;
    this._shown = video;
    this._request.onPicture(video);
    if (former) this._videos.giveBack(former);
  }

  /** A browser that refuses sound before the reader's first tap plays it in silence. */
  private async _play(video: HTMLVideoElement): Promise<void> {
    try {
      await video.play();
    } catch (error) {
      // Anything else was an interruption, or comes as the video's own error.
      if ((error as Error).name !== 'NotAllowedError' || this._isOver) return;
      if (video.muted) {
        this._end('the browser refuses it');
        return;
      }
      video.muted = true;
      await this._play(video);
    }
  }

  // What gets lost

  private _lives(): void {
    this._silence = 0;
    this._untilAsked = this._isStalled ? PAUSE : SILENCE;
  }

  /** One second. Nobody waits for a film while the page is hidden. */
  private _wait(): void {
    if (document.hidden) return;
    this._look();
    if (++this._silence >= LONGEST) this._end('nothing comes of it');
    else if (--this._untilAsked <= 0) this._askAgain();
  }

  /** The clock of a film without sound runs on where its pictures are missing. */
  private _look(): void {
    const { currentTime } = this._video;
    const { totalVideoFrames: pictures } = this._video.getVideoPlaybackQuality();
    if (pictures > this._pictures || (currentTime > this._place && !this._isStalled)) {
      this._place = currentTime;
      this._lives();
    }
    this._pictures = pictures;
  }

  /** Browsers call a film that they can't reach one of an unknown format. */
  private async _breakOff({ error }: HTMLVideoElement): Promise<void> {
    const video = this._video;
    this._untilAsked = SILENCE;
    const isThere = await canFetch(this._request.url);
    if (this._isOver || this._video !== video) return;
    if (isThere) {
      if (this._place >= this._brokeAt + 1) this._breaks = 0;
      this._breaks++;
      this._brokeAt = this._place;
    }
    if (isThere === false || this._breaks >= MOST_BREAKS) this._end(error?.message || 'unknown format');
    else this._untilAsked = isThere && !this._shown ? SHORT_PAUSE : PAUSE;
  }

  private readonly _onOnline = (): void => {
    if (this._video.error && !document.hidden) this._askAgain();
  };

  private readonly _onVisibility = (): void => {
    if (document.hidden) this._video.pause();
    else void this._play(this._video);
  };

  // Its end

  /** The film stays, since its last picture is still on show. */
  private _end(failure?: string): void {
    if (this._isOver) return;
    this._leave();
    this._request.onEnd(failure);
  }

  private _leave(): void {
    this._isOver = true;
    this._video.pause();
    clearInterval(this._watch);
    document.removeEventListener('visibilitychange', this._onVisibility);
    removeEventListener('online', this._onOnline);
  }
}

/** Whether the server has a file; nothing while it can't be reached, or can't tell. */
async function canFetch(url: string): Promise<boolean | undefined> {
  const request = new AbortController();
  try {
    const { ok, status } = await fetch(url, { signal: request.signal, credentials: 'same-origin' });
    return status >= SERVER_FAILED ? undefined : ok;
  } catch {
    return undefined;
  } finally {
    request.abort();
  }
}
