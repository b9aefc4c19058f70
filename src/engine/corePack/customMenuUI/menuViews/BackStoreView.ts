import type { ADecodeViewBase } from '../../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import type { FrameRecord } from '../../../decodeChapterData/exeCmdCore/FrameRecord';
import { GloablData, type SnapshotList } from '../../../decodeChapterData/GloablData';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { STATIC_RES } from '../../../resources/STATIC_RES';
import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { findLast, findLastIndex } from '../../../utils/lists';
import type { BaseCore } from '../../core/BaseCore';
import { trackEarlier } from '../../core/rebuild/followPath';
import type { CorePath } from '../../core/rebuild/readerPath';
import { EndingFun } from '../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../core/TheEnd/EndingStatic';
import { getCurrentCore } from '../../coreLifecycle';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { ReplayViewData } from '../../data/ReplayViewData';
import { copyOf } from '../../data/storyValues';
import { sideStoriesBefore } from '../../ending/storeBack/chooseAnew';
import { EndingRestoreData } from '../../ending/storeBack/EndingRestoreData';
import { giveLooksBack } from '../../ending/storeBack/earlierCore';
import { LoadWorkFile } from '../../file/LoadWorkFile';
import { describeFailure } from '../../file/loadFailure';
import { pastChoicesAt } from '../../SaveLoad/pastChoicesAt';
import type { StoredRecord } from '../../SaveLoad/SaveRecord';
import { StoryChange } from '../../StoryChange';
import { CustomUIStatic } from '../CustomUIStatic';
import { CustomFunc } from '../func/CustomFunc';
import { place } from './cardParts';
import { EarlierMoment, GROUND } from './EarlierMoment';

const MOST_POINTS = 5;

/** Over the present moment, which stays in sight. */
const VEIL = [16, 20, 42, 130];
/** Design pixels; the bar stands in the panel, and the points on the bar. */
const PANEL = { x: 100, y: 1600, width: 850, height: 60, radius: 20 };
const BAR = { x: 20, y: 20, width: 760, height: 20, radius: 10, colour: '#4d5d90' };
const POINT = { radius: 10, colour: '#ffffff', chosen: '#e9a24a' };
/** The middle of the sign that closes the timeline. */
const CLOSE = { x: 815, y: 30 };
/** From the bar up to the frame of a moment. */
const GAP = 25;
/** As much as a finger needs. */
const TOUCH = 132;

/**
 * The way that the reader has come: a bar with a point for each moment to which he can go back. A point shows the
 * picture of its moment, and a tap on that takes the story there.
 */
export class BakcStoreView extends LSprite {
  bg!: LSprite;
  progressBack!: LSprite;
  progress!: LSprite;
  pointArr: LSprite[] = [];
  /** The newest moment first. */
  pointDataArr: EarlierMoment[] = [];
  private _isSearching = false;

  init(): void {
    // From now on no core changes values or is heard, until the story has its stage for itself again.
    NqCommon.isBackStoreView = true;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE, BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    this.bg = new LSprite();
    this.bg.drawGraphic(VEIL, SCREEN_WIDTH, SCREEN_HEIGHT);
    this.bg.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this.bg.mouseEnable = true;
    this.addChild(this.bg);
    const panel = new LSprite();
    this.progressBack = panel;
    panel.drawGraphic(GROUND, PANEL.width, PANEL.height, 1, 'roundRectangle', PANEL.radius);
    panel.scale = BASE_RATIO_SCALE;
    panel.x = BASE_RATIO_X + across(PANEL.x);
    panel.y = down(PANEL.y) + 2 * BASE_RATIO_Y;
    this.addChild(panel);
    this.progress = place(new LSprite(), BAR.x, BAR.y);
    this.progress.drawGraphic(BAR.colour, BAR.width, BAR.height, 1, 'roundRectangle', BAR.radius);
    panel.addChild(this.progress);
    this._addClose();
    this._beginSearch();
  }

  /** Shows the moment of a point as soon as a finger is on it. */
  addPointClickEvent(point: LSprite, index: number): void {
    const show = () => this.setCoreVisible(index);
    SALInterface.SAL_addTouchDown(point.container, show);
    SALInterface.SAL_addTouchMove(point.container, show);
  }

