import type { AlertClass, AlertText } from './interface/CultivateInterface';
import type { DataManager } from './systemData/DataManager';

/** What the package's lower modules need of its root. */
interface Root {
  /** The values that outlive every scene. */
  readonly staticDataManager: DataManager;
  errAlert(Alert: AlertClass, data: AlertText, callback?: () => void): void;
}

/**
 * The package's late objects, so that widgets, stores and resources don't import what stands above them. The root
 * puts them here when the package is set up; until then there are none.
 */
export interface PackageUpper {
  mainManager?: Root;
  normalAlert?: AlertClass;
}

export const upper: PackageUpper = {};
