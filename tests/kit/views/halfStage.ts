import { readFileSync, writeFileSync } from 'node:fs';
import { createCanvas } from '@napi-rs/canvas';
import type { Answer } from '../../../host/node/FileNetwork';
import { CoreMgrFun } from '../../../src/engine/corePack/CoreMgrFun';
import type { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import { BustlCore } from '../../../src/engine/corePack/core/BustCoreView/BustlCore';
import type { BustUIMgr } from '../../../src/engine/corePack/core/BustCoreView/BustUIMgr';
import { coreRegistry } from '../../../src/engine/corePack/core/coreRegistry';
import { HalfCore } from '../../../src/engine/corePack/core/HalfCoreView/HalfCore';
import type { HalfCoreView } from '../../../src/engine/corePack/core/HalfCoreView/HalfCoreView';
import { FileMap } from '../../../src/engine/corePack/file/FileMap';
import { getRequestUi } from '../../../src/engine/corePack/file/uiDescriptions';
import { SaveLoad } from '../../../src/engine/corePack/SaveLoad/SaveLoad';
import type { StoredRecord } from '../../../src/engine/corePack/SaveLoad/SaveRecord';
import { GloablData } from '../../../src/engine/decodeChapterData/GloablData';
import { chapter, command, type Node, node } from '../chapters';
import { coloredPicture } from '../coloredPicture';
import type { Stage, StageOptions } from '../Stage';
import { addChapters, closeBareStage, openBareStage } from './bareStage';
import { plainBustLook } from './bustStage';
import { plainLook } from './overlayStage';
import { speechLook } from './speechLook';

const HALF_BODY = 2;
const BUST = 3;
const PRESET = 203;

/** Larger than the screen, and different at each height. */
function hills(): Uint8Array {
  const canvas = createCanvas(1400, 2600);
  const context = canvas.getContext('2d');
  const sky = context.createLinearGradient(0, 0, 0, canvas.height);
  sky.addColorStop(0, '#035');
  sky.addColorStop(1, '#fb8');
  context.fillStyle = sky;
  context.fillRect(0, 0, canvas.width, canvas.height);
  return canvas.toBuffer('image/png');
}

/** Pictures by their keys, whose words tell what they are for. */
const PICTURES: Record<string, Uint8Array> = {
  bgimg_day: coloredPicture('#9bd', 1200, 1800),
  bgimg_night: coloredPicture('#224', 1200, 1800),
  bgimg_hills: hills(),
  fgimg_rain: coloredPicture('#fff4', 1080, 400),
  cg_sea: coloredPicture('#2aa', 1080, 1920),
  cg_hill: coloredPicture('#6a4', 1080, 1920),
  cg_star: coloredPicture('#fd4', 120, 120),
  roleimg_anna: coloredPicture('#b56', 400, 900),
  roleimg_ben: coloredPicture('#58b', 400, 900),
};

/** All boxes and buttons are cut from it. */
const PLAIN = coloredPicture('#456', 1100, 600);

function lookOf() {
  const overlays = plainLook();
  const animation = { ...speechLook.animation, ...overlays.animation, supportRoleActTime: 100 };
  return { ...speechLook, ...overlays, animation };
}

/** A half-body scene in a plain look, on a stage of its own. */
export class HalfStage<View = HalfCoreView> {
  constructor(
    readonly stage: Stage,
    public core: BaseCore,
  ) {}

  get view(): View {
    return this.core.cmdMgr.viewMgr as View;
  }

  /** Reads on until a node waits for the reader, or for good. */
  async readTo(sid: string): Promise<void> {
    const { stage } = this;
    // A performance may wait for taps of its own.
    const isThere = () => this.core.currentSid === sid && this.core.current_cmd?.code !== PRESET;
    while (!isThere()) {
      await stage.tap(windowInfo.width / 2, 100);
      await stage.frames(3);
    }
    await stage.until(() => this.core.current_cmd?.showComplete);
    await stage.wait(1000);
  }

  /** Whether a screen looks the same after something was done; if not, both pictures are left to look at. */
  async staysTheSame(name: string, action: () => Promise<void>): Promise<boolean> {
    const look = () => readFileSync(this.stage.picture(`half/${name}.png`));
    const before = look();
    await action();
    const isSame = look().equals(before);
    if (!isSame) writeFileSync(this.stage.picture(`half/${name}-after.png`).replace('-after', ''), before);
    return isSame;
  }

  save(): StoredRecord {
    return SaveLoad.instance.getCurrentData(this.core) as unknown as StoredRecord;
  }

  /** Goes on from a save, in a core of its own. */
  async load(record: StoredRecord): Promise<void> {
    let isBack = false;
    SaveLoad.instance.restoreToData(record, CoreMgrFun.getGameView()).then(core => {
      CoreMgrFun.setCurrentCore(core);
      this.core = core as BaseCore;
      isBack = true;
    });
    await this.stage.until(() => isBack);
    await this.stage.wait(1000);
  }

  close(): void {
    GloablData.instance.rebackTitle();
    FileMap.instance.dispose();
    closeBareStage(this.stage);
  }
}

/** Plays nodes as a half-body scene. */
export function playScene(nodes: Node[], options: StageOptions = {}): Promise<HalfStage> {
  return play(nodes, options, HALF_BODY, HalfCore, {
    'ui/half-body.json': lookOf(),
    'ui/half-body.png': PLAIN,
  });
}

/** Plays them as a dialogue of busts; 0 is the left side, all others are the right one. */
export function playBusts(nodes: Node[], options: StageOptions = {}): Promise<HalfStage<BustUIMgr>> {
  return play(nodes, options, BUST, BustlCore, { 'ui/bust.json': plainBustLook(), 'ui/bust.png': PLAIN });
}

async function play<View>(
  nodes: Node[],
  options: StageOptions,
  mode: number,
  Core: typeof HalfCore | typeof BustlCore,
  look: Record<string, Answer>,
): Promise<HalfStage<View>> {
  const files = {
    ...look,
    'dialog/rectangle.png': coloredPicture('#000a', 12, 60),
    'dialog/white.png': coloredPicture('#fff', 40, 24),
    ...Object.fromEntries(Object.entries(PICTURES).map(([key, picture]) => [`${key}.png`, picture])),
  };
  const stage = await openBareStage({ ...options, files });
  await getRequestUi(mode, 'c');
  coreRegistry.set(mode, Core);
  const entryOf = (key: string) => {
    const file = `${key}.png`;
    return { image_info_url: file, details: { l_0_0: file, m_0_0: file } };
  };
  const local_map = Object.fromEntries(Object.keys(PICTURES).map(key => [key, entryOf(key)]));
  FileMap.instance.init({ pc_desktop_data: { local_map } });
  const detail = chapter('c', nodes, { mode });
  addChapters(detail);
  GloablData.instance.addDetailForDic(detail);
  let isOpen = false;
  CoreMgrFun.useCore(Core, detail).then(() => {
    isOpen = true;
  });
  await stage.until(() => isOpen);
  return new HalfStage(stage, CoreMgrFun.getCurrentCore() as BaseCore);
}

/** A narration near the lower edge of the screen. */
export function tells(text: string, ...side: Parameters<typeof node>[1][]): Node {
  return node(command(112, { text, text_pos: 2 }), ...side);
}

export function shows(cg_id: string, text: string, ...side: Parameters<typeof node>[1][]): Node {
  return node(command(110, { cg_id, text, text_pos: 2 }), ...side);
}

/** A line of a role: 0 left, 1 centre, 2 right, 3 in the main character's box. */
export function says(
  role: string,
  status: number,
  text: string,
  ...side: Parameters<typeof node>[1][]
): Node {
  return node(command(100, { text, role_id: role, image_id: `roleimg_${role}`, status }), ...side);
}
