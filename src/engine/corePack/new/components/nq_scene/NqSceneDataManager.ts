import type { XmlDocument } from '../../../../utils/xml';
import { NqSceneParser } from './NqSceneParser';

/** The scenes of the markup UI by name: "nq_menu" and "ending". */
export class NqSceneDataManager {
  private static readonly _scenes = new Map<string, NqSceneParser>();

  /** Reads a scene; it replaces the one of its name. */
  static registScene(document: XmlDocument): NqSceneParser {
    const scene = new NqSceneParser(document);
    NqSceneDataManager._scenes.set(scene.name, scene);
    return scene;
  }

  static getScene(name: string): NqSceneParser | null {
    return NqSceneDataManager._scenes.get(name) ?? null;
  }
}
