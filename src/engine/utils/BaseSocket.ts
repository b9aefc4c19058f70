/** A WebSocket client that comes back after an error. Subclasses override the hooks. */
export class BaseSocket {
  /** Whether the connection stands. */
  isActive = false;
  protected _ws: WebSocket | null = null;
  protected _url = '';

  init(url: string): void {
    this._url = url;
    const socket = new WebSocket(url);
    this._ws = socket;
    socket.onopen = event => {
      this.isActive = true;
      console.warn('socket已经建立');
      this.onOpen(event);
    };
    socket.onmessage = event => this.onMessage(event);
    socket.onclose = () => {
      console.warn('socket已断开');
      // A socket that was replaced may close after its successor has opened.
      if (this._ws === socket) this.isActive = false;
      this.onClose();
    };
    socket.onerror = () => {
      if (this._ws !== socket) return;
      console.warn('socket error');
      this.onError();
      this.reConnect();
    };
  }

  onOpen(_event: Event): void {}
  onMessage(_event: MessageEvent): void {}
  onClose(): void {}
  onError(): void {}

  /** Texts go out as they are, everything else as JSON. */
  sendData(data: unknown): void {
    this._ws?.send(typeof data === 'string' ? data : JSON.stringify(data));
  }

  /** Opens a new connection to the same address, at once. */
  reConnect(): void {
    const lost = this._ws;
    this._ws = null;
    // Not `close`: with that, subclasses end the connection for good. Some sockets tell of an error once more meanwhile.
    lost?.close();
    this.isActive = false;
    this.init(this._url);
  }

  close(): void {
    this._ws?.close();
  }
}