  /** Takes the story to a moment when its picture is tapped. */
  addViewClickEvent(cover: LSprite, index: number): void {
    cover.addEventListener(LSprite.CLICK, () => {
      if (NqCommon.isSkipRead) NqCommon.isSkipRead = false;
      const { sid, core, dataStore } = this.pointDataArr[index];
      // It has copied the save when the moment goes with the menu. The reader hears of a failure.
      upper.saveLoad.goOnFrom(this.getSidRestoreData(sid, core, dataStore)).catch(() => {});
      CustomFunc.instance.openType(CustomUIStatic.CLOSE_ALL);
      EndingFun.instance.observe.notice(EndingStatic.CLOSE_ALL);
    });
  }

  setCoreVisible(index: number): void {
    const chosen = this.pointDataArr[index];
    if (chosen.visible) return;
    for (const moment of this.pointDataArr) if (moment !== chosen) moment.visible = false;
    for (const [at, point] of this.pointArr.entries()) drawPoint(point, at === index);
    chosen.show();
  }

  /** Draws what the search has found. */
  creatPoint(): void {
    const space = BAR.width / (this.pointDataArr.length + 1);
    const width = Math.min(space, TOUCH);
    for (const [index, moment] of this.pointDataArr.entries()) {
      const middle = BAR.width - (index + 1) * space + POINT.radius;
      const point = place(new LSprite(), middle - width / 2, (BAR.height - TOUCH) / 2);
      point.resizeWidthHeight(width, TOUCH);
      point.addChild(place(new LSprite(), width / 2 - POINT.radius, TOUCH / 2 - POINT.radius));
      drawPoint(point, false);
      this.progress.addChild(point);
      this.pointArr.push(point);
      this.addPointClickEvent(point, index);
      place(moment, middle - moment.frameWidth / 2, -GAP - moment.frameHeight);
      this.progress.addChild(moment);
      this.addViewClickEvent(moment.cover, index);
    }
  }

  /** The save of a moment. The backlog keeps what has been read since. */
  getSidRestoreData(sid: string, core: BaseCore, dataStore: SnapshotList): StoredRecord {
    const way = core.decodeCoreData!.getWay();
    const values = snapshotOf(sid, dataStore)?.value;
    return {
      chapterId: core.chapterId,
      chapterType: core.chapterType,
      curSid: sid,
      way,
      allDataStore: dataStore,
      whileStack: values?.whileStack ?? [],
      bgm: values?.bgm,
      pastChoices: pastChoicesAt(values, getCurrentCore()?.pastChoices),
      playBackArr: ReplayViewData.instance.replayList,
      endingRestoreData: EndingRestoreData.instance.save(),
      lockedTerm: [...(upper.termModel.lockedTermArr ?? [])],
      childData: sideStoriesBefore(JSON.parse(way)),
      oldStartId: GloablData.instance.oldStartId,
      version: 1,
    };
  }

  /**
   * Looks for moments in a chapter, from a node on backwards, and then in the chapters before it. Without a node it begins
   * where the reader left the chapter.
   */
  async getNodeData(
    chapterId: string,
    sid?: string | null,
    way = currentWay(),
    snapshots: SnapshotList = copyOf(GloablData.instance._allDataStore),
  ): Promise<void> {
    const detail = await scriptOf(chapterId);
    if (this._isDispose) return;
    const goesOn = detail && this._search(detail, sid, way, snapshots);
    const before = goesOn && chapterBefore(chapterId, way, snapshots);
    if (before) await this.getNodeData(...before);
    else this.creatPoint();
  }

  /** Whether the chapter that was entered last has the values of a node. */
  cheakPointData(sid: string, snapshots: SnapshotList): boolean {
    return Boolean(snapshotOf(sid, snapshots));
  }

  /** The last node up to this one to which readers may be led back; at the beginning of a chapter that is its start. */
  getNearNode(tracker: ADecodeViewBase, sid: string): FrameRecord | null {
    let frame = tracker.getNearShowNode(sid);
    while (!frame && tracker.setWayToSid()) frame = tracker.getNearShowNode(sid);
    return frame;
  }

