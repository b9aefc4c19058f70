import { readFileSync } from 'node:fs';
import { Nq } from '../../../src/engine/corePack/new/components/Nq';
import type { NqScript } from '../../../src/engine/corePack/new/components/NqScript';
import { NqSceneDataManager } from '../../../src/engine/corePack/new/components/nq_scene/NqSceneDataManager';
import type { NqSceneParser } from '../../../src/engine/corePack/new/components/nq_scene/NqSceneParser';
import { registerNq } from '../../../src/engine/corePack/new/components/registerNq';
import { ScriptMap } from '../../../src/engine/corePack/new/components/ScriptMap';
import type { NqSprite } from '../../../src/engine/corePack/new/new_nq_ui/NqSprite';
import { NqSpriteSheetData } from '../../../src/engine/corePack/new/sprite_sheet/NqSpriteSheetData';
import { NqSpriteSheetMgr } from '../../../src/engine/corePack/new/sprite_sheet/NqSpriteSheetMgr';
import type { WidgetScene } from '../../../src/systemPack/interface/CultivateInterface';
import { SALInterface } from '../../../src/systemPack/sal/SALInterface';
import { Tools } from '../../../src/systemPack/tool/Tools';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { openMarkupCanvas } from './markupCanvas';

interface Markup {
  /** Templates, as the scene has them. */
  components?: string;
  skin?: string;
  sheets?: string;
  scripts?: (new () => NqScript)[];
  nodes?: Record<string, new () => NqSprite>;
}

/** Makes a scene of the markup UI known, with scripts and nodes of the test's own. */
export function registerMarkup(name: string, markup: Markup): NqSceneParser {
  registerNq();
  const { components = '', skin = '<Scene/>', sheets = '', scripts = [], nodes = {} } = markup;
  for (const Script of scripts) ScriptMap.set(Script.name, Script);
  for (const [skinName, Node] of Object.entries(nodes)) Nq.components.set(skinName, Node);
  return NqSceneDataManager.registScene(
    Tools.stringToXml(
      `<Nq name="${name}"><SpriteSheet>${sheets}</SpriteSheet><Components>${components}</Components>` +
        `<Skin>${skin}</Skin><staticData/></Nq>`,
    ),
  );
}

/** A scene as the platform serves it: "nq_menu" or "ending". */
export function registerServed(name: string): NqSceneParser {
  const read = (file: string) =>
    readFileSync(new URL(`../../../platform/ui/scenes/${file}`, import.meta.url), 'utf8');
  // Their frames have their sizes, and no picture.
  const sheet = new NqSpriteSheetData('menu', '');
  sheet.init(JSON.parse(read('sheet.json')));
  NqSpriteSheetMgr.dic.set(sheet.name, sheet);
  return NqSceneDataManager.registScene(Tools.stringToXml(read(`${name}.xml`)));
}

/** Markup on a running host, with the engine's clock. Design pixels are screen pixels here. */
export interface MarkupStage {
  stage: Stage;
  /** Puts a root on the stage: it's its own scene. */
  show<Node extends NqSprite>(root: Node): Node;
}

export async function openMarkupStage(options?: StageOptions): Promise<MarkupStage> {
  const stage = await openStage({ drawsOnDemand: true, width: 1080, height: 1920, ...options });
  const canvas = openMarkupCanvas();
  return {
    stage,
    show(root) {
      SALInterface.SAL_addElement(canvas, root.node);
      root.scene = root as unknown as WidgetScene;
      return root;
    },
  };
}
