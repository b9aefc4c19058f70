import { AnimationFiles } from '../../../game/data/AnimationFiles';
import type { DSystem } from '../../../game/data/DSystem';
import { type Runtime, rt, type WorkFile } from '../../../game/runtime/globals';
import { higher } from '../../../game/runtime/higher';
import { OColorVal } from '../../../game/runtime/OColorVal';
import { initAddresses } from '../../../game/runtime/ResPaths';
import { scenes } from '../../../game/runtime/scenes';
import { Utils } from '../../../game/runtime/Utils';
import type { Stage } from '../Stage';

type Deep<T> = T extends (...given: never[]) => unknown ? T : { [K in keyof T]?: Deep<T[K]> };

export interface BareGame {
  /** Addresses of the work's files by path; a path alone is its own address. */
  files?: Record<string, string> | readonly string[];
  /** The look that the story file gives the player. */
  System?: Deep<DSystem>;
  /** Anything else of `rt`, as far as the test needs it. */
  rt?: Deep<Runtime>;
}

const untouched = { ...rt };

/**
 * Puts the player of binary story files together for a test of a few of its parts: a canvas, the work's files, values
 * that can be read and set, and nothing that isn't asked for.
 *
 *   const stage = await openStage({ width: 960, height: 540, files: { 'cat.png': coloredPicture('#a52', 30, 60) } });
 *   bareGame(stage, { files: { 'graphics/other/cat.png': 'cat.png' } });
 *   const cat = new OBitmap('Graphics/Other/cat.png');
 */
export function bareGame(stage: Stage, { files = {}, System = {}, rt: parts = {} }: BareGame = {}): void {
  const entries = Array.isArray(files) ? files.map(path => [path, path]) : Object.entries(files);
  for (const table of [rt, higher, scenes] as object[]) {
    for (const name of Object.keys(table)) delete (table as Record<string, unknown>)[name];
  }
  const { width, height } = windowInfo;
  const tv = {
    DataVer: 106,
    data: {
      animations: new AnimationFiles(),
      System: { FontName: '', FontSize: 20, effectStyle: 0, Buttons: [], ...look(), ...System },
    },
    system: { autoRun: false, quickRun: false, vars: store(0), varsEx: store(0), string: store('') },
    oaf2Data: new Map(),
    CUIFromIndex: -1,
  };
  const own = {
    ...untouched,
    fileList: new Map(entries.map(([path, url]) => [path.toLowerCase(), file(path, url)])),
    md5Map: new Map(),
    investigateImageList: [],
    gGameWidth: width,
    gGameHeight: height,
    g: stage.canvas,
    countServer: { submitAllFlow() {}, gamePlayTime() {}, cumulativeEffectiveTime: 0 },
    webConfig: { CDN_SRC_URL: '' },
    utils: new Utils(),
  };
  Object.assign(rt, own, parts, { tv: { ...tv, ...parts.tv } });
  initAddresses();
}

function look(): Partial<DSystem> {
  const ink = new OColorVal(255, 255, 255);
  return { talkInk: ink, FontTalkColor: ink.getColor(), uiInk: ink, FontUiColor: ink.getColor() };
}

function file(path: string, url: string): WorkFile {
  return { fileName: path.toLowerCase(), fileSize: 1, md5: '', url: () => url } as WorkFile;
}

/** Values by number, as the story has them; those never set are all the same. */
function store<T>(nothing: T) {
  const values = new Map<number, T>();
  return {
    getVar: (id: number | string): T => values.get(Number(id)) ?? nothing,
    setVar: (id: number | string, value: T) => void values.set(Number(id), value),
  };
}
