import { SALInterface } from '../engine/sal/SALInterface';
import { BaseSocket } from '../engine/utils/BaseSocket';

export const VIDEO_CONFIG = {
  /** Where the recorder listens, on the same machine. */
  address: 'ws://127.0.0.1:18889/scan',
  /** Milliseconds without another frame until the recorder gets a sign of life. */
  heart: 5000,
};

/** What the player tells the recorder. */
export const FrameType = {
  START: 0,
  END: 1,
  HEARTBEAT: 2,
  PAUSE: 3,
  VIEWPORT: 4,
} as const;
export type FrameType = (typeof FrameType)[keyof typeof FrameType];

/** The state of a socket whose connection has ended. */
const CLOSED = 3;

/** What frames say that have nothing to say. */
export const NOTHING = '""';

interface Request {
  type: string;
  frame: string;
  done: () => void;
}

/**
 * The line to the program that films the screen. It answers each request once, in their order, and may take its time over
 * a long film. Only those that are open when the line breaks are made again, on the next one.
 */
export class VideoSocket extends BaseSocket {
  private _stack: Request[] = [];
  private _heartInterval: number | null = null;
  private _openCallback: (() => void) | null = null;

  constructor(private readonly _config = VIDEO_CONFIG) {
    super();
  }

  open(): void {
    if (!this.isActive) this.init(this._config.address);
  }

  /** Called once, when the recorder is first reached. */
  setOpenCallback(callback: () => void): void {
    this._openCallback = callback;
  }

  /** Sends a frame; with a callback it's a request. What is no request and can't be sent is dropped. */
  send(type: FrameType, data: string, done?: () => void): void {
    const frame = `S:${type};V:${data}`;
    if (done) this._stack.push({ type: String(type), frame, done });
    if (this.isActive) this._sendFrame(frame);
  }

  /** The fields of an answer. */
  anlysisData(text: string): Record<string, string | undefined> {
    return Object.fromEntries(text.split(';').map(piece => piece.split(':').slice(0, 2)));
  }

  /** Ends the line for good. */
  override close(): void {
    this.isActive = false;
    super.close();
    this._ws = null;
    this._stopHeart();
    this._stack = [];
    this._openCallback = null;
  }

  override onOpen(): void {
    this.send(FrameType.HEARTBEAT, NOTHING);
    for (const { frame } of this._stack) this._sendFrame(frame);
    const callback = this._openCallback;
    this._openCallback = null;
    callback?.();
  }

  override onMessage({ data }: Pick<MessageEvent, 'data'>): void {
    const { S: type } = this.anlysisData(String(data));
    // Heartbeats and pauses may be answered, too, but nobody waits for that.
    if (type !== this._stack[0]?.type) return;
    this._stack.shift()!.done();
  }

  /** A recorder that was ended may come back. */
  override onClose(): void {
    if (this._ws?.readyState === CLOSED) this.reConnect();
  }

  private _sendFrame(frame: string): void {
    this.sendData(frame);
    this._stopHeart();
    this._heartInterval = SALInterface.SAL_setTimeout(() => this._beat(), this._config.heart);
  }

  private _beat(): void {
    this.send(FrameType.HEARTBEAT, NOTHING);
    console.log('发送心跳');
  }

  private _stopHeart(): void {
    SALInterface.SAL_clearTimeout(this._heartInterval);
    this._heartInterval = null;
  }
}
