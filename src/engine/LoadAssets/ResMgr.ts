import type { MaybeElement } from '../../../host/HostApi';
import { Dictionary } from '../../lib/Dictionary';
import { checkUrlLegal } from '../corePack/checkUrlLegal';
import type { SceneAsset } from '../corePack/core/cmdEvent/BaseEvent';
import { CultivateData } from '../corePack/file/CultivateData';
import { FileMap } from '../corePack/file/FileMap';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { Resource, ResourceType, sceneKey } from './Resource';

type Done = () => void;
/** Gets the address of the picture that failed, if it was one. */
type Failed = (url?: string) => void;

/** The scene that the system package opens first. */
const MAIN_SCENE = '1';
/** Tells the host to keep what it loads. */
const KEEP = 1;

/**
 * Knows what was fetched ahead of the reader and how often it's needed. What nobody needs any more is given back,
 * a picture only once the host shows it nowhere.
 */
export class ResMgr {
  private static _instance?: ResMgr;
  readonly resources = new Dictionary<Resource>();
  /** The pictures of the system package's main scene, which stay for the whole run. */
  readonly systemRes: Resource[] = [];
  private readonly _ignoreUrl: string[] = [];
  /** The stage's. */
  canvas: MaybeElement = null;

  static get instance(): ResMgr {
    ResMgr._instance ??= new ResMgr();
    return ResMgr._instance;
  }

  /** Protects the pictures whose addresses are part of this one. */
  pushIgnoreTexture(url: string): void {
    if (!this._ignoreUrl.includes(url)) this._ignoreUrl.push(url);
  }

  getRes(key: string): Resource | undefined {
    return this.resources.getValue(key);
  }

  getResData(key: string): unknown {
    return this.getRes(key)?.data;
  }

  /** Counts one more need of a resource. */
  setRes(key: string, type: ResourceType): void {
    const known = this.getRes(key);
    if (known) known.useCount++;
    else this.resources.insert(key, new Resource(key, type));
  }

  // Loading

  /** Loads resources of one kind: addresses, chapter ids or scenes. */
  loadResArr(list: readonly (string | SceneAsset)[], type: ResourceType, done?: Done, failed?: Failed): void {
    switch (type) {
      case ResourceType.TEXTURE:
        this._preload(list as string[], done, failed);
        break;
      case ResourceType.SOUND:
        this._loadSounds(list as string[], done, failed);
        break;
      case ResourceType.CHAPTERDATA:
        this._loadChapters(list as string[], done);
        break;
      case ResourceType.SCENE:
        this._loadScenes(list as SceneAsset[], done, failed);
    }
  }

  /** Loads the pictures of the system package's main scene, once in a run. */
  loadSystemScene(sceneId: string | number = MAIN_SCENE, isSystem = true): void {
    if (!isSystem || this.systemRes.length > 0) return;
    const known = CultivateData.instance.getResBySceneId(sceneId, true);
    if (!known) return;
    const pictures = addressesOf(known);
    const scene = new Resource('0', ResourceType.SCENE);
    scene.data = pictures;
    this.systemRes.push(scene);
    this._preload(pictures);
  }

  private _preload(urls: readonly string[], done?: Done, failed?: Failed): void {
    const report = (progress: number, item?: { success?: boolean; url?: string }) => {
      if (progress === 1) done?.();
      if (item?.success === false) failed?.(item.url);
    };
    SALInterface.SAL_preload(this.canvas, urls, report, KEEP);
  }

  private _loadSounds(urls: string[], done?: Done, failed?: Failed): void {
    const sounds = urls.map(url => upper.audioMgr.loadVoice(url));
    Promise.all(sounds).then(answers => (answers.includes('error') ? failed?.() : done?.()));
  }

  private _loadChapters(ids: string[], done?: Done): void {
    const loader = upper.loadWorkFile;
    if (!loader) return;
    Promise.all(ids.map(id => loader.getChapterData!(id))).then(
      details => {
        details.forEach((detail, at) => {
          const chapter = this.getRes(ids[at]);
          if (chapter) chapter.data = detail;
        });
        done?.();
      },
      // A jump to a chapter that the work lacks is reported when the reader gets there.
      () => {},
    );
  }

