/** Asks a page switcher for a page. The page holds the request for as long as it's shown. */
export class ShowPageEvt {
  name = '';
  /** The page to return to; empty when there is none. */
  from = '';
  /** The page is kept when another one takes its place. */
  cache = false;
  /** For the page's script. */
  argv?: unknown;

  constructor(request: Partial<Pick<ShowPageEvt, 'name' | 'from' | 'cache' | 'argv'>> = {}) {
    Object.assign(this, request);
  }

  reset(): void {
    this.name = '';
    this.from = '';
    this.cache = false;
    this.argv = undefined;
  }
}
