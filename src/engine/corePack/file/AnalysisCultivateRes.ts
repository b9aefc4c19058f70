import { EventCode } from '../../../../codec/EventCode';
import type { Dictionary } from '../../../lib/Dictionary';
import { materialMark } from './materialAddress';
import { SceneUIParser } from './SceneUIParser';
import type { FunctionEntry, LayoutLibrary, SceneEntry, ScriptRecord } from './systemDocument';

interface Libraries {
  sceneLib: SceneEntry[];
  xmlLib?: LayoutLibrary;
  funcLib?: FunctionEntry[];
  constLib?: unknown;
  /** Gets the pictures of each scene. */
  resDir: Dictionary<string[]>;
}

/** What a scene's events lead to. */
interface Found {
  /** References to constants. */
  constants: string[];
  scenes: string[];
}

/** A scene's own pictures, and the scenes that it can show. */
interface SceneNeeds {
  pictures: string[];
  scenes: string[];
}

const PICTURE = /\.png|\.jpg/;
const MATERIAL_PICTURE = /\.png|\.jpg|logicicon_|logicother_|bgimg_|roleimg_/;

/**
 * Finds the pictures that the scenes of the system package will draw, so that opening a scene can fetch all that it
 * and the scenes behind it need.
 */
export class AnalysisCultivateRes {
  private _libraries!: Libraries;
  private _layouts!: SceneUIParser;
  /** The pictures of every constant, by the positions of its library and its row. */
  private _consRes: string[][][] = [];
  /** Pictures that the events of the scene at hand name themselves. */
  private _constImg: string[] = [];

  initData(libraries: Libraries): void {
    this._libraries = libraries;
    this._layouts = new SceneUIParser(libraries.sceneLib, libraries.xmlLib?.include_layout ?? []);
    this.analyConst();
  }

  /** Indexes the pictures in the constants. */
  analyConst(): void {
    const { constLib } = this._libraries;
    const material = materialMark();
    const isPicture = (text: string) => MATERIAL_PICTURE.test(text) || text.includes(material);
    this._consRes = listOf<{ data?: unknown } | null>(constLib).map(library =>
      listOf<{ data?: unknown } | null>(library?.data).map(row =>
        quotedTexts(row?.data).filter(text => isPicture(text.toLowerCase())),
      ),
    );
  }

  /** Lists for every scene its own pictures, then those of the scenes that it leads to. */
  analysisDataRes(): void {
    const needs = new Map<string, SceneNeeds>();
    for (const scene of this._libraries.sceneLib) needs.set(String(scene.index), this._needsOf(scene));
    for (const id of needs.keys()) {
      const pictures = [...reachable(id, needs)].flatMap(scene => scene.pictures);
      this._libraries.resDir.insert(id, this.easyArr(pictures));
    }
  }

  /** The pictures behind paths such as "root.constant_lib-1-2", one row, or "root.constant_lib-1", all rows. */
  getResFromConstArr(paths: string[]): string[] {
    const keys: string[] = [];
    for (const path of paths) {
      // Which constant a computed path means is known only when it's read.
      const key = path.includes('#v{') ? undefined : path.split('.')[1];
      if (key && !keys.some(known => key.includes(known))) keys.push(key);
    }
    return keys.flatMap(key => {
      const [, library, row] = key.split('-');
      const rows = this._consRes[Number(library)] ?? [];
      return row === undefined ? rows.flat() : (rows[Number(row)] ?? []);
    });
  }

  /** Each text once, where it first stood. */
  easyArr(texts: string[]): string[] {
    return [...new Set(texts)];
  }

  dispose(): void {}

  /** One that can't be read has no pictures to fetch ahead. */
  private _needsOf(scene: SceneEntry): SceneNeeds {
    try {
      this._layouts.anlysis(scene.index);
      return this._getSceneRes(scene);
    } catch (error) {
      console.error(`cultivate.bin: nobody knows which pictures scene ${scene.index} needs (${error})`);
      return { pictures: [], scenes: [] };
    }
  }

  private _getSceneRes({ index, scene_code }: SceneEntry): SceneNeeds {
    this._constImg = [];
    const found: Found = { constants: [], scenes: [] };
    const layout = this._layouts.getSceneData(index);
    const showcaseScripts = layout?.scripts ?? [];
    for (const scripts of [scene_code.scripts, ...showcaseScripts]) {
      this._readEvents(scripts?.scripts_init, found);
      this._readEvents(scripts?.scripts_before_ui, found);
    }
    for (const group of scene_code.event_lib ?? []) {
      this._readEvents(group[group.eventsName ?? ''] as ScriptRecord[] | undefined, found);
    }
    const fromConstants = layout?.hasImg ? this.getResFromConstArr(found.constants) : [];
    return {
      pictures: [...(layout?.srcArr ?? []), ...this._constImg, ...fromConstants],
      scenes: found.scenes,
    };
  }

  private _readEvents(events: ScriptRecord[] | undefined, found: Found): void {
    for (const event of events ?? []) {
      this._getConstByEvent(event, found);
      this._findSpEvent(event, found);
    }
  }

  /** Takes the constants and pictures that an event names, those of the events within it included. */
  private _getConstByEvent(event: ScriptRecord, found: Found): void {
    if (event.cmd_event.invalid) return;
    for (const text of quotedTexts(event)) {
      if (text.includes('constant_lib')) found.constants.push(text);
      else if (PICTURE.test(text)) this._constImg.push(text);
    }
  }

  /** Follows an event to the scenes that it shows and the functions that it calls. */
  private _findSpEvent({ cmd_event: { code, argv } }: ScriptRecord, found: Found): void {
    switch (code) {
      case EventCode.COMPARE_IF:
        for (const branch of argv.data?.slice(0, 2) ?? []) this._findSpEvents(branch.sequence_list, found);
        break;
      case EventCode.WHILE:
        this._findSpEvents(argv.scripts, found);
        break;
      case EventCode.SHOW_SCENE:
        found.scenes.push(String(argv.sceneCode));
        break;
      case EventCode.CALL_FUNCTION:
        this._getConstByFuncID(argv.functionIndex, found);
        break;
      case EventCode.MODIFY_ATTRIBUTE: {
        const value = String(argv.attributeValue);
        if (PICTURE.test(value)) this._constImg.push(value);
      }
    }
  }

  private _findSpEvents(events: ScriptRecord[] | undefined, found: Found): void {
    for (const event of events ?? []) this._findSpEvent(event, found);
  }

  /** Reads the events of a function, but not those of functions that it calls in turn. */
  private _getConstByFuncID(index: string | number | undefined, found: Found): void {
    for (const { func_index, scripts } of this._libraries.funcLib ?? []) {
      if (String(func_index) !== String(index)) continue;
      for (const event of scripts ?? []) {
        this._getConstByEvent(event, found);
        const { code, argv } = event.cmd_event;
        if (code === EventCode.SHOW_SCENE) found.scenes.push(String(argv.sceneCode));
      }
    }
  }
}

/** A scene and all that it leads to, depth first; scenes that show each other come once. */
function reachable(
  id: string,
  needs: Map<string, SceneNeeds>,
  reached = new Set<SceneNeeds>(),
): Set<SceneNeeds> {
  const scene = needs.get(id);
  if (!scene || reached.has(scene)) return reached;
  reached.add(scene);
  for (const next of scene.scenes) reachable(next, needs, reached);
  return reached;
}

const listOf = <T>(value: unknown): T[] => (Array.isArray(value) ? value : []);

/** The texts in a value, as they stand in its JSON form. */
function quotedTexts(value: unknown): string[] {
  return (JSON.stringify(value) ?? '').split('"');
}