  private _loadScenes(scenes: SceneAsset[], done?: Done, failed?: Failed): void {
    let open = scenes.length;
    const oneDone = () => {
      if (--open === 0) done?.();
    };
    for (const { id, paramsInRes } of scenes) {
      const known = CultivateData.instance.getResBySceneId(id);
      const pictures = known ? addressesOf([...known, ...(paramsInRes as string[])]) : [];
      const scene = this.getRes(sceneKey(id));
      if (scene) scene.data = pictures;
      for (const picture of pictures) this.setRes(picture, ResourceType.TEXTURE);
      this._preload(pictures, oneDone, failed);
    }
  }

  // Giving back

  /**
   * Counts one need less, and gives the resource back when it was the last. True for a picture that was given back
   * and for a key that isn't known.
   */
  clearRes(key: string, isSweeping = true): boolean {
    const resource = this.getRes(key);
    const isGone = resource ? this._letGo(resource) : true;
    if (isSweeping) this.clearAllUnuseRes();
    return isGone;
  }

  resetAllUseCount(): void {
    for (const resource of this.resources.values) resource.useCount = 0;
  }

  /** Gives back all that nobody needs. */
  clearAllUnuseRes(): void {
    const unused = this.resources.values.filter(({ useCount }) => useCount <= 0);
    const gone = unused.flatMap(resource => this._sweep(resource));
    for (const key of gone) this.resources.remove(key);
  }

  /** Forgets everything but the pictures of the system package's main scene. */
  clearAllRes(): void {
    for (const { path, type, pictures } of this.resources.values) {
      if (type === ResourceType.TEXTURE) this._free(path);
      else if (type === ResourceType.SOUND) upper.audioMgr.destroyPreloadSound(path);
      else if (type === ResourceType.SCENE) pictures.forEach(this._free, this);
    }
    this.resources.clear();
    const kept = this.systemRes[0]?.pictures ?? [];
    for (const url of SALInterface.SAL_getTextureList(this.canvas)) {
      if (!kept.includes(url)) this.releaseTexture(url);
    }
  }

  /** Gives a picture back to the host; false when it's still shown or protected. */
  releaseTexture(url: string): boolean {
    const isProtected = this._ignoreUrl.some(ignored => ignored.includes(url));
    if (isProtected || SALInterface.SAL_getTextureUseage(this.canvas, url) > 0) return false;
    this._free(url);
    return true;
  }

  private _free(url: string): void {
    SALInterface.SAL_releaseTexture(this.canvas, url);
  }

  /** See `clearRes`. */
  private _letGo(resource: Resource): boolean {
    resource.useCount--;
    if (resource.useCount > 0) return false;
    const { path, type, pictures } = resource;
    if (type === ResourceType.TEXTURE) {
      const isFreed = this.releaseTexture(path);
      if (isFreed) this.resources.remove(path);
      return isFreed;
    }
    if (type === ResourceType.SCENE) {
      pictures.forEach((picture, at) => {
        if (this.clearRes(picture)) pictures[at] = '';
      });
      if (pictures.some(picture => picture)) return false;
    }
    if (type === ResourceType.SOUND) upper.audioMgr.destroyPreloadSound(path);
    this.resources.remove(path);
    return false;
  }

  /** Gives back an unused resource as far as the host lets it go; the keys to forget. */
  private _sweep({ path, type, pictures }: Resource): string[] {
    if (type === ResourceType.TEXTURE) return this.releaseTexture(path) ? [path] : [];
    if (type === ResourceType.SOUND) upper.audioMgr.destroyPreloadSound(path);
    if (type !== ResourceType.SCENE) return [path];
    const freed: string[] = [];
    let isShown = false;
    pictures.forEach((picture, at) => {
      const use = this.getRes(picture)?.useCount;
      if (use === undefined || use > 0) return;
      if (this.releaseTexture(picture)) {
        freed.push(picture);
        pictures[at] = '';
      } else isShown = true;
    });
    return isShown ? freed : [...freed, path];
  }
}

/**
 * The addresses behind resource keys; anything else is one already. What a scene may not show isn't fetched ahead for
 * it either.
 */
function addressesOf(pictures: readonly string[]): string[] {
  return pictures.filter(checkUrlLegal).map(picture => FileMap.instance.getSrc(picture) || picture);
}
