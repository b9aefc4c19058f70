import type { HostElement } from '../../../host/HostApi';
import type { SALInterface as EngineFacade } from '../../engine/sal/SALInterface';

type Functions = typeof EngineFacade;
type Callback = (() => void) | null;

interface HostTable extends Functions {
  /** Takes over the engine's functions and the canvas size of this moment; until then the table is empty. */
  init(functions: Functions): void;
}

/**
 * The package's own table of host functions. Positions go to it as fractions of the screen. Functions are called as
 * members of the table, since some read its canvas size.
 */
export const SALInterface = {
  init(functions: Functions): void {
    Object.assign(this, functions, {
      /** The host tells the package's pictures from the story's by the last value. */
      SALSprite: (url: string, onLoaded: Callback = null, onFailed: Callback = null): HostElement =>
        functions.SALSprite(url, onLoaded, onFailed, true),
    });
  },
} as HostTable;
