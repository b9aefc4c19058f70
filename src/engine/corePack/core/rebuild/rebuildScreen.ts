import { ScriptCode } from '../../../../../codec/ScriptCode';
import { Scenery } from '../../../decodeChapterData/exeCmdCore/Scenery';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { BackGroundView } from '../HalfCoreView/BackGroundView';
import type { ViewManager } from '../ViewManager';
import { lastingShake, type ScreenRecord, sceneCommands } from './rebuiltCommands';
import { changePicturesOnceLoaded, type PictureView } from './rebuiltPictures';
import type { RestoreRecord } from './restoreNode';
import { recallValues } from './toldValues';

/** What a view reads of a save whose screen is rebuilt from the reader's path. */
export interface PathSave extends RestoreRecord {
  curSid: string;
  /** The reader's path, as JSON. */
  way?: string;
  /** The choice that was open doesn't come back. */
  clearDiff?: boolean;
  $config?: { isLastCmd: boolean };
}

export interface ShownView extends Partial<PictureView> {
  readonly viewCore: BaseCore;
  readonly backGround?: BackGroundView;
}

export interface RebuiltView extends ShownView {
  /** The story goes on at this command, and taps are for it. */
  standOn(command: BaseEvent): void;
}

/**
 * Shows the screen of a save, as the reader's path knows it, and sets the story onto its node. `showSaid` puts back what
 * was said there.
 */
export async function rebuildScreen(
  view: RebuiltView,
  { curSid, way, $config }: PathSave,
  showSaid: (screen: ScreenRecord) => PromiseLike<unknown>,
  isEnd = false,
): Promise<void> {
  const core = view.viewCore;
  const known = core.decodeCoreData?.restore(curSid, JSON.parse(way ?? '[]'));
  const screen: ScreenRecord = known ?? { sid: curSid, cmds: [] };
  recallValues(core, screen.renderData);
  await run(core, sceneCommands(core, screen, { isEnd, ignoreSetVar: $config?.isLastCmd ?? false }));
  view.backGround?.depositBg.finishCustomAnim();
  await showSaid(screen);
  core.refreshCurCmd(curSid);
  const main = core.getCmd(curSid)?.core?.[0];
  if (main) view.standOn(main);
  // The line is there already, and fast-forward passes only lines that are.
  if (main?.code === ScriptCode.SHOW_TEXT) main.showComplete = true;
  if (hasPictures(view)) await changePicturesOnceLoaded(view, screen.imgCmds ?? []);
  await run(core, lastingShake(core, screen));
}

/** Shows a screen in the live preview, where no story goes on from it. */
export async function previewScreen(
  view: ShownView & Required<Pick<ViewManager, 'renderRestore'>>,
  screen: ScreenRecord,
): Promise<void> {
  await run(view.viewCore, sceneCommands(view.viewCore, screen, { isRender: true }));
  view.backGround?.depositBg.finishCustomAnim();
  await new Promise<void>(shown => view.renderRestore({ ...screen, ...new Scenery() }, shown));
  if (hasPictures(view)) await changePicturesOnceLoaded(view, screen.imgCmds ?? []);
}

function run(core: BaseCore, commands: BaseEvent[]): Promise<void> {
  return new Promise(resolve => core.runCmdListAsync(commands, resolve));
}

const hasPictures = (view: ShownView): view is ShownView & PictureView => Boolean(view.partsOf);
