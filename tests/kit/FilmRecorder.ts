/** Frames that the recorder answers: a film begins or ends, or what is filmed changes. */
const ANSWERED = /^S:([014]);/;
const START = /^S:0;V:(.*)/s;

/** The program that films the screen, on the other end of the player's line to it. */
export class FilmRecorder {
  /** Everything that has arrived, but signs of life. */
  readonly frames: string[] = [];
  /** How many signs of life have come. */
  beats = 0;
  /** While false, nobody can reach it. */
  isThere = true;
  /** The answers that wait until it has time for them; null while it answers at once. */
  private _waiting: (() => void)[] | null = null;
  private readonly _lines = new Set<Line>();
  private readonly _scope = globalThis as { WebSocket?: unknown };
  private readonly _before = this._scope.WebSocket;

  constructor() {
    const recorder = this;
    this._scope.WebSocket = class extends Line {
      constructor() {
        super(recorder);
      }
    };
  }

  /** While false, frames arrive and wait for their answers. */
  get isAnswering(): boolean {
    return this._waiting === null;
  }

  set isAnswering(isAnswering: boolean) {
    const waiting = this._waiting;
    this._waiting = isAnswering ? null : (waiting ?? []);
    if (isAnswering) for (const answer of waiting ?? []) answer();
  }

  /** The names of the films, in their order. */
  get films(): string[] {
    return this.frames.flatMap(frame => START.exec(frame)?.[1] ?? []);
  }

  get isFilming(): boolean {
    return /^S:0/.test(this.frames.at(-1) ?? '');
  }

  /** Ends all lines without a word. */
  hangUp(): void {
    for (const line of this._lines) line.close();
  }

  /** The player has gone, too, and hears no more. */
  close(): void {
    for (const line of this._lines) line.onclose = undefined;
    this._scope.WebSocket = this._before;
  }

  connect(line: Line): void {
    this._lines.add(line);
  }

  take(line: Line, frame: string): void {
    if (frame === 'S:2;V:""') {
      this.beats++;
      return;
    }
    this.frames.push(frame);
    const type = ANSWERED.exec(frame)?.[1];
    if (!type) return;
    const answer = () => line.tell(`S:${type};V:`);
    if (this._waiting) this._waiting.push(answer);
    else later(answer);
  }

  forget(line: Line): void {
    this._lines.delete(line);
  }
}

/** One connection, as pages see it. */
class Line {
  static readonly CLOSED = 3;
  readyState = 0;
  onopen?: (event: unknown) => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;
  onerror?: () => void;

  constructor(private readonly _recorder: FilmRecorder) {
    // Not at once: whoever finds nobody tries again at once.
    setTimeout(() => {
      if (this.readyState !== 0) return;
      if (!_recorder.isThere) {
        this.readyState = Line.CLOSED;
        this.onerror?.();
        this.onclose?.();
        return;
      }
      this.readyState = 1;
      _recorder.connect(this);
      this.onopen?.({});
    });
  }

  send(frame: string): void {
    if (this.readyState === 0) throw new Error('the line is still connecting');
    if (this.readyState === 1) this._recorder.take(this, frame);
  }

  tell(data: string): void {
    if (this.readyState === 1) this.onmessage?.({ data });
  }

  close(): void {
    if (this.readyState === Line.CLOSED) return;
    this.readyState = Line.CLOSED;
    this._recorder.forget(this);
    later(() => this.onclose?.());
  }
}

const later = (step: () => void) => void Promise.resolve().then(step);
