import { DataManager } from '../../../src/systemPack/systemData/DataManager';
import { type Root, upper } from '../../../src/systemPack/upper';

/** The scenes' package as it is once it's set up, without anything on the screen. */
export function packageRoot(parts: Partial<Root> = {}): Root {
  const quiet = () => {};
  const staticDataManager = new DataManager();
  upper.mainManager = {
    staticDataManager,
    errAlert: quiet,
    showLoading: quiet,
    closeLoading: quiet,
    ...parts,
  };
  return upper.mainManager;
}
