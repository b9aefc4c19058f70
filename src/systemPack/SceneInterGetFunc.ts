import type { ScriptOwner } from './interface/CultivateInterface';

/** The variables of a scene for code that calls them "root", as the story's are called. */
export class SceneInterGetFunc {
  constructor(private _scene?: ScriptOwner) {}

  getValue(key: string): unknown {
    return this._scene?.dataManager.getValue(ownKey(key));
  }

  setValue(key: string, value: unknown): void {
    this._scene?.dataManager.setValue(ownKey(key), value);
  }

  closeScene(): void {}

  dispose(): void {
    this._scene = undefined;
  }
}

/** The constants have no name of the scene's own. */
function ownKey(key: string): string {
  return key.includes('root.constant_lib') ? key : key.replace('root', 'this');
}
