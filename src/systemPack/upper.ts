import type { AlertClass, AlertText } from './interface/CultivateInterface';
import type { BuyTipView } from './mainManager/BuyTipView';
import type { DataManager } from './systemData/DataManager';

/** What a purchase asks the reader, and tells him. */
type PurchaseDialogs = Pick<
  BuyTipView,
  'showBuySuccessTip' | 'showNeedMoreMoneyView' | 'showBuyMoneyTipView'
>;

/** What the package's lower modules need of its root. */
export interface Root {
  /** The values that outlive every scene. */
  readonly staticDataManager: DataManager;
  errAlert(Alert: AlertClass, data: AlertText, callback?: () => void): void;
  /** Tells a reader who waits for long that something is on its way. */
  showLoading(): void;
  closeLoading(): void;
  readonly buyTipView?: PurchaseDialogs;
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
