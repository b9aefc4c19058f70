import { NqEvent } from '../common/NqEvent';
import { ShowPageEvt } from '../common/ShowPageEvt';
import { NqSceneDataManager } from '../components/nq_scene/NqSceneDataManager';
import { Render } from '../components/Render';
import { NqSprite } from './NqSprite';

/** Shows one page of its scene at a time. Pages ask it for others by "change_page". */
export class NqScene extends NqSprite {
  curPageInfo: { name: string; page: NqSprite | null } = { name: '', page: null };
  /** Pages that wait to be shown again, with their names. */
  readonly cachePageDic = new Map<string, NqSprite>();

  constructor() {
    super();
    this.addEventListener(NqEvent.UIEVENT.CHANGE_PAGE, this.handleChangeScene, this);
  }

  handleChangeScene(wanted: string | ShowPageEvt): void {
    const scene = NqSceneDataManager.getScene(this.$sceneName);
    if (!scene) {
      console.warn(`不存在的scene ${this.$sceneName}`);
      return;
    }
    // A sheet that couldn't be had when the work began is asked for again.
    Render.loadSource(scene, () => {});
    const request = typeof wanted === 'string' ? new ShowPageEvt({ name: wanted }) : wanted;
    const { name } = request;
    if (name === this.curPageInfo.name) return;
    const template = scene.components[name];
    const page = this.cachePageDic.get(name) ?? (template && Render.renderComponent(template, scene));
    if (!page) {
      console.warn(`the scene ${scene.name} has no page ${name}`);
      return;
    }
    this.cachePageDic.delete(name);
    page.showPageEvt = request;
    this._leavePage();
    this.curPageInfo = { name, page };
    this.addChild(page);
  }

  /** Disposes of the page on show and of all that wait. */
  closeAll(): void {
    const { page } = this.curPageInfo;
    const pages = [...this.cachePageDic.values(), ...(page ? [page] : [])];
    this.curPageInfo = { name: '', page: null };
    this.cachePageDic.clear();
    for (const each of pages) each.dispose();
  }

  override dispose(): void {
    if (this.isDispose) return;
    this.closeAll();
    super.dispose();
  }

  /** The page that is kept forgets who asked for it. */
  private _leavePage(): void {
    const { name, page } = this.curPageInfo;
    if (!page) return;
    const request = page.showPageEvt;
    if (!request?.cache) {
      page.dispose();
      return;
    }
    request.reset();
    request.name = name;
    this.removeChild(page);
    this.cachePageDic.set(name, page);
  }
}