  override __update(): void {
    this._beginSearch();
    super.__update();
  }

  override dispose(): void {
    if (this._isDispose) return;
    NqCommon.isBackStoreView = false;
    // Those that the search has found may not be on the bar yet.
    for (const moment of this.pointDataArr) moment.dispose();
    super.dispose();
    giveLooksBack();
  }

  /** A reader in a hurry may be here before the story has come to where he wanted it. */
  private _beginSearch(): void {
    const core = getCurrentCore();
    if (this._isSearching || StoryChange.current || !core) return;
    this._isSearching = true;
    void this.getNodeData(core.chapterId, core.currentSid);
  }

  /** Answers whether it has come to the chapter's beginning, and there is room for more moments. */
  private _search(
    detail: ChapterDetail,
    sid: string | null | undefined,
    way: CorePath,
    snapshots: SnapshotList,
  ): boolean {
    const tracker = trackEarlier(detail, way);
    const end = sid ?? tracker?.getLastKey();
    let at = end;
    let frame: FrameRecord | null = null;
    while (tracker && at && this.pointDataArr.length < MOST_POINTS) {
      frame = this.getNearNode(tracker, at);
      if (!frame?.isShow) break;
      // The node at which the search stands is never offered.
      if (frame.sid !== at && this.cheakPointData(frame.sid, snapshots)) {
        const wayThere: CorePath = JSON.parse(tracker.getWayBackTo(frame.sid, end!));
        this.pointDataArr.push(new EarlierMoment(frame.sid, upTo(frame.sid, snapshots), detail, wayThere));
      }
      at = tracker.links.getValue(frame.sid)?.selection;
    }
    tracker?.dispose();
    return frame !== null && this.pointDataArr.length < MOST_POINTS;
  }

  private _addClose(): void {
    const close = new LSprite();
    close.addEventListener(LSprite.LOAD_COMPLETE, () =>
      place(close, CLOSE.x - close.width / 2, CLOSE.y - close.height / 2),
    );
    close.src = STATIC_RES.get('engine/img/close.png');
    close.mouseEnable = true;
    close.addEventListener(LSprite.CLICK, () => CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL));
    this.progressBack.addChild(close);
  }
}

function drawPoint({ childList: [disc] }: LSprite, isChosen: boolean): void {
  (disc as LSprite).drawCircle(POINT.radius, 0, 360, isChosen ? POINT.chosen : POINT.colour);
}

/** The reader's path; none in the live preview. */
const currentWay = (): CorePath => JSON.parse(getCurrentCore()?.decodeCoreData?.getWay() ?? '[]');

/** Without its script a chapter has no moments, and those that are known are shown. */
async function scriptOf(chapterId: string): Promise<ChapterDetail | null> {
  try {
    return await LoadWorkFile.instance.getChapterData(chapterId);
  } catch (reason) {
    console.warn(`the timeline ends before chapter ${chapterId}: ${describeFailure(reason)}`);
    return null;
  }
}

type Search = [chapterId: string, sid: string | null, way: CorePath, snapshots: SnapshotList];

/** Where the search goes on at the beginning of a chapter: in its parent, or in the chapter that has led to it. */
function chapterBefore(chapterId: string, way: CorePath, snapshots: SnapshotList): Search | null {
  const path = copyOf(way);
  const { parent, plot } = PathPlace.of(path, chapterId) ?? {};
  if (parent && plot) {
    parent.forgetNode(plot.parentCurSid);
    return [parent.chapterId, plot.parentCurSid, path, snapshots];
  }
  path.pop();
  const before = snapshots.slice(0, -1);
  const last = path.at(-1);
  return last && before.some(list => list?.length > 0) ? [last.chapterId, null, path, before] : null;
}

const snapshotOf = (sid: string, snapshots: SnapshotList) =>
  findLast(snapshots.at(-1) ?? [], each => each.sid === sid);

/** The snapshots as they were at a node of the last chapter. */
function upTo(sid: string, snapshots: SnapshotList): SnapshotList {
  const own = snapshots.at(-1)!;
  return [...snapshots.slice(0, -1), own.slice(0, findLastIndex(own, each => each.sid === sid) + 1)];
}
