import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { upper } from '../../../upper';
import { CustomUIStatic } from '../../customMenuUI/CustomUIStatic';
import { EndingFun, type EndingRequest } from './EndingFun';
import { EndingStatic } from './EndingStatic';
import { endingNeeds, endingPages } from './endingPages';

/** Milliseconds that a message stays. */
const MESSAGE_TIME = 1500;

/** The pages that follow a chapter's end, one above the other; only the top one is shown. */
export class EndingMgr extends LSprite {
  viewList: LDisplayObject[] = [];
  /** What each of them was opened with. */
  viewDataList: EndingRequest[] = [];
  /** The last request for each page that is being fetched, by its type. */
  private readonly _coming = new Map<number, EndingRequest>();

  constructor() {
    super();
    const { observe } = EndingFun.instance;
    observe.watch(EndingStatic.OPEN_VIEW, this.openView, this);
    observe.watch(EndingStatic.HIDE, () => this.setVisible(false));
    observe.watch(EndingStatic.BACK_VIEW, (count?: number) => this.backView(count || 1));
  }

  openView(request: EndingRequest): void {
    if (request.type === EndingStatic.ViewType.StoreBackView) {
      upper.customFunc?.observe.notice(CustomUIStatic.STORE_BACK_VIEW, 1);
      return;
    }
    const Page = endingPages.get(request.type);
    if (!Page) return;
    const fetchNeeds = endingNeeds.get(request.type);
    if (fetchNeeds) this._openFetched(request, fetchNeeds);
    else this.addView(new Page(request.data), request);
  }

  addView(page: LDisplayObject, request: EndingRequest): void {
    this.addChild(page);
    this.viewList.push(page);
    this.viewDataList.push(request);
    this._showTop();
  }

  /** Closes the top pages; without any left, the stack ends. */
  backView(count: number): void {
    if (count > this.viewList.length) return;
    for (let left = count; left > 0; left--) {
      this.viewList.pop()!.dispose();
      this.viewDataList.pop();
    }
    if (this.viewList.length > 0) this._showTop();
    else this.dispose();
  }

  /** Nobody hears the bus any more, until the next ending. */
  override dispose(): void {
    if (this._isDispose) return;
    super.dispose();
    EndingFun.instance.observe.removeAllWatch();
  }

  /**
   * The page under it stays on show meanwhile. However often an app asks, there is one page of the type; each time it's
   * fetched anew, since the connection may have been lost before.
   */
  private _openFetched(asked: EndingRequest, fetchNeeds: () => Promise<void>): void {
    const { type, data } = asked;
    if (this.viewDataList.some(open => open.type === type)) return;
    this._coming.set(type, asked);
    const isWanted = () => {
      if (this._isDispose || this._coming.get(type) !== asked) return false;
      return this._coming.delete(type);
    };
    const open = () => {
      if (!isWanted()) return;
      // An app that has kept no record means the ending on show.
      const request = { type, data: data ?? this.viewDataList[0]?.data };
      this.addView(new (endingPages.get(type)!)(request.data), request);
    };
    fetchNeeds()
      .then(open)
      .catch(error => {
        console.error(error);
        if (isWanted()) upper.coreObserver?.toast('分享失败', MESSAGE_TIME);
      });
  }

  private _showTop(): void {
    const top = this.viewList.at(-1);
    for (const page of this.viewList) page.visible = page === top;
  }
}
