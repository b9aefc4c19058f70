/*
 * Opens the page that follows a chapter's end and, beside it, asks the community about endings the
 * reader has reached. The two run independently: the page opens at once if its scene is loaded,
 * otherwise after loading, and never waits for the answer. Both share the one data object, which
 * goes to the page as its argument and receives `endFinishInfo` when the answer comes. Whoever
 * reads that field must therefore expect it to be missing.
 */
import type { WidgetScene } from '../../../../systemPack/interface/CultivateInterface';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { wallTime } from '../../../sal/wallTime';
import { upper } from '../../../upper';
import { findLast } from '../../../utils/lists';
import type { EndingData } from '../../core/TheEnd/EndView';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { ENDING_SCENE, getEndingUIData, untilThere } from '../../file/uiDescriptions';
import { NqEvent } from '../../new/common/NqEvent';
import { ShowPageEvt } from '../../new/common/ShowPageEvt';
import { NqSceneDataManager } from '../../new/components/nq_scene/NqSceneDataManager';
import { Render } from '../../new/components/Render';
import { NqSprite } from '../../new/new_nq_ui/NqSprite';
import { EndingNet, type ReachedEnding } from './EndingNet';
import { EndTimeUtil } from './EndTimeUtil';

const PAGE = 'finish_ending_view';
/** The end states in which the reader has reached an ending. */
const REACHED: ReadonlySet<number> = new Set([2, 3, 4, 5, 6, 8, 9, 10, 11, 12]);
/**
 * The highest count shown as it is: 999 stays a number, 1000 becomes "999+".
 */
const MANY = 999;

/** What the community tells of the reader's endings; the share card shows it. */
export interface EndFinishInfo {
  /** When he first reached this one. */
  date?: string;
  /**
   * Reached endings of all that the work has, such as "1/2".
   */
  endingProgress: string;
  finishedReaderNum?: number | string;
}

/** The page after a chapter's end, from the markup scene of the endings. */
export class EndingUIMgr extends LSprite {
  /**
   * Holds the rendered view. Its node is put straight into the container, not added as a child, so
   * `dispose` takes care of it separately.
   */
  private readonly _stage = new NqSprite();

  constructor(data: EndingData & { endFinishInfo?: EndFinishInfo }) {
    super();
    if (NqSceneDataManager.getScene(ENDING_SCENE)) this._openPage(data);
    else void untilThere(getEndingUIData).then(() => this._openPage(data));
    const chapterId = data.chapterInfo?.chapter_id;
    const { CURRENT_PLAT, PLAT_CLIENTPREVIEW } = upper.scriptDataMgr;
    // No request without a chapter, for a state that isn't an ending, or in the client's preview.
    // The page itself is opened in all these cases.
    if (!chapterId || !REACHED.has(Number(data.endInfo.id)) || CURRENT_PLAT === PLAT_CLIENTPREVIEW) return;
    // The page doesn't wait for it.
    new EndingNet().getEndingInfo().then(
      reply => {
        // A refused or failed request leaves the field unset, and the page goes on without it.
        if (reply?.isOk) data.endFinishInfo = this.getEndChapterInfo(reply.data?.result, chapterId);
      },
      () => {},
    );
  }

  /**
   * Gives undefined when the work has no endings or the answer no rows. If this ending isn't among
   * the rows, only the progress is known: with two endings and a row for the other one, the result
   * is just "1/2".
   */
  getEndChapterInfo(rows: ReachedEnding[] | undefined, chapterId: string): EndFinishInfo | undefined {
    const endings = ChapterInfoList.instance.getEndChapter() ?? [];
    if (endings.length === 0 || !rows) return undefined;
    const ids = endings.map(({ chapter_id }) => chapter_id);
    // Ids from the service may be numbers while chapters have texts, so both are compared as
    // texts. Rows of chapters that are no longer endings drop out here and don't raise the
    // progress.
    const reached = rows.filter(({ game_node }) => ids.includes(String(game_node)));
    const endingProgress = `${reached.length}/${endings.length}`;
    const current = findLast(reached, ({ game_node }) => String(game_node) === chapterId);
    if (!current) return { endingProgress };
    const year = (time: number | string) => Number(EndTimeUtil.format(time, 'yyyy'));
    // Compares calendar years, not the time passed: on 1 January, an ending of the day before
    // already gets the form "yy-MM-dd".
    const isOlder = year(wallTime()) > year(current.create_time);
    return {
      date: EndTimeUtil.format(current.create_time, isOlder ? 'yy-MM-dd' : 'm-d'),
      endingProgress,
      finishedReaderNum: current.count > MANY ? `${MANY}+` : current.count,
    };
  }

  override dispose(): void {
    // A second call must not dispose of the stage again.
    if (this._isDispose) return;
    this._stage.dispose();
    super.dispose();
  }

  private _openPage(data: EndingData): void {
    const scene = NqSceneDataManager.getScene(ENDING_SCENE);
    // The page may have been disposed of while its scene was loading, or the scene may still be
    // missing; then nothing is rendered or added.
    const view = !this._isDispose && scene && Render.renderScene(scene);
    if (!view) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const stage = this._stage;
    stage.scene = stage as unknown as WidgetScene;
    SALInterface.SAL_setElementScale(stage.node, BASE_RATIO_SCALE, BASE_RATIO_SCALE);
    // The stage is drawn enlarged by the ratio, so its own size is divided by it to fill the
    // screen exactly: 750 pixels at a ratio of 1.5 make a width of 500.
    stage.width = SCREEN_WIDTH / BASE_RATIO_SCALE;
    stage.height = SCREEN_HEIGHT / BASE_RATIO_SCALE;
    stage.addChild(view);
    SALInterface.SAL_addElement(this.container, stage.node);
    // Sent last, when the view already lies on the sized stage. The page gets the data object
    // itself, not a copy, so a later answer reaches it too.
    view.dispatch(NqEvent.UIEVENT.CHANGE_PAGE, new ShowPageEvt({ name: PAGE, argv: data }));
  }
}
