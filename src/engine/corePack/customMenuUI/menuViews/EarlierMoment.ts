import type { SnapshotList } from '../../../decodeChapterData/GloablData';
import { STATIC_RES } from '../../../resources/STATIC_RES';
import { LAdaptText } from '../../../root/LAdaptText';
import { LClipBox } from '../../../root/LClipBox';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { BaseCore } from '../../core/BaseCore';
import type { CorePath } from '../../core/rebuild/readerPath';
import { changePicturesOnceLoaded, type PictureView } from '../../core/rebuild/rebuiltPictures';
import { getCoreClass } from '../../coreLifecycle';
import type { ChapterDetail } from '../../createScript/chapterScript';
import type { StoreForm } from '../../data/BaseDataStore';
import { createEarlierCore } from '../../ending/storeBack/earlierCore';
import { UIData } from '../../file/UIData';
import { place } from './cardParts';

/** How much of the screen's size the picture has. */
const SCALE = 0.3;
/** Design pixels: around the picture, and below it, where its caption stands. */
const EDGE = 5;
const RADIUS = 12;
const FOOT = 75;
const CAPTION = { text: '*点击图片后跳转', size: 30, bottom: 60, colour: [169, 184, 220] };
/** The arrow below the frame is drawn in it, too. */
export const GROUND = '#1b2340';

/** An earlier moment of the story: a small picture of it in a frame, drawn by the story itself when it's first shown. */
export class EarlierMoment extends LSprite {
  readonly core: BaseCore;
  /** Takes the taps on the picture, which would reach the story in it otherwise. */
  readonly cover: LSprite;
  /** In design pixels. */
  readonly frameWidth: number;
  readonly frameHeight: number;
  private _isRender = false;

  /** The snapshots end with that of the moment. */
  constructor(
    readonly sid: string,
    readonly dataStore: SnapshotList,
    detail: ChapterDetail,
    private readonly _way: CorePath,
  ) {
    super();
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const scale = SCALE / BASE_RATIO_SCALE;
    this.frameWidth = SCREEN_WIDTH * scale + 2 * EDGE;
    this.frameHeight = SCREEN_HEIGHT * scale + EDGE + FOOT;
    const ground = new LSprite();
    ground.drawGraphic(GROUND, this.frameWidth, this.frameHeight, 1, 'roundRectangle', RADIUS);
    this.addChild(ground);
    this._addPointer();
    this._addCaption();
    const picture = new LClipBox(SCREEN_WIDTH, SCREEN_HEIGHT);
    picture.scale = scale;
    this.addChild(place(picture, EDGE, EDGE));
    const screen = new LSprite();
    picture.addChild(screen);
    const coreClass = getCoreClass(detail.chapter_expression.s_id)!;
    const values = dataStore.at(-1)?.at(-1)?.value as StoreForm | undefined;
    this.core = createEarlierCore(screen, coreClass, detail, _way, values);
    this.cover = new LSprite();
    this.cover.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this.cover.mouseEnable = true;
    picture.addChild(this.cover);
    this.visible = false;
  }

  show(): void {
    this.visible = true;
    if (this._isRender) return;
    this._isRender = true;
    const { core, sid } = this;
    UIData.startChapter(core.chapterId);
    const frame = core.decodeCoreData?.restore(sid, this._way);
    const view = core.cmdMgr.viewMgr;
    if (!frame) return;
    view.renderRestore?.(frame, () => {
      if (!core.isDispose && 'partsOf' in view)
        void changePicturesOnceLoaded(view as unknown as PictureView, frame.imgCmds);
    });
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.core.dispose();
    super.dispose();
  }

  /** Points down to the place on the bar. */
  private _addPointer(): void {
    const pointer = new LSprite();
    pointer.addEventListener(LSprite.LOAD_COMPLETE, () =>
      place(pointer, (this.frameWidth - pointer.width) / 2, this.frameHeight),
    );
    pointer.src = STATIC_RES.get('engine/img/arr.png');
    this.addChild(pointer);
  }

  private _addCaption(): void {
    const { text, size, bottom, colour } = CAPTION;
    const caption = new LAdaptText(text, colour, size);
    caption.showAllText();
    this.addChild(place(caption, (this.frameWidth - caption.width) / 2, this.frameHeight - bottom));
  }
}
